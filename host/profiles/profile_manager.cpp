/*
 * Manages the profiles, which are registry keys of the user below one root. The name of the
 * current one is kept twice: in the session's appInfo, and as a value beside the profiles for the
 * next start. Changes that concern the current profile go through use(), which brings the search
 * path and the menus in line with it. Export, copy and rename work on a copy from wholeProfile(),
 * and put() is what stores a profile under a name.
 */
#include "host/profiles/profile_manager.h"

#include <cwchar>

#include "host/files/file_choice.h"
#include "host/files/settings.h"
#include "host/frame/ui_manager.h"
#include "host/host.h"
#include "host/kxcore/system.h"
#include "host/profiles/file_locations.h"
#include "host/profiles/profile_file.h"
#include "host/profiles/started_code.h"
#include "kxcore/file_locations.h"
#include "kxcore/profile_names.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"
#include "platform/machine/registry.h"

CVrProfileManager::~CVrProfileManager() = default;

void kxapSaveCurrentSettings() { saveSettings(); }

namespace {

constexpr const wchar_t* kCurrent = L"CurrentProfile";

std::wstring profilesPath() {
  return text::format(L"HKEY_CURRENT_USER\\%s\\%s", kxrxProductKey(), kxutProfileRootName());
}

RegistryKey& allProfiles() { return Machine::current().registry[profilesPath()]; }

// What a session draws follows its variables, and its menus are those that it has loaded. So its own profile
// stays as it has taken it, whatever another session sets there for its own work. Lists that dialogs keep, as
// that of the applications to start with, are for all.
void keepOwnProfile() {
  const std::wstring& own = Host::current().system.appInfo.profile;
  Machine::current().registry.keep(profilesPath() + L"\\" + own, L"Dialogs");
}

bool isCurrent(std::wstring_view name) {
  return text::equalNoCase(name, Host::current().system.appInfo.profile);
}

// The keys stay, since a session beside this one may have set some of their values.
void clearValues(RegistryKey& key) {
  key.values.clear();
  for (auto& [name, below] : key.keys) clearValues(below);
}

// A backslash would make a path of the name, so that "A\B" would mean a key B below A.
bool isName(const wchar_t* name) { return name && *name && !std::wcschr(name, L'\\'); }

}  // namespace

// Notes the call in the log and then tells whether it may go on. The entry is there even for
// operations that are refused afterwards, and setting fails makes them all answer false without
// changing a profile.
template <typename... Args>
bool ProfileManager::may(const wchar_t* operation, const wchar_t* format, const Args&... arguments) const {
  Machine::current().calls.add(operation, format, arguments...);
  return !fails;
}

void ProfileManager::profiles(KxArray<KxString>& names) const {
  const std::wstring& current = Host::current().system.appInfo.profile;
  // Creates the key of the current profile if it is gone, so that the list has it in any case.
  allProfiles().keys[current];
  for (const auto& [name, profile] : allProfiles().keys) names.append(name);
}

// Null for an unknown name, except that the current profile is created when its key is missing.
// The pointer is good only until that key is erased, which put() does.
RegistryKey* ProfileManager::find(std::wstring_view name) {
  const auto found = allProfiles().keys.find(name);
  if (found != allProfiles().keys.end()) return &found->second;
  return isCurrent(name) ? &allProfiles().keys[std::wstring(name)] : nullptr;
}

// Answers with a copy, so callers can erase or replace the key while they hold the profile. The
// name must not be null.
std::optional<RegistryKey> ProfileManager::wholeProfile(const wchar_t* name) {
  takeStoredSettings();
  const RegistryKey* known = find(name);
  if (!known) return std::nullopt;
  auto whole = Machine::current().registry.joined(profilesPath() + L"\\" + name);
  return whole ? whole : *known;  // which another session may have deleted
}

// With the name as it is written now.
void ProfileManager::put(const std::wstring& name, RegistryKey profile, const wchar_t* description) {
  profile.values[L""] = RegistryValue::ofText(description ? description : L"");
  // Emplacing alone would leave an existing key with its old contents.
  allProfiles().keys.erase(name);
  allProfiles().keys.emplace(name, std::move(profile));
}

// The session's name has to be set first, because keepOwnProfile() goes by it. resetProfile()
// passes that very string, which is then assigned to itself.
void ProfileManager::use(const std::wstring& name) {
  Host::current().system.appInfo.profile = name;
  allProfiles().values[kCurrent] = RegistryValue::ofText(name);
  keepOwnProfile();
  kxedUpdatePathEnv();
  Host::current().part<UiManager>().menus.takeProfile();
}

// For the start of a session. If the kept name is missing, isn't text or has no profile any more,
// the session stays with the name it has. Unlike use(), it doesn't tell the menus.
void ProfileManager::useKeptProfile() {
  const auto kept = allProfiles().values.find(kCurrent);
  const auto name = kept == allProfiles().values.end() ? std::nullopt : kept->second.text();
  if (name && find(*name)) Host::current().system.appInfo.profile = *name;
  keepOwnProfile();
  kxedUpdatePathEnv();
}

bool ProfileManager::exportProfile(const wchar_t* name, const wchar_t* file) {
  const auto profile = wholeProfile(name);
  return may(L"exportProfile", L"%s, %s", name, file) && profile && writeProfileFile(file, *profile);
}

bool ProfileManager::importProfile(const wchar_t* name, const wchar_t* file, const wchar_t* description,
                                   bool withPaths) {
  if (!may(L"importProfile", L"%s, %s, %d", name, file, withPaths) || !isName(name)) return false;
  auto profile = readProfileFile(file);
  if (!profile) return false;
  // Done before the profile is searched for programs, so that the question is about what would
  // really be stored.
  if (!withPaths) removeFileLocations(*profile);
  const std::wstring code = startedCode(*profile);
  // The question comes only if there are programs. A No doesn't stop the import: the profile is
  // stored without them, and the answer is still true.
  if (!code.empty() &&
      !confirm(text::format(
          L"The profile %s brings programs:\n%sDo you trust them? Without a Yes they are left out.", name,
          code)))
    removeStartedCode(*profile);
  put(name, *profile, description);
  // The key of the running profile has just been replaced, so the search path and menus must be
  // taken from it again.
  if (isCurrent(name)) use(name);
  return true;
}

// The current profile can't be deleted. A name that doesn't exist gives false too.
bool ProfileManager::deleteProfile(const wchar_t* name) {
  return may(L"deleteProfile", L"%s", name) && !isCurrent(name) && allProfiles().keys.erase(name) != 0;
}

bool ProfileManager::resetProfile(const wchar_t* name) {
  RegistryKey* profile = find(name);
  if (!may(L"resetProfile", L"%s", name) || !profile) return false;
  // Set aside before all values are cleared, so that the description outlives the reset.
  const auto description = profile->values.extract(L"");
  clearValues(*profile);
  if (description) profile->values.insert({description.key(), description.mapped()});
  if (isCurrent(name)) use(Host::current().system.appInfo.profile);
  return true;
}

bool ProfileManager::setCurrentProfile(const wchar_t* name) {
  // Looks in the registry directly, so a missing key isn't created here as find() might do. The
  // session then takes the name as the key writes it, not as the caller did.
  const auto found = allProfiles().keys.find(name);
  if (!may(L"setCurrentProfile", L"%s", name) || found == allProfiles().keys.end()) return false;
  use(found->first);
  return true;
}

// A profile that already has the target name is replaced.
bool ProfileManager::copyProfile(const wchar_t* target, const wchar_t* source, const wchar_t* description) {
  auto profile = wholeProfile(source);
  if (!may(L"copyProfile", L"%s, %s", target, source) || !profile || !isName(target)) return false;
  put(target, std::move(*profile), description);
  return true;
}

bool ProfileManager::renameProfile(const wchar_t* name, const wchar_t* oldName, const wchar_t* description) {
  // Held until the method returns, so it spans reading the old profile, erasing it and storing the
  // new one.
  const SettingsTurn turn;
  auto profile = wholeProfile(oldName);
  if (!may(L"renameProfile", L"%s, %s", name, oldName) || !profile || !isName(name)) return false;
  const bool wasCurrent = isCurrent(oldName);
  // Erased before the new key is put: if the registry takes both names as the same, erasing
  // afterwards would delete the renamed profile.
  allProfiles().keys.erase(oldName);
  put(name, std::move(*profile), description);
  // The session and the kept value still have the old name, which has no key any more.
  if (wasCurrent) use(name);
  return true;
}
