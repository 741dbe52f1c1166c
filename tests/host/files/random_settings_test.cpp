/*
 * Runs random sessions against a simple model of what the user has set, to show that settings
 * survive from one host to the next. Each session creates a host, loads the settings text that the
 * last one saved, takes random steps with variables, menus, drawings and profiles, and saves
 * again. Each step changes the host and the model alike, and check compares the two. A second test
 * lets two sessions start from the same text and expects the menus of both in the result.
 */
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "host/files/settings.h"
#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/system.h"
#include "host/kxcore/variables.h"
#include "kxcore/menu_groups.h"
#include "kxcore/profile_manager.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "strings/format.h"
#include "tests/support/random_numbers.h"

namespace {

using Value = Variables::Value;

constexpr const wchar_t* kMenus[] = {L"One", L"Two", L"Three", L"Four"};
constexpr const wchar_t* kProfiles[] = {L"Default", L"House", L"Site"};

std::wstring fileOf(const std::wstring& menu) { return L"C:\\" + menu + L".cuix"; }

// What the user has set, and where.
struct Profile {
  // This is also what a new profile must answer before anything is set, as check compares it at
  // the start of the first session.
  short pickbox = 3;
  std::wstring main;
  std::vector<std::wstring> others;

  // Takes the menu out of both places, as it can be the main one or stand among the others.
  void forget(const std::wstring& menu) {
    if (main == menu) main.clear();
    std::erase(others, menu);
  }
};

// Sessions one after the other, each in a host of its own with the settings of the last.
class RandomSettings : public testing::Test {
 protected:
  // Gives 0 to limit - 1, so limit has to be above 0. The lowest eight bits of the random number
  // are left out.
  int below(int limit) { return static_cast<int>((random() >> 8) % static_cast<unsigned>(limit)); }
  bool once(int in) { return below(in) == 0; }

  // The current profile has to exist, or at() throws. That holds because useProfiles doesn't
  // delete the current one.
  Profile& profile() { return profiles.at(current); }

  void useVariables(Host& host) {
    // Tells whether the message has come since the last call and clears the transcript, so a call
    // whose result is dropped just clears it.
    const auto said = [&] {
      const bool isTold = host.machine.transcript.text().find(L"none is open") != std::wstring::npos;
      host.machine.transcript.clear();
      return isTold;
    };
    if (once(2)) {
      profile().pickbox = static_cast<short>(1 + below(20));
      EXPECT_TRUE(host.variables.set(L"PICKBOX", profile().pickbox));
      return;
    }
    const short wanted = static_cast<short>(below(2));
    said();
    const bool isSet = host.variables.set(L"ANGDIR", wanted);
    // ANGDIR belongs to a drawing. With none open, setting it to 0, the value it has then,
    // succeeds, and setting it to 1 fails with the message.
    EXPECT_EQ(isSet, !directions.empty() || wanted == 0);
    EXPECT_EQ(said(), !isSet);
    if (!directions.empty()) directions.back() = wanted;
  }

  void useMenus() {
    const std::wstring menu = kMenus[below(std::size(kMenus))];
    // What the profile names counts as there even if its file is out of reach in this session, so
    // unloading it has to succeed too.
    const bool isThere =
        profile().main == menu || std::count(profile().others.begin(), profile().others.end(), menu);
    if (once(3)) {
      EXPECT_EQ(kxedUnloadMenuGroup(menu.c_str()), isThere);
      return profile().forget(menu);
    }
    const bool beside = once(2), isReadable = readable.contains(menu);
    // Loading a menu beside the others fails if it is there already. Loading it as the main one
    // works even then and moves it.
    const bool loads = isReadable && !(beside && isThere);
    EXPECT_EQ(!kxedLoadMenuGroup(fileOf(menu).c_str(), beside).isEmpty(), loads)
        << text::toUtf8(menu) << beside;
    if (!loads) return;
    if (beside) return profile().others.push_back(menu);
    // It is taken out of the others first, or it would be expected twice. The former main menu is
    // dropped by the assignment.
    profile().forget(menu);
    profile().main = menu;
  }

  void useProfiles(Host& host) {
    CVrProfileManager& manager = *host.system.vrProfileManager();
    const std::wstring from = kProfiles[below(std::size(kProfiles))],
                       to = kProfiles[below(std::size(kProfiles))];
    if (!profiles.contains(from)) return;
    if (once(3)) {
      EXPECT_TRUE(manager.setCurrentProfile(from.c_str()));
      // Pickbox and menus are kept for each profile, so from here on check expects those of the
      // new one.
      current = from;
    } else if (to != current && to != from) {
      // Both ways have to give the same result and may replace a profile that exists. If from is
      // the current profile, the copy has to contain what was changed in it just now.
      if (once(2)) {
        EXPECT_TRUE(manager.copyProfile(to.c_str(), from.c_str(), L""));
      } else {
        EXPECT_TRUE(manager.exportProfile(from.c_str(), L"C:\\kept.arg"));
        EXPECT_TRUE(manager.importProfile(to.c_str(), L"C:\\kept.arg", L"", once(2)));
      }
      profiles[to] = profiles[from];
    } else if (from != current) {
      // Reached when the target was the current profile or the same as from, and from isn't the
      // current one.
      EXPECT_TRUE(manager.deleteProfile(from.c_str()));
      profiles.erase(from);
    }
  }

  void check(Host& host) {
    EXPECT_EQ(host.system.appInfo.profile, current);
    EXPECT_EQ(host.variables.integer(L"PICKBOX"), profile().pickbox);
    EXPECT_EQ(host.variables.integer(L"ANGDIR"), directions.empty() ? 0 : directions.back());
    std::wstring expected, loaded;
    // Menus out of reach stay in the model but are not expected as loaded. The main one comes
    // first, then the others in the order in which they were added.
    if (readable.contains(profile().main)) expected += profile().main + L" ";
    for (const std::wstring& other : profile().others)
      if (readable.contains(other)) expected += other + L" ";
    for (int i = 0; i < kxedMenuGroupCount(); ++i) loaded += std::wstring(kxedMenuGroupName(i).view()) + L" ";
    EXPECT_EQ(text::toUtf8(loaded), text::toUtf8(expected));
  }

  void begin(Host& host, const std::string& from) {
    for (const std::wstring& menu : readable)
      host.machine.files.replace(fileOf(menu), text::toUtf8(text::format(L"{\"Group\": \"%s\"}", menu)));
    if (!from.empty()) host.machine.files.replace(L"C:\\settings.txt", from);
    // No drawing is open in a new host. The menu files have to be in place before the settings are
    // loaded, as these name the menus to load.
    directions.clear();
    loadSettings();
  }
  void end(Host& host) {
    saveSettings();
    // The text is taken out of the host's files because it has to outlive the host.
    host.machine.files.read(L"C:\\settings.txt", settings);
  }

  // Some menus are out of reach.
  void session() {
    readable.clear();
    for (const wchar_t* menu : kMenus)
      if (!once(4)) readable.insert(menu);
    Host host;
    begin(host, settings);
    check(host);
    for (int i = 0; i < 12 && !HasFailure(); ++i) {
      // Two of the five numbers lead to the profiles, which makes these steps twice as frequent as
      // each of the others.
      switch (below(5)) {
        case 0:
          useVariables(host);
          break;
        case 1:
          useMenus();
          break;
        case 2:
          host.documents.create();
          // A new drawing becomes the current one and starts with an ANGDIR of 0.
          directions.push_back(0);
          break;
        default:
          useProfiles(host);
      }
      check(host);
    }
    end(host);
  }

  RandomNumbers random;
  // The profiles, the current name and the settings text last through the sessions of a test,
  // while the readable menus and the directions are set anew in each.
  std::map<std::wstring, Profile> profiles{{L"Default", {}}};
  std::wstring current = L"Default";
  std::set<std::wstring> readable;
  std::vector<short> directions;  // of the open drawings, the current one last
  std::string settings;
};

TEST_F(RandomSettings, StayWhereTheUserPutThem) {
  for (int i = 0; i < 12 && !HasFailure(); ++i) session();
}

// Both begin with the same settings, and the second saves after the first.
TEST_F(RandomSettings, OfSessionsBesideEachOtherAreJoined) {
  for (int i = 0; i < 6 && !HasFailure(); ++i) {
    session();
    readable = {std::begin(kMenus), std::end(kMenus)};
    // A copy is needed, as settings changes with the first of the two sessions and the second has
    // to begin with the old text.
    const std::string before = settings;
    const auto loadOne = [&](const wchar_t* menu, const std::string& meanwhile) {
      Host host;
      begin(host, before);
      if (!kxedLoadMenuGroup(fileOf(menu).c_str(), true).isEmpty()) profile().others.emplace_back(menu);
      // The file changes behind the back of the running host. Saving then has to add this
      // session's menu to what the other one wrote, not replace it.
      if (!meanwhile.empty()) host.machine.files.replace(L"C:\\settings.txt", meanwhile);
      end(host);
    };
    // Adding 1 to 3 modulo 4 never gives the first again: 2 with 2 added gives 0.
    const int first = below(4), second = (first + 1 + below(3)) % 4;
    loadOne(kMenus[first], "");
    // Settings is passed by reference and holds the result of the first session here. It is
    // written to the file before end() overwrites it.
    loadOne(kMenus[second], settings);
    auto& others = profile().others;
    Host host;
    begin(host, settings);
    // Sets are compared because the order of the joined menus isn't laid down here.
    std::set<std::wstring> loaded, expected(others.begin(), others.end());
    if (!profile().main.empty()) expected.insert(profile().main);
    // The model takes over the order that the host has chosen, as check in the next round compares
    // the order too.
    others.clear();
    for (int group = 0; group < kxedMenuGroupCount(); ++group) {
      const std::wstring name(kxedMenuGroupName(group).view());
      loaded.insert(name);
      if (name != profile().main) others.push_back(name);
    }
    EXPECT_EQ(loaded, expected);
  }
}

}  // namespace
