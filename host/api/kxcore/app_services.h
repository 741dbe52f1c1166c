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

  // Whether a double-click in a drawing edits what is there.
  bool editsOnDoubleClick() const { return editsOnDoubleClick_; }
  void setEditsOnDoubleClick(bool on) { editsOnDoubleClick_ = on; }

  // Of the boxes with row numbers and column letters.
  void setTableIndicatorColor(std::uint32_t color);

 private:
  short secondSwitch_ = 0;
  short zoomInputSwitch_ = 0;
  bool editsOnDoubleClick_ = true;
};
