/*
 * Sets system variables through the host and through the command interface, and checks what is
 * refused, what is kept and where. Some values belong to the drawing and travel through its file
 * and its undo history, others belong to the profile. Several tests walk through all names the
 * host knows, so a newly added variable is tried without a change here.
 */
#include "host/kxcore/variables.h"

#include <cmath>

#include "host/kxcore/documents.h"
#include "host/kxcore/system.h"
#include "host/kxcore/undo_step.h"
#include "host/kxcore/variable_row.h"
#include "host/kxdb/dimensions/following.h"
#include "host/kxdb/drawing_state.h"
#include "kxbase/status.h"
#include "kxcore/variables.h"
#include "kxdb/linear_dimensions.h"
#include "tests/support/host_test.h"

namespace {

using Value = Variables::Value;

class VariablesTest : public DocumentTest {
 protected:
  // Asks without naming a database. A name without a value throws here, which ends the test.
  Value get(const wchar_t* name) const { return host.variables.get(name).value(); }

  // Expects the setting to fail and returns the text given as the reason, which may be empty.
  std::wstring refusalOf(const wchar_t* name, const KxResBuf& value) {
    KxString refusal;
    EXPECT_EQ(kxedSetVarEx(name, &value, &refusal, 0), RTERROR) << name;
    return std::wstring(refusal.view());
  }
};

// Gives the number in the type that the sample holds, since a value of another type would be
// refused for its type and not for its range. A text comes back unchanged.
Value at(const Value& sample, double number) {
  return std::visit(
      [&](const auto& held) -> Value {
        using Held = std::decay_t<decltype(held)>;
        if constexpr (std::is_arithmetic_v<Held>)
          return static_cast<Held>(number);
        else
          return held;
      },
      sample);
}

TEST_F(VariablesTest, TakeOnlyTheirTypeAndRange) {
  int limited = 0;
  for (const std::wstring& name : host.variables.names()) {
    const VariableRow* row = host.variables.row(name);
    if (!row || row->isReadOnly) continue;
    const Value before = get(name.c_str());
    // A value of the wrong kind: a number for a text, a text for a number.
    const Value other =
        std::holds_alternative<std::wstring>(before) ? Value(short{1}) : Value(std::wstring(L"~"));
    EXPECT_FALSE(host.variables.set(name, other)) << name;
    // Tries both ends of the range, each with the value one step outside it. The step outside must
    // be refused and change nothing, the end itself must be taken, and the old value is put back
    // before the next try.
    for (const auto& [end, beyond] :
         {std::pair(row->least, row->least - 1), std::pair(row->most, row->most + 1)}) {
      // Skips open ends and those where one step more would no longer fit into a short and would
      // wrap round in at().
      if (!std::isfinite(end) || std::abs(end) >= 32767) continue;
      ++limited;
      EXPECT_FALSE(host.variables.set(name, at(before, beyond))) << name;
      EXPECT_EQ(get(name.c_str()), before) << name;
      EXPECT_TRUE(host.variables.set(name, at(before, end))) << name;
      EXPECT_EQ(get(name.c_str()), at(before, end)) << name;
      EXPECT_TRUE(host.variables.set(name, before)) << name;
    }
  }
  // Guards against a loop that skips nearly everything and so passes without testing.
  EXPECT_GT(limited, 50);
}

TEST_F(VariablesTest, TellCommandsWhatTheyRefuse) {
  EXPECT_EQ(refusalOf(L"pickauto", {.type = RTSHORT, .integer = 8}), L"-7_7");
  EXPECT_EQ(refusalOf(L"PICKAUTO", {.type = RTLONG, .integer = 70000}), L"-7_7");
  EXPECT_EQ(refusalOf(L"PICKAUTO", {.type = RTREAL, .real = 1}), L"-7_7");
  // 32768 is one too many for a short. Narrowed before the check it would become -32768 and pass
  // as in range.
  EXPECT_EQ(refusalOf(L"ERRNO", {.type = RTLONG, .integer = 32768}), L"-32768_32767");
  EXPECT_EQ(refusalOf(L"ANGBASE", {.type = RTSTR}), L"");
  refusalOf(L"CMDNAMES", {.type = RTSTR});
  refusalOf(L"DWGNAME", {.type = RTSTR});
  EXPECT_TRUE(vrdbIsReadOnlySysvar(L"cmdnames"));
  EXPECT_TRUE(kxedHasVar(L"cmdnames"));
  EXPECT_FALSE(kxedHasVar(L"nonesuch"));
}

// Each of them is set in one drawing and one profile, and is as usual in the others.
TEST_F(VariablesTest, AreKeptWithTheirDrawingAndTheirProfile) {
  EXPECT_TRUE(host.variables.set(L"LUPREC", short{7}));
  EXPECT_TRUE(host.variables.set(L"ANGBASE", 0.1));
  EXPECT_TRUE(host.variables.set(L"PICKBOX", short{9}));
  EXPECT_TRUE(host.variables.set(L"POLARANG", 0.1));
  EXPECT_TRUE(host.variables.set(L"FONTALT", std::wstring(L"a b,c")));
  ASSERT_EQ(drawing.database->saveAs(L"C:\\kept.dwg"), Kstx::eOk);

  // Reads the five values in a fixed order, so that whole lists can be compared. The comparison is
  // exact: 0.1 has to come back from file and profile without loss.
  const auto look = [&] {
    return std::vector<Value>{get(L"LUPREC"), get(L"ANGBASE"), get(L"PICKBOX"), get(L"POLARANG"),
                              get(L"FONTALT")};
  };
  const std::vector<Value> changed = look();
  host.documents.create();
  host.system.appInfo.profile = L"Another";
  EXPECT_EQ(look(),
            (std::vector<Value>{short{4}, 0.0, short{3}, std::acos(0), std::wstring(L"simplex.shx")}));

  // The new drawing gets the old values only when both sources are back, the profile by its name
  // and the drawing by its file.
  host.system.appInfo.profile = L"Default";
  ASSERT_EQ(host.documents.current()->database->readDwgFile(L"C:\\kept.dwg"), Kstx::eOk);
  EXPECT_EQ(look(), changed);

  // 999 is out of range and 1x is no number, so both variables fall back to their usual values.
  host.system.profileValues.writeInt(L"Config", L"PICKBOX", 999);
  host.system.profileValues.writeString(L"Config", L"POLARANG", L"1x");
  EXPECT_EQ(get(L"PICKBOX"), Value(short{3})) << "of a damaged profile";
  EXPECT_EQ(get(L"POLARANG"), Value(std::acos(0)));
}

// Each alone: what comes of some of them is an object of its own in the file.
TEST_F(VariablesTest, ComeBackWithTheFileOfTheirDrawing) {
  for (const std::wstring& name : host.variables.names()) {
    KxDbDatabase changed, opened(false);
    const auto before = host.variables.get(name, &changed);
    const auto* number = before ? std::get_if<double>(&*before) : nullptr;
    const auto* integer = before ? std::get_if<short>(&*before) : nullptr;
    if (!number && !integer) continue;
    const double from = number ? *number : *integer;
    // Moves the value by one, upwards if that is allowed and otherwise downwards, as for a
    // variable that stands at its upper limit. One that takes neither is skipped.
    if (!host.variables.set(name, at(*before, from + 1), &changed) &&
        !host.variables.set(name, at(*before, from - 1), &changed))
      continue;
    ASSERT_EQ(changed.saveAs(L"C:\\changed.dwg"), Kstx::eOk) << name;
    ASSERT_EQ(opened.readDwgFile(L"C:\\changed.dwg"), Kstx::eOk) << name;
    EXPECT_EQ(host.variables.get(name, &opened), host.variables.get(name, &changed)) << name;
  }
}

TEST_F(VariablesTest, OfTheDrawingGoBackWithItsHistory) {
  type({L"line 0,0 1,1", L""});
  {
    // The braces end the step before undo() is called. Both settings go back with that single
    // undo, while the line drawn earlier stays.
    const UndoStep step(drawing.database.get(), L"SETTING");
    EXPECT_TRUE(host.variables.set(L"LUNITS", short{4}));
    EXPECT_TRUE(host.variables.set(L"LUPREC", short{1}));
  }
  drawing.database->state().journal.undo();
  EXPECT_EQ(get(L"LUNITS"), Value(short{2}));
  EXPECT_EQ(get(L"LUPREC"), Value(short{4}));
  EXPECT_EQ(entityCount(), 1);
}

TEST_F(VariablesTest, SayHowNewDimensionsHoldTogether) {
  const auto draw = [&](short associativity) {
    EXPECT_TRUE(host.variables.set(L"DIMASSOC", associativity));
    type({L"line 0,0 10,0", L"", L"dimlinear 0,0 10,0 5,3"});
  };
  draw(2);
  EXPECT_TRUE(associationOf(*newest<KxDbDimension>()));
  draw(1);
  EXPECT_FALSE(associationOf(*newest<KxDbDimension>()));
  const int before = entityCount();
  draw(0);
  // The drawing still holds the dimensions of the first two calls, so this asks about the last
  // entity only. The count then has to grow by at least four, the new line among them.
  EXPECT_FALSE(newest<KxDbDimension>());
  EXPECT_GT(entityCount(), before + 3) << "lines, arrows and a text";
}

}  // namespace
