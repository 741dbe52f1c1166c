#pragma once

#include <memory>
#include <vector>

#include "kxcore/file_locations.h"

struct RegistryKey;

// Of a profile, so that the user's own places count.
void removeFileLocations(RegistryKey& profile);

// The places for files that this application has, each with the value of the profile that keeps it.
class FileLocations {
 public:
  FileLocations();

  KxArray<FileLocationNode*> all;

 private:
  std::vector<std::unique_ptr<FileLocationNode>> nodes_;
};
