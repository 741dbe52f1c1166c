#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "text/editor/kept_contents.h"
#include "text/model/lists/list_numbering_state.h"
#include "text/model/text_editor.h"

class InplaceSession;

// What an entry undoes.
enum class InplaceUndo {
  Redo = 0,  // goes back to the state in which undo was called
  Typing = 1,
  Style = 2,
  Font = 12,
  Height = 13,
  Color = 14,
  Shape = 15,
  Backspace = 19,
  Delete = 20,
  Paste = 21,
  Cut = 22,
  Stack = 23,
  Field = 28,
  Symbol = 29,
  AutoStack = 31,
  TextStyle = 38,
  Alignment = 39,
  Case = 40,
  InputMethod = 41,
  Combine = 42,
  Replace = 47,
  LineSpacing = 48,
  FirstIndent = 49,
  ParagraphIndent = 50,
  RightIndent = 51,
  TabStop = 52,
  TextWidth = 53,
  TextHeight = 54,
  Background = 56,
  Drop = 60,
  List = 61,
  Columns = 63,
  Annotative = 64,
  FormatCopy = 68,
  DeleteWord = 69,
  TakeBackAutoList = 70
};

// The whole state of an edit.
struct InplaceSnapshot {
  struct Lists {
    std::vector<ListNumberingState> states;  // of all paragraphs
    bool autolistDisabled;
    bool numberingDisabled;
  };

  std::unique_ptr<KxDbMText> look;  // all but the contents
  KeptContents contents;
  int anchorOffset = 0;
  int activeOffset = 0;
  TextEditorCharAttributes insertionAttributes;
  std::optional<Lists> lists;  // when the edit has them
  int typingState = 0;
  int valuePosition = -1;  // in a dimension's text
  int linePosition = -1;
};

// The steps of one edit, for Undo and Redo in it. Typing on, and deleting on, stays one step.
class InplaceUndoStack {
 public:
  explicit InplaceUndoStack(InplaceSession& session) : session_(session) {}

  // To be called before each change.
  void push(InplaceUndo action);
  // For a further step of the change that was announced last. Both are made in one go: the step begins with
  // what the other makes of the state before the change.
  void pushFurther(InplaceUndo action, std::function<void()> stepsBefore);
  // The caret has been moved: what is typed or deleted from now on is a step of its own.
  void endRun() { isRunEnded_ = true; }
  // The change that was announced last didn't come about.
  void takeBack();
  // False when there is nothing to undo or redo.
  bool undo();
  bool redo();
  bool hasEntries() const { return !entries_.empty(); }
  bool canUndo() const { return index_ > 0; }
  bool canRedo() const { return entries_.size() > index_ + 1; }
  // Goes back to the state before the last but one step and keeps both.
  bool restoreLastButOne();

 private:
  struct Entry {
    InplaceUndo action;
    std::shared_ptr<const InplaceSnapshot> before;
    std::function<void()> stepsSince;  // none where that is all
  };

  void goBackTo(const Entry& entry);

  InplaceSession& session_;
  std::vector<Entry> entries_;
  std::size_t index_ = 0;       // how many are done; one behind them is the state to redo to
  std::vector<Entry> dropped_;  // by the last push
  bool isRunEnded_ = false;
};
