#pragma once

#include "kxbase/geometry.h"
#include "kxbase/rx_object.h"

class CVrDocContext;

// The host's service 103: a text beside the mouse.
class KxEdToolTipService : public KxRxObject {
  KXRX_DECLARE(KxEdToolTipService)

 public:
  static constexpr int kNumber = 103;

  // At a point in the world; an empty text takes the one that is shown away.
  virtual void show(const wchar_t* text, const KxGePoint3d& at, int options) = 0;
};

// Watches the cursor for the host's own tips and marks.
class KxEdImpInputPointManager {
 public:
  virtual ~KxEdImpInputPointManager();
  // The object under the cursor that would be chosen.
  virtual void clearSelectedPreview() = 0;
};
// Null without a view.
KxEdImpInputPointManager* kxedGetInputPointMgr(CVrDocContext* context);
