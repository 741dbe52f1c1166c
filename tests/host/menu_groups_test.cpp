/*
 * Loads and unloads menu groups from small JSON files and checks which are there, in what order
 * and under what name. `kxedLoadMenuGroup` gives back the name of the group, or an empty one if it
 * loads nothing. Its second argument says whether the group comes beside the others or as the main
 * one. What is loaded is also kept in the profile, and `takeProfile()` reads that again, as the
 * next session would.
 */
#include "kxcore/menu_groups.h"

#include "host/frame/ui_manager.h"
#include "host/kxcore/system.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/strings/text_encoding.h"
#include "tests/support/host_test.h"

namespace {

class MenuGroupsTest : public HostTest {
 protected:
  // Hands the path back so that a file can be written and loaded in one expression. The pointer is
  // the caller's own.
  const wchar_t* file(const wchar_t* name, std::string_view contents) {
    EXPECT_EQ(host.machine.files.replace(name, contents), FileStatus::Ok);
    return name;
  }
  // Keeps the order of the groups and puts a space after each name, the last one too.
  static std::wstring loaded() {
    std::wstring names;
    for (int i = 0; i < kxedMenuGroupCount(); ++i) names += std::wstring(kxedMenuGroupName(i).view()) + L" ";
    return names;
  }
};

TEST_F(MenuGroupsTest, ComeBesideTheMainOneOrInItsPlace) {
  const wchar_t* office = file(L"C:\\office.cuix", R"({"Group": "Office"})");
  const wchar_t* site = file(L"C:\\site.cuix", R"({"Group": "Site"})");
  const wchar_t* extra = file(L"C:\\extra.cuix", R"({"Group": "Extra"})");
  EXPECT_EQ(kxedLoadMenuGroup(extra, true), L"Extra");
  // Comes second but stands first: the place of the main group doesn't depend on when it was
  // loaded.
  EXPECT_EQ(kxedLoadMenuGroup(office, false), L"Office");
  EXPECT_EQ(loaded(), L"Office Extra ");
  // Only one group can be the main one, so Site pushes Office out, and Extra stays.
  EXPECT_EQ(kxedLoadMenuGroup(site, false), L"Site");
  EXPECT_EQ(loaded(), L"Site Extra ");
  EXPECT_EQ(kxedLoadMenuGroup(extra, true), L"") << "it is there already";
  // Paths are compared without regard to case, as are the names of groups further down.
  EXPECT_TRUE(kxedIsMenuFileLoaded(L"c:\\EXTRA.cuix"));
  EXPECT_EQ(host.system.vrUiManager()->menuGroupOf(site), L"Site");

  KxString main;
  host.system.profileValues.readString(L"General Configuration", L"MenuFile", main);
  EXPECT_EQ(main, site);
  // A fresh object knows nothing but the profile, so finding two groups there shows that both were
  // written down.
  EXPECT_EQ(MenuGroups().all().size(), 2U) << "in the next session";

  EXPECT_TRUE(kxedUnloadMenuGroup(L"site"));
  EXPECT_FALSE(kxedUnloadMenuGroup(L"site"));
  // Site is unloaded, so there is no main group at this moment. Extra, although it is now the
  // first, mustn't be pushed out in its place.
  EXPECT_EQ(kxedLoadMenuGroup(office, false), L"Office");
  EXPECT_EQ(loaded(), L"Office Extra ") << "only a main one goes for another";
}

TEST_F(MenuGroupsTest, GoByTheirFilesWhileTheseAreAway) {
  for (const wchar_t* folder : {L"C:\\near", L"C:\\far", L"C:\\farther"})
    host.machine.files.makeFolder(folder);
  // Three files of one name in three folders. The groups can only be told apart by the whole path,
  // not by the file name.
  kxedLoadMenuGroup(file(L"C:\\near\\signs.cuix", R"({"Group": "Signs"})"), true);
  kxedLoadMenuGroup(file(L"C:\\far\\signs.cuix", R"({"Group": "Marks"})"), true);
  kxedLoadMenuGroup(file(L"C:\\farther\\signs.cuix", R"({"Group": "Lamps"})"), true);
  for (const wchar_t* away : {L"C:\\far\\signs.cuix", L"C:\\farther\\signs.cuix"})
    host.machine.files.remove(away);
  // Two of the files can't be read now, so their group names are unknown. Their paths stand in for
  // the names instead of the groups being dropped.
  host.part<UiManager>().menus.takeProfile();
  EXPECT_EQ(loaded(), L"Signs C:\\far\\signs.cuix C:\\farther\\signs.cuix ");
  EXPECT_TRUE(kxedUnloadMenuGroup(L"C:\\FAR\\signs.cuix"));
  // The file of this one is there, so it goes by its name, while the one before had to be unloaded
  // by its path.
  EXPECT_TRUE(kxedUnloadMenuGroup(L"signs"));
  EXPECT_FALSE(kxedIsMenuGroupLoaded(L"signs"));
  // Reading the profile again shows that both were taken out of it, also the one whose file was
  // away.
  host.part<UiManager>().menus.takeProfile();
  EXPECT_EQ(loaded(), L"C:\\farther\\signs.cuix ");
}

TEST_F(MenuGroupsTest, StayWhenAFileIsDamaged) {
  // Office is the main group, and each damaged file is also tried in its place. The new file has
  // to be read and found good before the old group goes, or Office would be lost.
  kxedLoadMenuGroup(file(L"C:\\office.cuix", R"({"Group": "Office"})"), false);
  for (const char* damaged : {"", "{\"Group\": \"Site\"", "[1]", R"({"Group": 7})", R"({"Group": " "})"})
    for (const bool beside : {false, true})
      EXPECT_EQ(kxedLoadMenuGroup(file(L"C:\\site.cuix", damaged), beside), L"") << damaged;
  EXPECT_EQ(kxedLoadMenuGroup(L"C:\\missing.cuix", false), L"");
  EXPECT_EQ(loaded(), L"Office ");
}

// As all other texts.
TEST_F(MenuGroupsTest, AreReadInEachEncoding) {
  const std::wstring contents = L"{\"Group\": \"图层 m²\"}";
  for (const TextEncoding encoding : {TextEncoding::Utf8, TextEncoding::MarkedUtf8, TextEncoding::Utf16,
                                      TextEncoding::SwappedUtf16, TextEncoding::Ansi}) {
    // Matters for the last of the encodings, which has no mark and is read by the code page of the
    // machine.
    host.machine.ansiCodePage = "windows-936";
    const std::string bytes = encodeText(contents, encoding);
    EXPECT_EQ(decodeText(bytes).encoding, encoding);
    EXPECT_EQ(kxedLoadMenuGroup(file(L"C:\\layers.cuix", bytes), true), L"图层 m²");
    // Every round writes to the same path, and a file that is already loaded gives an empty name,
    // so the group has to go first.
    EXPECT_TRUE(kxedUnloadMenuGroup(L"图层 m²"));
  }
}

TEST_F(MenuGroupsTest, SayThatTheirLettersAreThoseOfAnotherCountry) {
  host.machine.ansiCodePage = "windows-932";
  // FC is the ü of windows-1252. In windows-932 it begins a character of two bytes, and with the r
  // after it makes none.
  kxedLoadMenuGroup(file(L"C:\\doors.cuix", "{\"Group\": \"T\xFCren\"}"), true);
  EXPECT_NE(shown().find(L"another country's encoding"), std::wstring::npos);
  // Without this the hint from loading would still be there and the second check would pass by
  // itself.
  host.machine.transcript.clear();
  host.part<UiManager>().menus.takeProfile();
  EXPECT_NE(shown().find(L"another country's encoding"), std::wstring::npos) << "in the next session";
}

}  // namespace
