#pragma once

#include <functional>
#include <optional>
#include <string_view>
#include <utility>

#include "kxcore/input_state.h"
#include "win/gdi.h"

class InputObject : public CVrInputObject {
 public:
  void beginViewCommand() override;
  KxGePoint3d cursorPoint() const override { return cursor_; }
  void post(const KxEdInputNotice& notice) override;

 private:
  KxGePoint3d cursor_;
};

class InputState : public CVrInputState {
 public:
  KxGePoint3d currentInputPoint() const override;
  int flags() const override { return flags_; }
  void setFlags(int flags) override { flags_ = flags; }
  // Whether a point is also picked where the mouse is let go, when it was pressed elsewhere.
  bool drags() const { return drags_; }

 private:
  friend InputObject;
  friend class PointInput;

  int flags_ = 0;
  bool drags_ = false;
  std::function<void(const KxGePoint3d& point, bool isPicked)> take_;
};

// Stands for a point on the screen where the last answer is read as text.
constexpr const wchar_t* kPickedPoint = L"\r";

// Picks the point that the user's step names, in the current document.
void pickPoint(std::wstring_view typed);
// The pixel of the current view that shows the point; none when it is outside.
std::optional<POINT> pixelOfPoint(std::wstring_view typed);

// For as long as it lives, it takes the points that the user gives, and not who waited for them before. They
// are in world coordinates.
class PointInput {
 public:
  PointInput(InputState& state, decltype(InputState::take_) take, bool drags = false)
      : state_(state),
        before_(std::exchange(state.take_, std::move(take))),
        dragsBefore_(std::exchange(state.drags_, drags)) {}
  ~PointInput() {
    state_.take_ = std::move(before_);
    state_.drags_ = dragsBefore_;
  }
  PointInput(const PointInput&) = delete;
  PointInput& operator=(const PointInput&) = delete;

 private:
  InputState& state_;
  decltype(InputState::take_) before_;
  const bool dragsBefore_;
};
