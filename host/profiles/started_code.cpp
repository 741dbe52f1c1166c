#include "host/profiles/started_code.h"

#include <initializer_list>
#include <vector>

#include "platform/machine/registry.h"
#include "strings/format.h"

namespace {

struct CodePlace {
  std::initializer_list<const wchar_t*> keys;
  const wchar_t* value;
  const wchar_t* use;
};

const CodePlace kSuite = {{L"Dialogs", L"Appload", L"Startup"}, L"NumStartup", L"loaded at each start"};
const CodePlace kCodePlaces[] = {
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
std::optional<std::wstring> textOf(const RegistryKey& key, const std::wstring& name) {
  const auto found = key.values.find(name);
  if (found == key.values.end()) return std::nullopt;
  RegistryValue value = found->second;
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

// A list that was longer before has left values behind its end.
std::vector<std::wstring> startupSuite(const RegistryKey& profile) {
  std::vector<std::wstring> suite;
  const RegistryKey* key = find(profile, kSuite);
  if (!key) return suite;
  const auto found = key->values.find(kSuite.value);
  const auto count = found == key->values.end() ? std::nullopt : found->second.number();
  for (int i = 0; i < static_cast<int>(count.value_or(0)); ++i) {
    const auto file = textOf(*key, text::format(L"%dStartup", i));
    if (!file) break;
    if (!file->empty()) suite.push_back(*file);
  }
  return suite;
}

std::wstring startedCode(const RegistryKey& profile) {
  constexpr std::size_t kNamed = 20;
  std::vector<std::wstring> lines;
  const auto add = [&](const std::wstring& code, const CodePlace& place) {
    lines.push_back(text::format(L"  %s (%s)\n", onOneLine(code), place.use));
  };
  for (const std::wstring& file : startupSuite(profile)) add(file, kSuite);
  for (const CodePlace& place : kCodePlaces)
    if (const RegistryKey* key = find(profile, place))
      if (const auto code = textOf(*key, place.value); code && !code->empty()) add(*code, place);
  std::wstring all;
  for (std::size_t i = 0; i < std::min(lines.size(), kNamed); ++i) all += lines[i];
  if (lines.size() > kNamed) all += text::format(L"  and %d more\n", lines.size() - kNamed);
  return all;
}

void removeStartedCode(RegistryKey& profile) {
  if (RegistryKey* suite = find(profile, kSuite)) *suite = {};
  for (const CodePlace& place : kCodePlaces)
    if (RegistryKey* key = find(profile, place)) key->values.erase(place.value);
}
