/*
 * Checks the commands that redraw and regenerate a drawing by the calls that reach the view, by
 * the state they leave and by what they tell others. callsOf() gives the view's calls as text, so
 * the comparisons fix their order and arguments as well. Regeneration is also followed into the
 * database, where it must update fields without marking the drawing as changed.
 */
#include "host/kxcore/document_context.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/editor.h"
#include "host/kxcore/variables.h"
#include "host/view/drawing_view.h"
#include "kxdb/block.h"
#include "kxdb/field.h"
#include "kxdb/mtext.h"
#include "tests/support/command_test.h"

namespace {

class Display : public CommandTest {
 protected:
  short regenMode() const { return host.variables.integer(L"REGENMODE"); }
};

struct SecondaryView : CVrSecondaryView {
  void afterRegen() override { ++regenerations; }
  int regenerations = 0;
};

TEST_F(Display, DrawsAnew) {
  EXPECT_EQ(callsOf({L"redraw"}), L"redraw(0); ");
  EXPECT_EQ(callsOf({L"redrawall"}), L"redrawAll(); ");
  EXPECT_EQ(callsOf({L"regen"}), L"regen(0); refresh(all, 1); ");
  SecondaryView second;
  // With a secondary view and the surface in display mode, REGEN no longer ends in the refresh
  // seen above.
  drawing.context.secondPart = &second;
  drawing.view.surface.displayMode = true;
  EXPECT_EQ(callsOf({L"regen"}), L"regen(0); ");
  EXPECT_EQ(callsOf({L"regenall"}), L"regenAll(1); ");
  // One for REGEN and one for REGENALL, so each tells the secondary view once.
  EXPECT_EQ(second.regenerations, 2);
  // Without a current document all of these commands must end without calling the view.
  host.documents.activate(nullptr);
  EXPECT_EQ(callsOf({L"redraw", L"regen", L"regenall", L"regenauto", L"shade", L"magnifier"}), L"");
}

TEST_F(Display, RegenerationBringsFieldsUpToDate) {
  KxDbObjectId id;
  {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbMText> text(new KxDbMText);
    space->appendKxDbEntity(text.get());
    id = text->objectId();
    // The field is put into the database and evaluated before the text refers to it. The 0 in the
    // contents below is its index in the list passed along.
    auto* field = new KxDbField;
    field->postInDatabase(drawing.database.get());
    field->setFieldCode(L"\\AcVar ORTHOMODE");
    field->evaluate();
    kxdbSetContentsWithFields(text.get(), L"Ortho: %<\\_FldIdx 0>%", {field});
  }
  const auto contents = [&] { return std::wstring(KxDbObjectPointer<KxDbMText>(id)->contents().view()); };
  EXPECT_EQ(contents(), L"Ortho: 0");
  host.variables.set(L"ORTHOMODE", short{1});
  // Cleared after the variable is set, so that any mark found at the end comes from the
  // regeneration alone.
  kxdbSetDbmod(drawing.database.get(), 0);
  type({L"regen"});
  EXPECT_EQ(contents(), L"Ortho: 1");
  EXPECT_EQ(kxdbGetDbmod(drawing.database.get()), 0) << "whoever opens the file gets the same result";
}

TEST_F(Display, RegenautoSetsItsVariableOnlyWhenItChanges) {
  struct Listener : KxEditorReactor {
    void systemVariableChanged(const wchar_t* name, bool) override {
      // Adds 1 only for REGENMODE, so notices about other variables don't disturb the count.
      changes += name == std::wstring(L"REGENMODE");
    }
    int changes = 0;
  } listener;
  host.editor.reactors.add(&listener);
  // The rows build on each other, and changes is the running total. The mode is 1 at first, so
  // "on" sends no notice, "off" sends the first, the empty answer and "0" keep the mode, "1" sends
  // the second and cancelling adds none.
  const struct {
    const wchar_t* answer;
    short mode;
    int changes;
  } cases[] = {{L"on", 1, 0}, {L"off", 0, 1}, {L"", 0, 1}, {L"0", 0, 1}, {L"1", 1, 2}, {L"!esc", 1, 2}};
  for (const auto& c : cases) {
    type({L"regenauto", c.answer});
    EXPECT_EQ(regenMode(), c.mode) << c.answer;
    EXPECT_EQ(listener.changes, c.changes) << c.answer;
  }
  // The prompt offers the current value as a word, here the one for off, followed by the typed
  // answer 0.
  EXPECT_NE(shown().find(L"<关>: 0"), std::wstring::npos) << shown();
}

TEST_F(Display, ShadeShowsFacesWithTheirEdges) {
  type({L"shade"});
  EXPECT_EQ(drawing.view.surface.views.current().mode(), 5);
}

}  // namespace
