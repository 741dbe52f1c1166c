/*
 * Types random lines at each place where the program can wait for input and checks that they mean
 * the same whether a person, a pipe or a file types them. A round sets up a drawing with one
 * table, goes to the place, adds steps that must be refused and one text, and leaves again. Then
 * the transcript shows how much was refused, and written() shows whether the text arrived
 * unchanged or not at all. The setup runs before each round because written() looks at the newest
 * entity, the current layer and the first profile.
 */
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/system.h"
#include "kxcore/profile_manager.h"
#include "kxdb/block.h"
#include "kxdb/layer.h"
#include "kxdb/mtext.h"
#include "kxdb/table.h"
#include "platform/machine/faults.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/support/command_test.h"
#include "tests/support/random_numbers.h"

namespace {

using Lines = std::vector<std::wstring>;

// What is typed at random: some are steps that can't be done anywhere, and all others are texts.
constexpr const wchar_t* kSteps[] = {L"!press 99999,99999", L"!click 9999",       L"!set 9999 x",   L"!letgo",
                                     L"!check 9999 5",      L"!drag 1,1 99999,1", L"!dblclick 9999"};
// These texts resemble steps, numbers or nothing in particular, and must arrive letter by letter.
// Those marked true still count as steps in a dialog and are refused there.
constexpr struct {
  const wchar_t* text;
  bool isStepInField = false;  // of a dialog, whose controls have names
} kTexts[] = {{L"quite wide"},
              {L"!check the wall", true},
              {L"!click here", true},
              {L"!press hard"},
              {L"!wait for it"},
              {L"!esc here"},
              {L"Öl für €5"},
              {L"!key bolt"},
              {L"!open the door", true},
              {L"1.2.3"},
              {L"!!"}};
// They write nothing anywhere, and move nothing where nothing is written yet.
constexpr const wchar_t* kKeys[] = {L"!key home", L"!key end", L"!key ctrl+home", L"!key shift+end"};

// A wait, and what leads there and out of it again.
struct Place {
  // written() chooses by this name where to look, so the two must agree.
  const wchar_t* name;
  Lines before;
  Lines after;
  bool takesTexts;
};

// The point 15,165 lies in the first cell of the table that each round puts at 10,170. The lines
// in after have to end every wait that before opened, or the next round starts in the middle of a
// command.
const Place kPlaces[] = {
    {L"text", {L"mtext 0,0 900,-50"}, {L"!key ctrl+enter"}, true},
    {L"cell", {L"!dblclick 15,165"}, {L"!key ctrl+enter"}, true},
    {L"name", {L"-layer make"}, {L""}, true},
    {L"field", {L"options", L"!set 42005 配置", L"!click 42355"}, {L"!esc", L"!esc"}, true},
    {L"command", {}, {}, false},
    {L"point", {L"circle"}, {L"!esc"}, false},
    {L"option", {L"-layer"}, {L"!esc"}, false},
    {L"dialog", {L"options"}, {L"!esc"}, false},
    {L"view", {L"pan"}, {L""}, false},
    {L"question", {L"quit"}, {L"cancel"}, false},
    {L"menu", {L"!press 15,165", L"!release 15,165", L"!rpress 15,165"}, {L"!esc", L"!key esc"}, false},
};

class RandomLines : public CommandTest {
 protected:
  template <typename All>
  const auto& any(const All& all) {
    // The list must not be empty, as its size divides.
    return all[random_() % std::size(all)];
  }

  void run(const Lines& lines) {
    // All lines are handed over before the command line runs, so the answers lie ready when a
    // command starts to wait.
    for (const std::wstring& line : lines) host.machine.user.does(line);
    host.commandLine.run();
  }

  // What stands where texts go.
  std::wstring written(const std::wstring& place) const {
    if (place == L"cell") return std::wstring(newest<KxDbTable>()->textString(0, 0).view());
    if (place == L"field") return profiles().isEmpty() ? L"" : std::wstring(profiles().first().view());
    if (place == L"name")
      return std::wstring(
          KxDbObjectPointer<KxDbLayerTableRecord>(drawing.database->clayer())->getName().view());
    // The table is always there, so a count below 2 means that no text has been written yet.
    return entityCount() < 2 ? L"" : std::wstring(newest<KxDbMText>()->contents().view());
  }

  // The user's own ones.
  KxArray<KxString> profiles() const {
    KxArray<KxString> names;
    host.system.vrProfileManager()->profiles(names);
    // Default isn't made by the test and would otherwise hide whether a profile was added.
    names.remove(L"Default");
    return names;
  }

  RandomNumbers random_;
};

// Each arrives where the prompt says, or is refused with a message and changes nothing. A file stops there.
TEST_F(RandomLines, MeanOneThingWhoeverTypesThem) {
  User& user = host.machine.user;
  for (const Typist typist : {Typist::Person, Typist::Pipe, Typist::File})
    for (const Place& place : kPlaces) {
      // The setup is always typed in the same way; the typist under test takes over afterwards.
      user.typist = Typist::Pipe;
      run({L"erase all", L"", L"layer set 0", L"", L"table 10,170 4 3"});
      ASSERT_EQ(entityCount(), 1);
      // A profile left from an earlier round could come first in the list and be taken for this
      // round's text.
      for (const KxString& name : profiles()) host.system.vrProfileManager()->deleteProfile(name);
      const std::wstring before = written(place.name);
      user.typist = typist;
      host.machine.transcript.clear();

      Lines lines = place.before;
      std::wstring log = place.name;
      const auto add = [&](const std::wstring& line) {
        lines.push_back(line);
        log += L" | " + line;
      };
      // 0 to 3 steps. The number is kept, as the checks below compare it with the refusals.
      const auto steps = random_() % 4;
      for (auto count = steps; count > 0; --count) {
        if (random_() % 2) add(any(kKeys));
        add(any(kSteps));
      }
      if (random_() % 2) add(any(kKeys));
      // The name text doesn't disturb text::toUtf8 below, since only namespaces and types are
      // looked up in front of the two colons.
      const auto& [text, isStepInField] = any(kTexts);
      add(text);
      lines.insert(lines.end(), place.after.begin(), place.after.end());
      run(lines);
      SCOPED_TRACE(text::toUtf8(log) + " by " + std::to_string(static_cast<int>(typist)));

      const std::wstring seen = shown();
      const bool isStopped = seen.find(L"The rest of the file was not done") != seen.npos;
      // One refused step is enough to stop a file. Without any it may still stop, as the text
      // itself can be refused in a field.
      EXPECT_TRUE(typist != Typist::File || isStopped || steps == 0);
      std::size_t refused = 0;
      // Moving on by one after each find counts every refusal once.
      for (std::size_t at = 0; (at = seen.find(L"can't be done here", at)) != seen.npos; ++at) ++refused;
      // What waits is cancelled with the rest of the file.
      for (const wchar_t* fault : {L"was given the step", L"has no answer"})
        while (typist == Typist::File && host.machine.faults.take(fault)) {
        }
      // At least, not exactly: with two steps and !click here in a field there are three refusals.
      EXPECT_TRUE(typist == Typist::File || refused >= steps) << refused;
      if (place.takesTexts) {
        // For example, !click here becomes the name of a layer but is refused in the field of a
        // dialog, where the old value must remain.
        const bool isRefused = isStopped || (isStepInField && place.name == std::wstring_view(L"field"));
        EXPECT_EQ(text::toUtf8(written(place.name)), text::toUtf8(isRefused ? before : text));
      } else {
        // Nothing waits for a text here, so it must not have ended up as a new entity or in the
        // cell.
        EXPECT_EQ(entityCount(), 1);
        EXPECT_EQ(newest<KxDbTable>()->textString(0, 0), L"");
      }
    }
}

}  // namespace
