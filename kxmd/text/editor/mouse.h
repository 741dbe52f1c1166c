#pragma once

class InplaceSession;

// What the mouse does to the edited text, its ruler and its frame. Positions are pixels of the drawing view;
// the handlers answer whether the message is done with.
class InplaceMouse {
 public:
  explicit InplaceMouse(InplaceSession& session) : session_(session) {}

  bool onLButtonDown(int x, int y, bool tripleClick);
  bool onLButtonUp(int x, int y);
  bool onLButtonDblClk(int x, int y);
  bool onMouseMove(int x, int y);
  bool onRButtonDown(int x, int y);
  void setCursorShape();
  // Ends a drag or a click of which the release won't come.
  void endMouseOperation();

 private:
  InplaceSession& session_;
};
