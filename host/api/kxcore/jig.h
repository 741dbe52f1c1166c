#pragma once

#include <optional>
#include <string>

#include "kxbase/geometry.h"
#include "kxbase/rx_object.h"
#include "kxbase/string.h"

class KxDbEntity;

// Lets the user drag an entity with the mouse, or answer from the keyboard.
class KxEdJig : public KxRxObject {
  KXRX_DECLARE(KxEdJig)

 public:
  // A keyword of the jig answers its place in the list, from 1 on.
  enum DragStatus : int {
    kNoChange = -6,
    kOther = -3,  // a text that is neither a point, a value nor a keyword
    kCancel = -4,
    kNull = -1,  // Enter alone
    kNormal = 0,
  };
  // A number or an angle ends the drag as a point does, where the cursor is; so does any other text, unless
  // that is to be told apart.
  static constexpr int kTakesValues = 0x200;
  static constexpr int kTellsOtherText = 0x800;

  // Until the user gives a point or anything else that the sampler passes on.
  DragStatus drag();

  void setDispPrompt(const wchar_t* prompt) { prompt_ = prompt ? prompt : L""; }
  void setUserInputControls(int controls) { controls_ = controls; }
  void setKeywordList(const wchar_t* keywords) { keywords_ = keywords ? keywords : L""; }
  void setSpecialCursorType(int type);

 protected:
  // Takes what the user does now over with the call that fits it.
  virtual DragStatus sampler() { return kNoChange; }
  // Fits the entity to that; false leaves the old picture.
  virtual bool update() { return false; }
  virtual KxDbEntity* entity() const { return nullptr; }

  // In world coordinates. A line is shown from the base to the cursor, and typed points can be relative to
  // it.
  DragStatus acquirePoint(KxGePoint3d& point);
  DragStatus acquirePoint(KxGePoint3d& point, const KxGePoint3d& base);
  // The user's last answer as he typed it, once; the end of a line for a point on the screen.
  DragStatus acquireString(KxString& text) const;

 private:
  DragStatus sample(DragStatus status, const KxGePoint3d& point);
  std::optional<DragStatus> answer(const std::wstring& typed);

  std::wstring prompt_;
  std::wstring keywords_;
  int controls_ = 0;
  DragStatus status_ = kNoChange;
  KxGePoint3d point_;
  std::optional<KxGePoint3d> base_;
};
