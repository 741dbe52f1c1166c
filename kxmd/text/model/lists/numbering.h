#pragma once

#include <optional>
#include <vector>

#include "text/model/lists/list_tree.h"
#include "text/model/lists/typed_label.h"
#include "text/model/paragraph_format.h"
#include "text/model/selection_offsets_guard.h"

class TextEditor;

enum class LabelCharacters { Remove, Keep };
enum class LabelNumbers { Keep, Continue };

enum class ListIndents {
  CopyOnly,       // from another paragraph of such a list, if there is one
  IndentAndHang,  // the same, and without one makes room for the label
  Hang,
  OneLevelDeeper,
  OneLevelUp
};

// Lists in the text of an editor: labels, numbers, levels and indents of its paragraphs. What doesn't apply
// to a paragraph leaves it as it is, and the selection stays at its characters. Changes need a commit.
class TextEditorNumbering {
 public:
  explicit TextEditorNumbering(TextEditor& editor) : editor_(editor), tree_(editor) {}

  // --- labels that stand in the text as typed characters
  // With labels that end at a tab only those that a list writes the same way, and no format changes.
  void detectAllLists(LabelSeparator separator);
  // Whether the paragraph is in a list now. Numbers are kept in texts that come from elsewhere.
  bool detectListAt(int paragraph, LabelNumbers numbers = LabelNumbers::Continue);
  // The item above that a typed label goes on from, -1 when it starts a list: 1 does, another number only
  // goes on from the one before it. None when it is better left as text.
  std::optional<int> itemBeforeTypedLabel(int paragraph, const ListNumberingState& label) const;

  // The place behind characters at the start of an item's text that say its label once more.
  std::optional<TextEditorLocation> repeatedLabelEnd(int paragraph) const;
  void removeRepeatedLabel(int paragraph);

  // --- items
  // Links are looked for when the paragraph has no list yet; else the state's own are taken.
  void setParagraphList(int paragraph, ListNumberingState state);
  // Behind that item, or without links when it is -1. The paragraph has no list yet.
  void putBehind(int item, int paragraph, ListNumberingState state);
  void unlinkParagraph(int paragraph, LabelCharacters label);
  // The paragraphs that a selection over several of them covers, before it is deleted.
  void unlinkSelectedParagraphs(bool isWholeText);
  // What Enter put behind the last item of a text that ends with a list.
  void removeEmptyEndOfList();
  // The labels stay as text.
  void clearAllLists();
  void linkToPreviousList(int paragraph);
  // The same where lists that may follow it are looked for from a paragraph behind it on.
  void linkToPreviousList(int paragraph, int behind);
  // Only the first of the lists goes on from what stands before them. The others stay as they were copied.
  void linkPastedLists(int first, int last);
  // Numbers what is below the paragraph and behind it on its level.
  void renumberFrom(int paragraph);
  // Every item whose number follows from another one's.
  void renumberFollowing();
  // Makes a paragraph an item of another one's list, or takes it out of its own when that has none.
  void joinListOf(int paragraph, int joining);
  // Makes the next paragraph the next item.
  bool continueListInNext(int paragraph);
  unsigned listTypeAt(int paragraph) const;
  void applyListIndents(int paragraph, ListIndents indents);

  // --- what the user asks for, on the selected paragraphs or the one at the caret
  void setListType(unsigned type);
  void restartNumbering();
  void continueNumbering();

  // --- levels
  // For Tab and Shift+Tab, on the selected paragraphs or behind the label at the caret; false elsewhere.
  bool canShiftLevelOnTab() const;
  bool shiftLevelOnTab(bool deeper);
  void demoteParagraph(int paragraph);
  void promoteParagraph(int paragraph);
  // All of the paragraph's level in its whole list, with itself.
  std::vector<int> collectLevelParagraphs(int paragraph) const;
  // Formats that change on the whole level, where they were the same as the paragraph's.
  void setIndentAcrossLevel(int paragraph, double TextEditorParagraphFormat::*indent, double value);
  void setTabStopsAcrossLevel(int paragraph, const TextEditorTabStops& tabStops);
  void setTabStopAcrossLevel(int paragraph, double position, unsigned type);
  void setLineSpacingAcrossLevel(int paragraph, const TextEditorLineSpacing& spacing);

  // --- around other edits
  // Gives a label, which has to be text again, back as it was typed, and the paragraph its format of then.
  void undoAutoList(int paragraph);
  void exchangeRememberedFormat(int paragraph);
  // Puts back what was kept of the paragraphs before and behind text that was replaced.
  void restoreStates();
  std::vector<ListNumberingState> headStates;
  std::vector<ListNumberingState> tailStates;

 private:
  // Keeps the selection, and numbers at the end what follows from changed items. Of changes within each other
  // only the outermost does, since that takes a walk through the whole text.
  class Change {
   public:
    explicit Change(TextEditorNumbering& numbering);
    ~Change();
    Change(const Change&) = delete;
    Change& operator=(const Change&) = delete;

   private:
    TextEditorNumbering& numbering_;
    std::optional<SelectionOffsetsGuard> selection_;
  };

  struct Paragraphs {
    int first;
    int last;
  };

  ListNumberingState& stateAt(int paragraph) const;
  Paragraphs chosenParagraphs() const;
  // Writes the label anew, from the paragraph's state or a new one.
  void relabel(int paragraph);
  void relabel(int paragraph, ListNumberingState state);
  void linkNewItem(int paragraph);
  bool linkToEarlierItem(int paragraph, int earlier);
  bool canBeBelow(int paragraph, int earlier) const;
  void renumber(int item);
  // Within a change, items behind the one that is being changed may still have old numbers.
  bool isStale(int item) const;
  void renumberIfStale(int item);
  void renumberStale();
  void makeNextItem(int item, int paragraph);
  void applyListTypeToParagraph(int first, int paragraph, unsigned type);
  void removeTypedLabel(const TypedLabel& label);
  void startList(int paragraph);
  void demoteBelow(int previous, int item);
  void demoteFirst(int item);
  void promoteBehind(int parent, int item);
  void promoteAlone(int item);
  void putChildrenBehind(int item);
  void putFollowingBelow(int item);
  template <typename Value>
  void changeAcrossLevel(int paragraph, Value TextEditorParagraphFormat::*member, const Value& value);

  TextEditor& editor_;
  ListTree tree_;
  bool isChanging_ = false;
  std::vector<bool> isStale_;  // while something is changing, by paragraph
  std::vector<bool> isRenumbered_;
  int lastDemoted_ = -1;  // in this change, and the item that it came to be below
  int lastDemotedBelow_ = -1;
  unsigned listType_ = kNotNumbered;  // that a change of type looks for in the items below
};
