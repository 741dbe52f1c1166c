#pragma once

#include <cstdint>

#include "kxbase/array.h"
#include "kxbase/string.h"

// The kinds of files that drawings can be saved as, by their codes.
class KxApSaveFormats {
 public:
  static constexpr std::uint32_t kOwn = 64;  // the host's own

  virtual ~KxApSaveFormats();
  virtual void formats(KxArray<std::uint32_t>& codes) const = 0;
  virtual KxString description(std::uint32_t code) const = 0;
  virtual KxString extension(std::uint32_t code) const = 0;  // with its dot
  // For drawings that have no file yet.
  virtual void setDefaultFormat(std::uint32_t code) = 0;
};
KxApSaveFormats& kxapSaveFormats();
