/*
 * Answers what the host may offer for the edited text and how its paragraphs, columns and editor
 * options stand. Each answer looks up the session afresh and has a fallback for when no text is
 * edited. Several build on one another: numbering on canFormatParagraphs, column details on
 * getColumnType, and the ruler on isNotTableCell.
 */
#include "access/variables.h"
#include "kxdb/layer.h"
#include "text/commands/service/editor_service.h"
#include "text/editor/commands/menu_state.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"
#include "text/view/panel.h"

// What can be done to the edited text, and how its paragraphs and the editor stand.

namespace {

// Needs a running edit, so callers check session() first.
const KxDbMText& textOf(const InplaceSession& edit) { return *edit.model->mtext(); }

}  // namespace

int KxTextEditorService::canStack() const {
  const TextEditorSelection* selection = session() ? session()->model->selection() : nullptr;
  // A single selected stack counts too, since the same order toggles it. The result is 0 or 1.
  return selection && (selection->canStack() || selection->isSingleStack());
}
int KxTextEditorService::isStackSelected() const {
  const TextEditorSelection* selection = session() ? session()->model->selection() : nullptr;
  return selection && selection->isSingleStack();
}

bool KxTextEditorService::canSuperSubscript() const {
  return session() && session()->model->canToggleSuperSubscript();
}
bool KxTextEditorService::isSuperscript() const {
  return session() && session()->model->isSuperscriptSelected();
}
bool KxTextEditorService::isSubscript() const { return session() && session()->model->isSubscriptSelected(); }

// name stays as it was when no text is edited or the layer can't be opened.
void KxTextEditorService::getLayer(KxString& name) const {
  const InplaceSession* edit = session();
  if (!edit) return;
  if (const KxDbObjectPointer<KxDbLayerTableRecord> layer(textOf(*edit).layerId()); layer)
    name = layer->getName();
}

// 1 is the top left, the same numbering that setAttachment takes.
int KxTextEditorService::getAttachment() const { return session() ? textOf(*session()).attachment() : 1; }

bool KxTextEditorService::isNumberingAllowed() const {
  return canFormatParagraphs() && !session()->editor.options.numberingDisabled;
}
// The editor's options are stored as "disabled", hence the negation here and in the similar
// answers.
bool KxTextEditorService::isAutoListOn() const {
  return session() && !session()->editor.options.autolistDisabled;
}
unsigned KxTextEditorService::getListInfo() const {
  return session() ? listTypeAtSelection(*session()) : unsigned{kNotNumbered};
}

// Also false without an edit, so callers needn't check the session themselves.
bool KxTextEditorService::canFormatParagraphs() const {
  return session() && session()->hasParagraphFormats();
}
double KxTextEditorService::getLineSpacingFactor() const {
  const auto spacing = typingAttributes() ? typingAttributes()->getLineSpacing() : std::nullopt;
  return spacing ? spacing->factor : 1;
}
int KxTextEditorService::getParagraphAlignment() const {
  // 0 means no definite alignment; it lies outside the 1 to 5 that setParagraphAlignment accepts.
  return typingAttributes() ? typingAttributes()->getAlignment().value_or(0) : 0;
}

int KxTextEditorService::getColumnType() const { return session() ? textOf(*session()).getColumnType() : 0; }
int KxTextEditorService::getStaticColumnCount() const {
  // session() can be dereferenced because a missing edit gives type 0, which must stay different
  // from kStaticColumns.
  return getColumnType() == KxDbMText::kStaticColumns ? textOf(*session()).getColumnCount() : 0;
}
int KxTextEditorService::getDynamicColumnHeightMode() const {
  // The negation turns automatic height into 0 and manual height into 1.
  return getColumnType() == KxDbMText::kDynamicColumns ? !textOf(*session()).getColumnAutoHeight() : -1;
}

bool KxTextEditorService::isSpellCheckOn() const {
  return session() && !session()->editor.options.spellingDisabled;
}
bool KxTextEditorService::isEditorSizeFree() const {
  // If the variable can't be read, the comparison with 0 fails and the size counts as fixed.
  return session() && integerVariable(L"MTEXTFIXED") == 0;
}
bool KxTextEditorService::isToolbarShown() const { return session() && isInplaceToolbarVisible(); }
bool KxTextEditorService::isAutoCapsOn() const { return session() && session()->model->autoCaps; }
bool KxTextEditorService::isRulerShown() const {
  // A table cell never shows a ruler, whatever the option says.
  return isNotTableCell() && !session()->editor.options.hideRuler;
}
bool KxTextEditorService::isNotTableCell() const { return session() && !session()->isTableCell; }

bool KxTextEditorService::canUndo() const { return session() && session()->undoStack->canUndo(); }
bool KxTextEditorService::canRedo() const { return session() && session()->undoStack->canRedo(); }
bool KxTextEditorService::hasSelection() const { return session() && !session()->model->isSelectionEmpty(); }
