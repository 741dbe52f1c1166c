/*
 * Plays a user who changes variables, drawings, menus and profiles at random, with a model beside
 * the program that tells what must be there. The caller of does() makes the same change in home,
 * and check() compares the two after a step. Since home outlives a session, as the settings file
 * does, checkStart() shows whether the next session reads back what the last one saved. For
 * sessions beside each other, joined follows the common file by merging what has changed since
 * lastJoined_.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <map>
#include <set>

#include "host/files/settings.h"
#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/system.h"
#include "host/kxcore/variables.h"
#include "kxcore/menu_groups.h"
#include "platform/machine/faults.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "strings/format.h"
#include "tests/support/module.h"
#include "tests/support/print.h"
#include "tests/support/random_numbers.h"

namespace {

constexpr const wchar_t* kMenus[] = {L"FOUR", L"ONE", L"THREE", L"TWO"};
constexpr const wchar_t* kProfiles[] = {L"Default", L"House", L"Site"};
constexpr const wchar_t* kDrawings[] = {L"C:\\a.dwg", L"C:\\b.dwg", L"C:\\c.dwg"};
constexpr const wchar_t *kSettingsFile = L"C:\\settings.txt", *kProfileFile = L"C:\\kept.arg";

std::wstring fileOf(const std::wstring& menu) { return L"C:\\" + menu + L".CUIX"; }

// A variable, and where OPTIONS shows it.
struct Setting {
  const wchar_t* name;
  // Decides where the model keeps the value: with the open drawing if true, else in the current
  // profile.
  bool isOfDrawing;
  // Both ends belong to the range, and a box relies on it being 1 to 2.
  short initial, least, most;
  // Without a control, as with ANGDIR, the variable is only typed, and useOptions() passes it
  // over.
  int page = 0, control = 0;
  bool isBox = false;
};

constexpr Setting kSettings[] = {
    {L"PICKBOX", false, 3, 1, 19, 7, 42302},    {L"CURSORSIZE", false, 5, 1, 100, 2, 42104},
    {L"SAVETIME", false, 10, 1, 100, 3, 42151}, {L"DIMASSOC", true, 2, 1, 2, 5, 42219, true},
    {L"SPLINESEGS", true, 8, 1, 50, 2, 42086},  {L"ANGDIR", true, 0, 0, 1}};

using Values = std::map<std::wstring, short>;

Values initialValues(bool areOfDrawing) {
  Values values;
  for (const Setting& setting : kSettings)
    if (setting.isOfDrawing == areOfDrawing) values[setting.name] = setting.initial;
  return values;
}

// A new one has the initial values and no menus, which is also what resetting a profile leaves.
struct Profile {
  Values values = initialValues(false);
  std::wstring main;
  // The places need only rise, so gaps left by forget() do no harm.
  std::map<std::wstring, int> others;  // menus with their places

  bool has(const std::wstring& menu) const { return main == menu || others.contains(menu); }
  void forget(const std::wstring& menu) {
    if (main == menu) main.clear();
    others.erase(menu);
  }
  void add(const std::wstring& menu) {
    int last = 0;
    // Goes by the highest place and not by the number of menus: after places 1 and 3 comes 4,
    // where counting would give 3 a second time.
    for (const auto& [other, place] : others) last = std::max(last, place);
    others[menu] = last + 1;
  }
  std::vector<std::wstring> menus() const {
    std::vector<std::wstring> sorted;
    for (const auto& [menu, place] : others) sorted.push_back(menu);
    // Two joined sessions may each have added a menu at the same place. The map yields its menus
    // by name and the sort is stable, so such menus stay in the order of their names.
    std::stable_sort(sorted.begin(), sorted.end(),
                     [&](const auto& one, const auto& other) { return others.at(one) < others.at(other); });
    if (!main.empty()) sorted.insert(sorted.begin(), main);
    return sorted;
  }
};

// What the user has put where.
struct Home {
  std::map<std::wstring, Profile> profiles{{L"Default", {}}};
  std::wstring current = L"Default";

  // Another session may have made one of its other menus the main one.
  void take(const std::wstring& profile) {
    current = profile;
    // Joining treats the main menu and the others apart, so one menu can come out as both. Without
    // this, menus() would name it twice.
    profiles.at(profile).others.erase(profiles.at(profile).main);
  }
};

template <typename Map>
void takeChanges(const Map& before, const Map& now, Map& into) {
  // Merges by three states. With PICKBOX 3 and SAVETIME 10 before, SAVETIME 20 now, and PICKBOX 7
  // in the target, the target ends with 7 and 20. Where both sides changed the same name, the one
  // in now wins.
  for (const auto& [name, value] : before)
    if (!now.contains(name)) into.erase(name);
  for (const auto& [name, value] : now)
    if (const auto earlier = before.find(name); earlier == before.end() || earlier->second != value)
      into[name] = value;
}

// What a session changes, beside one that ended meanwhile.
void takeChanges(const Home& before, const Home& now, Home& into) {
  if (now.current != before.current) into.current = now.current;
  // A profile that is gone from now stays in the target, which fits useProfiles(), where a session
  // that isn't alone deletes none.
  for (const auto& [name, profile] : now.profiles) {
    const auto earlier = before.profiles.find(name);
    if (earlier == before.profiles.end()) {
      into.profiles[name] = profile;
      continue;
    }
    // Throws if the target lacks a profile that was there before, so neither session may have
    // taken it away.
    Profile& joined = into.profiles.at(name);
    takeChanges(earlier->second.values, profile.values, joined.values);
    takeChanges(earlier->second.others, profile.others, joined.others);
    if (profile.main != earlier->second.main) joined.main = profile.main;
  }
}

// Somebody who sets things up all day, by commands and in dialogs, session after session.
class RandomSettings : public testing::Test {
 protected:
  RandomSettings()
      : folder_(std::filesystem::path(testing::TempDir()) / ("settings" + std::to_string(getpid()))) {
    // The process number in the name keeps test processes that run at the same time out of each
    // other's files.
    std::filesystem::create_directories(folder_);
  }
  ~RandomSettings() override { std::filesystem::remove_all(folder_); }

  // Another session may have saved its settings since this one has read them. Neither then takes a profile
  // away that the other may use.
  void session(bool isAlone = true, const std::string& savedMeanwhile = {}) {
    Host host;
    host_ = &host;
    isAlone_ = isAlone;
    // What home holds now is what this session starts from, so it counts as no change when
    // joining.
    lastJoined_ = home;
    log_ += savedMeanwhile.empty() ? L"session\n" : L"session beside the last one\n";
    host.machine.files.setDriveC(folder_);
    host.machine.user.typist = Typist::Pipe;
    // Must come before the settings are loaded, since which menu files exist decides what the
    // start finds.
    putMenusInReach();
    home.take(home.current);
    loadSettings();
    // Only after loading, so that the session goes on with what it has read while the file already
    // holds what the other one saved.
    if (!savedMeanwhile.empty()) host.machine.files.replace(kSettingsFile, savedMeanwhile);
    checkStart();
    host.machine.pump.idleHandlers.add(keepSettings);
    host.machine.pump.wakeUp = takeStoredSettings;
    {
      // The inner block unloads the module before the settings are saved, while the host is still
      // there.
      const LoadedModule module(host, kModulePath);
      for (int i = 0; i < 12 && !HasFailure(); ++i) {
        step();
        check();
      }
      while (host.documents.current() && !HasFailure()) does({L"close", L"yes"});
    }
    // The last step changed home after its commands had run, so those changes are still to be
    // joined.
    joinChanges();
    saveSettings();
    host.machine.files.read(kSettingsFile, saved);
    for (const std::wstring& fault : host.machine.faults.all()) ADD_FAILURE() << fault;
    if (HasFailure()) ADD_FAILURE() << log_;
    host_ = nullptr;
  }

  // Needs a host just for its files, which map drive C to the folder of the test.
  void replaceSettings(const std::string& contents) {
    Host host;
    host.machine.files.setDriveC(folder_);
    host.machine.files.replace(kSettingsFile, contents);
  }

  Home home;
  std::optional<Home> joined;  // with what another session has put there meanwhile
  std::string saved;           // the settings, as the last session has left them

 private:
  // Gives 0 to limit - 1, so the limit must be above zero.
  int below(int limit) { return static_cast<int>((random_() >> 8) % static_cast<unsigned>(limit)); }
  bool once(int in) { return below(in) == 0; }
  template <typename T, std::size_t N>
  const T& any(const T (&all)[N]) {
    return all[below(N)];
  }
  Profile& profile() { return home.profiles.at(home.current); }
  const Document* drawing() const { return host_->documents.current(); }

  void putMenusInReach() {
    readable_.clear();
    for (const wchar_t* menu : kMenus) {
      // The file of an earlier session goes first. About one menu in four then isn't written again
      // and can't be read in this session, though a profile may still name it.
      host_->machine.files.remove(fileOf(menu));
      if (once(4)) continue;
      readable_.insert(menu);
      host_->machine.files.replace(fileOf(menu), text::toUtf8(text::format(L"{\"Group\": \"%s\"}", menu)));
    }
  }

  // Each change is saved at once.
  void joinChanges() {
    if (joined) takeChanges(lastJoined_, home, *joined);
    // Moves the base along, so that the next joining takes just what has changed after this one.
    lastJoined_ = home;
  }

  // With what another session has put there.
  Profile stored(const std::wstring& profile) {
    // The session's own latest changes have to be in joined before the profile is read from there.
    joinChanges();
    return joined ? joined->profiles.at(profile) : home.profiles.at(profile);
  }

  // Answers what was told meanwhile.
  std::wstring does(const std::vector<std::wstring>& lines) {
    // Callers change home after their commands have run, so the changes of the previous commands
    // are joined here, before new ones can read what is stored.
    joinChanges();
    // Whoever counts messages in the answer must not find those of earlier commands.
    host_->machine.transcript.clear();
    for (const std::wstring& line : lines) {
      log_ += line + L" | ";
      host_->machine.user.does(line);
    }
    log_ += L"\n";
    host_->commandLine.run();
    return host_->machine.transcript.text();
  }
  static int count(const std::wstring& text, std::wstring_view part) {
    int found = 0;
    for (std::size_t at = 0; (at = text.find(part, at)) != text.npos; ++at) ++found;
    return found;
  }

  void step() {
    for (int i = below(4); i > 0; --i) typeVariable();
    // Each of the four kinds has two of the eight numbers, so they come equally often.
    switch (below(8)) {
      case 0:
      case 1:
        return useOptions();
      case 2:
      case 3:
        return useDrawings();
      case 4:
      case 5:
        return useMenus();
      default:
        return useProfiles();
    }
  }

  // Answers whether it was refused.
  bool put(const Setting& setting, short value) {
    if (!setting.isOfDrawing)
      profile().values[setting.name] = value;
    else if (drawing())
      drawings_.at(drawing()->name)[setting.name] = value;
    // Without a drawing the value isn't kept, yet it counts as refused only if it differs from the
    // initial one: SPLINESEGS 20 is refused, and 8 isn't.
    return setting.isOfDrawing && !drawing() && value != setting.initial;
  }
  short valueOf(const Setting& setting) {
    if (!setting.isOfDrawing) return profile().values.at(setting.name);
    // With no drawing open the program is expected to show the initial value.
    return drawing() ? drawings_.at(drawing()->name).at(setting.name) : setting.initial;
  }
  short anyValue(const Setting& setting) {
    // The 1 takes in the upper end: PICKBOX from 1 to 19 gives 1 + below(19).
    return static_cast<short>(setting.least + below(setting.most - setting.least + 1));
  }

  void typeVariable() {
    const Setting& setting = any(kSettings);
    const short value = anyValue(setting);
    const std::wstring told = does({text::format(L"%s %d", setting.name, value)});
    EXPECT_EQ(count(told, L"none is open") == 1, put(setting, value)) << told;
  }

  void useOptions() {
    std::vector<std::wstring> lines{L"options"};
    // Holds back what the dialog is to change until it is known whether it ends with OK.
    std::map<const Setting*, short> wanted;
    for (int i = 1 + below(3); i > 0; --i) {
      const Setting& setting = any(kSettings);
      // A setting is taken once at most, since a second click would turn a box back and the model
      // still has the value from before the dialog.
      if (!setting.control || wanted.contains(&setting)) continue;
      lines.push_back(text::format(L"!set 42005 #%d", setting.page));
      // A box swaps 1 and 2, as 3 - 1 is 2 and 3 - 2 is 1, so one click always changes it.
      const short value = setting.isBox ? static_cast<short>(3 - valueOf(setting)) : anyValue(setting);
      lines.push_back(setting.isBox ? text::format(L"!click %d", setting.control)
                                    : text::format(L"!set %d %d", setting.control, value));
      wanted[&setting] = value;
    }
    const bool isCancelled = once(4);
    lines.emplace_back(isCancelled ? L"!click cancel" : L"!click ok");
    const std::wstring told = does(lines);
    // One message is expected for each refused value, not one for the whole dialog.
    int refused = 0;
    if (!isCancelled)
      for (const auto& [setting, value] : wanted) refused += put(*setting, value);
    EXPECT_EQ(count(told, L"none is open"), refused) << told;
  }

  // Whoever closes one agrees to save it, if he is asked.
  void useDrawings() {
    const std::wstring file = any(kDrawings);
    const auto& open = host_->documents.all();
    const bool isOpen =
        std::any_of(open.begin(), open.end(), [&](const auto& one) { return one->name == file; });
    if (drawing() && once(2)) {
      // Answering yes saves the drawing, so its values in drawings_ must be there again when it is
      // opened later, even in another session.
      does({L"close", L"yes"});
    } else if (!isOpen && drawings_.contains(file)) {
      does({L"open " + file});
    } else if (!isOpen) {
      // Saved in the same go, because the model finds a drawing's values by its file and check()
      // looks for them right after this step.
      does({L"qnew", L"saveas " + file});
      drawings_[file] = initialValues(true);
    }
  }

  void useMenus() {
    const std::wstring menu = any(kMenus);
    // Both are taken before the commands run, as they decide what to type and what to expect.
    const bool isReadable = readable_.contains(menu), isThere = profile().has(menu);
    if (once(3)) {
      if (!isThere) return;
      // The list shows a menu that can't be read by its file, as it does in check(), so it is
      // chosen by that.
      does({L"menuunload", L"!set 40055 " + (isReadable ? menu : fileOf(menu)), L"!click 40052",
            L"!click cancel"});
      profile().forget(menu);
    } else if (isReadable && once(2)) {
      does({L"menu", L"!set 1152 " + fileOf(menu), L"!click ok"});
      // The menu may have stood among the others and must not remain there once it is the main
      // one. The former main menu is dropped and doesn't join the others.
      profile().forget(menu);
      profile().main = menu;
    } else {
      const std::wstring told =
          does({L"menuload", L"!set 40056 " + fileOf(menu), L"!click 40053", L"!click cancel"});
      // A missing file comes first: a menu that is there already but can't be read is still
      // answered as not found.
      const wchar_t* expected = !isReadable ? L"未找到文件" : isThere ? L"is loaded already" : L"成功";
      EXPECT_EQ(count(told, expected), 1) << told;
      if (isReadable && !isThere) profile().add(menu);
    }
  }

  void onProfilePage(const std::wstring& chosen, std::vector<std::wstring> lines) {
    lines.insert(lines.begin(), {L"options", L"!set 42005 #8", L"!set 42352 " + chosen});
    // The dialog is cancelled at the end, yet the callers change the model: what is done on this
    // page holds without OK.
    lines.emplace_back(L"!click cancel");
    does(lines);
  }

  void useProfiles() {
    std::wstring from = any(kProfiles);
    // Default can have been deleted too, and then there is nothing to do in this step.
    if (!home.profiles.contains(from)) from = L"Default";
    if (!home.profiles.contains(from)) return;
    // Beside another session new names are used. The number runs on over the sessions, so the two
    // never add the same one.
    const std::wstring to = isAlone_ ? any(kProfiles) : text::format(L"Added %d", ++added_);
    const bool isTaken = home.profiles.contains(to);
    // The first two choices, making current and copying, are the ones that take no profile away
    // from the other session.
    const int choice = below(isAlone_ ? 5 : 2);
    if (choice == 0) {
      onProfilePage(from, {L"!click 42354"});
      // Taking up a profile reads what the other session has stored there. It goes into
      // lastJoined_ as well, or the other's changes would pass for this session's own.
      lastJoined_.profiles[from] = home.profiles[from] = stored(from);
      home.take(from);
    } else if (choice == 1 && to != home.current && to != from) {
      onProfilePage(from,
                    {L"!click 42355", L"!set 42402 " + to, L"!click ok", isTaken ? L"!click yes" : L"!tab"});
      home.profiles[to] = stored(from);
    } else if (choice == 2 && to != home.current && to != from) {
      // Removes what an earlier round has exported, as the lines have no answer to a question
      // about an existing file.
      host_->machine.files.remove(kProfileFile);
      onProfilePage(from, {L"!click 42358", std::wstring(L"!set 1152 ") + kProfileFile, L"!click ok",
                           L"!click 42359", std::wstring(L"!set 1152 ") + kProfileFile, L"!click ok",
                           L"!set 42402 " + to, L"!click ok", isTaken ? L"!click yes" : L"!tab"});
      home.profiles[to] = home.profiles[from];
      home.take(to);
    } else if (choice == 3) {
      // The current profile can't be deleted, so a message is confirmed and the model stays. This
      // also keeps profile() from looking for one that is gone.
      onProfilePage(from, {L"!click 42357", from == home.current ? L"!click ok" : L"!click yes"});
      if (from != home.current) home.profiles.erase(from);
    } else if (choice == 4) {
      onProfilePage(from, {L"!click 42360", L"!click yes"});
      home.profiles[from] = {};
    }
  }

  void check() {
    EXPECT_EQ(host_->system.appInfo.profile, home.current);
    for (const Setting& setting : kSettings)
      EXPECT_EQ(host_->variables.integer(setting.name), valueOf(setting)) << setting.name;
    // Menus that can be read come first and the others follow by their files. If ONE is the main
    // menu but out of reach and TWO is loaded, this gives "TWO C:\ONE.CUIX ".
    std::wstring expected, away, loaded;
    for (const std::wstring& menu : profile().menus())
      (readable_.contains(menu) ? expected : away) += (readable_.contains(menu) ? menu : fileOf(menu)) + L" ";
    for (int i = 0; i < kxedMenuGroupCount(); ++i) loaded += std::wstring(kxedMenuGroupName(i).view()) + L" ";
    EXPECT_EQ(loaded, expected + away);
  }

  // Also that nothing else has changed.
  void checkStart() {
    check();
    // The start tells once about each menu of the profile that is out of reach.
    int away = 0;
    for (const std::wstring& menu : profile().menus()) away += !readable_.contains(menu);
    EXPECT_EQ(count(host_->machine.transcript.text(), L"can't be read for now"), away);
    std::map<std::wstring, Variables::Value> others;
    for (const std::wstring& name : host_->variables.names())
      if (const auto value = host_->variables.get(name)) others.emplace(name, *value);
    for (const Setting& setting : kSettings) others.erase(setting.name);
    others.erase(L"DATE");
    // The first session of a test fills this, and later ones must start with the same values. That
    // finds settings which leak into variables they don't belong to.
    if (others_.empty()) others_ = others;
    for (const auto& [name, value] : others) EXPECT_TRUE(others_.at(name) == value) << name;
  }

  const std::filesystem::path folder_;
  RandomNumbers random_;
  // Points to a local of session(), so it is null between sessions.
  Host* host_ = nullptr;
  bool isAlone_ = true;
  Home lastJoined_;                          // as it was at the last joining
  int added_ = 0;                            // profiles, beside another session
  std::set<std::wstring> readable_;          // menus
  std::map<std::wstring, Values> drawings_;  // by their files
  std::map<std::wstring, Variables::Value> others_;
  std::wstring log_;
};

TEST_F(RandomSettings, StayWhereTheUserPutThem) {
  for (int i = 0; i < 8 && !HasFailure(); ++i) session();
}

// Both begin with the same settings, and the second saves after the first.
TEST_F(RandomSettings, OfSessionsBesideEachOtherAreJoined) {
  for (int i = 0; i < 3 && !HasFailure(); ++i) {
    session();
    // Both the model and the file are kept from here, so that the second session can start from
    // the same state as the first.
    const Home before = home;
    const std::string settings = saved;
    session(false);
    // What the first session left becomes the stored state, and home goes back to the common
    // start.
    joined = std::exchange(home, before);
    const std::string meanwhile = saved;
    replaceSettings(settings);
    // Reads the common settings, then finds the first session's in the file. If the first set
    // SAVETIME and the second PICKBOX in the same profile, both must be there in the end.
    session(false, meanwhile);
    // The joined state is what the next round must read at its start, and an empty joined lets
    // that session run alone again.
    home = *std::exchange(joined, std::nullopt);
  }
}

}  // namespace
