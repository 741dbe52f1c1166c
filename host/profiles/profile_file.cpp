/*
 * Writes one profile to a file of its own and reads it back, by way of a registry that has nothing
 * but the key "Profile".
 */
#include "host/profiles/profile_file.h"

#include "host/host.h"
#include "platform/machine/machine.h"
#include "platform/machine/registry.h"

namespace {

constexpr const wchar_t* kProfile = L"Profile";

// The settings of the machine are no part of it.
Registry emptyRegistry() {
  Registry registry;
  *registry.find(L"") = {};
  return registry;
}

}  // namespace

bool writeProfileFile(std::wstring_view path, const RegistryKey& profile) {
  Registry file = emptyRegistry();
  file[kProfile] = profile;
  return Host::current().machine.files.replace(path, file.toText()) == FileStatus::Ok;
}

std::optional<RegistryKey> readProfileFile(std::wstring_view path) {
  Registry file = emptyRegistry();
  if (file.load(Host::current().machine.files, path) != FileStatus::Ok) return std::nullopt;
  // A file that loads but lacks the key is no profile. The answer is a copy, as the registry ends
  // with this function.
  const RegistryKey* profile = file.find(kProfile);
  return profile ? std::optional(*profile) : std::nullopt;
}
