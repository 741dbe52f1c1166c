#pragma once

#include <functional>
#include <memory>

#include "dialogs/tip.h"
#include "text/editor/dimension_text.h"
#include "text/editor/display.h"
#include "text/editor/format_copy.h"
#include "text/editor/input/keyboard.h"
#include "text/editor/input/mouse.h"
#include "text/editor/observers.h"
#include "text/editor/undo_stack.h"
#include "text/model/inplace_text_editor.h"
#include "text/model/lists/numbering.h"
#include "text/model/text_editor.h"
#include "win/types.h"

class CFindReplaceDlg;
class CPasteWnd;
class IKstxDrawingSurface;
class InplaceFindReplace;
class InplaceInputSession;
class InplacePanel;
class InplaceTextLines;
class InplaceTransient;
class KxEdInplaceTextEditor;

// The user's own time between two blinks comes back at the end.
class CaretBlinkTime {
 public:
  CaretBlinkTime();
  ~CaretBlinkTime();
  CaretBlinkTime(const CaretBlinkTime&) = delete;
  CaretBlinkTime& operator=(const CaretBlinkTime&) = delete;

 private:
  const UINT before_;
};

// Gives a dialog of the editor all input for as long as it is open.
class InplaceDialogScope {
 public:
  explicit InplaceDialogScope(InplaceSession& session);
  ~InplaceDialogScope();
  InplaceDialogScope(const InplaceDialogScope&) = delete;
  InplaceDialogScope& operator=(const InplaceDialogScope&) = delete;

 private:
  InplaceSession& session_;
};

// One edit of a text, from its start until the text is written back. Everything that the edit needs lives in
// it, and goes with it on every way out.
class InplaceSession final : public InplaceTextEditor {
 public:
  enum Kind { Multiline, SingleLine, Dimension };
  // How an edit was ended, for whoever began it.
  enum Exit : unsigned {
    kDone = 0,
    kNotPasted = 1,
    kCancelled = 1,
    kFinishedWithKey = 2,
    kClickedOutside = 3,
    kEndedWithEnter = 4,
    kLeftWithEscape = 5,
    kNothingLeft = 6
  };
  // Typing states: what the last character did.
  static constexpr int kMadeAutoList = 2;          // a blank that ended a label
  static constexpr int kMayHaveEndedFraction = 3;  // a comma or a blank behind it

  InplaceSession(KxEdInplaceTextEditor& controller, Kind sessionKind);
  ~InplaceSession();
  InplaceSession(const InplaceSession&) = delete;
  InplaceSession& operator=(const InplaceSession&) = delete;

  // --- what the text model asks and tells
  bool isMultilineKind() override { return kind != SingleLine; }
  bool isSingleLineKind() override { return kind == SingleLine; }
  bool isTableCellMode() override { return isTableCell; }
  bool isNumberingDisabled() override;
  void refreshAfterChange(bool syncAttributes) override;
  void layoutBeforeCommit() override;
  void expandDimensionText(KxString& contents, KxArray<KxDbField*>& fields, bool cutAtX) override;
  void snapshotListStates() override;
  void afterLayoutPass() override;
  void updateBackground(KxGiWorldDraw* draw, KxGiContext* context) override;
  void redraw(bool showCaret) override;
  void finishEdit(unsigned exitCode, bool commit, bool respectOpenWindows) override;
  bool consumePendingKey() override;
  void unlinkParagraphs(int first, int last) override;
  unsigned exitCode() override;

  // --- undo
  std::unique_ptr<InplaceSnapshot> takeSnapshot();
  void restoreSnapshot(const InplaceSnapshot& snapshot);
  void undo();
  void redo();

  // --- input
  // Gives the user what was set up; from then on changes are seen.
  void show();
  // Until the user has left the edit.
  void runInput();
  // Runs one of the editor's commands; false for one that it doesn't have.
  bool onCommand(unsigned id);
  // Whether a message to the window may be for the text.
  bool takesInputOf(HWND window) const;
  void setActive(bool active);
  // Of a table; the user can go on to another one.
  bool isInTable() const;
  // Also columns and lists.
  bool hasParagraphFormats() const { return kind == Multiline && !isTableCell; }

  // --- the end
  // Asks the user what to do with his changes where he wants to be asked.
  void leaveEdit(Exit exit);
  // Keeps what was typed into a cell of a table. False when the user has to stay there.
  bool finishCell();
  void endInputSession();
  // An open composition and whatever the mouse is doing.
  void endPendingInput();

  // Made when it is needed first.
  CPasteWnd& pasteWindow();
  void showFindReplaceDialog();

  void updateStackControl();
  void updateAutoNumberControl();
  void hideAutoNumberControl();
  void notifyObservers(unsigned changes) const { observers.update(changes); }
  bool isWholeTextSelected() const;
  bool isPartialParagraphSelection() const;
  // For the text as it is now: it can be made annotative, and back.
  void updateAnnotationFactor();
  // Since the edit began.
  bool hasChanges() const;

  KxEdInplaceTextEditor& editor;
  const Kind kind;
  bool isTableCell = false;
  bool updateSuspended = true;  // while the edit is set up, and while a change is made of several
  bool modified = false;        // the text is to be written back
  unsigned textOptions = 0;     // of single-line text
  int openDialogs = 0;          // of the editor; they get all input
  HWND findWindow = nullptr;
  HWND claimedKeyWindow = nullptr;  // the character of the key that was pressed last is for this window
  bool caretFollowPending = false;
  std::optional<double> objectScale;                // of the drawing's text, when it had one
  double annotationFactor = 1;                      // from heights on paper to those in the drawing
  std::optional<InplaceFormatSource> formatSource;  // while a format is copied
  InplaceDimensionText dimensionText;               // of a dimension

  const CaretBlinkTime blinkTime;
  const HWND drawingView;
  InplaceDisplay display{*this};
  std::unique_ptr<TextEditor> model;
  std::unique_ptr<TextEditorNumbering> numbering;  // where lists are possible
  std::unique_ptr<InplaceUndoStack> undoStack;
  ContentsKeeper keptContents;              // by the steps of that
  std::unique_ptr<InplaceTextLines> lines;  // of single-line text
  std::unique_ptr<InplaceFindReplace> findReplace;
  InplaceKeyboard keyboard{*this};
  InplaceMouse mouse{*this};
  InplaceObservers observers;
  InplaceTipCtrl tip;
  std::unique_ptr<InplacePanel> panel;          // none for single-line text
  std::unique_ptr<InplaceTransient> transient;  // what is drawn; none while the edit is set up
  std::unique_ptr<InplaceInputSession> inputSession;
  std::function<void(KxArray<KxDbEntity*>& newTexts)> writeTyped;  // for a copy, while the edit goes on

 private:
  void openPanel();
  bool askToSaveChanges();
  void leaveLines(Exit exit);

  std::unique_ptr<CPasteWnd> pasteWindow_;
  std::unique_ptr<CFindReplaceDlg> findDialog_;
};
