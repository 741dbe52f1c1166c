#pragma once

#include "kxcore/input_state.h"

class InputState : public CVrInputState {
 public:
  KxGePoint3d currentInputPoint() const override { return point; }
  int flags() const override { return flags_; }
  void setFlags(int flags) override { flags_ = flags; }

  KxGePoint3d point;

 private:
  int flags_ = 0;
};

class InputObject : public CVrInputObject {
 public:
  void beginViewCommand() override;
};
