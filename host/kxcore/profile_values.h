#pragma once

#include <string>
#include <vector>

#include "kxcore/profile_values.h"

// They stand in the registry, with the user's other settings.
class ProfileValues : public CVrProfileValues {
 public:
  bool readString(const wchar_t* section, const wchar_t* key, KxString& value) const override;
  bool readInt(const wchar_t* section, const wchar_t* key, int& value) const override;
  void writeString(const wchar_t* section, const wchar_t* key, const wchar_t* value) override;
  void writeInt(const wchar_t* section, const wchar_t* key, int value) override;
  const KxArray<FileLocationNode*>& fileLocations() override;

  // Of all values in a section.
  std::vector<std::wstring> names(const wchar_t* section) const;
  void remove(const wchar_t* section, const wchar_t* key);
};
