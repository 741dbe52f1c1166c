#pragma once

#include <optional>

#include "kxbase/string.h"
#include "text/editor/input/caret_steps.h"
#include "win/messages.h"

class InplaceSession;
class InplaceUndoScope;
class TextEditor;

// What keys and characters do to the edited text. The handlers answer whether the key is done with.
class InplaceKeyboard {
 public:
  explicit InplaceKeyboard(InplaceSession& session) : session_(session) {}

  bool onKeyDown(int key);
  // Of the Alt key, which ends a character's code typed on the numeric pad.
  bool onKeyUp();

  // Typed text: overwrites some where the user wants that, and may make a stack of what stands before it.
  void insertText(const KxString& text, bool isSymbol = false);
  // In the place of the selection. A symbol is a code for a character that the font may lack.
  void insertTextAtCaret(const KxString& text, bool isSymbol);
  void newParagraph();
  // Makes a list of the label before the blank that was typed last.
  void autoListAfterSeparator();
  // Makes a fraction of the numbers before the character that was typed last, or before the sign or blank
  // that this one followed while it might still have belonged to them.
  void autoStack(bool isBehindPossibleEnd);

  // Lets the host draw the text as it is, without committing it; none where it has to be committed. Answers
  // whether it was drawn: that can wait while the user types on.
  std::optional<bool> quickRedraw();

  // Lays out and shows what was typed ahead, unless the message belongs to typing on.
  void catchUpBefore(const MSG& message);
  void catchUp();

  bool isOverwriting() const { return isOverwriting_; }

 private:
  // Whether the user's next key, which waits already, changes the text again.
  bool isTypedAhead() const;
  bool isOfTyping(const MSG& message) const;

  bool pressTab();
  bool pressEnter();
  bool pressEscape();
  bool pressSpace();
  bool moveToOtherText(CaretWay way, bool isAtEnd);
  void moveCharacter(CaretWay way);
  void moveLine(CaretWay way);
  void movePage(CaretWay way);
  void moveToLineEnd(CaretWay way);
  // Also the other end of the selection, unless Shift holds it.
  void moveCaret(const TextEditorLocation& to);

  void pressBackspace();
  void deleteBackwards(const TextEditorLocation& caret);
  void leaveList(int paragraph);
  bool pressDelete();
  void deleteForwards(const TextEditorLocation& caret);
  void deleteSelectedText(bool isWholeText);
  // Draws what is left after a character went.
  void finishDeletion(InplaceUndoScope& scope, bool isPlain);
  void refreshLabelAtCaret();

  bool isBehindPossibleEnd() const;
  bool completesMeasurementMark();
  void typeBlank(const wchar_t* blank);
  void insertFragment(const KxString& text, bool isSymbol);
  void goOnBehindItem(int item);
  bool isTypedAnew(int item) const;

  InplaceSession& session_;
  KxString altCodeDigits_;
  bool isOverwriting_ = false;
  bool isFieldReplaced_ = false;  // by what is being typed
  int typedItem_ = -1;            // whose mark stands on the line that is being typed
};

// A field in the selection is gone for good only when the text is committed.
bool hasSelectedField(const TextEditor& model);
