/*
 * Takes a snapshot of what menu rows depend on, when a menu state is constructed. The flags about
 * the selection are computed once and stay fixed, while options and text are read through the
 * session on each call.
 */
#include "text/editor/commands/menu_state.h"

#include "text/editor/clipboard.h"

namespace {

// Anchor and active end are sorted first, so the direction of selecting doesn't matter. One step
// from the start must land exactly on the end, which rules out a longer selection.
bool isMeasurementSelected(InplaceSession& session) {
  const TextEditor& model = *session.model;
  const auto [start, end] = std::minmax(model.anchor(), model.active());
  const TextEditorFragment* fragment = start.getFragment();
  return fragment && fragment->kind() == TextEditorFragment::kKeptCode && start.next(LineEnds::Skip) == end;
}

// Compares each chosen paragraph with the first. Without numbering there is nothing to differ,
// hence true.
bool isListTypeEverywhere(const InplaceSession& session) {
  if (!session.numbering) return true;
  const auto [first, last] = session.numbering->chosenParagraphs();
  for (int i = first; i <= last; ++i)
    if (session.numbering->listTypeAt(i) != session.numbering->listTypeAt(first)) return false;
  return true;
}

}  // namespace

unsigned listTypeAtSelection(const InplaceSession& session) {
  const TextEditor& model = *session.model;
  const int paragraph = std::min(model.anchor(), model.active()).paragraph;
  return session.numbering ? session.numbering->listTypeAt(paragraph) : kNotNumbered;
}

unsigned commonListType(const InplaceSession& session) {
  return isListTypeEverywhere(session) ? listTypeAtSelection(session) : unsigned{kNotNumbered};
}

// Members are initialised in the order of their declaration, so hasSelection must stay declared
// before the flags that test it. That test also keeps selection() from being used when nothing is
// selected.
InplaceMenuState::InplaceMenuState(InplaceSession& edited, bool fromRightButton)
    : session(edited),
      isForText(fromRightButton),
      hasSelection(!edited.model->isSelectionEmpty()),
      hasClipboardText(::hasClipboardText(edited)),
      isField(hasSelection && edited.model->isSelectionSingleField()),
      isMeasurement(hasSelection && isMeasurementSelected(edited)),
      canStack(hasSelection && edited.model->selection()->canStack()),
      isStack(hasSelection && edited.model->selection()->isSingleStack()),
      listType(listTypeAtSelection(edited)),
      isListTypeCommon(isListTypeEverywhere(edited)) {}
