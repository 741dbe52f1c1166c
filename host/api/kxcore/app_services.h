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

  // While it is 1, a text style may be named by a part of its name.
  short styleInputSwitch() const { return styleInputSwitch_; }
  void setStyleInputSwitch(short value) { styleInputSwitch_ = value; }

  // Whether the cube can be shown wherever the user is.
  bool showsCubeEverywhere() const { return cubeEverywhere_; }
  void setShowsCubeEverywhere(bool on) { cubeEverywhere_ = on; }

 private:
  short styleInputSwitch_ = 0;
  bool cubeEverywhere_ = true;
  short secondSwitch_ = 0;
  short zoomInputSwitch_ = 0;
};
