/*
 * Fills menus with spelling suggestions and word commands. addSuggestionItems() goes by the
 * character under a point, while buildSpellingMenu() goes by the start of the selection; both load
 * the suggestions before adding them, because addSuggestions() and addWordItems() work from what
 * the object has stored.
 */
#include "access/local_message.h"
#include "afx/menu.h"
#include "text/editor/command_numbers.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"
#include "text/editor/spelling.h"
#include "text/model/tolerance.h"
#include "text/view/error_words.h"

namespace {

constexpr int kFirst = 3, kMost = 17;  // of the suggestions that are offered

// Exactly under the point, not only near it.
TextEditorLocation characterUnder(const TextEditor& model, const KxGePoint3d& at) {
  for (int p = 0; p < model.paragraphCount(); ++p)
    for (int l = 0; l < model.paragraphAt(p)->lines.count(); ++l) {
      const TextEditorLine& line = *model.paragraphAt(p)->lineAt(l);
      if (at.y > line.top() + kTolerance || at.y < line.bottom() - kTolerance) continue;
      for (int i = 0; i < line.fragmentCount(); ++i) {
        const TextEditorFragment& fragment = *line.fragmentAt(i);
        // The right edge is excluded, so a point exactly between two adjoining fragments belongs
        // to the later one.
        if (at.x >= fragment.x() - kTolerance && at.x < fragment.x() + fragment.advance())
          return TextEditorLocation(model, p, l, i);
      }
    }
  return {};
}

}  // namespace

// The command number carries the index in suggestions_, so the submenu's first item has
// FirstSuggestion + 3.
void InplaceErrorWords::addSuggestions(CMenu& menu, int first, int end) const {
  for (int i = first; i < std::min(end, suggestions_.length()); ++i)
    menu.AppendMenu(MF_STRING, TextCommand::FirstSuggestion + static_cast<unsigned>(i), suggestions_[i]);
}

void InplaceErrorWords::addWordItems(CMenu& menu) const {
  if (!isWrong(current_.text)) return;
  menu.AppendMenu(canAddWords_ ? MF_STRING : MF_GRAYED, TextCommand::AddWordToDictionary,
                  messageText(33007, L"Add to Dictionary"));
  menu.AppendMenu(MF_STRING, TextCommand::IgnoreWord, messageText(33008, L"Ignore All"));
  menu.AppendMenu(MF_SEPARATOR);
}

void InplaceErrorWords::addSuggestionItems(CMenu& menu, const KxGePoint3d& at) {
  const TextEditorLocation under = characterUnder(*session.model, at);
  const SpelledWord word = spelledWordAt(under, rules());
  // spelledWordAt() also finds a word that ends just before the place. A click on the space behind
  // a word must not count, so an empty word is loaded then.
  loadSuggestions(word.start <= under && under < word.end ? word : SpelledWord());
  addSuggestions(menu, 0, kFirst);
  if (suggestions_.length() > kFirst) {
    CMenu more;
    more.CreatePopupMenu();
    addSuggestions(more, kFirst, kMost);
    // Detach() keeps the destructor of the local menu from destroying the submenu, which the
    // parent menu now owns.
    menu.AppendMenu(MF_POPUP, reinterpret_cast<std::uintptr_t>(more.Detach()),
                    messageText(33006, L"More Suggestions"));
  }
  if (!suggestions_.isEmpty()) menu.AppendMenu(MF_SEPARATOR);
  addWordItems(menu);
}

void InplaceErrorWords::buildSpellingMenu(CMenu& menu) {
  // Suggestions go straight into this menu, without a submenu.
  constexpr int kMostHere = 14;
  if (!session.editor.options.spellingDisabled) {
    loadSuggestions(spelledWordAt(std::min(session.model->anchor(), session.model->active()), rules()));
    addSuggestions(menu, 0, kMostHere);
    if (!suggestions_.isEmpty()) menu.AppendMenu(MF_SEPARATOR);
    addWordItems(menu);
  }
  // These two stay available when spelling is turned off.
  menu.AppendMenu(MF_STRING, TextCommand::EditSpellingSettings,
                  messageText(33010, L"Check Spelling Settings..."));
  menu.AppendMenu(MF_STRING, TextCommand::EditDictionaries, messageText(33011, L"Dictionaries..."));
}
