#pragma once

#include <memory>
#include <vector>

#include "kxcore/file_locations.h"

// The places for files that this application has, each with the value of the profile that keeps it.
class FileLocations {
 public:
  FileLocations();

  KxArray<FileLocationNode*> all;

 private:
  std::vector<std::unique_ptr<FileLocationNode>> nodes_;
};
