#pragma once

#include "kxcore/ole_drop_file.h"

// Places an object of another application, or a file as one, in the drawing.
void cmdInsertobj();

class CVrOleDropFile : public CVrOleDropFileInteractive {
 public:
  bool dropFile(const KxString& file) override;
};
