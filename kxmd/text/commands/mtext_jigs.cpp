/*
 * Runs the two drags that place a new multiline text: a sample word at the cursor for the first
 * corner, then a frame to the opposite one. During drag the sampler takes the point under the
 * cursor and update passes it to the entity that is drawn. The frame jig also runs the options of
 * its prompt; their answers go into the shared record, and those that change the preview are
 * copied to the entity as well. After most options the drag starts again.
 */
#include "text/commands/mtext_jigs.h"

#include <cmath>

#include "access/local_message.h"
#include "access/variables.h"
#include "access/working_drawing.h"
#include "kxbase/registry.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/drawing_view.h"
#include "kxcore/prompts.h"
#include "kxcore/text_window.h"
#include "kxdb/associative_network.h"
#include "kxdb/database.h"
#include "text/commands/mtext_record.h"
#include "text/model/text_prompts.h"
#include "text/model/text_styles.h"
#include "text/model/tolerance.h"
#include "win/keys.h"
#include "win/window.h"

namespace {

constexpr int kRectangleOfText = 8;  // a cursor
constexpr int kTakesAnyPoint = 0x80;
// The numbers must follow the order of the words in the sampler's keyword list, because drag
// answers with the position of the chosen one.
enum Keyword { kHeight = 1, kJustify, kLinespacing, kRotation, kStyle, kWidth, kColumns };

KxGePoint3d pointUnderMouse() {
  IKstxDrawingSurface* surface = kxedGetCurDrawingSurface();
  POINT at{};
  // Without a drawing surface or cursor position the sample starts at the origin.
  if (!surface || !GetCursorPos(&at)) return {};
  ScreenToClient(surface->windowHandle(), &at);
  return vrtfPixel2Wcs(at.x, at.y, nullptr, nullptr);
}

// Along the line of sight into the plane of the text.
KxGePoint3d projected(const KxGePoint3d& point, const KxGePoint3d& base, const KxGeVector3d& normal) {
  IKstxDrawingSurface* surface = kxedGetCurDrawingSurface();
  const KxGsView* view = surface ? surface->gsView() : nullptr;
  if (!view) return point;
  // With parallel projection the line of sight is the same everywhere; in perspective it runs from
  // the point to the eye.
  const KxGeVector3d sight = (view->position() - (view->isPerspective() ? point : view->target())).normal();
  const double slope = sight.dotProduct(normal);
  // A zero slope means that the plane is seen edge-on, and the point is left as it is. Otherwise
  // it slides along the sight line: with base (0,0,0), normal (0,0,1) and sight (0.6,0,0.8), the
  // point (1,0,5) moves by -5 / 0.8 = -6.25 and lands on (-2.75,0,0).
  return isZero(slope) ? point : point + sight * ((base - point).dotProduct(normal) / slope);
}

}  // namespace

bool CMtextJig::dragCorner(const wchar_t* prompt, const KxGeVector3d& normal, KxGePoint3d& point) {
  point_ = pointUnderMouse();
  // The sample is drawn through the user's coordinate system, so its normal and location are
  // converted from world coordinates.
  entity_.sample.setNormal(kxdbWcs2Ucs(normal));
  // Puts the sample under the mouse before the drag takes its first point.
  update();
  setDispPrompt(prompt ? KxString(prompt) : messageText(31251, L"\n指定第一角点: "));
  // After a cancel the caller's point is untouched.
  if (drag() != kNormal) return false;
  point = point_;
  return true;
}

KxEdJig::DragStatus CMtextJig::sampler() {
  setUserInputControls(kTakesAnyPoint);
  KxGePoint3d now;
  const DragStatus status = acquirePoint(now);
  if (status != kNormal) return status;
  // An unmoved cursor reports no change, which spares a redraw.
  if (now.isEqualTo(point_)) return kNoChange;
  point_ = now;
  return kNormal;
}

bool CMtextJig::update() {
  entity_.sample.setLocation(kxdbWcs2Ucs(point_));
  return true;
}

CMtextFrameJig::CMtextFrameJig(CMtextCmd& record)
    : record_(record), basePoint_(record.location), corner_(record.location) {
  entity_.firstCorner = record.location;
  entity_.setCorner(record.location);
  entity_.setColor(KxCmColor(KxCmEntityColor::kByACI, 7));
  entity_.setLinetype(workingDrawing()->continuousLinetype());
  entity_.setLineWeight(0);
}

bool CMtextFrameJig::dragFrame() {
  if (auto* service = KxDbNetworkEvaluator::cast(kxrxGetService(KxDbNetworkEvaluator::kNumber)))
    service->onDrag(*this, 10000, 0, true);
  setDispPrompt(
      messageText(31281, L"\n指定对角点或 [高度(H)/对正(J)/行距(L)/旋转(R)/样式(S)/宽度(W)/栏(C)]:"));
  for (;;) {
    // A point ends the loop with the corner applied, a keyword runs its option, and any other
    // status cancels the frame.
    const int status = drag();
    if (status == kNormal) {
      record_.applyCorner(corner_);
      return true;
    }
    bool goesOn = true;
    if (status < kHeight || status > kColumns || !handleKeyword(status, goesOn)) return false;
    // The option has already settled the size, so applyCorner is skipped.
    if (!goesOn) return true;
  }
}

KxEdJig::DragStatus CMtextFrameJig::sampler() {
  setSpecialCursorType(kRectangleOfText);
  setKeywordList(keywordText(10232,
                             L"Height Justify Linespacing Rotation Style Width Columns _Height Justify "
                             L"Linespacing Rotation Style Width Columns"));
  // Ortho mode would pull the cursor onto an axis through the base point and leave a frame without
  // width or height.
  const TemporaryVariable anyDirection(L"ORTHOMODE", 0);
  KxGePoint3d now;
  const DragStatus status = acquirePoint(now, basePoint_);
  if (status != kNormal) return status;
  KxGePoint3d inUcs = kxdbWcs2Ucs(now);
  // Brings the point to the height of the base in the user's system before it is projected into
  // the plane of the text.
  inUcs.z = kxdbWcs2Ucs(basePoint_).z;
  now = projected(kxdbUcs2Wcs(inUcs), basePoint_, record_.normal);
  // Turns the point back, since the corner is kept unrotated and the entity applies the rotation
  // when drawing. With the base at the origin and 90 degrees, a cursor at (-2,5) becomes (5,2): a
  // frame 5 wide and 2 high.
  now = KxGeMatrix3d::rotation(-record_.rotation, record_.normal, basePoint_) * now;
  if (now.isEqualTo(corner_)) return kNoChange;
  corner_ = now;
  return kNormal;
}

bool CMtextFrameJig::update() {
  entity_.setCorner(corner_);
  return true;
}

void CMtextFrameJig::showStyle() { entity_.sample.setStyle(record_.styleName, record_.drawnHeight()); }

bool CMtextFrameJig::promptHeight() {
  if (!promptTextHeight(record_.styleName, record_.location, record_.height)) return false;
  showStyle();
  return true;
}

bool CMtextFrameJig::promptRotation() {
  if (!promptTextRotation(messageText(31327, L"\n指定旋转角度 <%s>: "), record_.location, record_.rotation))
    return false;
  entity_.rotation = record_.rotation;
  return true;
}

bool CMtextFrameJig::promptStyle() {
  // The name is asked for until it is settled or the user cancels.
  StyleAnswer answer = StyleAnswer::AskAgain;
  while (answer == StyleAnswer::AskAgain) answer = promptTextStyleName({}, record_.styleName);
  if (answer == StyleAnswer::Cancelled) return false;
  kxedGraphScr();
  record_.styleChanged = true;
  // A fixed height in the style overrides the one in the record; zero means that the style leaves
  // it free.
  const double fixed = textStyleFixedHeight(record_.styleName);
  if (!isZero(fixed)) record_.height = fixed;
  showStyle();
  return true;
}

bool CMtextFrameJig::promptWidth() {
  const KxGePoint3d base = kxdbWcs2Ucs(record_.location);
  kxedInitGet(RSG_DASH | RSG_NONEG, nullptr);
  const int status =
      kxedGetDist(&base, text::format(L"\n%s:", messageText(31306, L"指定宽度")).c_str(), record_.width);
  record_.columnType = KxDbMText::kNoColumns;
  // Enter counts as an answer too and leaves the record's width as it was.
  return status == RTNORM || status == RTNONE;
}

bool CMtextFrameJig::handleKeyword(int keyword, bool& goesOn) {
  switch (keyword) {
    case kHeight:
      return promptHeight();
    case kJustify:
      if (!record_.promptJustify()) return false;
      entity_.setAttachment(record_.attachment);
      return true;
    case kLinespacing:
      return record_.promptLineSpacingType() && record_.promptLineSpacing();
    case kRotation:
      return promptRotation();
    case kStyle:
      return promptStyle();
    case kWidth:
      // A typed width takes the place of the corner, so the drag is over.
      goesOn = false;
      return promptWidth();
    default:
      if (!record_.promptColumns()) return false;
      // Column sizes were asked for with the columns, so the corner is wanted only for a text
      // without them.
      goesOn = record_.columnType == KxDbMText::kNoColumns;
      return true;
  }
}
