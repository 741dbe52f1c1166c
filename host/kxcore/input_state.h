#pragma once

#include "kxcore/input_state.h"

class InputState : public CVrInputState {
 public:
  KxGePoint3d currentInputPoint() const override { return point; }

  KxGePoint3d point;
};

class InputObject : public CVrInputObject {
 public:
  void beginViewCommand() override;
};
