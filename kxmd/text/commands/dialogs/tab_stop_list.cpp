/*
 * Keeps the tab stops of the paragraph dialog and records the edits as changes of single
 * positions, which can be replayed on other paragraphs. stops_ holds the current state: after an
 * edit, list fills the rows from it, and showSelected copies the selected stop to the position
 * field and the type buttons. add and changeSelected take position_ as it stands, so the caller
 * has to check it first. open must run before the rest, since the controls are reached through
 * dialog_.
 */
#include "text/commands/dialogs/tab_stop_list.h"

#include <algorithm>

#include "text/commands/dialogs/paragraph_controls.h"
#include "text/model/tolerance.h"

namespace {

constexpr unsigned kFirstDecimal = 3;  // the types from there on stop at different signs
// Not in the order of the ids, where right comes before centre.
constexpr int kTypeButtons[] = {kTabLeft, kTabCentre, kTabRight, kTabDecimal};  // by type

}  // namespace

TabStopList::TabStopList(double textHeight) : position_{.id = kTabPosition, .most = 10000 * textHeight} {}

void TabStopList::open(CWnd& dialog, const TextEditorTabStops& stops) {
  dialog_ = &dialog;
  rows_.SubclassDlgItem(kTabStops, &dialog);
  rows_.InsertColumn(0, L"");
  stops_ = stops;
  showType(0);
  list(0);
}

unsigned TabStopList::chosenType() const {
  const auto button = std::find_if(std::begin(kTypeButtons), std::end(kTypeButtons),
                                   [&](int id) { return dialog_->IsDlgButtonChecked(id) == BST_CHECKED; });
  // The decimal button gives 3, to which the chosen sign is added: the third sign makes the type 3
  // + 2 = 5.
  const auto type = static_cast<unsigned>(button - std::begin(kTypeButtons));
  return type < kFirstDecimal
             ? type
             : kFirstDecimal +
                   static_cast<unsigned>(dialog_->GetDlgItem(kDecimalSign)->SendMessage(CB_GETCURSEL));
}

void TabStopList::showType(unsigned type) {
  // The reverse of chosenType: 5 checks the decimal button and selects sign 2. Types below 3 reset
  // the sign to the first.
  dialog_->CheckRadioButton(kTabLeft, kTabDecimal, kTypeButtons[std::min(type, kFirstDecimal)]);
  dialog_->GetDlgItem(kDecimalSign)
      ->SendMessage(CB_SETCURSEL, type < kFirstDecimal ? 0 : type - kFirstDecimal);
}

void TabStopList::list(int selectedRow) {
  // Deleting and inserting rows sends LVN_ITEMCHANGED, which leads to showSelected. The flag holds
  // that off while rows and stops_ don't match.
  isListing_ = true;
  rows_.DeleteAllItems();
  for (int i = 0; i < stops_.count(); ++i)
    rows_.InsertItem(i, shownLength(stops_[i].position),
                     static_cast<int>(std::min(stops_[i].type, kFirstDecimal)));
  // The row is limited to the last one. Without stops it is -1, which means all items and so does
  // nothing in an empty list.
  rows_.SetItemState(std::min(selectedRow, stops_.count() - 1), LVIS_SELECTED | LVIS_FOCUSED,
                     LVIS_SELECTED | LVIS_FOCUSED);
  isListing_ = false;
  if (stops_.count() > 0) return showSelected();
  position_.value = 0;
  position_.show(*dialog_);
  updateEnabled();
}

void TabStopList::showSelected() {
  const int row = selected();
  if (isListing_ || row < 0 || row >= stops_.count()) return;
  position_.value = stops_[row].position;
  position_.show(*dialog_);
  showType(stops_[row].type);
  updateEnabled();
}

int TabStopList::rowAt(double position) const {
  // Gives the number of stops if none is at this position.
  return static_cast<int>(std::find_if(stops_.begin(), stops_.end(),
                                       [&](const auto& stop) { return isSame(stop.position, position); }) -
                          stops_.begin());
}

void TabStopList::add() {
  stops_.add(position_.value, chosenType());
  // The row is looked up after the insertion, and the type is recorded as stops_ now holds it.
  const int row = rowAt(position_.value);
  changes_.push_back({position_.value, stops_[row].type});
  list(row);
}

void TabStopList::changeSelected() {
  const int row = selected();
  if (row < 0) return;
  const double before = stops_[row].position;
  const bool isChanged = stops_.set(row, position_.value, chosenType());
  // If set reports no change and the position differs, nothing is recorded. Moving a stop from 5
  // to 8 records that 5 is gone and then that 8 is set. For a stop that stays at 5 the removal
  // must also come first, or the replay would end without it.
  if (isChanged || isSame(before, position_.value)) {
    changes_.push_back({before, {}});
    changes_.push_back({position_.value, chosenType()});
  }
  list(isChanged ? rowAt(position_.value) : row);
}

void TabStopList::changeTypeOfSelected() {
  const int row = selected();
  if (row < 0 || !stops_.set(row, stops_[row].position, chosenType())) return;
  changes_.push_back({stops_[row].position, chosenType()});
  list(row);
}

void TabStopList::removeSelected() {
  // Without a selection the last stop is removed. In an empty list this gives -1, and nothing is
  // recorded.
  const int removed = selected() < 0 ? stops_.count() - 1 : selected();
  if (removed >= 0) changes_.push_back({stops_[removed].position, {}});
  TextEditorTabStops left;
  for (int i = 0; i < stops_.count(); ++i)
    if (i != removed) left.add(stops_[i].position, stops_[i].type);
  stops_ = left;
  // Selects the row above the removed one, or the first.
  list(std::max(removed - 1, 0));
  if (stops_.count() == 0) dialog_->GetDlgItem(kTabPosition)->SetFocus();
}

void TabStopList::updateEnabled() {
  dialog_->GetDlgItem(kDecimalSign)->EnableWindow(chosenType() >= kFirstDecimal);
  for (const int id : {kTabStops, kRemoveTab, kChangeTab})
    dialog_->GetDlgItem(id)->EnableWindow(stops_.count() > 0);
}
