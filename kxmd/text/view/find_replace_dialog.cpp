/*
 * Passes what the user types and ticks to the session's find and replace object, which does the
 * searching. The handlers first call takeTexts, which stores both texts and resets the running
 * search if one of them differs from last time. The stored texts are shared by all dialogs of this
 * class, and open fills the boxes from them. Closing only hides the window.
 */
#include "text/view/find_replace_dialog.h"

#include "access/resource_scope.h"
#include "dialogs/control_text.h"
#include "kxcore/main_frame.h"
#include "text/editor/find_replace.h"
#include "text/editor/session.h"
#include "text/model/search_pattern.h"
#include "text/model/selection_walk.h"

namespace {

constexpr UINT kTemplate = 40250;
constexpr int kFindBox = 40251, kReplaceBox = 40252, kFindNext = 40258, kReplace = 40259, kReplaceAll = 40260;

constexpr struct {
  int box;
  unsigned option;
} kOptions[] = {{40253, kSearchMatchCase},
                {40254, kSearchWholeWord},
                {40257, kSearchIgnoreWidth},
                {40255, kSearchWildcards}};
// The box for diacritics isn't in the table above, so its tick never reaches the search as an
// option.
constexpr int kWholeWord = 40254, kWildcards = 40255, kDiacritics = 40256;

KxString lastFind, lastReplacement;  // of all edits

// Empty when there is something that nobody can type.
KxString selectedText(const TextEditor& model) {
  std::wstring text;
  for (const TextEditorLocation& at : selectedPlaces(model, ListLabels::Skip))
    text += fragmentPlainText(at.getFragment(), true).view();
  // One such character spoils the whole selection: "ab", a line end and "cd" give an empty text,
  // not "ab". open then keeps the text that was looked for last.
  return text.find_first_of(L"\uFFFF\n") == text.npos ? text : KxString();
}

}  // namespace

BEGIN_MESSAGE_MAP(CFindReplaceDlg, CKxUiDialog)
ON_BN_CLICKED(kFindNext, &CFindReplaceDlg::OnFindNext)
ON_BN_CLICKED(kReplace, &CFindReplaceDlg::OnReplace)
ON_BN_CLICKED(kReplaceAll, &CFindReplaceDlg::OnReplaceAll)
ON_BN_CLICKED(kWildcards, &CFindReplaceDlg::OnWildcards)
ON_EN_CHANGE(kFindBox, &CFindReplaceDlg::OnFindTextChanged)
END_MESSAGE_MAP()

CFindReplaceDlg::CFindReplaceDlg(InplaceSession& session) : session_(session) {
  const ResourceModuleScope resources;
  Create(kTemplate, kxedGetKstxFrame());
  // They are always told apart.
  CheckDlgButton(kDiacritics, BST_CHECKED);
  GetDlgItem(kDiacritics)->EnableWindow(FALSE);
}

void CFindReplaceDlg::open() {
  if (const KxString selected = selectedText(*session_.model); !selected.isEmpty()) lastFind = selected;
  SetDlgItemText(kFindBox, lastFind);
  SetDlgItemText(kReplaceBox, lastReplacement);
  OnFindTextChanged();
  ShowWindow(SW_SHOW);
  GetDlgItem(kFindBox)->SetFocus();
}

unsigned CFindReplaceDlg::options() const {
  unsigned chosen = 0;
  for (const auto& known : kOptions)
    if (IsDlgButtonChecked(known.box)) chosen |= known.option;
  return chosen;
}

// An empty search text turns off all three buttons. takeTexts answers false for it as well, so a
// handler that is called all the same does nothing.
void CFindReplaceDlg::OnFindTextChanged() {
  for (const int button : {kFindNext, kReplace, kReplaceAll})
    GetDlgItem(button)->EnableWindow(!controlText(*this, kFindBox).isEmpty());
}

void CFindReplaceDlg::OnWildcards() {
  const bool isOn = IsDlgButtonChecked(kWildcards);
  // The tick has to go too, because options() reads ticks and doesn't ask whether a box is
  // enabled. Turning wildcards off enables the box again but doesn't bring the tick back.
  if (isOn) CheckDlgButton(kWholeWord, BST_UNCHECKED);
  GetDlgItem(kWholeWord)->EnableWindow(!isOn);
}

bool CFindReplaceDlg::takeTexts(bool withReplacement) {
  const KxString find = controlText(*this, kFindBox);
  // Find Next leaves the replacement box unread. The old replacement then equals itself, so a new
  // one that is half typed doesn't reset the search.
  const KxString replacement = withReplacement ? controlText(*this, kReplaceBox) : lastReplacement;
  // Must compare before the texts are stored below. Going from "ab" to "abc" begins anew; pressing
  // the button again with the same texts goes on from the last find. Changed ticks alone don't
  // reset anything here.
  if (!(find == lastFind) || !(replacement == lastReplacement)) session_.findReplace->reset();
  lastFind = find;
  lastReplacement = replacement;
  return !find.isEmpty();
}

void CFindReplaceDlg::OnFindNext() {
  if (!takeTexts(false)) return;
  session_.findReplace->findNext(options(), lastFind);
  // findNext ends the search when it has nothing more to show, and the user is told only then.
  if (!session_.findReplace->isSearching()) session_.findReplace->tellOfEnd();
}
void CFindReplaceDlg::OnReplace() {
  if (takeTexts(true)) session_.findReplace->replaceCurrent(options(), lastFind, lastReplacement);
}
void CFindReplaceDlg::OnReplaceAll() {
  if (takeTexts(true)) session_.findReplace->replaceAll(options(), lastFind, lastReplacement);
}

// Replaces the base class's handler, which would end the dialog. The window and its ticks stay for
// the next open. The focus goes back to the drawing only if that window can take input.
void CFindReplaceDlg::OnCancel() {
  ShowWindow(SW_HIDE);
  if (::IsWindowEnabled(session_.drawingView)) ::SetFocus(session_.drawingView);
}
