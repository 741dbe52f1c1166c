/*
 * Runs the registry and ini-file calls against the test host and checks the Registry object behind
 * them. Win32 calls on HKEY_CURRENT_USER and paths in machine.registry reach the same tree, so a
 * test may write one way and read the other. The save tests load one file into several Registry
 * objects, each playing a session, and check how their changes are merged. Order matters there: a
 * session has to load before it diverges and save before another can see its work.
 */
#include "platform/machine/files.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/registry.h"
#include "tests/support/host_test.h"
#include "win/profile.h"
#include "win/registry.h"

namespace {

class SettingsTest : public HostTest {
 protected:
  // A failed call is reported but does not stop the test; the caller then gets the null handle.
  HKEY create(LPCWSTR path, REGSAM access = KEY_READ | KEY_WRITE) {
    HKEY key = nullptr;
    EXPECT_EQ(RegCreateKeyExW(HKEY_CURRENT_USER, path, 0, nullptr, 0, access, nullptr, &key, nullptr),
              ERROR_SUCCESS);
    return key;
  }

  Machine& machine = host.machine;
};

TEST_F(SettingsTest, KeepsTypedValuesInATreeOfKeys) {
  const HKEY key = create(L"Software\\Draw\\Recent");
  const DWORD number = 7;
  EXPECT_EQ(RegSetValueExW(key, L"Count", 0, REG_DWORD, reinterpret_cast<const BYTE*>(&number), 4),
            ERROR_SUCCESS);
  // Differs in case from the path opened above, yet must reach the same key: the enumeration below
  // finds File through that handle.
  machine.registry[L"HKEY_CURRENT_USER\\software\\DRAW\\recent"].values[L"File"] =
      RegistryValue::ofText(L"a.dwg");

  // Two bytes are too few for a DWORD. The refused call writes the needed 4 into size, so the
  // second call succeeds without setting it again.
  DWORD type = 0, read = 0, size = 2;
  EXPECT_EQ(RegQueryValueExW(key, L"COUNT", nullptr, &type, reinterpret_cast<BYTE*>(&read), &size),
            ERROR_MORE_DATA);
  EXPECT_EQ(size, 4u);
  EXPECT_EQ(RegQueryValueExW(key, L"COUNT", nullptr, &type, reinterpret_cast<BYTE*>(&read), &size),
            ERROR_SUCCESS);
  EXPECT_EQ(type, REG_DWORD);
  EXPECT_EQ(read, 7u);

  // "File" needs five characters with its terminator, so a nameSize of 4 is refused and 5 is
  // enough.
  wchar_t name[5], text[8];
  DWORD nameSize = 4;
  size = sizeof text;
  EXPECT_EQ(RegEnumValueW(key, 1, name, &nameSize, nullptr, &type, reinterpret_cast<BYTE*>(text), &size),
            ERROR_MORE_DATA);
  nameSize = 5;
  EXPECT_EQ(RegEnumValueW(key, 1, name, &nameSize, nullptr, &type, reinterpret_cast<BYTE*>(text), &size),
            ERROR_SUCCESS);
  EXPECT_EQ(std::wstring(name) + text, L"Filea.dwg");
  EXPECT_EQ(RegEnumValueW(key, 2, name, &nameSize, nullptr, nullptr, nullptr, nullptr), ERROR_NO_MORE_ITEMS);

  // The handle outlives its key: queries report the deletion, but it still has to be closed, and
  // just once. After that the ledger lists nothing as held.
  EXPECT_EQ(RegDeleteTreeW(HKEY_CURRENT_USER, L"software\\draw"), ERROR_SUCCESS);
  EXPECT_EQ(RegQueryValueExW(key, L"Count", nullptr, nullptr, nullptr, nullptr), ERROR_KEY_DELETED);
  EXPECT_EQ(RegCloseKey(key), ERROR_SUCCESS);
  EXPECT_EQ(RegCloseKey(key), ERROR_INVALID_HANDLE);
  EXPECT_EQ(machine.ledger.heldSince({}), L"");
}

TEST_F(SettingsTest, RefusesWhatAKeyIsNotOpenFor) {
  const HKEY key = create(L"Software\\Draw", KEY_READ);
  EXPECT_EQ(RegSetValueExW(key, L"x", 0, REG_SZ, nullptr, 0), ERROR_ACCESS_DENIED);
  RegCloseKey(key);
  // The refusal covers keys below the path, in any case, and comes before the check that Recent
  // exists. Drawings only begins with the same letters, so it is merely not found.
  machine.registry.refuse(L"HKEY_CURRENT_USER\\Software\\Draw");
  HKEY none = nullptr;
  EXPECT_EQ(RegOpenKeyExW(HKEY_CURRENT_USER, L"Software\\draw\\Recent", 0, KEY_READ, &none),
            ERROR_ACCESS_DENIED);
  EXPECT_EQ(RegOpenKeyExW(HKEY_CURRENT_USER, L"Software\\Drawings", 0, KEY_READ, &none),
            ERROR_FILE_NOT_FOUND);
}

TEST_F(SettingsTest, ReadsBackASavedRegistry) {
  // Quotes and a space in the key name, a line break in a value, an unnamed value and an empty
  // binary one all have to survive the text format of the file.
  RegistryKey& key = machine.registry[L"HKEY_CURRENT_USER\\Draw \"1\""];
  key.values[L""] = RegistryValue::ofText(L"图层\n2");
  key.values[L"Empty"] = {REG_BINARY, ""};
  // The lookup alone creates the key. It has no values, so saving must write keys for their own
  // sake.
  machine.registry[L"HKEY_CURRENT_USER\\Draw \"1\"\\Empty"];
  ASSERT_EQ(machine.registry.save(machine.files, L"C:\\settings"), FileStatus::Ok);

  Registry read;
  ASSERT_EQ(read.load(machine.files, L"C:\\settings"), FileStatus::Ok);
  const RegistryKey* again = read.find(L"HKEY_CURRENT_USER\\Draw \"1\"");
  ASSERT_TRUE(again);
  EXPECT_EQ(again->values, key.values);
  EXPECT_TRUE(again->keys.contains(L"Empty"));

  // The value line cannot be read, so the load fails as a whole and the registry keeps what it
  // held before.
  machine.files.replace(L"C:\\settings", "key \"a\"\nvalue \"b\" ?");
  EXPECT_EQ(read.load(machine.files, L"C:\\settings"), FileStatus::Failed);
  EXPECT_TRUE(read.find(L"HKEY_CURRENT_USER\\Draw \"1\""));
}

TEST_F(SettingsTest, KeepsWhatAnotherSessionHasSaved) {
  // The lookup creates a missing key or value and then yields 0, so reading changes the registry.
  // It is therefore used just on the last copy, which is not saved.
  const auto value = [](Registry& registry, const wchar_t* name) -> DWORD {
    return registry[L"HKEY_CURRENT_USER\\Draw"].values[name].number().value_or(0);
  };
  const auto set = [](Registry& registry, const wchar_t* name, DWORD number) {
    registry[L"HKEY_CURRENT_USER\\Draw"].values[name] = RegistryValue::ofNumber(number);
  };
  const wchar_t* kFile = L"C:\\settings";
  for (const wchar_t* name : {L"a", L"b", L"c"}) set(machine.registry, name, 1);
  machine.registry[L"HKEY_CURRENT_USER\\Draw\\Old"];
  for (const wchar_t* name : {L"x", L"y"})
    machine.registry[L"HKEY_CURRENT_USER\\Draw\\InUse"].values[name] = RegistryValue::ofNumber(1);
  ASSERT_EQ(machine.registry.save(machine.files, kFile), FileStatus::Ok);
  // Both sessions start from the same stored state, so what each changes can be told from what it
  // merely loaded.
  Registry first, second, after;
  first.load(machine.files, kFile);
  second.load(machine.files, kFile);
  set(first, L"a", 2);
  first[L"HKEY_CURRENT_USER\\Draw\\Site"].values[L"x"] = RegistryValue::ofNumber(3);
  for (const wchar_t* name : {L"Old", L"InUse"}) first.find(L"HKEY_CURRENT_USER\\Draw")->keys.erase(name);
  set(second, L"b", 4);
  second.find(L"HKEY_CURRENT_USER\\Draw")->values.erase(L"c");
  second[L"HKEY_CURRENT_USER\\Draw\\InUse"].values[L"x"] = RegistryValue::ofNumber(5);
  ASSERT_EQ(first.save(machine.files, kFile), FileStatus::Ok);
  // The second still holds a as 1, but did not change it. Its save must write only its own changes
  // over the first's: a stays 2, b becomes 4 and c goes.
  ASSERT_EQ(second.save(machine.files, kFile), FileStatus::Ok);
  EXPECT_FALSE(second.isModified());
  after.load(machine.files, kFile);
  EXPECT_EQ(value(after, L"a"), 2u);
  EXPECT_EQ(value(after, L"b"), 4u);
  EXPECT_FALSE(after.find(L"HKEY_CURRENT_USER\\Draw")->values.contains(L"c"));
  EXPECT_TRUE(after.find(L"HKEY_CURRENT_USER\\Draw\\Site"));
  EXPECT_FALSE(after.find(L"HKEY_CURRENT_USER\\Draw\\Old"));
  // The first deleted InUse while the second changed x in it. The key comes back with the
  // untouched y as well, not with x alone.
  EXPECT_EQ(after[L"HKEY_CURRENT_USER\\Draw\\InUse"].values.size(), 2u)
      << "whole, as the second works with it";
}

TEST_F(SettingsTest, ShowsWhatIsStoredNowButForTheKeyThatIsKept) {
  const wchar_t* kFile = L"C:\\settings";
  // Unlike a lookup with brackets this creates nothing. The decltype only gives both branches one
  // iterator type; a null key is tested before that iterator is compared.
  const auto value = [](const RegistryKey* key, const wchar_t* name) {
    const auto found = key ? key->values.find(name) : decltype(key->values.end())();
    return !key || found == key->values.end() ? 0 : found->second.number().value_or(0);
  };
  Registry own, other;
  for (const wchar_t* key : {L"All\\Mine", L"All\\Mine\\Lists", L"All\\Theirs"})
    own[key].values[L"a"] = RegistryValue::ofNumber(1);
  own.save(machine.files, kFile);
  // From here Mine keeps the values this session has, except that its subkey Lists follows the
  // file like other keys.
  own.keep(L"All\\Mine", L"Lists");
  other.load(machine.files, kFile);
  for (const wchar_t* key : {L"All\\Mine", L"All\\Mine\\Lists", L"All\\Theirs"})
    other[key].values[L"a"] = RegistryValue::ofNumber(2);
  other.save(machine.files, kFile);
  // Unsaved changes: they must survive takeStored, which brings the other session's a as 2 into
  // Theirs beside this b.
  own[L"All\\Theirs"].values[L"b"] = own[L"All\\Mine"].values[L"b"] = RegistryValue::ofNumber(3);
  own.takeStored(machine.files, kFile);
  EXPECT_EQ(value(own.find(L"All\\Mine"), L"a"), 1u);
  EXPECT_EQ(value(own.find(L"All\\Mine\\Lists"), L"a"), 2u);
  EXPECT_EQ(value(own.find(L"All\\Theirs"), L"a"), 2u);
  EXPECT_EQ(value(own.find(L"All\\Theirs"), L"b"), 3u);
  // The joined view lays this session's changes over the stored key: a is 2 from the file and b is
  // 3 from here, although find still shows a as 1.
  const auto whole = own.joined(L"All\\Mine");
  ASSERT_TRUE(whole);
  EXPECT_EQ(value(&*whole, L"a"), 2u);
  EXPECT_EQ(value(&*whole, L"b"), 3u);

  own.save(machine.files, kFile);
  other.takeStored(machine.files, kFile);
  EXPECT_EQ(value(other.find(L"All\\Mine"), L"b"), 3u);
  // Deleted by the other session, Mine stays here because it is kept, and its survival does not
  // count as a change to save.
  other.find(L"All")->keys.erase(L"Mine");
  other.save(machine.files, kFile);
  own.takeStored(machine.files, kFile);
  EXPECT_EQ(value(own.find(L"All\\Mine"), L"a"), 1u) << "who works with it keeps it";
  EXPECT_FALSE(own.isModified());
  // Keeping another key lets go of Mine, so its deletion shows at once, without another
  // takeStored.
  own.keep(L"All\\Theirs", L"Lists");
  EXPECT_FALSE(own.find(L"All\\Mine"));
}

TEST_F(SettingsTest, ReadsIniFiles) {
  // The byte order mark must not hide the first section. Quotes are taken off but the spaces
  // inside them stay, and only the first equals sign divides name from value.
  machine.files.replace(
      L"C:\\draw.ini",
      "\xEF\xBB\xBF[link]\r\nweb = \" http://a/?b=c \"\r\n; note=1\r\n[Flags]\r\nweb=other\nCount=12 of\n");
  const struct {
    const wchar_t *section, *key, *value;
  } cases[] = {{L"LINK", L"Web", L" http://a/?b=c "},
               {L"flags", L"web", L"other"},
               {L"link", L"count", L"none"},
               {L"other", L"web", L"none"}};
  wchar_t buffer[40];
  for (const auto& c : cases) {
    EXPECT_EQ(GetPrivateProfileStringW(c.section, c.key, L"none", buffer, 40, L"C:\\draw.ini"),
              std::wcslen(c.value));
    EXPECT_EQ(std::wstring(buffer), c.value);
  }
  // Room for four takes three letters and the terminator; the result counts the letters alone.
  EXPECT_EQ(GetPrivateProfileStringW(L"flags", L"web", L"", buffer, 4, L"C:\\draw.ini"), 3u);
  EXPECT_EQ(std::wstring(buffer), L"oth");
  // The number ends at the first character that is no digit, so "12 of" gives 12. A missing file
  // gives the default.
  EXPECT_EQ(GetPrivateProfileIntW(L"flags", L"count", 5, L"C:\\draw.ini"), 12u);
  EXPECT_EQ(GetPrivateProfileIntW(L"flags", L"count", 5, L"C:\\no.ini"), 5u);
}

}  // namespace
