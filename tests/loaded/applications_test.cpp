#include <filesystem>

#include "host/applications/applications.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "kstx/registry_access.h"
#include "kxcore/profile_names.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/support/command_test.h"
#include "tests/support/module.h"
#include "tests/support/random_numbers.h"

namespace {

constexpr const wchar_t* kSample = L"C:\\sample.qlx";

// A user who loads an extension of his own.
class ApplicationLoading : public CommandTest {
 protected:
  ApplicationLoading() {
    const std::filesystem::path built = std::filesystem::path(kModulePath).parent_path();
    std::filesystem::copy(built / "sample.qlx", host.machine.files.real(kSample));
    std::filesystem::copy(built / "other.qlx", host.machine.files.real(L"C:\\second.qlx"));
    host.machine.files.replace(L"C:\\broken.qlx", "not a library");
  }

  static std::filesystem::path built(const char* name) {
    return std::filesystem::path(kModulePath).parent_path() / name;
  }
  // What is shown when the user loads his program.
  std::wstring load() { return shownBy({L"qlx", L"load", L"!set 1152 sample.qlx", L"!click ok"}); }
  std::wstring unload() { return shownBy({L"qlx", L"unload", L"sample"}); }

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

TEST_F(ApplicationLoading, LeavesNothingBehindWhenTheSessionEnds) {
  type({L"qlx", L"load", L"!set 1152 sample.qlx", L"!click ok", L"new", L"closeall"});
  EXPECT_TRUE(host.documents.all().empty());
  host.applications.unloadAll();  // any fault fails the test
}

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

TEST_F(ApplicationLoading, ExtensionsGoInAnyOrder) {
  for (const wchar_t* first : {L"sample", L"second"}) {
    for (const wchar_t* name : {L"!set 1152 sample.qlx", L"!set 1152 second.qlx"})
      type({L"qlx", L"load", name, L"!click ok"});
    const bool isSample = first == std::wstring_view(L"sample");
    type({L"qlx", L"unload", first});
    EXPECT_EQ(knowsGreeting(), !isSample);
    const std::wstring services = shownBy({L"qlx", L"services"});
    EXPECT_EQ(services.find(L"SampleService") == std::wstring::npos, isSample);
    EXPECT_EQ(services.find(L"OtherService") == std::wstring::npos, !isSample);
    type({L"qlx", L"unload", isSample ? L"second" : L"sample"});
    EXPECT_EQ(shownBy({L"qlx", L"services"}).find(L"Service\n"), std::wstring::npos);
  }
}

TEST_F(ApplicationLoading, TheUsersFileMayChangeAtAnyTime) {
  const std::filesystem::path file = host.machine.files.real(kSample);
  for (int round = 0; round < 20; ++round) {
    const bool isOther = round % 2 == 0;
    const std::filesystem::path next = built(isOther ? "other.qlx" : "sample.qlx");
    EXPECT_EQ(load().find(L"can't be loaded"), std::wstring::npos);
    if (round % 4 < 2) {
      std::filesystem::copy_file(next, file, std::filesystem::copy_options::overwrite_existing);
    } else {
      std::filesystem::copy_file(next, file.string() + ".new");
      std::filesystem::rename(file.string() + ".new", file);
    }
    EXPECT_NE(load().find(L"an earlier build of it is loaded"), std::wstring::npos);
    EXPECT_NE(shownBy({isOther ? L"greet" : L"salute"}).find(L"extension. 1\n"), std::wstring::npos);
    unload();
  }
}

TEST_F(ApplicationLoading, TellsWhatNeverLeavesMemory) {
  const std::filesystem::path file = host.machine.files.real(kSample);
  const auto overwrite = std::filesystem::copy_options::overwrite_existing;
  std::filesystem::copy_file(built("lasting.qlx"), file, overwrite);
  load();
  EXPECT_TRUE(knowsGreeting());
  EXPECT_NE(unload().find(L"-fno-gnu-unique"), std::wstring::npos);
  EXPECT_FALSE(knowsGreeting());
  load();
  EXPECT_NE(shownBy({L"greet"}).find(L"extension. 2\n"), std::wstring::npos);
  unload();
  std::filesystem::copy_file(built("other.qlx"), file, overwrite);
  EXPECT_NE(load().find(L"-fno-gnu-unique"), std::wstring::npos);
  EXPECT_EQ(shownBy({L"salute"}).find(L"Hello"), std::wstring::npos);
}

TEST_F(ApplicationLoading, TheLibrariesBesideItMayChangeToo) {
  const auto overwrite = std::filesystem::copy_options::overwrite_existing;
  std::filesystem::copy_file(built("helped.qlx"), host.machine.files.real(kSample), overwrite);
  EXPECT_NE(load().find(L"libhelper.so"), std::wstring::npos) << "it isn't there yet";
  const std::filesystem::path helper = host.machine.files.real(L"C:\\libhelper.so");
  for (int round = 0; round < 3; ++round) {
    std::filesystem::copy_file(built("libhelper.so"), helper, overwrite);
    load();
    EXPECT_NE(shownBy({L"greet"}).find(L"extension. 1\n"), std::wstring::npos);
    std::filesystem::resize_file(helper, 0);
    EXPECT_NE(shownBy({L"greet"}).find(L"extension. 2\n"), std::wstring::npos);
    EXPECT_NE(load().find(L"an earlier build of it is loaded"), std::wstring::npos);
    EXPECT_EQ(unload().find(L"stays"), std::wstring::npos);
    EXPECT_NE(load().find(L"can't be loaded"), std::wstring::npos);
  }
}

TEST_F(ApplicationLoading, ItsCommandsMayThrow) {
  load();
  EXPECT_NE(shownBy({L"fail"}).find(L"FAIL has failed"), std::wstring::npos);
  EXPECT_TRUE(knowsGreeting());
  EXPECT_EQ(unload().find(L"can't be unloaded"), std::wstring::npos);
}

TEST_F(ApplicationLoading, SurvivesFilesThatCantBeLoaded) {
  std::string whole, part;
  ASSERT_EQ(host.machine.files.read(kSample, whole), FileStatus::Ok);
  RandomNumbers random;
  for (int i = 0; i < 20; ++i) {
    host.machine.files.replace(kSample, whole.substr(0, random() % whole.size()));
    ASSERT_NE(load().find(L"can't be loaded"), std::wstring::npos);
  }
  std::filesystem::copy_file(built("failing.qlx"), host.machine.files.real(kSample),
                             std::filesystem::copy_options::overwrite_existing);
  EXPECT_NE(load().find(L"no licence"), std::wstring::npos);
}

TEST_F(ApplicationLoading, WhatItHasRegisteredKeepsItFromGoingAndNothingElse) {
  load();
  type({L"watch"});
  EXPECT_NE(unload().find(L"database reactor"), std::wstring::npos);
  type({L"circle 0,0 1", L"unwatch"});
  EXPECT_EQ(unload().find(L"can't be unloaded"), std::wstring::npos);
  load();
  type({L"watch", L"new", L"closeall", L"!click no", L"new"});
  EXPECT_EQ(unload().find(L"can't be unloaded"), std::wstring::npos);
}

TEST_F(ApplicationLoading, WhatWouldCallItLaterKeepsItFromGoing) {
  const struct {
    const wchar_t* number;
    const wchar_t* kind;
  } kHeld[] = {{L"0", L"timer"},
               {L"1", L"timer"},
               {L"2", L"window"},
               {L"3", L"accelerators of the frame"},
               {L"4", L"frame callback"},
               {L"5", L"push-information callback"},
               {L"6", L"start-up loaders"},
               {L"7", L"status bar pane"}};
  for (const auto& [number, kind] : kHeld) {
    load();
    type({L"hold", number});
    EXPECT_NE(unload().find(std::wstring(L"still there (1 ") + kind), std::wstring::npos) << number;
    type({L"!wait 3000", L"letgo", number});
    EXPECT_EQ(unload().find(L"can't be unloaded"), std::wstring::npos) << number;
  }
}

TEST_F(ApplicationLoading, ItsCommandRunsInPlaceOfABuiltInOneThatIsUndefined) {
  load();
  EXPECT_EQ(shownBy({L"line 0,0 1,1", L""}).find(L"own line"), std::wstring::npos);
  EXPECT_NE(shownBy({L"undefine line", L"line"}).find(L"own line"), std::wstring::npos);
  EXPECT_EQ(shownBy({L".line 0,0 1,1", L""}).find(L"own line"), std::wstring::npos);
  unload();
  EXPECT_NE(shownBy({L"line"}).find(L"Unknown command"), std::wstring::npos);
  EXPECT_EQ(shownBy({L"redefine line", L"line 0,0 1,1", L""}).find(L"Unknown"), std::wstring::npos);
}

TEST_F(ApplicationLoading, LoadsAgainFromTheHistory) {
  type(
      {L"appload", L"!click 42660", L"!click 42657", L"!set 1152 sample.qlx", L"!click ok", L"!click 42655"});
  type({L"qlx", L"unload", L"sample"});
  type({L"appload", L"!set 42656 历史记录列表", L"!dblclick 42663 sample.qlx", L"!click 42655"});
  EXPECT_TRUE(knowsGreeting());
  type({L"appload", L"!set 42663 sample.qlx", L"!click 42659", L"!esc"});
  EXPECT_EQ(kept(L"History"), std::vector<std::wstring>{kSample});
  type({L"appload", L"!set 42663 sample.qlx", L"!click 42659", L"!click 42655"});
  EXPECT_EQ(kept(L"History"), std::vector<std::wstring>{});
}

// The count says more than there is.
TEST_F(ApplicationLoading, ADamagedSuiteDoesntDelayTheStart) {
  const KxString key = KxString().format(L"%s\\%s\\%s\\Dialogs\\Appload\\Startup", kxutProfileFileName(),
                                         kxutProfileRootName(), kxutCurrentProfileName());
  const CKdUiRegistryWriteAccess access(HKEY_CURRENT_USER, key);
  access.SetString(L"0Startup", kSample);
  access.SetString(L"2Startup", L"C:\\second.qlx");
  for (const DWORD count : {0x7FFFFFFFu, 0xFFFFFFFFu}) {
    access.SetDWord(L"NumStartup", count);
    host.startupLoaders.run();
    EXPECT_TRUE(knowsGreeting() || count == 0xFFFFFFFF);
    type({L"qlx", L"unload", L"sample"});
  }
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

TEST_F(ApplicationLoading, EachStartTellsOfLispThatNothingHereRuns) {
  host.machine.files.replace(L"C:\\tools.lsp", "");
  type({L"appload", L"!click 42661", L"!click 42669", L"!set 1152 tools.lsp", L"!click ok", L"!click 42671",
        L"!click 42655"});
  host.machine.transcript.clear();
  host.startupLoaders.run();
  EXPECT_NE(shown().find(L"\"C:\\tools.lsp\" can't be loaded"), std::wstring::npos) << shown();
}

TEST_F(ApplicationLoading, TheStartupSuiteHasGrownOnlyOnceItIsClosed) {
  const auto added = [&](const wchar_t* end) {
    return shownBy({L"appload", L"!click 42661", L"!click 42669", L"!set 1152 sample.qlx", L"!click ok", end,
                    L"!esc"})
               .find(L"添加到\"启动\"组") != std::wstring::npos;
  };
  EXPECT_FALSE(added(L"!esc"));
  EXPECT_TRUE(added(L"!click 42671"));
  EXPECT_FALSE(added(L"!click 42671")) << "it was there already";
}

// The suite as a plain list, changed in its dialog and kept by Close only.
TEST_F(ApplicationLoading, TheStartupSuiteIsWhatTheUserLeftInIt) {
  RandomNumbers random;
  std::vector<std::wstring> kept;
  const auto name = [](unsigned i) { return std::wstring(1, static_cast<wchar_t>(L'a' + i)) + L".qlx"; };
  for (unsigned i = 0; i < 6; ++i) host.machine.files.replace(L"C:\\" + name(i), "");
  for (int round = 0; round < 60; ++round) {
    std::vector<std::wstring> list = kept;
    std::vector<std::wstring> steps{L"appload", L"!click 42661"};
    for (unsigned step = random() % 5; step > 0; --step) {
      const std::wstring file = name(random() % 6), path = L"C:\\" + file;
      const auto place = std::find(list.begin(), list.end(), path);
      if (random() % 3 != 0) {
        steps.insert(steps.end(), {L"!click 42669", L"!set 1152 " + file, L"!click ok"});
        if (place == list.end()) list.insert(list.begin(), path);
      } else if (place != list.end()) {
        steps.insert(steps.end(), {L"!set 42668 " + file, L"!click 42670"});
        list.erase(place);
      }
    }
    const bool isKept = random() % 3 != 0;
    steps.push_back(isKept ? L"!click 42671" : L"!esc");
    steps.push_back(random() % 2 ? L"!click 42655" : L"!esc");
    for (const std::wstring& step : steps) host.machine.user.does(step);
    host.commandLine.run();
    if (isKept) kept = list;
    ASSERT_EQ(this->kept(L"Startup"), kept) << "in round " << round;
  }
}

TEST_F(ApplicationLoading, DroppedFilesAreLoadedAndListedOnlyThen) {
  const std::wstring look =
      shownBy({L"appload", L"!drop 42662 C:\\broken.qlx;C:\\sample.qlx", L"!click 42655"});
  EXPECT_NE(look.rfind(L"- sample.qlx | C:\\sample.qlx"), std::wstring::npos) << look;
  EXPECT_EQ(look.find(L"- broken.qlx"), std::wstring::npos) << look;
}

}  // namespace
