#include "text/editor/commands/commands.h"

#include "kxcore/help.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"
#include "text/editor/spelling.h"
#include "win/keys.h"
#include "win/window.h"

// The commands of keys, menus and buttons by their numbers.

namespace {

using namespace InplaceCommands;

// The host sees it as if it had been done with the key.
void cancel(InplaceSession& session, unsigned) {
  session.leaveEdit(InplaceSession::kCancelled);
  session.editor.setExitKey(VK_ESCAPE);
}

constexpr struct Row {
  unsigned first;
  unsigned last;
  Command* run;
  bool keepsFocus = false;  // what it opens has it
} kCommands[] = {
    {60101, 60101, cut},
    {60102, 60102, copy},
    {60103, 60104, paste},
    {60105, 60105, toggleBold},
    {60106, 60106, toggleItalic},
    {60107, 60107, toggleOverline},
    {60108, 60108, toggleUnderline},
    {60109, 60109, [](InplaceSession& s, unsigned) { s.redo(); }},
    {60110, 60110, [](InplaceSession& s, unsigned) { s.undo(); }},
    {60111, 60111, selectAll},
    {60112, 60112, [](InplaceSession& s, unsigned) { s.showFindReplaceDialog(); }, true},
    {60113, 60113, editField},
    {60114, 60114, insertColumnBreak},
    {60115, 60115, insertHardSpace},
    {60116, 60116, toUpperCase},
    {60117, 60117, toLowerCase},
    {60118, 60118, [](InplaceSession& s, unsigned) { s.finishEdit(s.kFinishedWithKey, true, true); }, true},
    {60119, 60119, removeCharacterFormatting},
    {kFirstSuggestion, kLastSuggestion, replaceWord},
    {64441, 64441, setNoColumns},
    {64442, 64443, setDynamicColumns},
    {64444, 64448, setStaticColumns},
    {64449, 64449, editColumns},
    {64450, 64450, insertColumnBreak},
    {64451, 64451, editColumns},
    {64457, 64459, insertSign},
    {64461, 64477, insertSymbol},
    {64478, 64478, insertHardSpace},
    {64482, 64482, importText},
    {64488, 64488, editParagraphs},
    {64489, 64489, showCharacterMap},
    {64496, 64496, [](InplaceSession& s, unsigned) { s.showFindReplaceDialog(); }, true},
    {64498, 64498, toUpperCase},
    {64499, 64499, toLowerCase},
    {64500, 64500, toggleAutoCaps},
    {64501, 64514, setCharset, true},
    {64515, 64515, removeCharacterFormatting},
    {64516, 64516, removeParagraphFormatting},
    {64517, 64517, removeAllFormatting},
    {64518, 64518, editBackground},
    {64519, 64519, editStack},
    {64520, 64520, toggleToolbar},
    {64521, 64521, toggleOptionsRow},
    {64522, 64522, toggleRuler},
    {64523, 64527, setAlignment},
    {64528, 64536, setAttachment},
    {64537, 64540, setLineSpacing},
    {64541, 64541, editParagraphs},
    {64542, 64542, clearLineSpacing},
    {64543, 64543, editWidth},
    {64544, 64544, editHeight},
    {64545, 64545, addWordToDictionary},
    {64546, 64546, ignoreWord},
    {64547, 64547, toggleSpelling},
    {64548, 64549, showSpellingOptions},
    {64550, 64550, combineParagraphs},
    {64551, 64555, setListType},
    {64556, 64556, restartNumbering},
    {64557, 64557, continueNumbering},
    {64558, 64558, toggleAutolist},
    {64559, 64559, toggleNumbering},
    {64560, 64560, restartNumbering},
    {64561, 64561, continueNumbering},
    {64562, 64562, removeLabel},
    {64563, 64563, stopAutolists},
    {64564, 64564, restoreLabel},
    {64565, 64565, allowAutolists},
    {64575, 64575, selectAll},
    {64576, 64576, cut},
    {64577, 64577, copy},
    {64578, 64578, paste},
    {64580, 64582, pasteWithoutFormat},
    {64585, 64585, togglePromptSave},
    {64586, 64586, togglePromptTextStyle},
    {64590, 64591, editField},
    {64592, 64592, updateField},
    {64593, 64593, fieldToText},
    {64595, 64595, measurementToText},
    {64615, 64615, toggleDisplayMode},
    {64652, 64652, toggleStack},
    {64653, 64653, [](InplaceSession& s, unsigned) { s.undo(); }},
    {64654, 64654, [](InplaceSession& s, unsigned) { s.redo(); }},
    {64655, 64655, cancel, true},
    {65050, 65050, [](InplaceSession&, unsigned) { kxedFunHelp(L""); }},
    {65051, 65052, setStackKind},
};

}  // namespace

bool InplaceSession::onCommand(unsigned id) {
  if (!model) return false;
  for (const Row& row : kCommands) {
    if (id < row.first || id > row.last) continue;
    row.run(*this, id);
    if (!row.keepsFocus) SetFocus(drawingView);
    return true;
  }
  return false;
}
