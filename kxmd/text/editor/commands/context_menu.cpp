#include "text/editor/commands/context_menu.h"

#include "kxcore/main_frame.h"
#include "text/editor/input/mouse_targets.h"
#include "text/editor/spelling.h"
#include "text/view/error_words.h"
#include "text/view/icon_mark.h"
#include "text/view/inplace_transient.h"

namespace {

template <typename Mark>
const Mark* markAt(const InplaceSession& session, InplaceSlot slot, const KxGePoint3d& at) {
  const Mark* mark = session.transient ? session.transient->find<Mark>(slot) : nullptr;
  return mark && mark->hitTest(at.x, at.y) ? mark : nullptr;
}

InplaceMenu menuOfList(const InplaceSession& session, int paragraph) {
  const TextEditorParagraph* marked = session.model->paragraphAt(paragraph);
  if (marked && marked->listState.isInList()) return kListMenu;
  return session.editor.options.autolistDisabled ? kStoppedListsMenu : kPlainParagraphMenu;
}

InplaceMenu menuFor(const InplaceSession& session, const KxGePoint3d& at, bool fromRightButton) {
  if (session.kind == InplaceSession::SingleLine)
    return session.textOptions & kShortTextMenu ? kShortLineMenu : kLineMenu;
  const bool isDimension = session.kind == InplaceSession::Dimension;
  if (!isDimension) {
    if (const auto* mark = markAt<InplaceAutoNumberControl>(session, InplaceSlot::AutoNumberControl, at))
      return menuOfList(session, mark->paragraph);
    if (markAt<InplaceStackControl>(session, InplaceSlot::StackControl, at)) return kStackMenu;
  }
  if (fromRightButton && (rulerPartAt(session, at) || edgeAt(session, at)))
    return isDimension ? kDimensionFrameMenu : kFrameMenu;
  return isDimension ? kDimensionMenu : kTextMenu;
}

}  // namespace

// What the user chooses comes as a command to the main window, where the edit sees it.
void showContextMenu(InplaceSession& session, const POINT& at, bool fromRightButton) {
  POINT pixel = at;
  ScreenToClient(session.drawingView, &pixel);
  const KxGePoint3d place = session.display.screenToText(pixel.x, pixel.y);
  const InplaceMenu rows = menuFor(session, place, fromRightButton);
  CMenu menu;
  menu.CreatePopupMenu();
  InplaceErrorWords* words = errorWordsOf(&session);
  if (words && fromRightButton && !session.editor.options.spellingDisabled)
    words->addSuggestionItems(menu, place);
  fill(menu, rows, InplaceMenuState(session, fromRightButton));
  menu.TrackPopupMenu(0, at.x, at.y, kxedGetKstxFrame());
}

void showMenu(InplaceSession& session, InplaceMenu rows, const POINT& at) {
  CMenu menu;
  menu.CreatePopupMenu();
  fill(menu, rows, InplaceMenuState(session, false));
  menu.TrackPopupMenu(0, at.x, at.y, kxedGetKstxFrame());
}
