#pragma once

#include "kxbase/array.h"
#include "kxbase/string.h"

class FileLocationNode;

// The settings of the user's profile, by section and key.
class CVrProfileValues {
 public:
  virtual ~CVrProfileValues();

  // Both answer false, and leave the value as it is, when there is none of that type.
  virtual bool readString(const wchar_t* section, const wchar_t* key, KxString& value) const = 0;
  virtual bool readInt(const wchar_t* section, const wchar_t* key, int& value) const = 0;
  virtual void writeString(const wchar_t* section, const wchar_t* key, const wchar_t* value) = 0;
  virtual void writeInt(const wchar_t* section, const wchar_t* key, int value) = 0;
  // The headings of all places for files. They stay the host's.
  virtual const KxArray<FileLocationNode*>& fileLocations() = 0;
};
