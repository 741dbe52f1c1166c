#pragma once

#include <string>

#include "kxcore/file_drop.h"

// Drawings are inserted as blocks, other files as objects of their programs.
class FileDropHandler : public CVrFileDropHandler {
 public:
  void dropFiles(const std::vector<BYTE>& list) override;
};
