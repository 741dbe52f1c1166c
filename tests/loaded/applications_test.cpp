#include <filesystem>

#include "kstx/registry_access.h"
#include "kxcore/profile_names.h"
#include "tests/support/command_test.h"

namespace {

constexpr const wchar_t* kSample = L"C:\\sample.qlx";

// A user who loads an extension of his own.
class ApplicationLoading : public CommandTest {
 protected:
  ApplicationLoading() {
    const std::filesystem::path built = std::filesystem::path(kModulePath).parent_path() / "sample.qlx";
    for (const wchar_t* name : {kSample, L"C:\\second.qlx"})
      std::filesystem::copy(built, host.machine.files.real(name));
    host.machine.files.replace(L"C:\\broken.qlx", "not a library");
  }

  std::wstring shownBy(std::initializer_list<const wchar_t*> steps) {
    host.machine.transcript.clear();
    type(steps);
    return shown();
  }
  bool knowsGreeting() { return shownBy({L"greet"}).find(L"Hello from") != std::wstring::npos; }
  // The paths of a list that the user's profile keeps.
  std::vector<std::wstring> kept(const wchar_t* list) {
    std::vector<std::wstring> paths;
    const KxString key = KxString().format(L"%s\\%s\\%s\\Dialogs\\Appload\\%s", kxutProfileFileName(),
                                           kxutProfileRootName(), kxutCurrentProfileName(), list);
    const CKdUiRegistryAccess access(HKEY_CURRENT_USER, key);
    DWORD count = 0;
    if (access.IsOpen()) access.GetDWord(KxString().format(L"Num%s", list), count);
    for (DWORD i = 0; i < count; ++i) {
      KxString path;
      access.GetString(KxString().format(L"%d%s", i, list), path);
      paths.emplace_back(path.view());
    }
    return paths;
  }
};

TEST_F(ApplicationLoading, LoadsAndUnloadsByName) {
  type({L"qlx", L"load", L"!set 1152 sample.qlx", L"!click ok"});
  EXPECT_TRUE(knowsGreeting());
  EXPECT_NE(shownBy({L"qlx", L"files"}).find(kSample), std::wstring::npos);
  EXPECT_NE(shownBy({L"qlx", L"groups"}).find(L"SAMPLE"), std::wstring::npos);
  EXPECT_NE(shownBy({L"qlx", L"commands", L"gr*"}).find(L"GREET,GREET"), std::wstring::npos);
  EXPECT_NE(shownBy({L"qlx", L"classes"}).find(L"  SampleClass"), std::wstring::npos);
  EXPECT_NE(shownBy({L"qlx", L"services"}).find(L"SampleService"), std::wstring::npos);
  type({L"qlx", L"unload", L"sample"});
  EXPECT_FALSE(knowsGreeting());
  EXPECT_EQ(shownBy({L"qlx", L"services"}).find(L"SampleService"), std::wstring::npos);
  EXPECT_NE(shownBy({L"qlx", L"unload", L"sample"}).find(L"not loaded"), std::wstring::npos);
}

TEST_F(ApplicationLoading, ShowsOnlyWhatWasReallyLoaded) {
  const std::wstring look =
      shownBy({L"appload", L"!click 42660", L"!click 42657", L"!set 1152 \"sample.qlx\" \"broken.qlx\"",
               L"!click ok", L"!click 42655"});
  EXPECT_NE(look.find(L"已成功加载 sample.qlx"), std::wstring::npos) << look;
  EXPECT_TRUE(knowsGreeting());
  EXPECT_EQ(kept(L"History"), std::vector<std::wstring>{kSample});
  type({L"appload", L"!set 42662 sample.qlx", L"!click 42658", L"!click 42655"});
  EXPECT_FALSE(knowsGreeting());
}

TEST_F(ApplicationLoading, TheStartupSuiteKeepsItsOrderAndIsThereAtTheNextStart) {
  type({L"appload", L"!click 42661", L"!click 42669", L"!set 1152 \"second.qlx\" \"sample.qlx\"",
        L"!click ok", L"!click 42671", L"!click 42655"});
  const std::vector<std::wstring> suite = kept(L"Startup");
  EXPECT_EQ(suite.size(), 2u);
  for (int i = 0; i < 3; ++i) type({L"appload", L"!click 42661", L"!click 42671", L"!click 42655"});
  EXPECT_EQ(kept(L"Startup"), suite);
  EXPECT_FALSE(knowsGreeting());
  host.startupLoaders.run();
  EXPECT_TRUE(knowsGreeting());
}

TEST_F(ApplicationLoading, DroppedFilesAreLoadedAndListedOnlyThen) {
  const std::wstring look =
      shownBy({L"appload", L"!drop 42662 C:\\broken.qlx;C:\\sample.qlx", L"!click 42655"});
  EXPECT_NE(look.rfind(L"- sample.qlx | C:\\sample.qlx"), std::wstring::npos) << look;
  EXPECT_EQ(look.find(L"- broken.qlx"), std::wstring::npos) << look;
}

}  // namespace
