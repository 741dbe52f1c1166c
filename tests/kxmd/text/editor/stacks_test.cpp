/*
 * Scripted keys and commands run on a text under in-place edit, and the contents stored afterwards
 * are compared code by code. Toggling turns a selection with a separator into a stack and a stack
 * into text again; raising and lowering make stacks with one empty side. Successive edits work on
 * the same object, so each starts from what the last one stored.
 */
#include "text/editor/stacks.h"
#include "tests/kxmd/text/editor/inplace_test.h"
#include "text/editor/command_numbers.h"

namespace {

using StacksInPlace = InplaceTest;

TEST_F(StacksInPlace, AreMadeOfTextAndBecomeItAgain) {
  const struct {
    const wchar_t* text;
    const wchar_t* stacked;
    // This may differ from the first text: a b#c keeps its # in the stack but comes back with a
    // slash. 1 2 has no separator, so it is never stacked.
    const wchar_t* back;
  } cases[] = {
      {L"1/2", L"\\A1;{\\H0.7x;\\S1/2;}", L"\\A1;1/2"},
      {L"a b#c", L"\\A1;{\\H0.7x;\\Sa b#c;}", L"\\A1;a b/c"},
      {L"+1^-1", L"\\A1;{\\H0.7x;\\S+1^-1;}", L"\\A1;+1^-1"},
      {L"\\{1;\\}/%%d", L"\\A1;{\\H0.7x;\\S{1\\;}/%%d;}", L"\\A1;\\{1;\\}/%%d"},
      {L"a\\\\b/c\\\\", L"\\A1;{\\H0.7x;\\Sa\\\\b/c\\\\;}", L"\\A1;a\\\\b/c\\\\"},
      {L"a\\\\/b/c", L"\\A1;{\\H0.7x;\\Sa\\/b/c;}", L"\\A1;a/b/c"},
      {L"a\\}~;;/", L"\\A1;{\\H0.7x;\\Sa}~\\;\\;\\/;}", L"\\A1;a\\}~;;/"},
      {L"1 2", L"1 2", L"1 2"},
  };
  for (const auto& c : cases) {
    const KxDbObjectId id = addMText(c.text);
    edit(id, {L"!key ctrl+a", command(TextCommand::ToggleStack)});
    EXPECT_EQ(contentsOf(id), c.stacked) << c.text;
    edit(id, {L"!key ctrl+a", command(TextCommand::ToggleStack)});
    EXPECT_EQ(contentsOf(id), c.back) << c.text;
  }
}

TEST_F(StacksInPlace, RaiseAndLowerText) {
  const KxDbObjectId id = addMText(L"m2;\\{ x");
  const auto toggle = [](void (*run)(InplaceSession&)) { return [=](InplaceSession& s) { run(s); }; };
  edit(id, {L"!key right", L"!key shift+right", L"!key shift+right", L"!key shift+right",
            toggle(toggleSuperscript)});
  // The raised part stands before ^, and its semicolon is escaped because a bare one would end the
  // stack.
  EXPECT_EQ(contentsOf(id), L"\\A1;m{\\H0.7x;\\S2\\;{^;} x");
  // From the end, two steps left pass the lowered x and the space, so the step with shift selects
  // the whole raised stack, and toggling makes it plain again.
  edit(id, {L"!key end", L"!key shift+left", toggle(toggleSubscript), L"!key shift+home",
            [](InplaceSession& s) { EXPECT_FALSE(s.model->isSuperscriptSelected()); }, L"!key end",
            L"!key left", L"!key left", L"!key shift+left", toggle(toggleSuperscript)});
  EXPECT_EQ(contentsOf(id), L"\\A1;m2;\\{ {\\H0.7x;\\S^x;}");
}

// Of the mark beside a selected stack.
TEST_F(StacksInPlace, ChangeTheirKind) {
  const wchar_t* stack = L"{\\H0.7x;\\S1/2;}";
  EXPECT_EQ(after(stack, {L"!key ctrl+a", command(TextCommand::StackDiagonally)}), L"{\\H0.7x;\\S1#2;}");
  EXPECT_EQ(after(stack, {L"!key end", command(TextCommand::StackDiagonally)}), stack);
}

}  // namespace
