/*
 * Redraws and regenerates the current drawing surface, switches REGENMODE and applies a shaded
 * visual style. The two regenerating commands pass their drawing step to regenerate(), which holds
 * the work common to both. Commands that need a surface do nothing when there is none.
 */
#include "session/display.h"

#include "access/host_access.h"
#include "access/keyword_prompt.h"
#include "access/local_message.h"
#include "access/variables.h"
#include "access/working_drawing.h"
#include "kxcore/documents.h"
#include "kxcore/drawing_view.h"
#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "kxdb/field.h"
#include "kxdb/visual_style.h"

namespace {

constexpr int kBeforeRegeneration = 16;  // why fields are evaluated
constexpr int kShaded = 1;               // a type of visual style

template <typename Draw>
void regenerate(Draw draw) {
  // Fields are evaluated before the drawing step, so that the picture shows their new values. The
  // secondary view, if there is one, is told last, when the surface is done. Without a surface
  // none of this happens.
  IKstxDrawingSurface* surface = kxedGetCurDrawingSurface();
  if (!surface) return;
  vrdbEvaluateFields(vrDocumentServices()->currentDocument()->documentDatabase(), kBeforeRegeneration, false);
  draw(*surface);
  if (CVrSecondaryView* second = documentViewContext()->secondaryView()) second->afterRegen();
}

}  // namespace

void cmdRedraw() {
  if (IKstxDrawingSurface* surface = kxedGetCurDrawingSurface()) surface->redraw(0);
}

void cmdRedrawall() {
  if (IKstxDrawingSurface* surface = kxedGetCurDrawingSurface()) surface->redrawAll();
}

void cmdRegen() {
  regenerate([](IKstxDrawingSurface& surface) {
    surface.regen(0);
    // The extra refresh is left out when the surface has its display mode flag set.
    if (!surface.displayModeFlag()) surface.refresh(nullptr, true);
  });
}

void cmdRegenall() {
  regenerate([](IKstxDrawingSurface& surface) { surface.regenAll(true); });
}

void cmdRegenauto() {
  const std::optional<int> current = integerVariable(L"REGENMODE");
  if (!documentViewContext() || !current) return;
  // The default in angle brackets is the present mode, since an empty answer further down leaves
  // the variable as it is.
  const KxString prompt = *current ? messageText(31531, L"\n输入模式 [开(ON)/关(OFF)] <开>: ")
                                   : messageText(31532, L"\n输入模式 [开(ON)/关(OFF)] <关>: ");
  const auto answer = askKeyword(keywordText(10209, L"ON OFf 1 0 _ON OFf 1 0"), prompt);
  if (!answer || answer->isEmpty()) return;
  // The digits are accepted beside the words: "ON" and "1" switch on, whatever else passes the
  // prompt switches off. The variable is written only when the mode really changes, so answering
  // "1" while REGENMODE is 1 sets nothing.
  const bool on = isKeyword(*answer, L"ON") || *answer == L"1";
  if (on != (*current != 0)) setIntegerVariable(L"REGENMODE", on);
}

void cmdShade() {
  const KxDbDatabase* database = workingDrawing();
  // The list lives outside the block so that it outlasts the dictionary pointer, which is gone
  // before the styles are opened one by one. With no drawing the id is null, and an unopened
  // dictionary leaves the list empty.
  KxArray<KxDbDictionaryEntry> styles;
  {
    const KxDbObjectPointer<KxDbDictionary> dictionary(database ? database->visualStyleDictionaryId()
                                                                : KxDbObjectId());
    if (dictionary) styles = dictionary->entries();
  }
  for (const KxDbDictionaryEntry& entry : styles) {
    const KxDbObjectPointer<KxDbVisualStyle> style(entry.id);
    // Styles that cannot be opened are passed over. The first shaded one in the dictionary's order
    // wins.
    if (!style || style->type() != kShaded) continue;
    kxdbSetViewportVisualStyle(entry.id);
    return;
  }
}
