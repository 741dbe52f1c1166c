#pragma once

#include <memory>
#include <optional>

#include "text/model/location.h"
#include "win/types.h"

class InplaceDrag;
class InplaceSession;
struct KxGePoint3d;

// What the mouse does to the edited text, its ruler and its frame. Positions are pixels of the drawing view;
// the handlers answer whether the message is done with.
class InplaceMouse {
 public:
  explicit InplaceMouse(InplaceSession& session);
  ~InplaceMouse();

  bool onLButtonDown(int x, int y, bool tripleClick);
  bool onLButtonUp(int x, int y);
  bool onLButtonDblClk(int x, int y);
  bool onMouseMove(int x, int y);
  bool onRButtonDown(int x, int y);
  void setCursorShape();
  // Ends a drag or a click of which the release won't come.
  void endMouseOperation();
  // Moves or copies the selected text. False where it can't go.
  bool dropSelection(const TextEditorLocation& at, bool copies);

 private:
  enum class State { Idle, Selecting, MovingText, Dragging };

  // --- presses
  void press(int x, int y, bool tripleClick);
  void pressInText(const KxGePoint3d& at, bool tripleClick);
  void pressOutside(int x, int y);
  void selectParagraph();
  void begin(State state);
  void begin(std::unique_ptr<InplaceDrag> drag);

  // --- moves
  void extendSelection(const KxGePoint3d& at);
  void showDropPoint(const KxGePoint3d& at);

  void dropText(const KxGePoint3d& at);
  unsigned cursorAt(const KxGePoint3d& at) const;
  bool isInSelection(const TextEditorLocation& place) const;
  std::optional<TextEditorLocation> placeAt(const KxGePoint3d& at) const;

  InplaceSession& session_;
  State state_ = State::Idle;
  bool unitPressed_ = false;  // the press selected a field or a stack, which stays selected
  std::optional<POINT> lastMove_;
  std::unique_ptr<InplaceDrag> drag_;
};
