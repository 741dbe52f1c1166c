#pragma once

#include "kxbase/resbuf.h"
#include "kxbase/string.h"

// Shows system variables, and changes them as the user says.
class CVrCmdSetvar {
 public:
  CVrCmdSetvar() = default;
  ~CVrCmdSetvar();
  CVrCmdSetvar(const CVrCmdSetvar&) = delete;
  CVrCmdSetvar& operator=(const CVrCmdSetvar&) = delete;

  void run();

 private:
  // Each state answers the one that follows.
  enum class State {
    Done,
    Name,
    List,
    Choose,
    Switch,
    Short,
    Long,
    Distance,
    Real,
    Angle,
    Orientation,
    Text,
    DottedText,
    Block,
    UcsBase,
    PlanePoint,
    SpacePoint
  };
  State step(State state);

  State askName();
  State list();
  State choose();
  State askSwitch();
  State askShort();
  State askLong();
  template <typename Ask>
  State askReal(int rules, Ask ask);
  State askText();
  State askDottedText();
  State askBlock();
  State askUcsBase();
  State askPlanePoint();
  State askSpacePoint();

  State stateForType() const;
  KxString prompt(unsigned message, const wchar_t* text) const;
  KxString usualPrompt() const;
  // Whether the host took it; otherwise why not, where it says so.
  bool set(KxString* refusal = nullptr);
  bool setText(const KxString& text);
  State setOrRefuse();
  void refuse() const;
  // Whether the range that the host names was the reason.
  bool explainRange(const KxString& refusal) const;

  KxString name_;
  KxResBuf value_;
};

void cmdSetvar();
