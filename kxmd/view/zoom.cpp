#include "view/zoom.h"

#include "access/complain.h"
#include "access/host_view.h"
#include "access/local_message.h"
#include "access/owned.h"
#include "access/prompt_buffers.h"
#include "access/selected_objects.h"
#include "access/variables.h"
#include "dialogs/length_field.h"
#include "kxbase/status.h"
#include "kxcore/app_services.h"
#include "kxcore/coordinates.h"
#include "kxcore/documents.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxcore/text_window.h"
#include "kxcore/variables.h"
#include "kxcore/zoom.h"
#include "kxdb/database.h"
#include "kxdb/view_records.h"
#include "kxdb/viewport.h"
#include "view/realtime.h"
#include "view/scale_input.h"
#include "view/trans_spatial_dims.h"
#include "view/view_notices.h"

namespace {

constexpr struct {
  std::uint32_t id;
  const wchar_t* text;
} kInvalidWindow{31505, L"\n窗口说明无效。"}, kNoScaleGiven{31510, L"\n需要距离 (或数字 X)。"},
    kNoOption{31503, L"\n需要距离、数字 X 或选项关键字。"}, kNotPositive{31508, L"\n值必须为 正且非零。"};

short zoomInputSwitch() {
  const auto* services = dynamic_cast<KxDbHostAppServices*>(kxdbHostApplicationServices());
  return services ? services->zoomInputSwitch() : short{0};
}

KxString inputText() {
  wchar_t buffer[1024];
  getInputText(buffer);
  return buffer;
}

}  // namespace

void cmdZoom() {
  KxApDocument* document = kxDocManagerPtr()->currentDocument();
  CVrInputCenter* view = currentDrawingView();
  if (!document || !gsViewOf(view)) return;
  const KxEdAutoSwichLockViewport unlocked(view->viewDatabase(), true);
  surfaceOf(view)->redrawSurface();
  IKstxDrawingSurface* current = kxedGetCurDrawingSurface();
  kxedUpdateExtents(document->documentDatabase(), current ? current->gsView() : nullptr);
  CVrCmdZoom zoom(*view);
  zoom.run();
  reevaluateTransSpatialDims(document->documentDatabase());
}

void CVrCmdZoom::run() {
  KxResBuf centre;
  if (kxedGetVar(L"VIEWCTR", &centre) == RTNORM) centre_ = centre.point;
  viewSize_ = realVariable(L"VIEWSIZE").value_or(viewSize_);
  KxGePoint3d upperRight;
  kxedGetCurExtents(gsView(), lowerLeft_, upperRight);
  lowerLeft_ = kxdbWcs2Ucs(lowerLeft_);

  while (state_ != State::Cancelled && state_ != State::Done) state_ = next();
  if (state_ == State::Done) finish();

  view_.setViewSwitch2(false);
  view_.setViewSwitch5(false);
  view_.setViewSwitch1(false);
  view_.setViewSwitch6(true);
}

void CVrCmdZoom::finish() {
  vrPropagateActiveViewChanges(&surface(), view_.viewDatabase(), false, 0, propagateSwitch_, false, nullptr);
  if (!surface().displayModeFlag()) surface().refresh(nullptr, true);
  kxedGraphScr();
  notifyViewChanged();
}

CVrCmdZoom::State CVrCmdZoom::next() {
  switch (state_) {
    case State::Main:
      return askMain();
    case State::OppositeCorner:
      return askOppositeCorner();
    case State::Centre:
      return askPoint(31511, L"\n指定中心点: ", centre_);
    case State::LowerLeft:
      return askPoint(31513, L"\n左下角点: ", lowerLeft_);
    case State::Height:
      return askHeight();
    case State::MoveBox:
    case State::SizeBox:
      return dragBox();
    case State::Scale:
      return askScale();
    case State::FirstCorner:
      return askFirstCorner();
    case State::Object:
      return askObject();
    default:
      return State::Cancelled;
  }
}

int CVrCmdZoom::inputFlags(int flags) { return flags + (zoomInputSwitch() ? 2048 : 0); }

CVrCmdZoom::State CVrCmdZoom::refuse(std::uint32_t messageId, const wchar_t* message) const {
  kxutPrintf(messageText(messageId, message));
  kxedEatCommandThroat();
  return state_;
}

CVrCmdZoom::State CVrCmdZoom::askMain() {
  kxedInitGet(inputFlags(8388744),
              keywordText(10210,
                          L"All Ce Extents Left Previous Vmax Window Scale Dynamic Object "
                          L"_All Ce Extents Left Previous Vmax Window Scale Dynamic Object"));
  const KxString prompt = messageText(31502,
                                      L"\n指定窗口的角点，输入比例因子 (nX 或 nXP)，或者\n"
                                      L"[全部(A)/中心(C)/动态(D)/范围(E)/上一个(P)/比例(S)/窗口(W)/对象(O)] "
                                      L"<实时>: ");
  switch (kxedGetPoint(nullptr, prompt, windowCorner1_)) {
    case RTNORM:
      return State::OppositeCorner;
    case RTNONE:
      runRealtimeZoom(view_);
      return State::Cancelled;  // it has kept its own changes
    case RTKWORD:
      return chooseOption(inputText());
    default:
      return State::Cancelled;
  }
}

CVrCmdZoom::State CVrCmdZoom::chooseOption(const KxString& answer) {
  const auto is = [&](const wchar_t* option) { return answer.compareNoCase(option) == 0; };
  if (is(L"All")) {
    zoomAll();
    return State::Done;
  }
  if (is(L"Ce")) {
    view_.setViewSwitch6(zoomInputSwitch() == 0);
    leftMode_ = false;
    return State::Centre;
  }
  if (is(L"Dynamic")) return showBox();
  if (is(L"Extents")) {
    kxedZoomExtents(gsView());
    if (!surface().displayModeFlag() && integerVariable(L"CVPORT") == 1) surface().refresh(nullptr, true);
    return State::Done;
  }
  if (is(L"Previous")) {
    propagateSwitch_ = false;
    if (kxedZoomPrevious(gsView(), &surface()) == kKxEdNoPreviousView)
      complain(messageText(31514, L"\n没有保存的上一个视图。"));
    return State::Done;
  }
  if (is(L"Scale")) return State::Scale;
  if (is(L"Window")) return State::FirstCorner;
  if (is(L"Object")) return State::Object;
  if (is(L"Left")) {
    leftMode_ = true;
    return State::LowerLeft;
  }
  if (is(L"Vmax")) {
    kxedZoomVmax(gsView());
    return State::Done;
  }
  double value = 0;
  const int mode = parseScaleInput(answer, value);
  if (mode == kNoScale) return refuse(kNoOption.id, kNoOption.text);
  if (value <= 0) return refuse(kNotPositive.id, kNotPositive.text);
  kxedZoomScale(gsView(), value, mode, &view_);
  return State::Done;
}

void CVrCmdZoom::zoomAll() {
  KxDbDatabase* database = view_.viewDatabase();
  KxDb::OrthographicView side = KxDb::kTopView;
  if (database->tilemode()) {
    const KxDbObjectPointer<KxDbAbstractViewTableRecord> record(kxdbGetCurVportTableRecordId(database));
    if (!record || !record->isViewOrthographic(side)) side = KxDb::kNonOrthoView;
  }
  side == KxDb::kTopView ? kxedZoomAll(gsView()) : kxedZoomExtents(gsView());
}

CVrCmdZoom::State CVrCmdZoom::askOppositeCorner() {
  KxGePoint3d opposite;
  kxedInitGet(inputFlags(136), nullptr);
  const int status = kxedGetCorner(windowCorner1_, messageText(31504, L"\n指定对角点: "), opposite);
  if (status == RTNONE || status == RTKWORD) return refuse(kInvalidWindow.id, kInvalidWindow.text);
  if (status != RTNORM) return State::Cancelled;
  if (opposite.isEqualTo(windowCorner1_)) {
    complain(messageText(31506, L"*无效*"));
    return State::Cancelled;
  }
  kxedZoomWindow(windowCorner1_, opposite, gsView());
  return State::Done;
}

CVrCmdZoom::State CVrCmdZoom::askFirstCorner() {
  kxedInitGet(inputFlags(136), nullptr);
  const int status = kxedGetPoint(nullptr, messageText(31507, L"\n指定第一个角点: "), windowCorner1_);
  if (status == RTNONE || status == RTKWORD) return refuse(kInvalidWindow.id, kInvalidWindow.text);
  return status == RTNORM ? State::OppositeCorner : State::Cancelled;
}

CVrCmdZoom::State CVrCmdZoom::askPoint(std::uint32_t promptId, const wchar_t* prompt, KxGePoint3d& point) {
  kxedInitGet(0, nullptr);
  const int status = kxedGetPoint(nullptr, messageText(promptId, prompt), point);
  return status == RTNORM || status == RTNONE ? State::Height : State::Cancelled;
}

CVrCmdZoom::State CVrCmdZoom::askHeight() {
  KxString prompt;
  prompt.format(messageText(31512, L"\n输入比例或高度 <%s>:"), shownLength(viewSize_));
  kxedInitGet(2182, nullptr);
  const int status = kxedGetDist(nullptr, prompt, viewSize_);
  if (status == RTNORM || status == RTNONE) return applyHeight();
  if (status != RTKWORD) return State::Cancelled;
  double scale = 0;
  const int mode = parseScaleInput(inputText(), scale);
  if (mode == kNoScale || mode == kLimitsScale) return refuse(kNoScaleGiven.id, kNoScaleGiven.text);
  if (scale <= 0) return refuse(kNotPositive.id, kNotPositive.text);
  viewSize_ /= scale;
  return mode == kPaperScale ? applyPaperScale(scale) : applyHeight();
}

CVrCmdZoom::State CVrCmdZoom::applyHeight() {
  if (leftMode_)
    kxedZoomMinPnt(gsView(), lowerLeft_, viewSize_);
  else
    kxedZoomCenter(gsView(), centre_, viewSize_);
  return State::Done;
}

CVrCmdZoom::State CVrCmdZoom::applyPaperScale(double scale) {
  if (!leftMode_) {
    kxedZoomScale(gsView(), scale, kPaperScale, &view_);
    kxedZoomCenter(gsView(), centre_, 0);
    return State::Done;
  }
  if (view_.viewDatabase()->tilemode() || gsView() == surface().layoutGsView()) return applyHeight();
  KxGsClientViewInfo info;
  gsView()->getClientViewInfo(info);
  const KxDbObjectPointer<KxDbViewport> viewport(info.viewportObjectId);
  if (viewport) kxedZoomMinPnt(gsView(), lowerLeft_, viewport->height() / scale);
  return State::Done;
}

CVrCmdZoom::State CVrCmdZoom::askScale() {
  double value = 0;
  int mode = kLimitsScale;
  kxedInitGet(134, nullptr);
  const int status = kxedGetDist(nullptr, messageText(31509, L"\n输入比例因子 (nX 或 nXP): "), value);
  if (status == RTKWORD) {
    mode = parseScaleInput(inputText(), value);
    if (mode == kNoScale || mode == kLimitsScale) return refuse(kNoScaleGiven.id, kNoScaleGiven.text);
    if (value <= 0) return refuse(kNotPositive.id, kNotPositive.text);
  } else if (status != RTNORM) {
    return State::Cancelled;
  }
  kxedZoomScale(gsView(), value, mode, &view_);
  return State::Done;
}

CVrCmdZoom::State CVrCmdZoom::askObject() {
  SelectionSet chosen;
  if (kxedSSGet(L":c", nullptr, nullptr, nullptr, chosen.name) != RTNORM) return State::Cancelled;
  const KxArray<KxDbObjectId> ids = objectsOf(chosen.name);
  if (ids.isEmpty()) return State::Cancelled;
  kxedZoomObject(gsView(), ids);
  return State::Done;
}
