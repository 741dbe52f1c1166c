/*
 * Lets tests of the options take a picture of the variables and the profile as text, and name what
 * differs between two of them. settings() goes through the variables, then down the keys of the
 * profile, and changes() compares two such results. Both kinds of values pass through one form of
 * text, so a test can write what it expects as a plain string. Further helpers read or set a
 * single value.
 */
#pragma once

#include <map>

#include "host/kxcore/system.h"
#include "host/kxcore/variables.h"
#include "platform/machine/machine.h"
#include "platform/machine/registry.h"
#include "tests/support/command_test.h"

class OptionsTest : public CommandTest {
 protected:
  // All that the options could change: the variables and the values of the profile, by their names.
  using Settings = std::map<std::wstring, std::wstring>;

  // Four variables are left out, since the time or a running command changes them and not the
  // options. A value of the profile is named by its path, like General\KstxHelpOnline.
  Settings settings() const {
    Settings all;
    for (const std::wstring& name : host.variables.names())
      if (name != L"DATE" && name != L"CMDACTIVE" && name != L"CMDNAMES" && name != L"DBMOD")
        all[name] = written(*host.variables.get(name));
    if (const RegistryKey* profile = profileKey()) add(*profile, L"", all);
    return all;
  }
  // Those of the second that aren't the same in the first.
  static std::wstring changes(const Settings& before, const Settings& after) {
    // Each change ends with a space, as in "CURSORSIZE=12 ". New and changed values come first,
    // then the names that are gone, each in the order of the map.
    std::wstring all;
    for (const auto& [name, value] : after) {
      const auto found = before.find(name);
      if (found == before.end() || found->second != value) all += name + L"=" + value + L" ";
    }
    for (const auto& [name, value] : before)
      if (!after.contains(name)) all += name + L" is gone ";
    return all;
  }

  // The variable must exist, as the result is used without a check.
  std::wstring value(const wchar_t* variable) const { return written(*host.variables.get(variable)); }
  // Takes a short, so it suits variables of that type. A refusal fails the test at once and not
  // later at some odd value.
  void set(const wchar_t* variable, short to) { EXPECT_TRUE(host.variables.set(variable, to)) << variable; }
  int profileNumber(const wchar_t* section, const wchar_t* name) const {
    // Stays -1 if nothing is read, which tells a missing value from a stored 0.
    int number = -1;
    host.system.profileValues.readInt(section, name, number);
    return number;
  }
  std::wstring profileText(const wchar_t* section, const wchar_t* name) const {
    KxString text;
    host.system.profileValues.readString(section, name, text);
    return std::wstring(text.view());
  }

 private:
  // Null while the profile has no key yet; settings() then has the variables alone.
  const RegistryKey* profileKey() const {
    return host.machine.registry.find(L"HKEY_CURRENT_USER\\Software\\Kestrix\\Profiles\\" +
                                      host.system.appInfo.profile);
  }
  // Calls itself for the keys below, with the path growing by one name and a backslash. Keys named
  // Dialogs are left out at each level, so what dialogs keep there doesn't count as a change. A
  // value that is neither number nor text becomes a question mark.
  static void add(const RegistryKey& key, const std::wstring& path, Settings& all) {
    for (const auto& [name, value] : key.values)
      all[path + name] =
          value.number() ? std::to_wstring(static_cast<int>(*value.number())) : value.text().value_or(L"?");
    for (const auto& [name, below] : key.keys)
      if (name != L"Dialogs") add(below, path + name + L"\\", all);
  }
  // The types are tried one after another, and what is left must be a point, or std::get throws.
  // %g keeps six digits: 0.1234567 and 0.1234568 both become 0.123457 and count as equal.
  static std::wstring written(const Variables::Value& value) {
    if (const auto text = std::get_if<std::wstring>(&value)) return *text;
    if (const auto number = std::get_if<short>(&value)) return std::to_wstring(*number);
    if (const auto number = std::get_if<int>(&value)) return std::to_wstring(*number);
    if (const auto number = std::get_if<double>(&value)) return text::format(L"%g", *number);
    const auto& point = std::get<KxGePoint3d>(value);
    return text::format(L"%g,%g,%g", point.x, point.y, point.z);
  }
};
