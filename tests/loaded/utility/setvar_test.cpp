/*
 * Types system variables at the command line, by their own names or through SETVAR, and checks the
 * answers, the stored values and the notices that follow. seen() empties the transcript before it
 * types, so what it returns, and what says() searches, comes from the given steps alone. Stored
 * values are read straight from the host, past the command line. The last test types random
 * answers and compares the variables before and after, to find changes that nobody asked for.
 */
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/editor.h"
#include "host/kxcore/system.h"
#include "host/kxcore/variable_row.h"
#include "host/kxcore/variables.h"
#include "kxcore/variables.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/support/command_test.h"
#include "tests/support/random_numbers.h"

namespace {

class Setvar : public CommandTest {
 protected:
  Setvar() { host.commandLine.keptVariables.clear(); }

  std::wstring seen(std::initializer_list<const wchar_t*> steps) {
    host.machine.transcript.clear();
    type(steps);
    return shown();
  }
  bool says(std::initializer_list<const wchar_t*> steps, const wchar_t* part) {
    const std::wstring text = seen(steps);
    return text.find(part) != text.npos;
  }
  Variables::Value get(const wchar_t* name) const { return *host.variables.get(name); }
  // The variable must hold text, as std::get throws for another type. Calls such as text::toUtf8
  // still find the namespace in the tests, since a name before :: is not looked up as a function.
  std::wstring text(const wchar_t* name) const { return std::get<std::wstring>(get(name)); }
};

// Hears of every change.
struct Listener : KxEditorReactor {
  void systemVariableChanged(const wchar_t* name, bool) override {
    // Variables such as CMDNAMES follow the running command and would fill the list without being
    // set by anyone.
    if (std::wstring_view(name).starts_with(L"CMD")) return;
    heard += std::wstring(name) + L" ";
  }
  std::wstring heard;
};

TEST_F(Setvar, IsReachedByTheNameOfAVariable) {
  type({L"pickbox", L"7"});
  EXPECT_EQ(host.variables.integer(L"PICKBOX"), 7);
  // Both variables are set while LINE waits for a point. Had one of the answers reached LINE, the
  // three points would not give the two segments counted below.
  type({L"line 0,0", L"'setvar", L"pickbox", L"8", L"5,0", L"'pickbox", L"9", L"5,5", L""});
  EXPECT_EQ(host.variables.integer(L"PICKBOX"), 9);
  EXPECT_EQ(entityCount(), 2);
  host.machine.files.replace(L"C:\\s.scr", "pickbox 6\nsetvar aperture 12\n");
  type({L"filedia 0", L"script C:\\s.scr"});
  EXPECT_EQ(host.variables.integer(L"PICKBOX"), 6);
  EXPECT_EQ(host.variables.integer(L"APERTURE"), 12);
  type({L"filedia 1"});
  // The empty answer takes the variable that was set last, here FILEDIA.
  EXPECT_TRUE(says({L"setvar", L"", L"!esc"}, L"<FILEDIA>:")) << "the last one is offered";
}

TEST_F(Setvar, ExplainsWhatItRefuses) {
  const struct {
    const wchar_t *name, *typed, *answer;
  } cases[] = {{L"dimsho", L"maybe", L"仅需要 0 或 1, 或选项关键字"},
               {L"cmdecho", L"5", L"仅需要 0 或 1."},
               {L"pickauto", L"9", L"需要 -7 和 7 之间的整数."},
               {L"treemax", L"-5", L"需要整数值."},
               {L"perspectiveclip", L"50", L"0.01 and 10.0"},
               {L"cetransparency", L"95", L"between 0 and 90"},
               {L"dimblk", L"nowhere", L"块“nowhere”尚未定义"},
               {L"dimlayer", L"a*b", L"DIMLAYER无法设置为该值"},
               {L"cmdnames", L"", L"(只读)"},
               {L"nonesuch", L"", L"Unknown command"}};
  for (const auto& known : cases) {
    // For an unknown name both looks give an empty optional, so the comparison holds for nonesuch
    // too.
    const auto before = host.variables.get(known.name);
    EXPECT_TRUE(says({known.name, known.typed, L"!esc"}, known.answer))
        << known.name << text::toUtf8(shown());
    EXPECT_EQ(host.variables.get(known.name), before) << known.name;
  }
}

// Commands set some variables for a moment. What the user sets is to be saved, and no undoing makes it saved.
TEST_F(Setvar, LeavesADrawingThatIsToBeSaved) {
  type({L"saveas C:\\a.dwg", L"line 0,0 5,5", L"", L"qsave"});
  for (const auto& [name, value] : {std::pair(L"angdir", L"1"), {L"angbase", L"90"}, {L"ltscale", L"2"}}) {
    EXPECT_EQ(host.variables.integer(L"DBMOD"), 0) << name;
    // U takes back the line but not the setting, so DBMOD has to stay 1 until the next QSAVE.
    type({name, value, L"line 0,0 9,9", L"", L"u"});
    EXPECT_EQ(host.variables.integer(L"DBMOD"), 1) << name;
    type({L"qsave"});
  }
}

TEST_F(Setvar, LetsNobodyHearOfAQuestion) {
  Listener listener;
  host.editor.addReactor(&listener);
  for (const wchar_t* name : {L"PICKBOX", L"LUPREC", L"INSUNITS", L"LASTPOINT", L"TREEMAX"})
    type({name, L"!esc"});
  EXPECT_EQ(listener.heard, L"");
  EXPECT_FALSE(drawing.isModified());
  // The refused 99 and the accepted 8 are heard once each, which gives the name twice.
  type({L"pickbox", L"99", L"8"});
  EXPECT_EQ(listener.heard, L"PICKBOX PICKBOX ") << "what was typed, and refused first";
  // The listener lives on this test's stack, so it has to be signed off before the test ends.
  host.editor.removeReactor(&listener);
}

TEST_F(Setvar, TakesSpecialAnswers) {
  type({L"dimaso", L"YES"});
  EXPECT_EQ(host.variables.integer(L"DIMASSOC"), 1);
  type({L"fontalt", L"."});
  EXPECT_EQ(text(L"FONTALT"), L"");
  type({L"dimltype", L"."});
  EXPECT_EQ(text(L"DIMLTYPE"), L".");
  // The value 0 brings up a question: cancelling it leaves 4, and answering it by button 1 stores
  // 0.
  EXPECT_TRUE(says({L"insunits", L"0", L"cancel"}, L"INSUNITS无法设置为该值"));
  EXPECT_EQ(host.variables.integer(L"INSUNITS"), 4);
  type({L"insunits", L"0", L"!click 1"});
  EXPECT_EQ(host.variables.integer(L"INSUNITS"), 0);
  EXPECT_TRUE(says({L"ucsbase", L"."}, L"\"*世界*\""));
  type({L"snapbase", L"3,4", L"lastpoint", L"1,2,3"});
  EXPECT_EQ(get(L"SNAPBASE"), Variables::Value(KxGePoint3d{3, 4, 0}));
  EXPECT_EQ(get(L"LASTPOINT"), Variables::Value(KxGePoint3d{1, 2, 3}));
  EXPECT_TRUE(says({L"limmin", L"5,6", L"limmin", L""}, L"<5.0000,6.0000>"));
  EXPECT_EQ(get(L"LASTPOINT"), Variables::Value(KxGePoint3d{1, 2, 3})) << "only LIMMIN was meant";
}

TEST_F(Setvar, ListsVariables) {
  const std::wstring all = seen({L"setvar", L"?", L""});
  // The line break keeps a name from being found in the middle of another line.
  for (const std::wstring& name : host.variables.names()) EXPECT_NE(all.find(L"\n" + name), all.npos) << name;
  EXPECT_TRUE(says({L"setvar", L"?", L"pick*"}, L"PICKBOX                     3"));
  EXPECT_TRUE(says({L"setvar", L"?", L"nothing*"}, L"未找到匹配的变量"));
  // The search heeds case, so an echo of the typed pick* would not count as a listed PICK.
  EXPECT_FALSE(says({L"setvar", L"?", L"pick*", L"!esc"}, L"PICK")) << "Esc ends the list";
  EXPECT_FALSE(says({L"setvar", L"?", L"pick*", L"!esc"}, L"未找到匹配的变量"));
  host.variables.set(L"PROJECTNAME", std::wstring(70, L'x'));
  EXPECT_TRUE(says({L"setvar", L"?", L"projectn*"}, (L"\"" + std::wstring(59, L'x') + L"... ").c_str()));
}

// Each variable in turn gets answers that fit, and some that don't.
TEST_F(Setvar, ChangesOnlyWhatItIsToldAndShowsWhatCanBeTypedAgain) {
  RandomNumbers random;
  const auto any = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
  const std::vector<std::wstring> names = host.variables.names();
  const std::set<std::wstring> leadElsewhere = {L"CMDDIALOG", L"CTAB", L"TILEMODE", L"CVPORT"};
  const auto look = [&] {
    std::map<std::wstring, Variables::Value> all;
    for (const std::wstring& name : names)
      if (const auto value = host.variables.get(name)) all[name] = *value;
    for (const wchar_t* own : {L"DBMOD", L"DATE", L"CMDNAMES"}) all.erase(own);
    return all;
  };
  for (int round = 0; round < 150; ++round) {
    const std::wstring name = names[static_cast<std::size_t>(any(static_cast<int>(names.size())))];
    if (leadElsewhere.contains(name)) continue;
    // Other units change how numbers are shown and read, which matters where a shown value is
    // typed again. They are set before the first look, so they don't count as a change.
    host.variables.set(L"LUNITS", static_cast<short>(1 + any(5)));
    host.variables.set(L"AUNITS", static_cast<short>(any(5)));
    constexpr const wchar_t* kAnswers[] = {L"0",  L"1",  L"2", L"-1",  L"7.5", L"40000",
                                           L"on", L"no", L".", L"5,6", L"a b", L"0.00001"};
    const std::wstring typed = kAnswers[any(static_cast<int>(std::size(kAnswers)))];
    auto before = look();
    type({name.c_str(), typed.c_str(), L"!esc", L"!esc"});
    auto after = look();
    const VariableRow* row = host.variables.row(name);
    // A value that isn't allowed may have been there before, but typing must not bring it in. So
    // if one is found afterwards, it has to be the old one.
    if (row && (row->isReadOnly || !row->allows(after[name]))) {
      EXPECT_EQ(before[name], after[name]) << name;
    }
    before.erase(name);
    after.erase(name);
    // Both names reach one setting, so DIMASSOC moves along with DIMASO.
    if (name == L"DIMASO") {
      before.erase(L"DIMASSOC");
      after.erase(L"DIMASSOC");
    }
    if (name == L"PERSPECTIVE") {  // the camera stands elsewhere then
      before.erase(L"VIEWDIR");
      after.erase(L"VIEWDIR");
    }
    for (const auto& [other, value] : before)
      EXPECT_EQ(value, after[other]) << text::toUtf8(name + L" " + typed + L" changed " + other);

    const bool isNumber = !std::holds_alternative<std::wstring>(*host.variables.get(name));
    if (!isNumber || vrdbIsReadOnlySysvar(name.c_str())) continue;
    const auto shownValue = [&] {
      const std::wstring prompt = seen({name.c_str(), L"!esc"});
      // Takes what stands between the first < and the >: that ends the prompt, so a prompt
      // offering <3>: gives 3.
      const std::size_t from = prompt.find(L'<');
      return from == prompt.npos ? L"" : prompt.substr(from + 1, prompt.find(L">: ") - from - 1);
    };
    const std::wstring value = shownValue();
    if (value.find_first_of(L"0123456789") == value.npos) continue;
    type({name.c_str(), value.c_str(), L"!esc", L"!esc"});
    // The shown texts are compared and not the stored values, because a shown value may be
    // rounded, and typing it then stores the rounded one.
    EXPECT_EQ(shownValue(), value) << text::toUtf8(name);
  }
}

}  // namespace
