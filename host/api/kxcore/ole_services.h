#pragma once

#include "kxbase/array.h"
#include "kxbase/rx_object.h"
#include "kxdb/object_id.h"

class COleClientItem;
class KxDbDatabase;
class KxDbOle2Frame;

// The host's service 4: what it knows of the frames that show objects of other applications.
class OleFrameService : public KxRxObject {
  KXRX_DECLARE(OleFrameService)

 public:
  static constexpr int kNumber = 4;

  // The size of the object itself, in hundredths of a millimetre.
  virtual void recordNaturalExtent(KxDbOle2Frame* frame, int width, int height) = 0;
  virtual void refresh(KxDbOle2Frame* frame, bool redraw) = 0;
  // Whether a size is known, and whether it is still the object's.
  virtual int hasNaturalExtent(const KxDbOle2Frame* frame) const = 0;
  virtual int isNaturalExtentCurrent(const KxDbOle2Frame* frame) const = 0;
  // That size in drawing units.
  virtual double naturalWidth(const KxDbOle2Frame* frame) const = 0;
  virtual double naturalHeight(const KxDbOle2Frame* frame) const = 0;
  virtual void prepareLink(KxDbOle2Frame* frame) = 0;
};

class KxOleManageInterface {
 public:
  virtual ~KxOleManageInterface();
  // All objects of a drawing, and their frames in the same order.
  virtual void collectItems(KxDbDatabase* drawing, int options, KxArray<COleClientItem*>& items,
                            KxArray<KxDbObjectId>& frames) = 0;
  // Around the making of an object from the clipboard, also when that fails.
  virtual void beforePaste() = 0;
  virtual void afterPaste() = 0;
  // To be called when links were brought up to date.
  virtual void afterLinks() = 0;
};
KxOleManageInterface* GetOleManage();
