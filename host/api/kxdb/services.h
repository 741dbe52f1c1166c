#pragma once

#include "kxbase/rx_object.h"
#include "kxbase/status.h"
#include "kxbase/string.h"

class KxDbDatabase;
class KxDbLayoutManager;

// What the application does for its drawings.
class KxDbHostApplicationServices : public KxRxObject {
  KXRX_DECLARE(KxDbHostApplicationServices)

 public:
  // The drawing that calls without one mean; null when none is open.
  KxDbDatabase* workingDatabase() const { return working_; }
  void setWorkingDatabase(KxDbDatabase* database) { working_ = database; }

  KxDbLayoutManager* layoutManager() const;

  // Looks for a file where its name says, beside the drawing and along the support path.
  Kstx::ErrorStatus findFile(KxString& found, const wchar_t* name, const KxDbDatabase* database = nullptr,
                             int kind = 0) const;

 private:
  KxDbDatabase* working_ = nullptr;
};

KxDbHostApplicationServices* kxdbHostApplicationServices();
