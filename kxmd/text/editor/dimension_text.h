#pragma once

#include "text/model/text_editor.h"

// The measured value in a dimension's text. The dimension keeps "<>" for it, and "\X" for the dimension line
// that parts its text; the user sees the value, as one character, and an ordinary paragraph's end.
class InplaceDimensionText {
 public:
  // Puts both into contents that are to be laid out. After the first time only what stands above the
  // dimension line is the value's.
  void expand(KxString& contents, bool cutAtLine);
  // Makes the value one character of the model that was laid out.
  void markValue(TextEditor& model);
  // Turns contents as they were laid out back into those of the dimension.
  KxString restored(const KxString& contents, int fieldCount) const;

  KxString measured;         // the value as it reads
  int valuePosition = -1;    // in the contents expanded last
  bool becomesText = false;  // the value, the next time that the contents are expanded
  int linePosition = -1;     // which paragraph's end stands for the dimension line

 private:
  KxString partAboveLine() const;
  void markLine(TextEditor& model);
};
