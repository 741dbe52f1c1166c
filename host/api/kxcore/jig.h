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
    kOther = -3,  // a text that is neither a point nor a keyword
    kCancel = -4,
    kNull = -1,  // Enter alone
    kNormal = 0,
  };
  static constexpr int kTakesOtherText = 0x200;

  // Until the user gives a point or anything else that the sampler passes on.
  DragStatus drag();

  void setDispPrompt(const wchar_t* prompt) { prompt_ = prompt ? prompt : L""; }
  void setUserInputControls(int controls) { controls_ = controls; }
  void setKeywordList(const wchar_t* keywords) { keywords_ = keywords ? keywords : L""; }

 protected:
  // Takes what the user does now over with the call that fits it.
  virtual DragStatus sampler() { return kNoChange; }
  // Fits the entity to that; false leaves the old picture.
  virtual bool update() { return false; }
  virtual KxDbEntity* entity() const { return nullptr; }

  // In world coordinates.
  DragStatus acquirePoint(KxGePoint3d& point);

 private:
  DragStatus sample(DragStatus status, const KxGePoint3d& point);
  std::optional<DragStatus> answer(const std::wstring& typed);

  std::wstring prompt_;
  std::wstring keywords_;
  int controls_ = 0;
  DragStatus status_ = kNoChange;
  KxGePoint3d point_;
};
