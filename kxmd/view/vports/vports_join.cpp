#include <cwchar>

#include "access/complain.h"
#include "access/host_access.h"
#include "access/host_view.h"
#include "access/local_message.h"
#include "access/prompt_buffers.h"
#include "kxbase/status.h"
#include "kxcore/general_services.h"
#include "kxcore/prompts.h"
#include "kxcore/viewports.h"
#include "kxdb/view_records.h"
#include "view/vports/tiling.h"
#include "view/vports/vports_model.h"

namespace {

using RecordPointer = KxDbObjectPointer<KxDbViewportTableRecord>;

// A click in a viewport only goes there while it lives.
class ViewportPick {
 public:
  ViewportPick() : view_(currentDrawingView()) {
    if (view_) view_->setViewportPick(true);
  }
  ~ViewportPick() {
    if (view_) view_->setViewportPick(false);
  }
  ViewportPick(const ViewportPick&) = delete;
  ViewportPick& operator=(const ViewportPick&) = delete;

 private:
  CVrInputCenter* const view_;
};

void makeActive(const KxDbViewportTableRecord& record) {
  KxEdGeneralServices* services = hostGeneralServices();
  const KxDbObjectPointer<KxDbViewportTable> table(record.ownerId());
  if (!table || !services || services->activeRecord(table.get()) == record.objectId()) return;
  if (kxdbUpgradeOpen(table.get()) == Kstx::eOk) services->setActiveRecord(table.get(), record.objectId());
}

}  // namespace

bool CVrCmdVportsModel::pickViewport(bool dominant, int& number) const {
  const ViewportPick picking;
  for (;;) {
    kxedInitGet(RSG_OTHER, nullptr);
    KxGePoint3d point;
    wchar_t typed[1024];
    switch (kxedGetPoint(nullptr,
                         dominant ? messageText(30060, L"\n选择主视口 <当前视口>:")
                                  : messageText(30061, L"\n选择要合并的视口:"),
                         point)) {
      case RTNORM:
        number = currentViewportNumber();
        break;
      case RTNONE:
        if (dominant) number = currentViewportNumber();
        break;
      case RTKWORD:
        getInputText(typed);
        number = static_cast<int>(std::wcstol(typed, nullptr, 10));
        break;
      default:
        return false;
    }
    const int active = activeConfigurationIndex(set_);
    if (active < 0) return false;
    if (!findRecordByViewportNumber(set_.configurations[active], number).isNull()) return true;
    complain(messageText(30062, L"\n无效的视口标识符。"));
  }
}

CVrCmdVportsModel::State CVrCmdVportsModel::joinViewports() {
  const int active = activeConfigurationIndex(set_);
  if (active < 0) return State::End;
  const VportsConfiguration& shown = set_.configurations[active];
  if (shown.ids.length() < 2) {
    complain(messageText(30059, L"\n只有一个视口是活动视口。"));
    return State::End;
  }
  int dominant = 0, other = 0;
  if (!pickViewport(true, dominant) || !pickViewport(false, other)) return State::End;
  if (dominant == other) {
    complain(messageText(30063, L"\n所选视口必须不同。"));
    return State::Join;
  }
  if (join(findRecordByViewportNumber(shown, dominant), findRecordByViewportNumber(shown, other)))
    return State::Refresh;
  complain(messageText(30064, L"\n所选视口无法形成一个矩形。"));
  return State::Join;
}

bool CVrCmdVportsModel::join(KxDbObjectId dominantId, KxDbObjectId otherId) const {
  const RecordPointer dominant(dominantId, KxDb::kForWrite), other(otherId, KxDb::kForWrite);
  const auto joined = dominant && other
                          ? joinedRectangle({dominant->lowerLeftCorner(), dominant->upperRightCorner()},
                                            {other->lowerLeftCorner(), other->upperRightCorner()})
                          : std::nullopt;
  if (!joined) return false;
  makeActive(*dominant);
  other->erase();
  dominant->setLowerLeftCorner(joined->lowerLeft);
  dominant->setUpperRightCorner(joined->upperRight);
  kxedVportTableRecords2Vports();
  return true;
}
