/*
 * Hides three messages through values in the registry, brings them back in a dialog behind a
 * button of the options and lists which are still hidden. after() does a whole round: it opens
 * both dialogs, plays the steps, confirms the inner one and cancels the outer one. The registry
 * stays between rounds, so each starts with what the one before left. The last test lets a real
 * question be silenced and brought back in this way.
 */
#include "platform/machine/transcript.h"
#include "tests/loaded/options/options_test.h"

namespace {

class HiddenMessages : public OptionsTest {
 protected:
  static constexpr const wchar_t *kNumbering = L"PromptNumbering", *kCopy = L"PromptCopy",
                                 *kPlot = L"ConfirmationPlotScale";

  HiddenMessages() {
    for (const wchar_t* name : {kNumbering, kCopy, kPlot}) values()[name] = RegistryValue::ofNumber(5);
  }
  // A reference into the registry itself, so a write here is what the dialog reads next. The names
  // are in order without regard to case, which fixes the order of the expected texts.
  std::map<std::wstring, RegistryValue, text::LessNoCase>& values() {
    return host.machine.registry[L"HKEY_CURRENT_USER\\Software\\Kestrix\\Profiles\\Default\\Dialogs\\Options"]
        .values;
  }
  // Does the steps in the dialog and confirms it. Answers which messages are still hidden.
  std::wstring after(std::initializer_list<const wchar_t*> steps) {
    user({L"options", L"!set 42005 用户系统配置", L"!click 42231"});
    user(steps);
    // Ok is for the list of messages and cancel for the options around it. What was ticked must be
    // stored all the same.
    type({L"!click ok", L"!click cancel"});
    std::wstring hidden;
    for (const auto& [name, value] : values())
      if (value.number().value_or(0)) hidden += name + L" ";
    return hidden;
  }
};

TEST_F(HiddenMessages, ComeAgainWhenTheyAreTicked) {
  EXPECT_EQ(after({}), L"ConfirmationPlotScale PromptCopy PromptNumbering ");
  EXPECT_EQ(after({L"!set 42233 COPY", L"!check 42235 Multiline Text - Copy and Paste", L"!set 42233 "}),
            L"ConfirmationPlotScale PromptNumbering ");
  // Ticking a branch brings back the messages below it: here the one on numbering, then with the
  // root the one on plotting.
  EXPECT_EQ(after({L"!check 42235 KSTX/Multiline Text"}), L"ConfirmationPlotScale ");
  EXPECT_EQ(after({L"!check 42235 KSTX"}), L"");
  host.machine.transcript.clear();
  EXPECT_EQ(after({}), L"");
  EXPECT_NE(shown().find(L"No messages have been hidden."), std::wstring::npos) << shown();
}

TEST_F(HiddenMessages, StayHiddenWhenAllAreUntickedBehindASearch) {
  // The search hides two of the three messages, but unticking the root must reach them too, or
  // they would come again unseen. Here the space key unticks it; the second round does it with
  // another check and then a search that finds nothing.
  EXPECT_EQ(after({L"!check 42235 KSTX", L"!set 42233 plot", L"!set 42235 KSTX", L"!key space"}),
            L"ConfirmationPlotScale PromptCopy PromptNumbering ");
  EXPECT_EQ(after({L"!check 42235 KSTX", L"!set 42233 plot", L"!check 42235 KSTX",
                   L"!set 42233 nothing like it", L"!set 42233 "}),
            L"ConfirmationPlotScale PromptCopy PromptNumbering ");
}

// The question of the text editor, with "Always" ticked at the first time.
TEST_F(HiddenMessages, OfTheTextEditorAreAskedAgain) {
  const auto asks = [&](std::initializer_list<const wchar_t*> answer) {
    host.machine.transcript.clear();
    user({L"mtext", L"0,0", L"9,9", L"hello", L"!esc"});
    type(answer);
    return shown().find(L"1000: [") != std::wstring::npos;
  };
  // The first click ticks the box, the second answers. The next call gives no answer, as the
  // question must not come.
  EXPECT_TRUE(asks({L"!click 1000", L"!click no"}));
  EXPECT_FALSE(asks({}));
  after({L"!set 42233 unsaved", L"!check 42235 KSTX/Multiline Text/Multiline Text - Unsaved Changes"});
  EXPECT_TRUE(asks({L"!click no"}));
}

}  // namespace
