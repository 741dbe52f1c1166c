#include "text/model/lists/numbering.h"
#include "text/model/text_editor.h"

// Copied lists that come to stand among others.

// The lists that go on where the text has been read to, the innermost at the end: an item ends those below
// it.
class TextEditorNumbering::OpenLists {
 public:
  OpenLists(TextEditorNumbering& numbering, const CopiedLists& copied)
      : numbering_(numbering), copied_(copied) {
    findLastingLists();
  }

  void read(int paragraph) {
    if (!numbering_.isItem(paragraph))
      passText(paragraph);
    else if (isCopied(listAt(paragraph)))
      readCopied(paragraph);
    else
      readOther(paragraph);
  }

 private:
  struct Open {
    int list;
    int item;  // the first that was read
    bool isBeside = true;
  };

  int& listAt(int item) const { return numbering_.stateAt(item).list; }
  bool isCopied(int list) const { return list >= copied_.firstList; }
  // Marks don't tell which of them was the first.
  bool isWhole(int item) const {
    return numbering_.stateAt(item).isFirst() && numbering_.stateAt(item).type() != kBullet;
  }
  bool areAlike(int item, int other) const {
    return numbering_.stateAt(item).isWrittenLike(numbering_.stateAt(other));
  }

  // Steps may be numbered throughout, with remarks between them that have marks of their own.
  void findLastingLists() {
    std::set<int> known;
    for (int i = 0; i < numbering_.editor_.paragraphCount(); ++i) {
      if (!numbering_.isItem(i) || isCopied(listAt(i)) || goOn(listAt(i))) continue;
      open_.push_back({listAt(i), i});
      if (!known.insert(listAt(i)).second && numbering_.listTypeAt(i) != kBullet) lasting_.insert(listAt(i));
    }
    open_.clear();
  }

  // A new list may stand above another one, with a blank line between them. Clauses of an older one have
  // lines of their own.
  void passText(int paragraph) {
    const bool isCopiedText = paragraph >= copied_.begin && paragraph < copied_.end;
    for (Open& open : open_)
      if (isCopied(open.list) ? isWhole(open.item) || !(isCopiedText || numbering_.isBlank(paragraph))
                              : !numbering_.isBlank(paragraph))
        open.isBeside = false;
  }

  bool goOn(int list) {
    const auto own = std::find_if(open_.begin(), open_.end(), [&](const Open& o) { return o.list == list; });
    if (own == open_.end()) return false;
    own->isBeside = true;
    open_.erase(
        std::remove_if(own + 1, open_.end(), [&](const Open& open) { return !lasting_.contains(open.list); }),
        open_.end());
    return true;
  }

  void readCopied(int item) {
    const int list = listAt(item);
    if (goOn(list)) return;
    if (copied_.goesOn(list) || !isWhole(item)) {
      const auto above = std::find_if(open_.rbegin(), open_.rend(), [&](const Open& open) {
        return !isCopied(open.list) && areAlike(item, open.item) &&
               (open.isBeside || copied_.goesOn(list) || copied_.cameFrom(open.list, item));
      });
      if (above != open_.rend()) {
        numbering_.moveList(list, above->list);
        goOn(above->list);
        return;
      }
      if (!isWhole(item) && standsAmongOthers()) {
        numbering_.moveList(list, numbering_.newList());
        numbering_.stateAt(item).restart();
      }
    }
    open_.push_back({listAt(item), item});
  }

  bool standsAmongOthers() const {
    return std::any_of(open_.begin(), open_.end(),
                       [&](const Open& open) { return !isCopied(open.list) && open.isBeside; });
  }

  bool isBeside(const Open& above, int item) const {
    const bool isNext = item == copied_.end && copied_.goesOn(above.list);
    return above.isBeside || (isNext && copied_.cameFrom(listAt(item), above.item));
  }

  // Sub-clauses that come to stand above their clause aren't the beginning of those below it.
  bool isBelowOther(int item, const Open& above) const {
    return std::any_of(open_.begin(), open_.end(), [&](const Open& open) {
      return open.item >= copied_.end && open.item > above.item &&
             copied_.origins.beganBefore(open.list, listAt(item));
    });
  }

  // Behind the copy, a list may go on that has lost its beginning to it.
  void readOther(int item) {
    const int list = listAt(item);
    if (item >= copied_.end) {
      const auto above = std::find_if(open_.rbegin(), open_.rend(), [&](const Open& open) {
        return open.list == list || areAlike(item, open.item);
      });
      if (above != open_.rend() && isCopied(above->list) && isBeside(*above, item) &&
          (!isWhole(above->item) || numbering_.itemBefore(item) < 0) && !isBelowOther(item, *above)) {
        numbering_.moveList(above->list, list);
        above->list = list;
      }
    }
    if (!goOn(list)) open_.push_back({list, item});
  }

  TextEditorNumbering& numbering_;
  const CopiedLists copied_;
  std::vector<Open> open_;
  std::set<int> lasting_;  // that go on behind items of those around them
};

void TextEditorNumbering::putBackIntoLists(CopiedLists& copied) {
  for (int i = copied.begin; i < copied.end; ++i)
    if (const int list = copied.origins.listOf(i - copied.begin); isItem(i) && list >= 0)
      stateAt(i).list = list;
  copied.firstList = ListNumberingState::kNoList;
}

void TextEditorNumbering::joinCopiedLists(const CopiedLists& copied, const ListBeginnings& begun) {
  const Change change(*this, begun);
  if (copied.firstList != ListNumberingState::kNoList) {
    const int last = anyItemBefore(copied.end);
    if (last >= copied.begin && copied.goesOn(stateAt(last).list) &&
        stateAt(last).isWrittenLike(stateAt(copied.end)))
      moveList(copied.firstList, stateAt(copied.end).list);
    OpenLists open(*this, copied);
    for (int i = 0; i < editor_.paragraphCount(); ++i) open.read(i);
  }
  for (int i = copied.begin; i <= copied.end; ++i) {
    if (!isItem(i)) continue;
    changedLists_.insert(stateAt(i).list);
    relabel(i);
  }
}
