/*
 * Turns the tree selection into purge calls and repeats them, since erasing one object can free
 * others that only it used. OnPurge() works on the selected categories and objects, and hands over
 * to OnPurgeAll() when the root is selected. Both then purge orphaned DGN data if that option is
 * on and the user hasn't cancelled, and afterwards rebuild the trees and update the controls.
 */
#include <algorithm>

#include "afx/wait_cursor.h"
#include "maintenance/purge/purge_dialog.h"
#include "maintenance/purge/purge_dialog_ids.h"
#include "maintenance/purge/purge_orphans.h"

// What a selected category holds goes with it, and an empty one is passed over.
std::vector<KstxPurgeDlg::Choice> KstxPurgeDlg::choices() const {
  const HTREEITEM root = purgeableTree_.GetRootItem();
  const std::vector<HTREEITEM> selected = purgeableTree_.selectedItems();
  std::vector<Choice> chosen;
  for (const HTREEITEM item : selected) {
    const HTREEITEM parent = purgeableTree_.GetParentItem(item);
    const bool isWhole = parent == root;
    // An object under a selected category is left out, since that category's * covers it already.
    if (isWhole ? !purgeableTree_.ItemHasChildren(item)
                : (purgeableTree_.GetItemState(parent, TVIS_SELECTED) & TVIS_SELECTED) != 0)
      continue;
    // An object's name is later matched exactly, so one called A-1 is not read as a pattern.
    Choice choice{{}, isWhole ? KxString(L"*") : KxString(purgeableTree_.GetItemText(item)), isWhole};
    purgeCategoryKeyword(static_cast<std::uint32_t>(purgeableTree_.GetItemData(isWhole ? item : parent)),
                         choice.keyword);
    chosen.push_back(choice);
  }
  return chosen;
}

bool KstxPurgeDlg::purgeChoices(const std::vector<Choice>& chosen) {
  constexpr int kMostPasses = 20;
  bool confirm = confirm_;
  KxArray<KxDbObjectId> skipped;
  if (emptyObjects_) {
    KxArray<KxDbObjectId> ownSkipped;
    engine_->purge({}, {}, confirm, false, true, ownSkipped, nullptr, 0);
  }
  // With nothing chosen this still counts as not cancelled, so the orphaned data can follow.
  if (chosen.empty()) return true;
  for (int pass = 0; pass < kMostPasses && !engine_->purgeable.empty(); ++pass) {
    const int before = engine_->erasedCount;
    for (const Choice& choice : chosen)
      if (!engine_->purge(choice.keyword, choice.name, confirm, false, false, skipped, nullptr, 0,
                          !choice.isWhole))
        return false;
    // A pass that erased nothing would only repeat itself, so it ends the loop. If all blocks are
    // chosen and block A held block B, pass 0 erases A, collectOthers() then lists B, and pass 1
    // erases it.
    if (engine_->erasedCount == before || !engine_->collectOthers(skipped)) break;
  }
  return true;
}

bool KstxPurgeDlg::purgeEverything() {
  constexpr int kMostPasses = 100;
  bool confirm = confirm_;
  KxArray<KxDbObjectId> skipped;
  for (int pass = 0; pass < kMostPasses && !engine_->purgeable.empty(); ++pass) {
    const int before = engine_->erasedCount;
    if (!engine_->purge(L"All", L"*", confirm, false, emptyObjects_, skipped, nullptr, 0)) return false;
    // Without nested_ one pass is all; what it freed stays for the next purge.
    if (!nested_ || engine_->erasedCount == before || !engine_->collectOthers(skipped)) break;
  }
  return true;
}

void KstxPurgeDlg::OnPurge() {
  const HTREEITEM root = purgeableTree_.GetRootItem();
  if (purgeableTree_.GetItemState(root, TVIS_SELECTED)) return OnPurgeAll();
  const CWaitCursor wait;
  if (purgeChoices(choices()) && orphaned_) purgeOrphanedDgnData(*engine_, true);
  refresh();
  updateControls();
  focusFirstEnabled({kPurgeButton, kPurgeAllButton, kCloseButton});
}

void KstxPurgeDlg::OnPurgeAll() {
  const CWaitCursor wait;
  if (purgeEverything() && orphaned_) purgeOrphanedDgnData(*engine_, true);
  refresh();
  updateControls();
  focusFirstEnabled({kPurgeAllButton, kPurgeButton, kCloseButton});
}
