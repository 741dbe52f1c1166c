#pragma once

#include "kxbase/string.h"

// The settings of the user's profile, by section and key.
class CVrProfileValues {
 public:
  virtual ~CVrProfileValues();

  // Both answer false, and leave the value as it is, when there is none of that type.
  virtual bool readString(const wchar_t* section, const wchar_t* key, KxString& value) const = 0;
  virtual bool readInt(const wchar_t* section, const wchar_t* key, int& value) const = 0;
  virtual void writeString(const wchar_t* section, const wchar_t* key, const wchar_t* value) = 0;
  virtual void writeInt(const wchar_t* section, const wchar_t* key, int value) = 0;
};
