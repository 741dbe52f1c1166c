#include "host/kxcore/choice.h"
#include "host/kxcore/commands.h"
#include "host/kxcore/document_context.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "kxdb/curves.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tests/support/command_test.h"
#include "tests/support/module.h"

namespace {

class SmallCommands : public CommandTest {
 protected:
  double lastTextHeight() {
    const auto& reals = static_cast<NamedData*>(host.documents.current()->context.namedData())->reals;
    const auto found = reals.find(L"LastTextHeight");
    return found == reals.end() ? 0 : found->second;
  }
};

TEST_F(SmallCommands, SelectAllThatTheUserCanSee) {
  type({L"ai_selall"});
  EXPECT_TRUE(drawing.context.choice.forCommand().empty());
  type({L"circle 0,0 1", L"circle 5,0 1", L"circle 9,0 1", L"hideobjects 6,0", L"", L"ai_selall"});
  EXPECT_EQ(drawing.context.choice.forCommand().size(), 2u);
  EXPECT_EQ(drawing.context.choice.gripped().size(), 2u);
  type({L"erase"});
  EXPECT_EQ(entityCount(), 1);
}

TEST_F(SmallCommands, TakeCommandsAwayAndGiveThemBack) {
  type({L"undefine circle", L"circle 0,0 1", L"_circle 0,0 1"});
  EXPECT_EQ(entityCount(), 0);
  type({L".circle 0,0 1", L"_.circle 0,0 1"});
  EXPECT_EQ(entityCount(), 2);
  type({L"undefine pan"});
  module.reset();
  module = std::make_unique<LoadedModule>(host, kModulePath);
  EXPECT_FALSE(host.commands.find(L"pan"));
  type({L"redefine circle", L"redefine .pan", L"circle 0,0 1"});
  EXPECT_EQ(entityCount(), 3);
  EXPECT_TRUE(host.commands.find(L"pan"));
  EXPECT_EQ(shown().find(L"未知命令名。"), std::wstring::npos);
  type({L"undefine nothing"});
  EXPECT_NE(shown().find(L"未知命令名。"), std::wstring::npos);
}

// Who runs a script at night sees its exit code only.
TEST_F(SmallCommands, TellScriptsThatTheyFailed) {
  host.machine.files.replace(L"C:\\cut.dwg", "nothing");
  host.variables.set(L"FILEDIA", short{0});
  type({L"circle 0,0 1", L"saveas whole", L"copyclip all", L""});
  const std::initializer_list<const wchar_t*> failures[] = {
      {L"setvar", L"nix"},
      {L"setvar", L"clayer", L"nix"},
      {L"undefine nothing"},
      {L"menuunload", L"Nothing"},
      {L"pasteorig"},
      {L"refclose"},
      {L"-text", L"s", L"nix", L"standard", L"0,0", L"1", L"0", L"one", L"u"},
      {L"ocmp", L"!click 45054", L"!set 45057 C:\\whole.dwg", L"!set 45060 C:\\cut.dwg", L"!click ok",
       L"0,0"}};
  for (const auto& steps : failures) {
    host.machine.user.hasFailed = false;
    type(steps);
    EXPECT_TRUE(host.machine.user.hasFailed) << *steps.begin() << shown();
  }
  host.machine.user.hasFailed = false;
  type({L"setvar", L"pickbox", L"4", L"undefine circle", L"redefine circle", L"new", L"pasteorig"});
  EXPECT_FALSE(host.machine.user.hasFailed) << shown();
  EXPECT_EQ(entityCount(), 1);
}

// A drawing that is still open when the module goes, and one that was open when it came.
TEST_F(SmallCommands, RememberTheHeightOfTheLastText) {
  type({L"-text", L"0,0", L"2.5", L"0", L"one", L"new", L"-text", L"0,0", L"4", L"0", L"two"});
  EXPECT_EQ(lastTextHeight(), 4);
  type({L"circle 0,0 1", L"scale all", L"", L"0,0 2"});
  EXPECT_EQ(lastTextHeight(), 8);
  module.reset();
  for (const auto& document : host.documents.all()) {
    host.documents.activate(document.get());
    type({L"scale all", L"", L"0,0 2"});
  }
  EXPECT_EQ(lastTextHeight(), 8);
  module = std::make_unique<LoadedModule>(host, kModulePath);
  host.documents.activate(&drawing);
  type({L"scale all", L"", L"0,0 2"});
  EXPECT_EQ(lastTextHeight(), 10);
}

}  // namespace
