#pragma once

#include <map>
#include <optional>
#include <set>
#include <vector>

#include "text/model/lists/list_origins.h"
#include "text/model/lists/typed_label.h"
#include "text/model/paragraph_format.h"
#include "text/model/selection_offsets_guard.h"

class TextEditor;

enum class LabelCharacters { Remove, Keep };

enum class ListIndents {
  CopyOnly,       // from another paragraph of such a list, if there is one
  IndentAndHang,  // the same, and without one makes room for the label
  Hang,
  OneLevelDeeper,
  OneLevelUp
};

// The numbers that the lists of a text begin with. They keep them whatever comes to stand first in them.
class ListBeginnings {
 public:
  explicit ListBeginnings(const TextEditor& editor);
  void giveTo(ListNumberingState& first) const;

 private:
  struct Numbers {
    int depth;
    std::array<unsigned, ListNumberingState::kMaxDepth> counters;
  };
  std::map<int, Numbers> lists_;
};

// Lists in the text of an editor: labels, numbers, levels and indents of its paragraphs. An item only knows
// its list and its level there; its number follows from the item before it. What doesn't apply to a paragraph
// leaves it as it is, and the selection stays at its characters. Changes need a commit.
class TextEditorNumbering {
 public:
  explicit TextEditorNumbering(TextEditor& editor) : editor_(editor) {}

  // --- labels that stand in the text as typed characters
  // With labels that end at a tab only those that a list writes the same way, and no format changes.
  void detectAllLists(LabelSeparator separator);
  // Whether the paragraph is in a list now.
  bool detectListAt(int paragraph);
  // The item above that a typed label goes on from, -1 when it starts a list: a label does whose levels are
  // all 1, another one only goes on from the one before it. None when it is better left as text, such as a
  // date. Signs that belong to text are marks in a list that has them, as "--" is below "-".
  std::optional<int> itemBeforeTypedLabel(int paragraph, const TypedLabel& label) const;

  // --- text that was put in: its paragraphs, and behind them the rest of the one that it came to

  // Puts each item in the nearest list whose next number its label says, else below the nearest item whose
  // label it begins with, else in a list of its own. Answers that of the first item. Lists of the text up to
  // a known paragraph count as well.
  int findLists(int first, int end, int known = 0);
  struct CopiedLists {
    bool goesOn(int list) const { return list == firstList && !haveHeading; }
    bool cameFrom(int list, int item) const { return origins.listOf(item - begin) == list; }
    int begin;
    int end;        // the paragraph with the rest
    int firstList;  // the others come behind it
    bool haveHeading;
    const ListOrigins& origins;
  };
  // For what was cut from there just now: nothing is left to be joined.
  void putBackIntoLists(CopiedLists& copied);
  // Joins lists that are written alike, where no item stands between that ends them: the first copied one
  // goes on in that around it, also behind plain text, and others where one of the two has lost its
  // beginning. One that has lost its own and finds none begins anew among other items. The rest keep their
  // numbers.
  void joinCopiedLists(const CopiedLists& copied, const ListBeginnings& begun);
  // Whether there is other text before it in its first paragraph, and behind it in its last one.
  struct TextAround {
    bool isBefore;
    bool isBehind;
  };
  // The same for labels that are text as yet; false when there are none.
  bool makeTypedLists(int first, int last, const TextAround& around);

  // --- items
  // Behind that item, or as the first of a list when it is -1.
  void putBehind(int item, int paragraph, ListNumberingState state);
  void unlinkParagraph(int paragraph, LabelCharacters label);
  // Without their labels; the rest is numbered once.
  void unlinkParagraphs(int first, int last);
  // The paragraphs that a selection over several of them covers, before it is deleted.
  void unlinkSelectedParagraphs(bool isWholeText);
  // What was divided off the last item of a text that ends with a list, by Enter or pasting, and nobody
  // filled.
  void removeEmptyEndOfList();
  // The labels stay as text.
  void clearAllLists();
  // The first item of a list goes on from an earlier one, with all that follows it.
  void linkToPreviousList(int paragraph);
  // Makes a paragraph an item of another one's list, or takes it out of its own when that has none.
  void joinListOf(int paragraph, int joining);
  // Makes the next paragraph the next item.
  bool continueListInNext(int paragraph);
  unsigned listTypeAt(int paragraph) const;
  void applyListIndents(int paragraph, ListIndents indents);
  // For a new item that goes on from another one, or with -1 only stands below the one right above.
  void indentBelow(int item, int paragraph);

  // --- what the user asks for, on the selected paragraphs or the one at the caret
  struct Paragraphs {
    int first;
    int last;
  };
  // Without the one that only the end of the selection touches.
  Paragraphs chosenParagraphs() const;
  void setListType(unsigned type);
  void restartNumbering();
  void continueNumbering();

  // --- levels
  // For Tab and Shift+Tab, on the selected paragraphs or behind the label at the caret; false elsewhere.
  bool canShiftLevelOnTab() const;
  bool shiftLevelOnTab(bool deeper);
  void demoteParagraph(int paragraph);
  void promoteParagraph(int paragraph);
  // All of the paragraph's level in its list, with itself.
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
  // Keeps the selection, and at the end numbers the lists that were changed. Of changes within each other
  // only the outermost does.
  class Change {
   public:
    explicit Change(TextEditorNumbering& numbering);
    Change(TextEditorNumbering& numbering, const ListBeginnings& begun);
    ~Change();
    Change(const Change&) = delete;
    Change& operator=(const Change&) = delete;

   private:
    void begin(const ListBeginnings& begun);

    TextEditorNumbering& numbering_;
    std::optional<SelectionOffsetsGuard> selection_;
  };

  ListNumberingState& stateAt(int paragraph) const;
  bool isItem(int paragraph) const;
  // In the same list, or in any; -1 for none.
  int itemBefore(int item) const;
  int itemBehind(int item) const;
  int anyItemBefore(int paragraph) const;
  // No other text has one with its number, nor has this one had it.
  static int newList();
  using Fit = bool (ListNumberingState::*)(const ListNumberingState&) const;
  // Of the items before a paragraph, the nearest in whose list it fits.
  int fittingItemBefore(int paragraph, const ListNumberingState& state, Fit fits) const;
  class OpenLists;

  void relabel(int paragraph);
  void renumberChanged();
  void setState(int paragraph, const ListNumberingState& state);
  void moveList(int from, int to);
  // The item and all that is below and behind it on its level.
  void beginListAt(int item);
  bool isBlank(int paragraph) const;
  void makeItem(int paragraph, const Paragraphs& chosen, unsigned type);
  void changeItemType(int paragraph, const Paragraphs& chosen, unsigned type);
  // Of the labels in a list from its first item on.
  void removeOutermostLevel(int first);
  // Above or below, with nothing but blank lines between them; -1 for none.
  int itemRightAbove(int paragraph) const;
  int itemRightBelow(int paragraph, const Paragraphs& chosen, unsigned type) const;
  void removeTypedLabel(const TypedLabel& label);
  bool beginsItem(int paragraph, const TypedLabel& label, bool mayGoOn) const;
  // Answers which paragraphs are items now.
  std::vector<int> makeTypedItems(int first, int last, bool isInList);
  void startList(int paragraph);
  template <typename Value>
  void changeAcrossLevel(int paragraph, Value TextEditorParagraphFormat::*member, const Value& value);

  TextEditor& editor_;
  std::optional<ListBeginnings> begun_;  // while something is changing
  std::set<int> changedLists_;
};
