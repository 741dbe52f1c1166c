#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "kxcore/drag_manager.h"

struct Step;

// A view has one for as long as it is open.
constexpr const wchar_t* kDropTarget = L"drop target";

// The user drags a file, a text or the objects that he has chosen: "!carry file C:\plan.dwg", "!carry text
// Hello", "!carry chosen 100 200" from a pixel of the current view, each also behind "right" for the right
// button. "!over 300 200" and "!over ctrl 300 200" lead over the view, "!leave" out of it; "!letgo" drops and
// "!giveup" doesn't.
class DragManager : public CVrDragManager {
 public:
  void addTarget(CVrDropTarget* target) override;
  void removeTarget(CVrDropTarget* target) override;
  void declareKind(CVrDropTarget* target, CVrDragItem::Kind kind) override;
  const CVrDragItem* query(const CVrDropTarget* target, const COleDataObject& data) const override;
  bool isUsable(const CVrDragItem& item) const override;
  bool drop(CVrDropTarget* target, const COleDataObject& data, bool moves, const POINT& at) override;
  const CVrDragItem* item(CVrDragItem::Kind kind) const override;
  int dropPlace(POINT& at) const override;
  bool isRightButton() const override { return isRightButton_; }
  void setRightButton(bool on) override { isRightButton_ = on; }
  void reset(int) override {}
  CVrDropHandler* firstHandler() const override { return first; }
  KxArray<CVrDropHandler*> handlers() const override { return others; }

  // Answers false to a step that has nothing to do with dragging.
  bool take(const Step& step);

  CVrDropHandler* first = nullptr;
  KxArray<CVrDropHandler*> others;

 private:
  struct Target {
    CVrDropTarget* target;
    std::set<CVrDragItem::Kind> kinds;
  };
  struct Drag {
    CVrDragItem item;
    KxDbObjectId source = {};  // the space of the chosen objects
    COleDataSource data;
    bool isRight = false;
    std::wstring otherFile = {};  // one that is no drawing
  };

  const Target* find(const CVrDropTarget* target) const;
  bool begin(std::wstring_view what);
  bool carryChosen(std::wstring_view from);
  bool moveOver(std::wstring_view where);
  void leave();
  void letGo();
  void end();

  std::vector<Target> targets_;
  std::optional<Drag> drag_;  // that goes on, or went on last
  bool isDragging_ = false;
  CVrDropTarget* over_ = nullptr;
  DWORD effect_ = DROPEFFECT_NONE;
  POINT at_{};
  int code_ = 0;
  bool isRightButton_ = false;
};
