#pragma once

#include "kxbase/string.h"

class CWnd;

// A length as the drawing's units write it, with fewer digits than it may have.
KxString shownLength(double value);
// False for a text that is no length.
bool readLength(const wchar_t* text, double& value);

// What dialogs say of a number outside its limits.
KxString rangeMessage(const KxString& least, const KxString& most);
KxString numberBetweenMessage(const KxString& least, const KxString& most);

// Whether the user goes on in the dialog with the field that he leaves. Whoever cancels may leave anything
// there.
bool isFieldLeftForAnother(const CWnd& dialog);

// A field of a dialog that shows a length, or another number with its own way to write and read it. As long
// as its text is left as it is, so is the number.
struct LengthField {
  void show(CWnd& dialog) const;
  bool isUntouched(const CWnd& dialog) const;
  // False for a text that is no number between the limits; the number then stays.
  bool take(const CWnd& dialog);
  // The same with the fault named in a message box. The field then shows its number again, to be mended.
  bool check(CWnd& dialog, const KxString& message);

  int id;
  double value = 0;
  double least = 0;
  double most = -1;        // below the least for no limit
  bool mayBeZero = false;  // also where the least is more
  KxString (*write)(double value) = shownLength;
  bool (*read)(const wchar_t* text, double& value) = readLength;
  bool isMixed = false;  // stands for several numbers, and shows none

 private:
  KxString shown() const { return isMixed ? KxString() : write(value); }
};
