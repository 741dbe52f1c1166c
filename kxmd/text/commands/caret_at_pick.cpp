#include "text/commands/caret_at_pick.h"

#include "access/host_access.h"
#include "access/round.h"
#include "access/variables.h"
#include "kxbase/error.h"
#include "kxcore/coordinates.h"
#include "kxcore/documents.h"
#include "kxcore/input_state.h"
#include "text/editor/inplace_editor.h"

void placeCaretAtPick(KxEdInplaceTextEditor& editor) {
  constexpr int kWhereTheyStand = 2;  // of MTEXTFIXED
  CVrDocContext* context = documentViewContext();
  if (integerVariable(L"MTEXTFIXED") != kWhereTheyStand || !context) return;
  const KxGePoint3d pixel = vrtfWorld2Screen(nullptr, nullptr) * context->inputObject()->cursorPoint();
  try {
    editor.setScreenOffset(roundToInt(pixel.x), roundToInt(pixel.y));
  } catch (const KxError&) {  // far outside of the screen: the edit begins at its usual place
  }
}
