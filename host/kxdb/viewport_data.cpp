#include "host/kxdb/viewport_data.h"

#include "kxdb/database.h"
#include "kxdb/view_records.h"
#include "kxdb/viewport.h"
#include "kxdb/viewport_data.h"

KXRX_DEFINE_ABSTRACT(KxDbAbstractViewportData, KxRxObject)

namespace {

// All viewports of a drawing share one coordinate system.
class ViewportData : public KxDbAbstractViewportData {
 public:
  void getUcs(const KxRxObject* viewport, KxGePoint3d& origin, KxGeVector3d& xAxis,
              KxGeVector3d& yAxis) const override {
    const auto* object = dynamic_cast<const KxDbObject*>(viewport);
    const KxDbDatabase* drawing = object ? object->database() : nullptr;
    if (!drawing) return;
    origin = drawing->ucsorg();
    xAxis = drawing->ucsxdir();
    yAxis = drawing->ucsydir();
  }
};

}  // namespace

void addViewportData() {
  static ViewportData data;
  for (KxRxClass* viewports : {KxDbViewportTableRecord::desc(), KxDbViewport::desc()})
    viewports->addX(KxDbAbstractViewportData::desc(), &data);
}
