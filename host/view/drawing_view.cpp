#include "host/view/drawing_view.h"

#include <cstdlib>

#include "host/frame/host_window.h"
#include "host/frame/object_menus.h"
#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/document_context.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/editor.h"
#include "host/kxcore/system.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawing_state.h"
#include "host/view/double_click.h"
#include "host/view/pointing.h"
#include "kxcore/coordinates.h"
#include "kxdb/view_records.h"
#include "kxdb/viewport.h"
#include "platform/machine/call_log.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/user/input.h"
#include "platform/user/wait.h"
#include "win/time.h"

CVrViewDevice::~CVrViewDevice() = default;
CVrInputCenter::~CVrInputCenter() = default;
CVrModalLoop::~CVrModalLoop() = default;
CVrMessageFilter::~CVrMessageFilter() = default;

namespace {

constexpr const wchar_t* kFilter = L"message filter";

LRESULT procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  Host* host = Host::find();
  if (host)
    for (const auto& document : host->documents.all())
      if (document->view.viewWindow() == window)
        return document->view.handleMessage(
            {window, message, wParam, lParam, GetTickCount(), host->machine.input.cursor()});
  return DefWindowProcW(window, message, wParam, lParam);
}

}  // namespace

DrawingView::DrawingView(Document& document)
    : document_(document),
      window_({.parent = Host::current().frame.handle(),
               .style = WS_CHILD | WS_VISIBLE,
               .place = {20, 60, 1220, 860},
               .procedure = procedure}),
      surface(document, window_.handle()) {
  surface.views.rebuild();
  document.database->state().reactors.add(this);
}

DrawingView::~DrawingView() {
  while (!filters_.empty()) setMessageFilter(nullptr);
  document_.database->state().reactors.remove(this);
}

KxDbDatabase* DrawingView::viewDatabase() { return document_.database.get(); }
// A dialog would take the script's next lines for steps in it.
bool DrawingView::prefersCommandLine() const {
  return commandLinePreferred || Machine::current().user.script.has_value();
}

KxApDocument* DrawingView::viewDocument() { return &document_; }

void DrawingView::setMessageFilter(CVrMessageFilter* filter) {
  if (filter) {
    if (!filters_.empty()) filters_.back()->propagateViewChanges();
    filters_.emplace_back(filter);
    Machine::current().ledger.take(kFilter);
  } else if (!filters_.empty()) {
    filters_.pop_back();
    Machine::current().ledger.give(kFilter);
  }
}

namespace {

// The keys and the mouse go to whoever works in the view.
class ViewWait : public Wait {
 public:
  ViewWait(CVrMessageFilter& filter, std::function<bool()> isOver)
      : filter_(filter), isOver_(std::move(isOver)) {}

  std::wstring name() const override { return L"the view"; }
  bool endsByEnter() const override { return true; }
  bool isOver() const override { return isOver_(); }
  void show() override { filter_.onIdleNotify(); }
  // Whoever types a line means more than the blanks in it, which end the work in the view too.
  Taken take(const Step& step) override {
    Machine& machine = Machine::current();
    const bool isLine = step.verb == L"text" && typesWholeLines(machine.user.typist);
    if (isLine && !text::trim(step.argument).empty()) return Taken::Refused;
    return machine.input.takeTyped(step) ? Taken::Yes : Taken::No;
  }

 private:
  CVrMessageFilter& filter_;
  const std::function<bool()> isOver_;
};

}  // namespace

void DrawingView::run() {
  if (filters_.empty()) return;
  CVrMessageFilter& filter = *filters_.back();
  Host& host = Host::current();
  SetFocus(window_.handle());
  filter.onStart();
  if (!filter.isEnabled()) return;

  const std::size_t loop = loopsEnded_.size();
  loopsEnded_.push_back(false);
  ViewWait wait(filter, [&] { return loopsEnded_[loop] || host.commandLine.isCancelling(); });
  while (!loopsEnded_[loop]) {
    host.machine.pump.await(wait);
    if (!loopsEnded_[loop]) filter.onEnd();
  }
  loopsEnded_.pop_back();
}

void DrawingView::endModalLoop() {
  if (!loopsEnded_.empty()) loopsEnded_.back() = true;
}

LRESULT DrawingView::handleMessage(const MSG& message) {
  const bool isPress = message.message == WM_LBUTTONDOWN || message.message == WM_MBUTTONDOWN;
  if (isPress && filters_.empty() && !switches.contains(kKeepsViewport))
    surface.views.activateAt({GET_X_LPARAM(message.lParam), GET_Y_LPARAM(message.lParam)});
  const KxGsPixelRect before = surface.views.place();
  const bool isTaken = !filters_.empty() && filters_.back()->filterMessage(message);
  if (message.message == WM_SIZE)
    resize(before,
           {LOWORD(static_cast<WPARAM>(message.lParam)), HIWORD(static_cast<WPARAM>(message.lParam))});
  constexpr int kRest = 400;  // milliseconds
  if (message.message == WM_MOUSEMOVE && filters_.empty())
    Machine::current().input.awaitRest(message.hwnd, kRest);
  if (isTaken) return 0;
  if (message.message == WM_PAINT) surface.paint();
  handleViewMessage(message);
  if (message.message == WM_LBUTTONDBLCLK && Host::current().variables.integer(L"DBLCLKEDIT")) {
    const KxGePoint3d at =
        vrtfPixel2Wcs(GET_X_LPARAM(message.lParam), GET_Y_LPARAM(message.lParam), nullptr, &document_);
    Host::current().editor.reactors.walk([&](KxEditorReactor* reactor) { reactor->beginDoubleClick(at); });
    editObjectAt(*document_.database, at);
  }
  if (message.message == WM_RBUTTONUP && !Host::current().commandLine.isCommandActive()) {
    POINT at{GET_X_LPARAM(message.lParam), GET_Y_LPARAM(message.lParam)};
    ClientToScreen(message.hwnd, &at);
    Host::current().part<ObjectMenus>().show(at.x, at.y);
    return 0;
  }
  return DefWindowProcW(message.hwnd, message.message, message.wParam, message.lParam);
}

bool DrawingView::handleViewMessage(const MSG& message) {
  const bool isDragged =
      message.message == WM_LBUTTONUP && message.lParam != pressedAt_ && Host::current().system.input.drags();
  if (message.message == WM_LBUTTONDOWN) pressedAt_ = message.lParam;
  if (message.message != WM_MOUSEMOVE && message.message != WM_LBUTTONDOWN && !isDragged) return false;
  point(message);
  return true;
}

void DrawingView::point(const MSG& message) {
  const bool isPick = message.message != WM_MOUSEMOVE;
  if (isPick) SetFocus(message.hwnd);
  const KxGePoint3d pixel{static_cast<double>(GET_X_LPARAM(message.lParam)),
                          static_cast<double>(GET_Y_LPARAM(message.lParam)), 0};
  const KxGePoint3d at = pointedAt(surface.views.current(), pixel, *document_.database);
  document_.context.inputObject()->post(
      {isPick ? kInputPicked : kInputMoved, kInputPoint, {.type = RT3DPOINT, .point = at}});
}

// A filter has seen to the current view already when it gave the surface its new size.
void DrawingView::resize(const KxGsPixelRect& before, const POINT& size) {
  const KxGsPixelRect now{{0, size.y}, {size.x, 0}};
  const auto isSize = [&](const KxGsPixelRect& place) {
    return place.upperRight.x == size.x && place.lowerLeft.y == size.y;
  };
  if (isSize(before) || size.x <= 0 || size.y <= 0) return;
  surface.views.resize(before, now, isSize(surface.views.place()) ? surface.gsView() : nullptr);
}

void DrawingView::showDragged(KxGiDrawable& drawable) {
  for (const GsView* view : surface.views.shown()) {
    Picture picture(*view);
    picture.draw(drawable);
    if (view == &surface.views.current()) dragged = picture.elements();
  }
}

void DrawingView::setInteractionMode(int mode) {
  Machine::current().calls.add(L"setInteractionMode", L"%d", mode);
}

void DrawingView::setSwitch(int number, bool on) {
  if (on)
    switches.insert(number);
  else
    switches.erase(number);
}

void DrawingView::setViewportPick(bool on) {
  Ledger& ledger = Machine::current().ledger;
  on ? ledger.take(L"viewport pick") : ledger.give(L"viewport pick");
}

void DrawingView::refreshView(bool regenerate) {
  Machine::current().calls.add(L"refreshView", L"%d", regenerate);
}

void DrawingView::syncInputPoint(const KxGePoint3d& point) {
  Machine::current().calls.add(L"syncInputPoint", L"%g, %g", point.x, point.y);
}

void DrawingView::notifyInput(KxEdInputNotice& notice) { document_.context.inputObject()->post(notice); }

void DrawingView::showKept(const KxDbDatabase* database, const KxDbObject* object) {
  if (!database->state().journal.isMoving()) return surface.views.follow(object->objectId());
  for (const KxRxClass* kind :
       {KxDbViewportTable::desc(), KxDbViewportTableRecord::desc(), KxDbViewport::desc()})
    if (object->isKindOf(kind)) {
      surface.views.rebuild();
      return;
    }
}

IKstxDrawingSurface* kxedGetCurDrawingSurface() {
  KxApDocument* document = Host::current().documents.currentDocument();
  CVrDocContext* context = document ? document->documentViewContextOf() : nullptr;
  CVrInputCenter* view = context ? context->drawingView(true) : nullptr;
  CVrViewDevice* device = view ? view->viewDevice() : nullptr;
  return device ? device->drawingSurface() : nullptr;
}

void kxedUpdateDisplay() { Machine::current().calls.add(L"kxedUpdateDisplay"); }
