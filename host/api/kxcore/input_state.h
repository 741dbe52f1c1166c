#pragma once

#include "kxbase/geometry.h"

// What the user points at, whatever view it lies in.
class CVrInputState {
 public:
  virtual ~CVrInputState();
  virtual KxGePoint3d currentInputPoint() const = 0;
};

// Is told what kind of input comes next in a document.
class CVrInputObject {
 public:
  virtual ~CVrInputObject();
  virtual void beginViewCommand() = 0;
};
