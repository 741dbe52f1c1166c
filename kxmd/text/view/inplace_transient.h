#pragma once

#include <array>
#include <memory>

#include "text/view/transient_object.h"

// Where each drawable of an edit stands, in the order in which they are drawn. What a kind of edit doesn't
// have stays empty.
enum class InplaceSlot {
  Texts = 1,
  Background,
  TextBackground,
  Text,
  InnerFrame,
  Frame,
  TextFrame,
  Ruler,
  AlignLine = 10,
  Caret,
  Selection,
  ErrorWords,
  AutoNumberControl,
  StackControl,
  Composition
};

enum class CaretPhase { Hidden, Shown, DropPoint };
constexpr std::uintptr_t kCaretTimer =
    4325;  // of the main window, while there is a caret; each tick is a blink

// All drawables of an edit. It is itself among what the view shows, and so learns when the view was redrawn.
class InplaceTransient final : public TransientObject {
 public:
  explicit InplaceTransient(InplaceSession& session);
  ~InplaceTransient() override;

  // The one that stood there is deleted.
  void setDrawable(InplaceSlot slot, std::unique_ptr<TransientObject> drawable);
  TransientObject* drawable(InplaceSlot slot) const { return members_[static_cast<std::size_t>(slot)].get(); }
  // Null in an edit that doesn't have it.
  template <typename Drawable>
  Drawable* find(InplaceSlot slot) const {
    return static_cast<Drawable*>(drawable(slot));
  }
  template <typename Drawable, typename... Args>
  Drawable& make(InplaceSlot slot, Args&&... arguments) {
    auto made = std::make_unique<Drawable>(session, std::forward<Args>(arguments)...);
    Drawable& result = *made;
    setDrawable(slot, std::move(made));
    return result;
  }

  // Hands all of them to the view.
  void updateAll();
  void eraseAll();
  // Shows what has changed.
  void refresh();

  CaretPhase caretPhase = CaretPhase::Hidden;

 protected:
  void subViewportDraw(KxGiViewportDraw* draw) override;

 private:
  void show(int firstLayer);

  std::array<std::unique_ptr<TransientObject>, 17> members_;
  bool wasDrawn_ = false;
};
