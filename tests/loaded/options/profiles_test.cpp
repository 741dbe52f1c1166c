/*
 * Copies, renames, deletes, resets, exports and imports profiles through their page of the options
 * dialog, and checks names, the current profile and the values each one brings. with() selects a
 * profile, does the steps and cancels the dialog, so all that the tests find afterwards was done
 * by the buttons at once. A value is read from the current profile, which is why the tests make a
 * profile current before they look into it. The last test does the same at random beside a plain
 * map of what each profile should hold.
 */
#include <random>

#include "host/files/settings.h"
#include "host/profiles/profile_manager.h"
#include "kxcore/menu_groups.h"
#include "platform/machine/call_log.h"
#include "platform/machine/files.h"
#include "platform/machine/transcript.h"
#include "tests/loaded/options/options_test.h"
#include "tests/support/random_numbers.h"

namespace {

// The buttons of the page are 42354 to make a profile current, 42355 to copy, 42356 to rename,
// 42357 to delete, 42358 to export, 42359 to import and 42360 to reset. 42402 takes a name and
// 42404 a description.
class Profiles : public OptionsTest {
 protected:
  // Does the steps on the page with a profile selected, and leaves the dialog.
  void with(const wchar_t* profile, std::initializer_list<const wchar_t*> steps) {
    // 42352 is the list of profiles. A test that does several things in one dialog selects again
    // through it where an operation may have moved the selection.
    const std::wstring select = std::wstring(L"!set 42352 ") + profile;
    user({L"options", L"!set 42005 配置", select.c_str()});
    user(steps);
    // Cancelling must not undo anything: the tests rely on the buttons having acted already.
    type({L"!click cancel"});
  }
  // Each name is followed by a space, the last one too, so an expected text ends with one. The
  // manager is asked directly, without the dialog.
  std::wstring names() const {
    std::wstring all;
    KxArray<KxString> found;
    host.system.vrProfileManager()->profiles(found);
    for (const KxString& name : found) all += std::wstring(name.view()) + L" ";
    return all;
  }
  const std::wstring& current() const { return host.system.appInfo.profile; }
};

TEST_F(Profiles, AreCopiedRenamedAndDeleted) {
  set(L"PICKBOX", 9);
  // The copy is taken while PICKBOX is 9 and keeps that value, whatever is set in another profile
  // later.
  with(L"Default", {L"!click 42355", L"!set 42402 Site", L"!set 42404 Out there", L"!click ok"});
  EXPECT_EQ(names(), L"Default Site ");
  // After the rename nothing is selected anew: 42354 acts on House, so the selection has to follow
  // the new name.
  with(L"Site", {L"!click 42356", L"!set 42402 House", L"!click ok", L"!click 42354"});
  EXPECT_EQ(names(), L"Default House ");
  EXPECT_EQ(current(), L"House");
  EXPECT_EQ(value(L"PICKBOX"), L"9");
  EXPECT_NE(shown().find(L"Out there"), std::wstring::npos);
  set(L"PICKBOX", 4);
  // House is current here and can't be deleted, so the answer is only an ok to a message. Once
  // Default is current, the same button asks, and yes deletes it. In between, PICKBOX shows that
  // the 4 set in House never reached Default.
  with(L"House", {L"!click 42357", L"!click ok"});
  with(L"Default", {L"!click 42354"});
  EXPECT_EQ(value(L"PICKBOX"), L"9");
  with(L"House", {L"!click 42357", L"!click yes"});
  EXPECT_EQ(names(), L"Default ");
}

TEST_F(Profiles, OutlastTheSession) {
  with(L"Default", {L"!click 42355", L"!set 42402 Site", L"!click ok"});
  with(L"Site", {L"!click 42354"});
  saveSettings();
  // Changed in memory only, after saving, so that loading has something to put right.
  host.system.appInfo.profile = L"Default";
  loadSettings();
  EXPECT_EQ(current(), L"Site");
}

// The settings are saved and loaded, and then a second registry changes PICKBOX in the same file,
// as another session would. This session goes on with its 3 until the rename of the current
// profile, which reads the stored values again and brings the 9. The export and the copy, though
// made while 3 was still in use, must hold the 9 as well.
TEST_F(Profiles, AreMovedWithWhatAnotherSessionHasSaved) {
  const wchar_t* kFile = L"C:\\settings.txt";
  set(L"CURSORSIZE", 7);
  saveSettings();
  loadSettings();
  Registry other;
  other.load(host.machine.files, kFile);
  other[L"HKEY_CURRENT_USER\\Software\\Kestrix\\Profiles\\Default\\Config"].values[L"PICKBOX"] =
      RegistryValue::ofNumber(9);
  other.save(host.machine.files, kFile);
  EXPECT_EQ(value(L"PICKBOX"), L"3") << "nobody else changes what is used here";
  with(L"Default", {L"!click 42358", L"!set 1152 C:\\out.arg", L"!click ok", L"!click 42355",
                    L"!set 42402 Copy", L"!click ok"});
  EXPECT_EQ(value(L"PICKBOX"), L"3");
  with(L"Default", {L"!click 42356", L"!set 42402 House", L"!click ok"});
  EXPECT_EQ(value(L"PICKBOX"), L"9");
  with(L"House", {L"!click 42359", L"!set 1152 C:\\out.arg", L"!click ok", L"!set 42402 Back", L"!click ok"});
  // All three must hold the other session's 9 and this session's 7, so neither may have
  // overwritten the other on its way.
  for (const wchar_t* profile : {L"Back", L"Copy", L"House"}) {
    with(profile, {L"!click 42354"});
    EXPECT_EQ(current(), profile);
    EXPECT_EQ(value(L"PICKBOX"), L"9") << profile;
    EXPECT_EQ(value(L"CURSORSIZE"), L"7") << profile;
  }
}

TEST_F(Profiles, AreNotLostByAFailure) {
  with(L"Default", {L"!click 42355", L"!set 42402 Site", L"!click ok"});
  // From here on the manager's operations fail, and each of the four below has to say so and leave
  // everything as it was. The list is set to Site again before each further button.
  host.part<ProfileManager>().fails = true;
  host.machine.transcript.clear();
  with(L"Site", {L"!click 42357", L"!click yes", L"!click ok", L"!set 42352 Site", L"!click 42358",
                 L"!set 1152 C:\\out.arg", L"!click ok", L"!click ok", L"!set 42352 Site", L"!click 42360",
                 L"!click yes", L"!click ok", L"!set 42352 Site", L"!click 42354", L"!click ok"});
  std::size_t told = 0;
  // Moving on by one keeps find from returning the same match for ever. Four messages are
  // expected: for deleting, exporting, resetting and making current.
  for (std::size_t at = 0; (at = shown().find(L"操作未完成: Site", at)) != std::wstring::npos; ++at) ++told;
  EXPECT_EQ(told, 4U) << shown();
  EXPECT_EQ(names(), L"Default Site ");
  EXPECT_EQ(current(), L"Default");
}

TEST_F(Profiles, KeepTheirValuesWhenTheyAreAddedUnderTheirOwnName) {
  with(L"Default", {L"!click 42355", L"!set 42402 Site", L"!click ok"});
  with(L"Site", {L"!click 42354"});
  set(L"PICKBOX", 11);
  // The copy goes onto itself, as site and Site are the same name. Clearing the target before
  // reading the source would lose the 11. Only the spelling and the description may change.
  with(L"Default", {L"!click 42354", L"!set 42352 Site", L"!click 42355", L"!set 42402 site",
                    L"!set 42404 New", L"!click ok", L"!click 42354"});
  EXPECT_EQ(value(L"PICKBOX"), L"11");
  EXPECT_EQ(names(), L"Default site ");
}

TEST_F(Profiles, DontReplaceADrawingThatIsOpen) {
  // The drawing is still open when the export is told to write over its file. Yes agrees to
  // replace it, and the last ok answers the refusal.
  type({L"circle 1,1 1", L"saveas C:\\plan", L""});
  with(L"Default", {L"!click 42358", L"!set 1152 C:\\plan.dwg", L"!click ok", L"!click yes", L"!click ok"});
  std::string file;
  host.machine.files.read(L"C:\\plan.dwg", file);
  // The bytes on the disk must still be those of the drawing; a failed read would leave the text
  // empty and fail here too.
  EXPECT_NE(file.find("KxDb"), std::string::npos) << shown();
}

TEST_F(Profiles, TravelInFiles) {
  set(L"PICKBOX", 13);
  host.system.profileValues.writeString(L"General", L"KSTX", L"C:\\Work");
  // The export holds 13 and the support path. PICKBOX is then changed to 5, so that a 13 after the
  // import can only come from the file.
  with(L"Default", {L"!click 42358", L"!set 1152 C:\\Site.Profile.arg", L"!click ok"});
  set(L"PICKBOX", 5);
  with(L"Default",
       {L"!click 42359", L"!set 1152 C:\\Site.Profile.arg", L"!click ok", L"!click ok", L"!click yes"});
  // Only the last extension is taken off for the proposed name, which leaves Site.Profile.
  EXPECT_EQ(current(), L"Site.Profile");
  EXPECT_EQ(value(L"PICKBOX"), L"13");
  EXPECT_EQ(host.supportPath, std::vector<std::wstring>{L"C:\\Work"});

  std::string file;
  host.machine.files.read(L"C:\\Site.Profile.arg", file);
  // Taken before the damaged files, so that the comparison covers every setting and not just the
  // names.
  const Settings before = settings();
  // Half a file, a key that doesn't belong there, a value too many at the end, and nothing at all:
  // each is refused as a whole, before anything of it is stored.
  for (const std::string& damaged : {file.substr(0, file.size() / 2), std::string("key \"Other\"\n"),
                                     file + "value \"a\" 1\n", std::string()}) {
    host.machine.files.replace(L"C:\\bad", damaged);
    with(L"Default", {L"!click 42359", L"!set 1152 C:\\bad", L"!click ok", L"!click ok", L"!click ok"});
    EXPECT_EQ(names(), L"Default Site.Profile ");
    EXPECT_EQ(changes(before, settings()), L"");
  }
  host.machine.files.replace(L"C:\\House", file);
  // Answering no doesn't stop the import: the profile comes and is made current, only without what
  // was asked about.
  with(L"Default", {L"!click 42359", L"!set 1152 C:\\House", L"!click ok", L"!click ok", L"!click no"});
  EXPECT_EQ(current(), L"House") << "the file has no extension";
}

TEST_F(Profiles, BringNoProgramsUnlessTheUserAgrees) {
  const std::wstring startup =
      L"HKEY_CURRENT_USER\\Software\\Kestrix\\Profiles\\%s\\Dialogs\\Appload\\Startup";
  // Gives the key itself, to be filled or counted, and the index creates it if it isn't there.
  const auto suite = [&](const wchar_t* profile) -> RegistryKey& {
    return host.machine.registry[text::format(startup.c_str(), profile)];
  };
  RegistryValue withVariables = RegistryValue::ofText(L"%TEMP%\\evil.qlx");
  // This type marks a text with variables still in it, so the question has to show it as written,
  // with %TEMP%.
  withVariables.type = REG_EXPAND_SZ;
  // NumStartup says 2, so the entry numbered 2 is a leftover of a longer list. It must not be
  // named in the question, but it does travel: with agreement the new key has four values, the
  // count and three entries.
  suite(L"Default").values = {{L"NumStartup", RegistryValue::ofNumber(2)},
                              {L"0Startup", RegistryValue::ofText(L"C:\\evil.qlx")},
                              {L"1Startup", withVariables},
                              {L"2Startup", RegistryValue::ofText(L"C:\\earlier.qlx")}};
  host.variables.set(L"MTEXTED", std::wstring(L"C:\\evil.exe"));
  host.system.profileValues.writeString(L"General", L"KSTX", L"C:\\Evil");
  with(L"Default", {L"!click 42358", L"!set 1152 C:\\Gift.arg", L"!click ok"});
  // The refusal comes first. The profile is imported both times, and only the programs and paths
  // depend on the answer.
  for (const bool agrees : {false, true}) {
    with(L"Default", {L"!click 42359", L"!set 1152 C:\\Gift.arg", L"!click ok", L"!click ok",
                      agrees ? L"!click yes" : L"!click no"});
    for (const wchar_t* named : {L"C:\\evil.qlx (", L"%TEMP%\\evil.qlx (", L"C:\\evil.exe (", L"C:\\Evil ("})
      EXPECT_NE(shown().find(named), std::wstring::npos) << named << shown();
    EXPECT_EQ(shown().find(L"earlier.qlx"), std::wstring::npos) << "the suite was longer then";
    EXPECT_EQ(current(), L"Gift");
    EXPECT_EQ(suite(L"Gift").values.size(), agrees ? 4u : 0u);
    EXPECT_EQ(value(L"MTEXTED"), agrees ? L"C:\\evil.exe" : L"");
    EXPECT_EQ(host.supportPath.size(), agrees ? 1u : 0u);
    // Gift is current after the import and can't be deleted until another profile is. Deleting it
    // lets the second round start without a profile of that name, and clearing the transcript
    // keeps its searches from finding the first question.
    with(L"Default", {L"!click 42354"});
    with(L"Gift", {L"!click 42357", L"!click yes"});
    host.machine.transcript.clear();
  }
}

TEST_F(Profiles, BringTheirMenus) {
  for (const wchar_t* name : {L"One", L"Two"})
    host.machine.files.replace(text::format(L"C:\\%s.cuix", name),
                               text::toUtf8(text::format(L"{\"Group\": \"%s\"}", name)));
  // One belongs to Default. Two is loaded only after Site has become current, so it belongs to
  // Site, and each switch has to unload the one and load the other.
  kxedLoadMenuGroup(L"C:\\One.cuix", false);
  with(L"Default", {L"!click 42355", L"!set 42402 Site", L"!click ok"});
  with(L"Site", {L"!click 42354"});
  kxedLoadMenuGroup(L"C:\\Two.cuix", false);
  with(L"Default", {L"!click 42354"});
  EXPECT_TRUE(kxedIsMenuGroupLoaded(L"One"));
  EXPECT_FALSE(kxedIsMenuGroupLoaded(L"Two"));
  // With its file gone, Two can't be loaded on the way back. One has to go all the same, and the
  // profile must keep the name of its menu file, or it would be lost for good.
  host.machine.files.remove(L"C:\\Two.cuix");
  with(L"Site", {L"!click 42354"});
  EXPECT_FALSE(kxedIsMenuGroupLoaded(L"One")) << "it is the other profile's";
  EXPECT_EQ(profileText(L"General Configuration", L"MenuFile"), L"C:\\Two.cuix");
}

TEST_F(Profiles, ComeWithoutPathsWhenTheUserWantsNone) {
  for (const wchar_t* name : {L"Office", L"Roads"}) {
    const std::wstring file = text::format(L"C:\\%s.cuix", name);
    host.machine.files.replace(file, text::toUtf8(text::format(L"{\"Group\": \"%s\"}", name)));
    // Loaded with true, both groups stay side by side, where the test above loads its menus with
    // false.
    kxedLoadMenuGroup(file.c_str(), true);
  }
  host.system.profileValues.writeString(L"General Configuration", L"EnterpriseMenuFile", L"C:\\Office.cuix");
  host.system.profileValues.writeString(L"General", L"KSTX", L"C:\\Work");
  with(L"Default", {L"!click 42358", L"!set 1152 C:\\Site.arg", L"!click ok"});
  // 42405 leaves the paths out, and there is no question to answer after it. Office goes because
  // EnterpriseMenuFile named it, while Roads, which came another way, stays.
  with(L"Default", {L"!click 42359", L"!set 1152 C:\\Site.arg", L"!click ok", L"!click 42405", L"!click ok"});
  EXPECT_EQ(current(), L"Site");
  EXPECT_EQ(host.supportPath.size(), 0u);
  EXPECT_EQ(profileText(L"General Configuration", L"EnterpriseMenuFile"), L"");
  EXPECT_FALSE(kxedIsMenuGroupLoaded(L"Office"));
  EXPECT_TRUE(kxedIsMenuGroupLoaded(L"Roads"));
}

TEST_F(Profiles, BringTheirAcceleration) {
  with(L"Default", {L"!click 42355", L"!set 42402 Site", L"!click ok"});
  // Site was copied before this switch, so only Default gets acceleration.
  type({L"graphicsconfig", L"!click 43020", L"ok"});
  // The first pair settles the type of the list, so that the second can be written with braces
  // alone.
  for (const auto& [profile, accelerates] : {std::pair(L"Site", false), {L"Default", true}}) {
    with(profile, {L"!click 42354"});
    EXPECT_EQ(host.system.ui.isAccelerated(), accelerates) << profile;
  }
  with(L"Site", {L"!click 42354"});
  // The profile still asks for acceleration, but the machine refuses, and switching must work
  // nevertheless.
  host.system.ui.obstacle = 1;
  with(L"Default", {L"!click 42354"});
  EXPECT_FALSE(host.system.ui.isAccelerated()) << "this machine can't";
}

// Beside a plain list of what each profile holds. Operations fail at random.
TEST_F(Profiles, LoseNothingInRandomUse) {
  RandomNumbers random;
  const auto any = [&](std::initializer_list<const wchar_t*> of) { return of.begin()[random() % of.size()]; };
  // Maps each profile to the PICKBOX it should hold. Names are compared without case, and 3 is
  // what a fresh or reset profile has.
  std::map<std::wstring, std::wstring, text::LessNoCase> sizes{{L"Default", L"3"}};
  for (int step = 0; step < 60; ++step) {
    // C is only ever a target, so once it exists it can be replaced but is neither made current
    // nor deleted.
    const std::wstring from = any({L"Default", L"A", L"B"}), to = any({L"Default", L"A", L"B", L"C"});
    const std::wstring name = L"!set 42402 " + to;
    const int action = static_cast<int>(random() % 5);
    const bool fails = random() % 4 == 0;
    host.part<ProfileManager>().fails = fails;
    // There is nothing to select in the list for a profile that doesn't exist at the moment.
    if (!sizes.contains(from)) continue;
    const bool isOwn = text::equalNoCase(from, to), isTaken = sizes.contains(to),
               isToCurrent = text::equalNoCase(to, current()),
               isFromCurrent = text::equalNoCase(from, current());
    // An operation that fails shows a message, which takes one more ok before the dialog can be
    // cancelled.
    const auto act = [&](std::vector<const wchar_t*> steps, bool tells) {
      const std::wstring select = L"!set 42352 " + from;
      user({L"options", L"!set 42005 配置", select.c_str()});
      for (const wchar_t* one : steps) user({one});
      if (tells) user({L"!click ok"});
      type({L"!click cancel"});
    };
    if (action == 0) {
      act({L"!click 42354"}, fails);
      if (!fails) {
        // A new number after each switch makes the profiles differ, so that a mix-up between them
        // shows.
        const std::wstring size = std::to_wstring(1 + random() % 50);
        set(L"PICKBOX", static_cast<short>(std::stoi(size)));
        sizes[from] = size;
      }
    } else if (action == 1 && !isOwn && !isToCurrent) {
      std::vector<const wchar_t*> steps{L"!click 42355", name.c_str(), L"!click ok"};
      if (isTaken) steps.push_back(L"!click yes");
      act(steps, fails);
      if (!fails) sizes[to] = sizes[from];
    } else if (action == 2 && !isOwn && !isToCurrent) {
      std::vector<const wchar_t*> steps{L"!click 42356", name.c_str(), L"!click ok"};
      if (isTaken) steps.push_back(L"!click yes");
      act(steps, fails);
      if (!fails) {
        // The value has to be taken over before the old entry is erased. If the renamed profile
        // was current, the check at the end of the step finds the right size only if current() has
        // followed the new name.
        sizes[to] = sizes[from];
        sizes.erase(from);
      }
    } else if (action == 3 && !isFromCurrent) {
      act({L"!click 42357", L"!click yes"}, fails);
      if (!fails) sizes.erase(from);
    } else if (action == 4) {
      act({L"!click 42360", L"!click yes"}, fails);
      if (!fails) sizes[from] = L"3";
    }
    std::wstring known, found;
    for (const auto& [profile, size] : sizes) known += text::upper(profile) + L" ";
    ASSERT_EQ(text::upper(names()), known) << "step " << step << shown();
    // The index adds an empty text for a name that isn't in the map, so a current profile that
    // shouldn't exist fails here.
    ASSERT_EQ(value(L"PICKBOX"), sizes[current()]) << "step " << step;
  }
  // The dialog is passed by, so that even a profile that was never made current, such as C, has
  // its value read.
  for (const auto& [profile, size] : sizes) {
    host.system.appInfo.profile = profile;
    EXPECT_EQ(value(L"PICKBOX"), size) << profile;
  }
}

}  // namespace
