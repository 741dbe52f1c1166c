#pragma once

#include "kxbase/string.h"

class CWnd;

// A length as the drawing's units write it, with fewer digits than it may have.
KxString shownLength(double value);

// A field of a dialog that shows a length. As long as its text is left as it is, so is the length.
struct LengthField {
  void show(CWnd& dialog) const;
  bool isUntouched(const CWnd& dialog) const;
  // False for a text that is no length between the limits; the length then stays.
  bool take(const CWnd& dialog);
  // Names the fault in a message box, and gives the field its length back.
  void refuse(CWnd& dialog, const KxString& message) const;

  int id;
  double value = 0;
  double least = 0;
  double most = -1;        // below the least for no limit
  bool mayBeZero = false;  // also where the least is more
  KxString (*write)(double value) = shownLength;
  bool isMixed = false;  // stands for several lengths, and shows none

 private:
  KxString shown() const { return isMixed ? KxString() : write(value); }
};
