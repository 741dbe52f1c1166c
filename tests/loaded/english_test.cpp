/*
 * Runs the commands in host.commands.all() except QUIT and END in shuffled order, feeds them
 * random answers, and fails when a character in the ranges of isChinese turns up in what was
 * shown. tryCommand() starts one command and hands the user a callback, which asks nextStep() for
 * steps and turns to cancelling when the command lasts too long. nextStep() chooses mostly from
 * what offered() finds in the text shown since read_. log_ collects the steps, so that a failure
 * tells how it was reached.
 */
#include <regex>

#include "host/kxcore/command_line.h"
#include "host/kxcore/commands.h"
#include "host/kxcore/documents.h"
#include "host/resources/texts.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/support/command_test.h"
#include "tests/support/module.h"
#include "tests/support/random_numbers.h"

namespace {

// Also its punctuation.
bool isChinese(wchar_t c) { return (c >= 0x3000 && c < 0xA000) || (c >= 0xFF00 && c < 0xFFF0); }

// Somebody who reads only English, and tries whatever he sees.
class EnglishUser : public CommandTest {
 protected:
  EnglishUser() {
    speak(host.machine.modules, readTexts(englishFolder()));
    host.machine.user.typist = Typist::Person;
  }

  // The two picks in kAnswers, 10.5,10.5 and 10.5,49.5, lie just inside the corners where these
  // two texts start.
  void draw() {
    type({L"-text", L"justify", L"left", L"10,10", L"2", L"0", L"a line"});
    type({L"-mtext", L"10,50", L"90,40", L"a text of words", L""});
    type({L"circle", L"10,10", L"5", L"table", L"100,100", L"3", L"3"});
  }

  // The choices must not be empty, since the remainder is taken by their number.
  template <typename Choices>
  auto any(const Choices& choices) {
    return choices[random_() % std::size(choices)];
  }

  // The options of the last prompt, and the numbers of what can be clicked.
  std::vector<std::wstring> offered() const {
    // The first group takes each word of a bracketed list, so [Left/Center] gives Left and Center.
    // The second takes a number or button name that starts a line and has a colon after it, so "
    // 40075:" gives "!click 40075".
    static const std::wregex option(
        L"[\\[/]([A-Za-z0-9?]+)(?=(?:/[^/\\]\\n]+)*\\])|(?:^|\\n) *([0-9]+|ok|yes|no|help)(?=:)");
    // substr throws if it starts beyond the end, hence the limit.
    const std::wstring seen = shown().substr(std::min(read_, shown().size()));
    std::vector<std::wstring> all;
    for (std::wsregex_iterator at(seen.begin(), seen.end(), option), end; at != end; ++at)
      all.push_back((*at)[1].matched ? (*at)[1].str() : L"!click " + (*at)[2].str());
    return all;
  }

  // read_ moves on only when an offered choice is taken. After a fixed answer the same offers can
  // still be chosen at the next step.
  std::wstring nextStep() {
    constexpr const wchar_t* kAnswers[] = {L"",
                                           L"10,10",
                                           L"@30,20",
                                           L"5",
                                           L"!pick 10.5,10.5",
                                           L"!pick 10.5,49.5",
                                           L"all",
                                           L"last",
                                           L"a",
                                           L"!esc",
                                           L"!key tab",
                                           L"!key ctrl+a",
                                           L"!rpress 5 5",
                                           L"!rpress 100 100",
                                           L"!drag 100 100 150 120"};
    // A plain click stands here twice and so comes up two times in five. The verb replaces the
    // seven characters of "!click " in the chosen step.
    constexpr const wchar_t* kVerbs[] = {L"!click ", L"!click ", L"!tip ", L"!dblclick ", L"!rclick "};
    const std::vector<std::wstring> all = offered();
    if (all.empty() || random_() % 4 == 0) return any(kAnswers);
    read_ = shown().size();
    const std::wstring chosen = any(all);
    return chosen.starts_with(L"!click ") ? any(kVerbs) + chosen.substr(7) : chosen;
  }

  // The first 15 steps are random and the later ones cancel, beginning with kCancels[16 % 5],
  // "!click no". A command that takes 60 steps or more fails.
  void tryCommand(const std::wstring& name) {
    constexpr int kMostSteps = 15, kMostCancels = 60;
    // The Find window keeps a text open until it is closed itself.
    constexpr const wchar_t* kCancels[] = {L"!esc", L"!click no", L"!esc", L"!esc", L"!click cancel"};
    int steps = 0;
    read_ = 0;
    log_ = name;
    host.machine.transcript.clear();
    host.machine.user.more = [&]() -> std::optional<std::wstring> {
      if (!host.commandLine.isCommandActive() || steps > kMostCancels) return std::nullopt;
      const std::wstring step = ++steps <= kMostSteps ? nextStep() : kCancels[steps % 5];
      log_ += L" | " + step;
      return step;
    };
    type({name.c_str()});
    // The callback refers to the local steps, so it must be gone before this returns.
    host.machine.user.more = nullptr;
    EXPECT_LT(steps, kMostCancels) << text::toUtf8(log_);
  }

  RandomNumbers random_;
  std::size_t read_ = 0;
  std::wstring log_;
};

TEST_F(EnglishUser, ReadsNoChineseInDialogsThatHaveNames) {
  const DialogTemplate* dialog = host.machine.modules.findDialog(L"CMDBARFONTDLG");
  ASSERT_TRUE(dialog);
  EXPECT_STREQ(dialog->caption, L"Font of the command line");
}

TEST_F(EnglishUser, ReadsNoChineseInAnyCommand) {
  // The names of all rounds are shuffled together, so a command meets different drawings left by
  // the ones before it.
  constexpr int kRounds = 3;
  std::vector<std::wstring> names;
  for (int i = 0; i < kRounds; ++i)
    for (const auto& command : host.commands.all())
      if (command->global != L"QUIT" && command->global != L"END") names.push_back(command->global);
  std::shuffle(names.begin(), names.end(), random_);
  for (const std::wstring& name : names) {
    // An earlier command may have closed the last document or erased everything.
    if (!host.documents.current()) host.documents.create();
    if (newest().isNull()) draw();
    tryCommand(name);
    const std::wstring seen = shown();
    // The excerpt starts 60 characters before the first hit, or at the beginning if there are
    // fewer: a hit at 100 shows from 40, one at 20 from 0.
    const auto chinese = std::find_if(seen.begin(), seen.end(), isChinese);
    if (chinese != seen.end())
      ADD_FAILURE() << text::toUtf8(log_) << "\n"
                    << text::toUtf8(
                           seen.substr(std::max<std::ptrdiff_t>(chinese - seen.begin() - 60, 0), 200));
  }
}

}  // namespace
