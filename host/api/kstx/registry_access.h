#pragma once

#include "kxbase/string.h"
#include "win/registry.h"

// Reads the values of a key. None is there when it doesn't open.
class CKdUiRegistryAccess {
 public:
  CKdUiRegistryAccess(HKEY root, const wchar_t* path);
  ~CKdUiRegistryAccess();
  CKdUiRegistryAccess(const CKdUiRegistryAccess&) = delete;
  CKdUiRegistryAccess& operator=(const CKdUiRegistryAccess&) = delete;

  BOOL IsOpen() const { return key_ != nullptr; }
  // Both leave the value as it is when there is none of that type.
  BOOL GetDWord(const wchar_t* name, DWORD& value) const;
  BOOL GetString(const wchar_t* name, KxString& value) const;

 protected:
  CKdUiRegistryAccess() = default;

  HKEY key_ = nullptr;
};

// Makes the key when it isn't there.
class CKdUiRegistryWriteAccess : public CKdUiRegistryAccess {
 public:
  CKdUiRegistryWriteAccess(HKEY root, const wchar_t* path);

  BOOL SetDWord(const wchar_t* name, DWORD value) const;
  BOOL SetString(const wchar_t* name, const wchar_t* value) const;
};

class CKdUiRegistryDeleteAccess : public CKdUiRegistryAccess {
 public:
  CKdUiRegistryDeleteAccess(HKEY root, const wchar_t* path);

  // With all that is below it.
  BOOL DeleteKey(const wchar_t* name) const;
};
