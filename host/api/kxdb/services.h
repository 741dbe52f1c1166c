#pragma once

#include "kxbase/rx_object.h"

class KxDbDatabase;

// What the application does for its drawings.
class KxDbHostApplicationServices : public KxRxObject {
  KXRX_DECLARE(KxDbHostApplicationServices)

 public:
  // The drawing that calls without one mean; null when none is open.
  KxDbDatabase* workingDatabase() const { return working_; }
  void setWorkingDatabase(KxDbDatabase* database) { working_ = database; }

 private:
  KxDbDatabase* working_ = nullptr;
};

KxDbHostApplicationServices* kxdbHostApplicationServices();
