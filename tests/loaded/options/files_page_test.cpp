/*
 * Edits the list of support folders and the enterprise menu file on the files page and checks what
 * the profile holds afterwards. The fixture makes four folders and stores three of them as a path
 * with semicolons. with() opens the dialog at an entry, plays the steps and confirms, so a test
 * needs just the edits and the expected path. The menu test also follows which groups are loaded
 * while one file replaces another. The last test plays random edits beside a plain list that says
 * what must be stored.
 */
#include <random>

#include "host/frame/menu_groups.h"
#include "host/frame/ui_manager.h"
#include "host/kxcore/command_line.h"
#include "kxcore/menu_groups.h"
#include "platform/machine/call_log.h"
#include "platform/machine/files.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/loaded/options/options_test.h"
#include "tests/support/random_numbers.h"

namespace {

class FilesPage : public OptionsTest {
 protected:
  FilesPage() {
    // All four exist, as the page refuses a folder that doesn't. C:\d isn't in the stored path and
    // so is free to be added.
    for (const wchar_t* folder : {L"C:\\a", L"C:\\b", L"C:\\c", L"C:\\d"})
      host.machine.files.makeFolder(folder);
    store(L"C:\\a;C:\\b;C:\\c");
  }
  void store(const wchar_t* path) { host.system.profileValues.writeString(L"General", L"KSTX", path); }
  std::wstring path() const { return profileText(L"General", L"KSTX"); }
  // Does the steps with an entry of the path selected.
  void with(const wchar_t* entry, std::initializer_list<const wchar_t*> steps) {
    const std::wstring select = std::wstring(L"!set 42032 支持文件搜索路径") + entry;
    user({L"options", select.c_str()});
    user(steps);
    type({L"!click ok"});
  }
  // Gives the name back so that a file can be written and named in one expression.
  const wchar_t* menu(const wchar_t* file, std::string_view contents) {
    EXPECT_EQ(host.machine.files.replace(file, contents), FileStatus::Ok);
    return file;
  }
};

TEST_F(FilesPage, AddsMovesAndRemovesFolders) {
  with(L"", {L"!click 42035", L"!type C:\\d", L"!enter"});
  EXPECT_EQ(path(), L"C:\\a;C:\\b;C:\\c;C:\\d");
  // Two moves up: a;b;c becomes a;c;b and then c;a;b, with d still last.
  with(L"/C:\\c", {L"!click 42037", L"!click 42037"});
  EXPECT_EQ(path(), L"C:\\c;C:\\a;C:\\b;C:\\d");
  // Without a, c;b;d is left. The move down has no selection of its own and takes c, the one
  // before the removed folder, which gives b;c;d.
  with(L"/C:\\a", {L"!click 42036", L"!click 42038"});
  EXPECT_EQ(path(), L"C:\\b;C:\\c;C:\\d") << "the one before was selected";
  // The new text is kept as typed: C:\A stands in the path with its capital letter, though the
  // folder was made as C:\a.
  with(L"/C:\\b", {L"!key F2", L"!type C:\\A", L"!enter"});
  EXPECT_EQ(path(), L"C:\\A;C:\\c;C:\\d");
}

TEST_F(FilesPage, FindsAScriptInAFolderThatWasAdded) {
  host.machine.files.replace(L"C:\\d\\draw.scr", "point 1,2\n");
  with(L"", {L"!click 42035", L"!type C:\\d", L"!enter"});
  // The dialog is closed by now, so the script is found through the stored path, and its one point
  // makes one entity.
  type({L"script", L"draw.scr", L"!click ok"});
  EXPECT_EQ(entityCount(), 1) << shown();
}

TEST_F(FilesPage, KeepsAnEntryInEditUntilItCanStay) {
  // The missing folder is refused on enter and again on ok, and the edit stays open. So the second
  // folder is typed into that same edit, and the ok of with() can then end the dialog.
  with(L"", {L"!click 42035", L"!type C:\\missing", L"!enter", L"!click ok", L"!type C:\\d"});
  EXPECT_EQ(path(), L"C:\\a;C:\\b;C:\\c;C:\\d") << shown();
  // The move up has made a;b;d;c. Apply is refused while the edit is open; escape drops the edit
  // alone, and the move is stored with the ok.
  with(L"/C:\\d", {L"!click 42037", L"!key F2", L"!type C:\\missing", L"!enter", L"!click 42006", L"!esc"});
  EXPECT_EQ(path(), L"C:\\a;C:\\b;C:\\d;C:\\c") << "the refusal left the other changes";
  store(L"E:\\gone");
  // The folder is missing, but the edit was given up, so the old entry isn't held against the user
  // and stays as it was.
  with(L"/E:\\gone", {L"!key F2", L"!esc", L"!click 42006"});
  EXPECT_EQ(path(), L"E:\\gone");
}

TEST_F(FilesPage, KeepsOneEmptyEntryOfAList) {
  store(L"C:\\a");
  // Removing the last folder leaves an empty entry that is already in edit, so the new name is
  // typed without F2.
  with(L"/C:\\a", {L"!click 42036", L"!type C:\\b", L"!enter"});
  EXPECT_EQ(path(), L"C:\\b");
  with(L"/C:\\b", {L"!click 42036", L"!enter"});
  EXPECT_EQ(path(), L"");
  // The empty entry must not count as a folder, or the path would start with a semicolon.
  with(L"", {L"!click 42035", L"!type C:\\c", L"!enter"});
  EXPECT_EQ(path(), L"C:\\c");
}

TEST_F(FilesPage, KeepsTheOldEnterpriseMenuUntilThereIsAnother) {
  const auto choose = [&](const wchar_t* file) {
    type({L"options", L"!set 42032 企业自定义文件", L"!click 42034", L"!click 42034", L"!set 1152 ", file,
          L"!click ok", L"!click ok"});
  };
  host.system.profileValues.writeString(L"General Configuration", L"EnterpriseMenuFile",
                                        menu(L"C:\\old.cuix", R"({"Group": "Old"})"));
  // The profile alone names the file; the group has to be loaded too, as it would be in a running
  // host.
  kxedLoadMenuGroup(L"C:\\old.cuix", true);
  menu(L"C:\\damaged.cuix", "{");
  menu(L"C:\\new.cuix", R"({"Group": "New"})");
  choose(L"C:\\damaged.cuix");
  EXPECT_TRUE(kxedIsMenuGroupLoaded(L"Old"));
  const std::wstring complaint = L"It can't be read", all = shown();
  EXPECT_NE(all.find(complaint), all.npos);
  // The first and the last place of the complaint are the same, so it is there once.
  EXPECT_EQ(all.find(complaint), all.rfind(complaint)) << "once is enough";
  choose(L"C:\\new.cuix");
  EXPECT_FALSE(kxedIsMenuGroupLoaded(L"Old"));
  EXPECT_TRUE(kxedIsMenuGroupLoaded(L"New"));
  int place = 0;
  host.system.profileValues.readInt(kOtherMenuFiles, L"C:\\new.cuix", place);
  EXPECT_EQ(place, 2) << "it came while the old one was there";
  // This name differs from that of the loaded group in case alone. Both can't be there together,
  // so the old group has to go before the new one comes.
  menu(L"C:\\newer.cuix", R"({"Group": "new"})");
  host.machine.user.hasFailed = false;
  choose(L"C:\\newer.cuix");
  EXPECT_FALSE(host.machine.user.hasFailed);
  EXPECT_TRUE(kxedIsMenuFileLoaded(L"C:\\newer.cuix")) << "its group has the old one's name";
  EXPECT_FALSE(kxedIsMenuFileLoaded(L"C:\\new.cuix"));
  choose(L"C:\\damaged.cuix");
  choose(L"C:\\new.cuix");
  EXPECT_TRUE(kxedIsMenuFileLoaded(L"C:\\new.cuix")) << "after one that can't be read";
  // The file vanishes and the menus are read from the profile again. The group then goes by the
  // name of its file, and choosing another file must remove it under that name.
  host.machine.files.remove(L"C:\\new.cuix");
  host.part<UiManager>().menus.takeProfile();
  EXPECT_TRUE(kxedIsMenuGroupLoaded(L"C:\\new.cuix"));
  choose(L"C:\\newer.cuix");
  EXPECT_FALSE(kxedIsMenuGroupLoaded(L"C:\\new.cuix")) << "whose file is gone";
}

// Beside a plain list. What is refused stays in the edit until the user gives it up.
TEST_F(FilesPage, HasWhatRandomEditsLeave) {
  RandomNumbers random;
  // A number below count, which must not be zero. That is why an empty list is asked about before
  // its size is used.
  const auto any = [&](std::size_t count) { return random() % count; };
  const std::vector<std::wstring> folders{L"C:\\a", L"C:\\b", L"C:\\c", L"C:\\d"};
  std::vector<std::wstring> stored{L"C:\\a", L"C:\\b", L"C:\\c"};
  for (int session = 0; session < 15; ++session) {
    // list is what the dialog shows, stored what the profile must hold. They part with an edit and
    // meet again with apply or ok.
    std::vector<std::wstring> list = stored, steps{L"options"};
    // Remembers how many steps there were at the last apply. If none was added since, apply is
    // left out.
    std::size_t isApplied = steps.size();  // with so many
    const auto select = [&](std::size_t at) { steps.push_back(L"!set 42032 支持文件搜索路径/" + list[at]); };
    for (std::size_t count = any(8); count > 0; --count) {
      const std::size_t at = list.empty() ? 0 : any(list.size());
      const std::wstring folder = folders[any(folders.size())];
      // Entries are found by their names, so that each is there once.
      const bool isThere = std::find(list.begin(), list.end(), folder) != list.end();
      switch (any(6)) {
        case 0:
          if (isThere) break;
          steps.insert(steps.end(),
                       {L"!set 42032 支持文件搜索路径", L"!click 42035", L"!type " + folder, L"!enter"});
          list.push_back(folder);
          break;
        case 1:
          // The last folder isn't removed here, since that would leave an empty entry in edit,
          // which the plain list doesn't know.
          if (list.size() < 2) break;
          select(at);
          steps.push_back(L"!click 42036");
          list.erase(list.begin() + static_cast<std::ptrdiff_t>(at));
          break;
        case 2:
          if (at + 1 >= list.size()) break;
          select(at);
          steps.push_back(L"!click 42038");
          std::swap(list[at], list[at + 1]);
          break;
        case 3:
          if (list.empty() || isThere) break;
          select(at);
          // The missing folder is refused by enter and by apply, then a good one is typed into the
          // same edit. stored stays as it is, because that apply did nothing.
          steps.insert(steps.end(), {L"!key F2", L"!type C:\\missing", L"!enter", L"!click 42006",
                                     L"!type " + folder, L"!enter"});
          list[at] = folder;
          break;
        case 4:
          if (list.empty()) break;
          select(at);
          // Escape brings the old name back, so the list doesn't change. The steps still count,
          // and a later apply is played.
          steps.insert(steps.end(), {L"!key F2", L"!type C:\\missing", L"!esc"});
          break;
        default:
          if (steps.size() == isApplied) break;
          steps.push_back(L"!click 42006");
          isApplied = steps.size();
          stored = list;
      }
    }
    const bool isKept = any(3) != 0;
    steps.push_back(isKept ? L"!click ok" : L"!click cancel");
    // After cancel the profile keeps what was applied last, or what it had before the session.
    if (isKept) stored = list;
    std::wstring done, expected;
    for (const std::wstring& step : steps) {
      host.machine.user.does(step);
      done += step + L"; ";
    }
    // The steps were just queued; the command line works through them here, and then the path can
    // be compared.
    host.commandLine.run();
    for (const std::wstring& folder : stored) expected += (expected.empty() ? L"" : L";") + folder;
    ASSERT_EQ(path(), expected) << done;
  }
}

}  // namespace
