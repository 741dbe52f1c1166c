#pragma once

#include <optional>
#include <string>

#include "kxcore/profile_manager.h"

struct RegistryKey;

// A profile is a key of the registry with all that the user has set; its description is the key's own value.
class ProfileManager : public CVrProfileManager {
 public:
  void profiles(KxArray<KxString>& names) const override;
  bool exportProfile(const wchar_t* name, const wchar_t* file) override;
  bool importProfile(const wchar_t* name, const wchar_t* file, const wchar_t* description,
                     bool withPaths) override;
  bool deleteProfile(const wchar_t* name) override;
  bool resetProfile(const wchar_t* name) override;
  bool setCurrentProfile(const wchar_t* name) override;
  bool copyProfile(const wchar_t* target, const wchar_t* source, const wchar_t* description) override;
  bool renameProfile(const wchar_t* name, const wchar_t* oldName, const wchar_t* description) override;

  // None when there is no profile of this name.
  static RegistryKey* find(std::wstring_view name);
  // At the start of a session.
  void useKeptProfile();

  bool fails = false;  // whatever is asked of it

 private:
  template <typename... Args>
  bool may(const wchar_t* operation, const wchar_t* format, const Args&... arguments) const;
  // With all that other sessions have stored in it.
  static std::optional<RegistryKey> wholeProfile(const wchar_t* name);
  static void put(const std::wstring& name, RegistryKey profile, const wchar_t* description);
  static void use(const std::wstring& name);
};
