#pragma once

#include "kxbase/geometry.h"

// What the user points at, whatever view it lies in.
class CVrInputState {
 public:
  virtual ~CVrInputState();
  virtual KxGePoint3d currentInputPoint() const = 0;
  // Bit 0x10 says that a command turns the view.
  virtual int flags() const = 0;
  virtual void setFlags(int flags) = 0;
};

// Is told what kind of input comes next in a document.
class CVrInputObject {
 public:
  virtual ~CVrInputObject();
  virtual void beginViewCommand() = 0;
};

bool vredIsPressShift();
bool vredIsPressCtrl();
