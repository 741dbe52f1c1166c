#pragma once

#include "kxbase/array.h"
#include "kxbase/interrupt.h"
#include "kxbase/rx_object.h"
#include "kxdb/object_id.h"
#include "win/bitmaps.h"

class KxDbDatabase;
class KxDbEntity;

// What drawings are put into a device context with.
struct KxGiPictureLook {
  static constexpr COLORREF kDisplayBackground = 0xFFFFFFFF;  // that of the drawing views
  enum Foreground { kContrasting, kDark, kBright };

  COLORREF background = RGB(255, 255, 255);
  bool fillsBackground = false;
  Foreground foreground = kContrasting;  // of what has no colour of its own but stands out from the paper
  int lineWidth = 1;
  // As the current view shows it, or as large as there is room.
  bool keepsView = false;
};

// Draws parts of drawings outside of their views. Positions are in the units of the device context.
class KxGiPictureService : public KxRxObject {
  KXRX_DECLARE(KxGiPictureService)

 public:
  static constexpr int kNumber = 164;

  // False when the interrupt has ended it; what was drawn until then stays.
  virtual bool drawEntities(KxDbDatabase& drawing, HDC context, const RECT& place,
                            const KxArray<KxDbEntity*>& entities, const KxGiPictureLook& look) = 0;
  virtual bool drawBlock(KxDbDatabase& drawing, HDC context, const RECT& place, KxDbObjectId block,
                         const KxGiPictureLook& look) = 0;
  // Of the current document: the paper with what its viewports show, or model space.
  virtual bool drawCurrentLayout(HDC context, int width, int height) = 0;

  // Null for none. It stays the caller's.
  virtual void setInterrupt(KxInterrupt* interrupt) = 0;
  virtual void setSwitchA(bool on) = 0;
  virtual void setSwitchB(bool on) = 0;
};
