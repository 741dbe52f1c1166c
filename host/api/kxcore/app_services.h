#pragma once

#include "kxbase/string.h"
#include "kxdb/services.h"

// What this application does for its drawings beyond what every host does.
class KxDbHostAppServices : public KxDbHostApplicationServices {
  KXRX_DECLARE(KxDbHostAppServices)

 public:
  // Whether files are chosen in dialogs; the same switch as FILEDIA.
  bool hostDialogSwitch() const;
  void setHostDialogSwitch(bool on);

  // The key below HKEY_CURRENT_USER where the application keeps what it remembers of its user.
  KxString userRegistryRoot() const;

  short hostSecondSwitch() const { return secondSwitch_; }
  void setHostSecondSwitch(short value) { secondSwitch_ = value; }

  // Whether the prompts of ZOOM take their points with rules of their own.
  short zoomInputSwitch() const { return zoomInputSwitch_; }
  void setZoomInputSwitch(short value) { zoomInputSwitch_ = value; }

 private:
  short secondSwitch_ = 0;
  short zoomInputSwitch_ = 0;
};
