/*
 * Turns the navigation cube on or off at the user's word. The command needs a drawing, a view with
 * a surface, and model space or a viewport of a layout. It then writes two variables: NCMODE for
 * the switch and NAVVCUBEDISPLAY for the kind of view shown.
 */
#include "view/view_cube.h"

#include "access/complain.h"
#include "access/host_view.h"
#include "access/keyword_prompt.h"
#include "access/local_message.h"
#include "access/variables.h"
#include "access/working_drawing.h"
#include "kxdb/database.h"

namespace {

constexpr int kSolid = 1, kPlane = 2;  // bits of NAVVCUBEDISPLAY

// Whether model space is shown, and not the paper of a layout.
bool isInModelSpace() {
  constexpr int kPaper = 1;
  if (workingDrawing()->tilemode()) return true;
  const std::optional<int> viewport = integerVariable(L"CVPORT");
  if (viewport && *viewport <= kPaper) complain(messageText(34331, L"\nNavicube在图纸空间中不可用。"));
  // A CVPORT of 1 is the paper and is refused with a message; 2 or more passes. An unreadable one
  // is refused silently.
  return viewport && *viewport > kPaper;
}

std::optional<bool> askSwitch(bool isOn) {
  const KxString prompt = isOn ? messageText(31531, L"\nnavicube输入选项 [开(ON)/关(OFF)] <开>: ")
                               : messageText(31532, L"\nnavicube输入选项 [开(ON)/关(OFF)] <关>: ");
  const auto answer = askKeyword(keywordText(10209, L"ON OFf 1 0 _ON OFf 1 0"), prompt);
  if (!answer || answer->isEmpty()) return std::nullopt;
  return isKeyword(*answer, L"ON") || *answer == L"1";
}

}  // namespace

void cmdNavVCube() {
  CVrInputCenter* view = currentDrawingView();
  if (!workingDrawing() || !view || !isInModelSpace() || !surfaceOf(view)) return;
  const auto* shown = dynamic_cast<const KxGsViewEx*>(gsViewOf(view));
  const int kind = shown && shown->mode() >= 1 ? kSolid : kPlane;
  const std::optional<int> isOn = integerVariable(L"NCMODE");
  const std::optional<bool> wanted = isOn ? askSwitch(*isOn != 0) : std::nullopt;
  const std::optional<int> display = wanted ? integerVariable(L"NAVVCUBEDISPLAY") : std::nullopt;
  // Each value above is empty if the one before it is, so this one test also covers a cancelled
  // prompt.
  if (!display || *wanted == (*isOn != 0)) return;
  // Only the bit of the present kind changes: for a solid view, 2 becomes 3 when switched on, and
  // 3 becomes 2 when switched off.
  setIntegerVariable(L"NAVVCUBEDISPLAY", *wanted ? *display | kind : *display & (kSolid + kPlane - kind));
  setIntegerVariable(L"NCMODE", *wanted);
}
