#pragma once

#include "kxbase/string.h"
#include "kxdb/object_id.h"
#include "kxgi/drawable.h"

class KxDbDatabase;
class KxGsDeviceView;

// What stands in a tile of a preview: the names of its view and of its visual style.
class CVrPreviewTips : public KxGiDrawable {
 public:
  explicit CVrPreviewTips(const KxGsDeviceView& view);

  void setViewCaption(const KxString& name) { viewCaption_ = name; }
  // The name of the current one when there is no such style.
  void setVisualStyleCaption(KxDbObjectId style);

 protected:
  bool subWorldDraw(KxGiWorldDraw*) override { return false; }
  void subViewportDraw(KxGiViewportDraw* draw) override;

 private:
  void drawCaptions(KxGiViewportDraw& draw, double pixels) const;

  const KxGsDeviceView& view_;
  KxDbDatabase* const database_;
  KxString viewCaption_;
  KxString visualStyleCaption_;
};
