#include "text/editor/commands/commands.h"

#include "dialogs/command_range.h"
#include "kxcore/help.h"
#include "text/editor/command_numbers.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"
#include "text/editor/spelling.h"
#include "win/keys.h"
#include "win/window.h"

// The commands of keys, menus and buttons by their numbers.

namespace {

using namespace InplaceCommands;
using namespace TextCommand;

// The host sees it as if it had been done with the key.
void cancel(InplaceSession& session, unsigned) {
  session.leaveEdit(InplaceSession::kCancelled);
  session.editor.setExitKey(VK_ESCAPE);
}

constexpr struct Row {
  CommandRange commands;
  Command* run;
  bool keepsFocus = false;  // what it opens has it
} kCommands[] = {
    {KeyCut, cut},
    {KeyCopy, copy},
    {{KeyPaste, KeyPasteToo}, paste},
    {KeyBold, toggleBold},
    {KeyItalic, toggleItalic},
    {KeyOverline, toggleOverline},
    {KeyUnderline, toggleUnderline},
    {KeyRedo, [](InplaceSession& s, unsigned) { s.redo(); }},
    {KeyUndo, [](InplaceSession& s, unsigned) { s.undo(); }},
    {KeySelectAll, selectAll},
    {KeyFindAndReplace, [](InplaceSession& s, unsigned) { s.showFindReplaceDialog(); }, true},
    {KeyField, editField},
    {KeyColumnBreak, insertColumnBreak},
    {KeyHardSpace, insertHardSpace},
    {KeyUpperCase, toUpperCase},
    {KeyLowerCase, toLowerCase},
    {KeyFinish, [](InplaceSession& s, unsigned) { s.finishEdit(s.kFinishedWithKey, true, true); }, true},
    {KeyRemoveCharacterFormat, removeCharacterFormatting},
    {{FirstSuggestion, LastSuggestion}, replaceWord},
    {NoColumns, setNoColumns},
    {{DynamicColumns, DynamicColumnsOfOwnHeights}, setDynamicColumns},
    {{TwoColumns, SixColumns}, setStaticColumns},
    {MoreColumns, editColumns},
    {InsertColumnBreak, insertColumnBreak},
    {EditColumns, editColumns},
    {{InsertDegree, InsertDiameter}, insertSign},
    {{InsertAlmostEqual, InsertCubed}, insertSymbol},
    {InsertHardSpace, insertHardSpace},
    {ImportText, importText},
    {EditParagraphs, editParagraphs},
    {ShowCharacterMap, showCharacterMap},
    {FindAndReplace, [](InplaceSession& s, unsigned) { s.showFindReplaceDialog(); }, true},
    {UpperCase, toUpperCase},
    {LowerCase, toLowerCase},
    {ToggleAutoCaps, toggleAutoCaps},
    {{CharsetCentralEuropean, CharsetThai}, setCharset, true},
    {RemoveCharacterFormat, removeCharacterFormatting},
    {RemoveParagraphFormat, removeParagraphFormatting},
    {RemoveAllFormat, removeAllFormatting},
    {EditBackground, editBackground},
    {EditStack, editStack},
    {ToggleToolbar, toggleToolbar},
    {ToggleOptionsRow, toggleOptionsRow},
    {ToggleRuler, toggleRuler},
    {{AlignLeft, AlignDistributed}, setAlignment},
    {{AttachTopLeft, AttachBottomRight}, setAttachment},
    {{SingleSpacing, TwoAndHalfSpacing}, setLineSpacing},
    {EditSpacing, editParagraphs},
    {ClearSpacing, clearLineSpacing},
    {EditWidth, editWidth},
    {EditHeight, editHeight},
    {AddWordToDictionary, addWordToDictionary},
    {IgnoreWord, ignoreWord},
    {ToggleSpelling, toggleSpelling},
    {{EditSpellingSettings, EditDictionaries}, showSpellingOptions},
    {CombineParagraphs, combineParagraphs},
    {{NoList, ListBullets}, setListType},
    {RestartList, restartNumbering},
    {ContinueList, continueNumbering},
    {ToggleAutolist, toggleAutolist},
    {ToggleLists, toggleNumbering},
    {RestartListAtMark, restartNumbering},
    {ContinueListAtMark, continueNumbering},
    {RemoveLabel, removeLabel},
    {StopAutolists, stopAutolists},
    {RestoreLabel, restoreLabel},
    {AllowAutolists, allowAutolists},
    {SelectAll, selectAll},
    {Cut, cut},
    {Copy, copy},
    {Paste, paste},
    {{PasteWithoutCharacterFormat, PasteWithoutFormat}, pasteWithoutFormat},
    {TogglePromptSave, togglePromptSave},
    {TogglePromptTextStyle, togglePromptTextStyle},
    {{InsertField, EditField}, editField},
    {UpdateField, updateField},
    {FieldToText, fieldToText},
    {MeasurementToText, measurementToText},
    {ToggleDisplayMode, toggleDisplayMode},
    {ToggleStack, toggleStack},
    {Undo, [](InplaceSession& s, unsigned) { s.undo(); }},
    {Redo, [](InplaceSession& s, unsigned) { s.redo(); }},
    {Cancel, cancel, true},
    {ShowHelp, [](InplaceSession&, unsigned) { kxedFunHelp(L""); }},
    {{StackDiagonally, StackHorizontally}, setStackKind},
};

}  // namespace

bool InplaceSession::onCommand(unsigned id) {
  if (!model) return false;
  keyboard.catchUp();
  for (const Row& row : kCommands) {
    if (!row.commands.contains(id)) continue;
    row.run(*this, id);
    if (!row.keepsFocus) SetFocus(drawingView);
    return true;
  }
  return false;
}
