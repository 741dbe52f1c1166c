#include "host/profiles/started_code.h"

#include <initializer_list>
#include <vector>

#include "platform/machine/registry.h"
#include "strings/format.h"

namespace {

struct CodePlace {
  std::initializer_list<const wchar_t*> keys;
  const wchar_t* value;  // null for all that the key has
  const wchar_t* use;
};

const CodePlace kCodePlaces[] = {
    {{L"Dialogs", L"Appload", L"Startup"}, nullptr, L"loaded at each start"},
    {{L"Config"}, L"MTEXTED", L"started to edit texts"},
    {{L"General"}, L"KSTX", L"searched for applications"},
};

template <typename Key>
Key* find(Key& profile, const CodePlace& place) {
  Key* key = &profile;
  for (const wchar_t* name : place.keys) {
    const auto found = key->keys.find(name);
    if (found == key->keys.end()) return nullptr;
    key = &found->second;
  }
  return key;
}

// The list of applications takes both kinds of text.
std::optional<std::wstring> textOf(RegistryValue value) {
  if (value.type == REG_EXPAND_SZ) value.type = REG_SZ;
  return value.text();
}

// On one line, whatever the file has put there.
std::wstring onOneLine(std::wstring text) {
  for (wchar_t& c : text)
    if (c < L' ') c = L'?';
  return text;
}

}  // namespace

std::wstring startedCode(const RegistryKey& profile) {
  constexpr std::size_t kNamed = 20;
  std::vector<std::wstring> lines;
  for (const CodePlace& place : kCodePlaces) {
    const RegistryKey* key = find(profile, place);
    if (!key) continue;
    for (const auto& [name, value] : key->values) {
      const auto text = textOf(value);
      const bool isMeant = !place.value || text::equalNoCase(name, place.value);
      if (isMeant && text && !text->empty())
        lines.push_back(text::format(L"  %s (%s)\n", onOneLine(*text), place.use));
    }
  }
  std::wstring all;
  for (std::size_t i = 0; i < std::min(lines.size(), kNamed); ++i) all += lines[i];
  if (lines.size() > kNamed) all += text::format(L"  and %d more\n", lines.size() - kNamed);
  return all;
}

void removeStartedCode(RegistryKey& profile) {
  for (const CodePlace& place : kCodePlaces)
    if (RegistryKey* key = find(profile, place)) {
      if (place.value)
        key->values.erase(place.value);
      else
        *key = {};
    }
}
