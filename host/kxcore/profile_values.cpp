/*
 * Keeps the values of a profile in the registry, under the current user, the product key, the
 * profile's name and the section. The path is built anew for each call, so a change of the current
 * profile takes effect at once. Reading looks a key up without making it, while writing goes
 * through access that makes it.
 */
#include "host/kxcore/profile_values.h"

#include "host/host.h"
#include "host/kxcore/system.h"
#include "kxcore/profile_names.h"
#include "platform/machine/machine.h"
#include "platform/machine/registry.h"

CVrProfileValues::~CVrProfileValues() = default;

KxString kxrxProductKey() { return L"Software\\Kestrix"; }
KxString kxutProfileFileName() { return kxrxProductKey(); }
KxString kxutProfileRootName() { return L"Profiles"; }
KxString kxutCurrentProfileName() { return Host::current().system.appInfo.profile; }

namespace {

std::wstring pathOf(const wchar_t* section) {
  return text::format(L"HKEY_CURRENT_USER\\%s\\%s\\%s\\%s", kxrxProductKey(), kxutProfileRootName(),
                      kxutCurrentProfileName(), section);
}

RegistryKey& values(const wchar_t* section) { return Machine::current().registry[pathOf(section)]; }

// Reading leaves no key behind.
const RegistryKey& keptValues(const wchar_t* section) {
  // Static, because a reference to it is returned when the section has no key.
  static const RegistryKey none;
  const RegistryKey* all = Machine::current().registry.find(pathOf(section));
  return all ? *all : none;
}

// Returns a copy, and an empty value when the section or the name isn't there, so that the readers
// need only one check.
RegistryValue stored(const wchar_t* section, const wchar_t* key) {
  const RegistryKey& all = keptValues(section);
  const auto found = all.values.find(key);
  return found == all.values.end() ? RegistryValue() : found->second;
}

}  // namespace

bool ProfileValues::readString(const wchar_t* section, const wchar_t* key, KxString& value) const {
  const auto text = stored(section, key).text();
  // Without a text the caller's value stays as it was, so it can hold a default beforehand.
  if (text) value = *text;
  return text.has_value();
}

bool ProfileValues::readInt(const wchar_t* section, const wchar_t* key, int& value) const {
  const auto number = stored(section, key).number();
  // Undoes the cast of writeInt: -1 is stored as 4294967295 and comes back as -1.
  if (number) value = static_cast<int>(*number);
  return number.has_value();
}

void ProfileValues::writeString(const wchar_t* section, const wchar_t* key, const wchar_t* value) {
  // Null is kept as an empty text; it doesn't remove the value.
  values(section).values[key] = RegistryValue::ofText(value ? value : L"");
}

void ProfileValues::writeInt(const wchar_t* section, const wchar_t* key, int value) {
  values(section).values[key] = RegistryValue::ofNumber(static_cast<DWORD>(value));
}

std::vector<std::wstring> ProfileValues::names(const wchar_t* section) const {
  std::vector<std::wstring> all;
  for (const auto& [name, value] : keptValues(section).values) all.push_back(name);
  return all;
}

void ProfileValues::remove(const wchar_t* section, const wchar_t* key) { values(section).values.erase(key); }
