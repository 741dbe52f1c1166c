#include <tuple>

#include "access/local_message.h"
#include "access/resource_scope.h"
#include "text/commands/dialogs/mask_dialog.h"
#include "text/commands/dialogs/paragraph_dialog.h"
#include "text/commands/dialogs/stack_dialog.h"
#include "text/commands/dialogs/value_dialog.h"
#include "text/editor/commands/commands.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/stacks.h"
#include "text/editor/text_change.h"
#include "text/model/text_use.h"
#include "text/model/tolerance.h"

// What the user changes in dialogs.

namespace {

bool isOk(InplaceSession& session, CDialog& dialog) {
  const ResourceModuleScope resources;
  const InplaceDialogScope input(session);
  return dialog.DoModal() == IDOK;
}

bool areEqual(const TextEditorParagraphFormat& a, const TextEditorParagraphFormat& b) {
  const auto all = [](const TextEditorParagraphFormat& f) {
    return std::tie(f.alignment, f.firstIndent, f.leftIndent, f.rightIndent, f.lineSpacing, f.spaceBefore,
                    f.spaceAfter, f.tabStops);
  };
  return all(a) == all(b);
}

}  // namespace

void InplaceCommands::editParagraphs(InplaceSession& session, unsigned) {
  TextEditor& model = *session.model;
  const auto [first, last] = std::minmax({model.anchor().paragraph, model.active().paragraph});
  CParagraphDlg dialog(model.paragraphAt(first)->format, model.mtext()->textHeight());
  if (!isOk(session, dialog)) return;
  std::vector<TextEditorParagraphFormat> formats;
  bool isChanged = false;
  for (int i = first; i <= last; ++i) {
    const TextEditorParagraphFormat& before = model.paragraphAt(i)->format;
    dialog.changes().applyTo(formats.emplace_back(before));
    isChanged = isChanged || !areEqual(formats.back(), before);
  }
  if (!isChanged) return;
  changeText(session, InplaceUndo::LineSpacing, InplaceUndoScope::FromStart, [&, start = first] {
    for (std::size_t i = 0; i < formats.size(); ++i)
      model.paragraphAt(start + static_cast<int>(i))->format = formats[i];
  });
}

int KxEdInplaceTextEditor::editBackgroundMask() {
  const ResourceModuleScope resources;
  std::optional<InplaceDialogScope> input;
  if (session_) input.emplace(*session_);
  TextEditorWipeout mask = backgroundMask();
  if (userData_ == kNewText && !mask.useBackground) mask = CWipeoutDlg::loadSettings();
  if (CWipeoutDlg(mask).DoModal() != IDOK) return kTextNotEdited;
  if (userData_ != kKeepsDefaults) CWipeoutDlg::saveSettings(mask);
  userData_ = kNewText;
  backgroundMask() = mask;
  return kTextEdited;
}

void InplaceCommands::editBackground(InplaceSession& session, unsigned) {
  KxDbMText& text = *session.model->mtext();
  TextEditorWipeout& mask = session.editor.backgroundMask();
  mask = {text.backgroundFillOn(), text.getBackgroundFillColor(), text.useBackgroundColorOn(),
          text.getBackgroundScaleFactor()};
  if (session.editor.editBackgroundMask() != kTextEdited) return;
  if (!mask.useBackground && !text.backgroundFillOn()) return;
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::Background);
  text.setBackgroundFillColor(mask.fillColor);
  text.setUseBackgroundColor(mask.useDrawingBackground);
  text.setBackgroundScaleFactor(mask.scaleFactor);
  text.setBackgroundFill(mask.useBackground);
  session.redraw(true);
  session.notifyObservers(kUndoChanged | kRedoChanged);
}

void InplaceCommands::editWidth(InplaceSession& session, unsigned) {
  KxDbMText& text = *session.model->mtext();
  const bool hasColumns = text.getColumnType() != KxDbMText::kNoColumns;
  const int count = session.model->columns().count();
  if (hasColumns && count < 2) return;
  const double columns = hasColumns ? count * text.getColumnWidth() : 0;
  const double width = hasColumns ? columns + (count - 1) * text.getColumnGutterWidth() : text.width();
  CMtextSetDlg dialog(messageText(32992, L"设置多行文字宽度"), messageText(32993, L"宽度"), width, columns,
                      10000 * text.textHeight());
  if (!isOk(session, dialog) || isSame(dialog.value(), width)) return;
  const InplaceUndo action = hasColumns ? InplaceUndo::Columns : InplaceUndo::TextWidth;
  changeText(session, action, InplaceUndoScope::FromStart, [&] {
    if (hasColumns)
      text.setColumnGutterWidth((dialog.value() - columns) / (count - 1));
    else
      text.setWidth(dialog.value());
  });
}

void InplaceCommands::editHeight(InplaceSession& session, unsigned) {
  KxDbMText& text = *session.model->mtext();
  const double least = text.getColumnType() != KxDbMText::kNoColumns ? text.textHeight() : 0;
  CMtextSetDlg dialog(messageText(32994, L"设置多行文字高度"), messageText(32995, L"高度"), text.height(),
                      least, 10000 * text.textHeight());
  if (!isOk(session, dialog) || isSame(dialog.value(), text.height())) return;
  changeText(session, InplaceUndo::TextHeight, InplaceUndoScope::FromStart,
             [&] { text.setHeight(dialog.value()); });
}

namespace {

int countStacks(const TextEditor& model) {
  int count = 0;
  for (const auto& paragraph : model.paragraphs())
    for (const auto& line : paragraph->lines)
      for (const auto& fragment : line->fragments) count += fragment->stack() != nullptr;
  return count;
}

void copyStack(const TextEditorStack& from, TextEditorStack& to) {
  to.setUpper(from.upper());
  to.setLower(from.lower());
  to.setSeparator(from.separator());
  to.setDecimalChar(from.decimalChar());
  to.setScale(from.scale());
}

}  // namespace

// The text may be laid out anew while the dialog is open, so that works on a copy.
void InplaceCommands::editStack(InplaceSession& session, unsigned) {
  const TextEditorStack* stack = selectedStack(session);
  if (!stack) return;
  TextEditor& model = *session.model;
  TextEditorStack edited;
  copyStack(*stack, edited);
  constexpr int kTop = 2;  // as the model counts, where the dialog has 0
  int position = kTop - std::clamp(model.firstInternedAttributes()->verticalAlignment(), 0, kTop);
  InplaceOptions options = session.editor.options;
  CStackDlg dialog(edited, position, countStacks(model) > 1, options);
  if (!isOk(session, dialog)) return;
  session.editor.options = options;
  if (!selectedStack(session)) return;
  changeText(session, InplaceUndo::Stack, InplaceUndoScope::FromStart, [&] {
    copyStack(edited, *selectedStack(session));
    model.setVerticalAlignment(kTop - position);
  });
  session.notifyObservers(kEverythingChanged);
}
