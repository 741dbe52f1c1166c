/*
 * Checks the recovery copies that are written while a text is still being typed. The fixture saves
 * a drawing under a known name, types part of a text, lets time pass and types the rest; the copy
 * is then read from the recovery folder and compared with the live drawing.
 */
#include "host/kxcore/documents.h"
#include "kxdb/database.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/support/command_test.h"
#include "tests/support/contents.h"

namespace {

// The copy that is made of a drawing now and then, while the user is typing a text in it.
class TypedCopies : public CommandTest {
 protected:
  TypedCopies() {
    host.machine.user.typist = Typist::File;
    type({L"circle 0,0 3", L"saveas", L"C:\\plan.dwg"});
  }

  // Returns the raw bytes for a plain search, and also requires that the copy opens as a drawing.
  std::string copyOf(const std::wstring& name) {
    const std::wstring path = L"C:\\Recovered\\" + name;
    std::string text;
    host.machine.files.read(path, text);
    EXPECT_EQ(KxDbDatabase(false).readDwgFile(path), Kstx::eOk) << shown();
    return text;
  }
  // The copy is made in the middle of the edit, which then goes on.
  void typeLong(const std::vector<const wchar_t*>& begin) {
    for (const wchar_t* step : begin) host.machine.user.does(step);
    // The wait stands between the two parts, so a copy made during it has "So far" but not "and
    // on".
    type({L"!type So far", L"!wait 660000", L"!type  and on", L"!key ctrl+enter", L"!esc"});
  }
};

TEST_F(TypedCopies, HoldWhatWasTypedSoFar) {
  const struct {
    std::vector<const wchar_t*> before, edit;
  } cases[] = {
      {{}, {L"mtext", L"0,0", L"90,50"}},
      {{}, {L"text", L"0,0", L"3", L"0"}},
      {{L"-mtext 0,0 90,50", L"old", L""}, {L"mtedit", L"last", L"!key ctrl+a"}},
      {{L"-text 0,0 3 0", L"old"}, {L"ddedit", L"last", L"!key ctrl+a"}},
      {{L"dimlinear 0,0 60,0 30,-20"}, {L"ddedit", L"last", L"!key ctrl+a"}},
      {{L"table 0,0 2 2"}, {L"table edit last a1"}},
  };
  for (const auto& c : cases) {
    for (const wchar_t* step : c.before) host.machine.user.does(step);
    // Each case starts from a saved drawing, with only the edit itself new.
    type({L"qsave"});
    host.machine.transcript.clear();
    typeLong(c.edit);
    const std::string copy = copyOf(L"plan.dwg");
    EXPECT_NE(copy.find("So far"), copy.npos) << c.edit[0] << shown();
    EXPECT_EQ(copy.find("and on"), copy.npos) << c.edit[0];
    EXPECT_NE(contentsOf(*drawing.database).find("So far and on"), std::string::npos) << c.edit[0] << shown();
    // One undo has to take back the whole edit, although a copy was made in its middle. The erase
    // below then clears the drawing for the next case, where "last" must find the new object.
    type({L"u"});
    EXPECT_EQ(contentsOf(*drawing.database).find("So far"), std::string::npos) << c.edit[0];
    type({L"erase all", L""});
  }
}

TEST_F(TypedCopies, AreOfTheDrawingThatIsEditedInPlace) {
  type({L"new", L"xattach", L"C:\\plan.dwg", L"0,0", L"-refedit 3,0", L"ok", L"", L""});
  typeLong({L"mtext", L"0,0", L"90,50"});
  EXPECT_NE(copyOf(L"plan.dwg").find("So far"), std::string::npos) << shown();
}

// An edit that was given up leaves nothing to be recovered.
TEST_F(TypedCopies, AreDroppedWithTheirTexts) {
  type({L"mtext", L"0,0", L"90,50", L"!type Never mind", L"!wait 660000", L"!esc", L"!click no"});
  // Giving up the edit doesn't remove the copy at once; it goes after the next wait.
  EXPECT_TRUE(host.machine.files.exists(L"C:\\Recovered\\plan.dwg")) << shown();
  type({L"!wait 660000", L"regen"});
  EXPECT_FALSE(host.machine.files.exists(L"C:\\Recovered\\plan.dwg")) << shown();
}

}  // namespace
