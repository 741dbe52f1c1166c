#pragma once

#include "kxbase/array.h"
#include "kxdb/object_id.h"
#include "utility/tray/tray_item.h"
#include "utility/tray/tray_requests.h"

class KxDbDatabase;

// Tells that files behind the drawing have changed.
class CBaseTrayItem : public CMenuTrayItem {
 public:
  CBaseTrayItem(const wchar_t* key, const wchar_t* normalPicture, const wchar_t* modifiedPicture,
                TrayRequests& requests)
      : CMenuTrayItem(key),
        requests_(requests),
        normalPicture_(normalPicture),
        modifiedPicture_(modifiedPicture) {}

  void install();
  virtual void initToolTip() = 0;
  // Nothing that was begun with the item comes back to it then.
  void removeFromStatusBar();
  void setModified(bool modified) { SetImageState(modified ? modifiedPicture_ : normalPicture_); }

  void notify(const KxArray<KxDbObjectId>& ids) { showNotice(ids); }
  virtual void showNotice(const KxArray<KxDbObjectId>& ids) = 0;
  virtual void showMenu(const POINT& at) = 0;
  void OnRButtonDown(UINT, const POINT& at) override { showMenu(at); }

  // A drawing is going to be closed.
  virtual void forget(const KxDbDatabase* drawing);

 protected:
  // Has a balloon with a link for what these objects need; they are pending then.
  void showBalloon(const KxString& title, const KxString& text, const KxString& linkText,
                   const KxArray<KxDbObjectId>& ids);
  virtual void onLink() = 0;
  void request(TrayRequests::Request action) { requests_.add(this, std::move(action)); }

  KxArray<KxDbObjectId> pending_;  // what the last balloon was about

 private:
  TrayRequests& requests_;
  const KxString normalPicture_, modifiedPicture_;
};

// For the end of a request: true, since it types a command.
bool sendTrayMacro(const wchar_t* text);
