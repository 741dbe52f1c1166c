#pragma once

#include "kxbase/geometry.h"
#include "kxbase/resbuf.h"

// What the user points at, whatever view it lies in.
class CVrInputState {
 public:
  virtual ~CVrInputState();
  virtual KxGePoint3d currentInputPoint() const = 0;
  // Bit 0x10 says that a command turns the view.
  virtual int flags() const = 0;
  virtual void setFlags(int flags) = 0;
};

// Something that the user did in a view, for whoever asks him for input there.
struct KxEdInputNotice {
  long long event = 0;
  int kind = 0;  // of the value
  KxResBuf value;
};

constexpr long long kInputPicked = 2;  // the point answers what waits for one
constexpr long long kInputMoved = 4;   // the cursor is at the point
constexpr int kInputPoint = 9;         // a value in world coordinates

// The user's input in a document, from the mouse as from others who post it.
class CVrInputObject {
 public:
  virtual ~CVrInputObject();
  // What kind of input comes next.
  virtual void beginViewCommand() = 0;
  virtual KxGePoint3d cursorPoint() const = 0;
  virtual void post(const KxEdInputNotice& notice) = 0;
};

bool vredIsPressShift();
bool vredIsPressCtrl();
bool vredIsPressAlt();
