/*
 * Tests the drawing's journal, its undo and redo history. The fixture wraps edits in journal steps
 * and takes the whole drawing as text, so a test can compare its state before a step, after undo
 * and after redo. One test drives the journal with random edits, while the others pin down single
 * rules about what a step keeps, how steps join into groups, where marks and boundaries stop, and
 * when the drawing counts as saved. Model space starts empty in each test, so expected line counts
 * follow from the steps alone.
 */
#include "host/kxcore/variables.h"
#include "host/kxdb/drawing_state.h"
#include "kxdb/clone.h"
#include "kxdb/table.h"
#include "tests/host/kxdb/drawing_test.h"
#include "tests/support/contents.h"
#include "tests/support/history_states.h"
#include "tests/support/random_numbers.h"

namespace {

class UndoTest : public DrawingTest {
 protected:
  std::string contents() const { return contentsOf(drawing); }

  // Changes made in edit become one step. A step in which nothing changed leaves no entry in the
  // journal, which the random test and the label test both rely on.
  template <typename Edit>
  void step(const wchar_t* label, Edit edit) {
    journal.beginStep(label);
    edit();
    journal.endStep();
  }
  void addLineStep(const wchar_t* label = L"LINE") {
    step(label, [&] { addLine({1, 1, 1}); });
  }
  // Counts whatever entities model space lists. The tests that use it draw nothing but lines, so
  // the number tells how many line additions are in effect.
  int lines() const {
    return KxDbObjectPointer<KxDbBlockTableRecord>(drawing.modelSpaceId())->entityIds().length();
  }

  Journal& journal = drawing.state().journal;
};

// One edit of a kind chosen by chance, on whatever the drawing holds.
class RandomEditor {
 public:
  explicit RandomEditor(KxDbDatabase& drawing) : drawing_(drawing) {}

  // Gives 0 to limit - 1. The limit must be above zero, as it is a divisor, so edit() tests for an
  // empty list before it picks an id.
  int below(int limit) { return static_cast<int>(random_() % static_cast<unsigned>(limit)); }

  void edit() {
    // Held until edit() returns, so it is closed again before the surrounding step ends.
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing_.modelSpaceId(), KxDb::kForWrite);
    const KxArray<KxDbObjectId> ids = space->entityIds();
    // With nothing in model space the id stays null, and the cases that need an entity then do
    // nothing.
    const KxDbObjectId some = ids.isEmpty() ? KxDbObjectId() : ids[below(ids.length())];
    switch (below(7)) {
      case 0:
        drawing_.setTextsize(below(100) / 3.0);
        return;
      case 1:
        addLayer();
        return;
      case 2:
        if (const KxDbObjectPointer<KxDbEntity> entity(some, KxDb::kForWrite); entity) entity->erase();
        return;
      case 3:
        if (const KxDbObjectPointer<KxDbEntity> entity(some, KxDb::kForWrite); entity) decorate(*entity);
        return;
      case 4:
        if (const KxDbObjectPointer<KxDbCircle> circle(some, KxDb::kForWrite); circle)
          circle->setRadius(below(100) / 3.0);
        return;
      // Takes both 5 and 6, so adding a circle is twice as likely as any other edit and the
      // drawing tends not to run empty.
      default:
        const KxDbObjectPointer<KxDbCircle> circle(new KxDbCircle);
        circle->setCenter({below(100) / 3.0, 0, 0});
        space->appendKxDbEntity(circle.get());
    }
  }

 private:
  void addLayer() {
    const KxDbObjectPointer<KxDbLayerTable> layers(drawing_.symbolTableId(KxDbLayerTable::desc()),
                                                   KxDb::kForWrite);
    const KxDbObjectPointer<KxDbLayerTableRecord> layer(new KxDbLayerTableRecord);
    layer->setName(text::format(L"Layer %d", below(20)));
    layer->setIsLocked(below(2) == 0);
    // With only 20 names the same one soon comes up again. The layer becomes current only if the
    // table took it, and as it may be locked, later circles can land on a locked layer.
    if (layers->add(layer.get()) == Kstx::eOk) drawing_.setClayer(layer->objectId());
  }

  void decorate(KxDbEntity& entity) {
    entity.createExtensionDictionary();
    const KxDbObjectPointer<KxDbDictionary> extension(entity.extensionDictionary(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbDictionary> added(new KxDbDictionary);
    // Just three names, so that entries also get replaced and not only added.
    extension->setAt(text::format(L"%d", below(3)), added.get());
  }

  KxDbDatabase& drawing_;
  RandomNumbers random_;
};

TEST_F(UndoTest, AnyEditsGoBackAndForth) {
  RandomEditor editor(drawing);
  for (int round = 0; round < 8; ++round) {
    // Sets the count of done steps back to 0, where the beginning is noted. The drawing itself
    // stays, so later rounds start from what earlier ones left.
    journal.discard();
    const std::string beginning = contents();
    HistoryStates states;
    states.noteStep(0, beginning);
    for (int i = 0; i < 60; ++i) {
      // Two of three turns edit, and the rest are split evenly between undo and redo, which may
      // also come when there is nothing to take back or repeat.
      if (editor.below(3) > 0) {
        const std::size_t done = journal.done();
        step(L"edit", [&] {
          for (int n = editor.below(5); n > 0; --n) editor.edit();
        });
        // A step of no edits, or of edits without effect, adds nothing to the journal, so there is
        // no new state to note.
        if (journal.done() == done) continue;
        // States go by the number of steps done. After an undo from 5 to 4, a new step makes 5
        // stand for a different state, which has to be noted anew.
        states.noteStep(journal.done(), contents());
      } else if (editor.below(2) == 0) {
        journal.undo();
      } else {
        journal.redo();
      }
      const std::string now = contents();
      ASSERT_TRUE(now == states.at(journal.done(), now)) << round << " " << i;
    }
    while (journal.canRedo()) journal.redo();
    const std::string end = contents();
    while (journal.canUndo()) journal.undo();
    ASSERT_EQ(contents(), beginning) << round;
    while (journal.canRedo()) journal.redo();
    ASSERT_EQ(contents(), end) << round;
  }
}

TEST_F(UndoTest, KeepsOnlyWhatChanged) {
  // Sums the members held by all changes in the history, as a measure of its size.
  const auto kept = [&] {
    std::size_t size = 0;
    for (const Journal::Step& each : journal.steps())
      for (const Journal::Change& change : each.changes) size += change.other.members.size();
    return size;
  };
  for (int i = 0; i < 1000; ++i) addLineStep();
  // Taking back an addition needs none of the new object's members.
  EXPECT_EQ(kept(), 0u);
  const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.modelSpaceId(), KxDb::kForWrite);
  for (int i = 0; i < 10; ++i)
    step(L"DRAWORDER", [&] { space->moveInOrder({space->entityIds().last()}, false); });
  // Ten moves within a list of 1000 ids must stay below 100 members a step on average, which rules
  // out keeping the whole list each time.
  EXPECT_LT(kept(), 1000u);
}

// The history needn't hold the members of what was only erased, until they change in the same step.
TEST_F(UndoTest, WhatWasErasedComesBackAsItWasThen) {
  const KxDbObjectId id = addLine({1, 1, 1});
  const std::string before = contents();
  // The last argument opens the line even while it is erased, which bringing it back requires.
  const auto open = [&] { return KxDbObjectPointer<KxDbLine>(id, KxDb::kForWrite, true); };
  const auto bringBackChanged = [&] {
    open()->erase(false);
    open()->setEndPoint({2, 2, 2});
  };
  const auto erase = [&](Journal::StepKind kind) {
    journal.beginStep(L"ERASE", kind);
    open()->erase();
    journal.endStep();
  };
  // Goes both ways twice, since a redo must leave the step fit for another undo. The last undo
  // restores the starting state for the next case.
  const auto expectBothWays = [&] {
    const std::string after = contents();
    for (int i = 0; i < 2; ++i) {
      journal.undo();
      EXPECT_EQ(contents(), before);
      journal.redo();
      EXPECT_EQ(contents(), after);
    }
    journal.undo();
  };
  erase(Journal::StepKind::Own);
  expectBothWays();

  // The joined and the joining step must go as one: a single undo leads back to before the
  // erasure.
  erase(Journal::StepKind::Joined);
  journal.beginStep(L"", Journal::StepKind::Joining);
  bringBackChanged();
  journal.endStep();
  expectBothWays();

  erase(Journal::StepKind::Own);
  {
    // While this lives, changes made after the step has ended still count towards it, so again one
    // undo takes back everything.
    const FollowingChange following(journal);
    bringBackChanged();
  }
  expectBothWays();
}

// Only for as long as it can be redone.
TEST_F(UndoTest, WhatWasTakenBackForGoodLeavesTheDrawing) {
  addLineStep();
  const std::size_t before = drawing.state().objects.size();
  for (int i = 0; i < 3; ++i) addLineStep();
  const KxDbObjectId last =
      KxDbObjectPointer<KxDbBlockTableRecord>(drawing.modelSpaceId())->entityIds().last();
  for (int i = 0; i < 3; ++i) journal.undo();
  journal.redo();
  EXPECT_EQ(lines(), 2);
  // Of three lines taken back one was redone. This new step ends the chance to redo the other two,
  // so their objects go: before + 1 + 1 remain.
  addLineStep();
  EXPECT_EQ(lines(), 3);
  EXPECT_EQ(drawing.state().objects.size(), before + 2);
  EXPECT_FALSE(last.isValid());
  journal.undo();
  journal.undo();
  // Both lines were taken back but could still be redone. Discarding the history drops them too.
  journal.discard();
  EXPECT_EQ(drawing.state().objects.size(), before);
  addLineStep();
  EXPECT_FALSE(last.isValid());  // though something new lies where it was
  EXPECT_EQ(lines(), 2);
}

TEST_F(UndoTest, BringsEachStateOfALargeTableBack) {
  KxDbObjectId id;
  {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbTable> table(new KxDbTable);
    space->appendKxDbEntity(table.get());
    table->setNumRows(40);
    table->setNumColumns(10);
    id = table->objectId();
  }
  std::vector<std::string> states;
  const auto type = [&](int row, const wchar_t* typed) {
    // Noted ahead of the step, so states[i] is what undoing step i must restore.
    states.push_back(contents());
    step(L"type",
         [&] { KxDbObjectPointer<KxDbTable>(id, KxDb::kForWrite)->setValue(row, 3, 0, KxValue(typed)); });
  };
  // Covers the first and last row, two neighbours, and row 5 twice, where the second undo of it
  // must bring back the earlier typed value and not an empty cell.
  for (const int row : {5, 39, 0, 5, 20, 21}) type(row, std::to_wstring(states.size()).c_str());
  for (std::size_t i = states.size(); i-- > 0;) {
    journal.undo();
    EXPECT_TRUE(contents() == states[i]) << i;
  }
}

TEST_F(UndoTest, StepsHaveALabelAndEnd) {
  addLineStep(L"LINE");
  addLine({});
  addLine({});
  journal.labelNextStep(L"named");
  addLineStep(L"LINE");
  step(L"nothing", [] {});
  // The two loose lines share one step without a label, closed when the next step begins. The
  // label set in advance wins over the one given to that step, and the empty step isn't kept.
  ASSERT_EQ(journal.steps().size(), 3u);
  EXPECT_EQ(journal.steps()[0].label, L"LINE");
  EXPECT_EQ(journal.steps()[1].label, L"");
  EXPECT_EQ(journal.steps()[2].label, L"named");
  journal.undo();
  journal.undo();
  EXPECT_EQ(lines(), 1);
  addLineStep();
  EXPECT_FALSE(journal.canRedo());
}

TEST_F(UndoTest, GroupsGoTogetherAndMarksStopTheWayBack) {
  addLineStep();
  journal.setGroup(true);
  addLineStep();
  addLineStep();
  // While the group is still open, undo takes back a single step. Once closed it goes as a whole,
  // from 3 lines to 1.
  journal.undo();
  EXPECT_EQ(lines(), 2);
  journal.redo();
  journal.setGroup(false);
  addLineStep();
  journal.undo();
  EXPECT_EQ(lines(), 3);
  journal.undo();
  EXPECT_EQ(lines(), 1);
  journal.redo();
  EXPECT_EQ(lines(), 3);

  journal.placeMark();
  addLineStep();
  addLineStep();
  journal.undoToMark();
  EXPECT_EQ(lines(), 3);
  EXPECT_FALSE(journal.hasMark());
  // With no mark left, this goes back to the very beginning.
  journal.undoToMark();
  EXPECT_EQ(lines(), 0);
}

// As that of a command lies in the user's.
TEST_F(UndoTest, AGroupWithinAnotherGoesTogetherFirst) {
  addLineStep();
  journal.setGroup(true);
  addLineStep();
  journal.setGroup(true);
  journal.placeBoundary();
  addLineStep();
  journal.placeBoundary();
  addLineStep();
  // Stops at the nearest boundary, so only the fourth line goes.
  journal.undoToBoundary();
  EXPECT_EQ(lines(), 3);
  addLineStep();
  // Closes the inner group only. Its two lines now go together, from 4 to 2, while the outer group
  // stays open.
  journal.setGroup(false);
  EXPECT_FALSE(journal.hasBoundary());
  journal.undo();
  EXPECT_EQ(lines(), 2);
  journal.redo();
  EXPECT_EQ(lines(), 4);
  addLineStep();
  journal.undo();
  EXPECT_EQ(lines(), 4);
  journal.setGroup(false);
  EXPECT_FALSE(journal.isGroupOpen());
  // The closed outer group takes the inner one along, from 4 lines to 1.
  journal.undo();
  EXPECT_EQ(lines(), 1);
  journal.redo();
  EXPECT_EQ(lines(), 4);
}

// Such as what the user counts angles from.
TEST_F(UndoTest, PassesSettingsByThatAreNoChange) {
  host.variables.set(L"ANGBASE", 1.0, &drawing);
  step(L"TEXTSIZE", [&] { drawing.setTextsize(7); });
  // Changed outside the step, so neither undo nor redo may put back the 1.0 it had when the step
  // was made.
  host.variables.set(L"ANGBASE", 2.0, &drawing);
  for (const auto go : {&Journal::undo, &Journal::redo}) {
    (journal.*go)();
    EXPECT_EQ(host.variables.get(L"ANGBASE", &drawing), Variables::Value(2.0));
  }
  EXPECT_EQ(drawing.textsize(), 7);
}

TEST_F(UndoTest, LeadsBackToWhatTheFileHolds) {
  const auto isSaved = [&] { return kxdbGetDbmod(&drawing) == 0; };
  addLineStep();
  ASSERT_EQ(drawing.saveAs(L"C:\\plan.dwg"), Kstx::eOk);
  journal.placeMark();
  addLineStep();
  addLineStep();
  journal.undo();
  EXPECT_FALSE(isSaved());
  journal.undo();
  EXPECT_TRUE(isSaved());
  // Goes back behind the save, which differs from the file just as later edits do.
  journal.undo();
  journal.undo();
  EXPECT_FALSE(isSaved());
  journal.redo();
  EXPECT_TRUE(isSaved());
  addLineStep();
  // This line gets no step, so undoing the step before it can't reach the saved state again.
  journal.recording = false;
  addLine({});
  journal.recording = true;
  journal.undo();
  EXPECT_FALSE(isSaved()) << "no step takes the last line back";
}

TEST_F(UndoTest, ControlLimitsTheHistory) {
  addLineStep();
  journal.setGroup(true);
  addLineStep();
  addLineStep();
  journal.setGroup(false);
  journal.placeMark();
  journal.setControl(3);  // a single step, which a group counts as
  journal.undo();
  EXPECT_FALSE(journal.canUndo());
  EXPECT_EQ(lines(), 1);
  addLineStep();
  addLineStep();
  journal.undo();
  EXPECT_FALSE(journal.canUndo());
  EXPECT_EQ(lines(), 2);
  // Turns the history off: the step that could still be redone is gone, and the next one isn't
  // kept.
  journal.setControl(0);
  addLineStep();
  EXPECT_FALSE(journal.canUndo() || journal.canRedo());
}

TEST_F(UndoTest, WritesPastLocksAndTellsReactors) {
  struct Listener : KxDbDatabaseReactor {
    void objectUnAppended(const KxDbDatabase*, const KxDbObject*) override { heard += L"gone "; }
    void objectReAppended(const KxDbDatabase*, const KxDbObject*) override { heard += L"back "; }
    void headerSysVarChanged(const KxDbDatabase*, const wchar_t* name) override {
      heard += std::wstring(name) + L" ";
    }
    void objectModified(const KxDbDatabase*, const KxDbObject*) override { heard += L"modified "; }
    std::wstring heard;
  } listener;
  const KxDbObjectId layer = addLayer(L"Walls");
  KxDbObjectId line;
  step(L"LINE", [&] { line = addLine({}, layer); });
  step(L"MOVE", [&] {
    KxDbObjectPointer<KxDbLine>(line, KxDb::kForWrite)->setEndPoint({5, 0, 0});
    drawing.setInsbase({1, 2, 3});
  });
  // Keeps the locking out of the history, so the next undo meets the move while the line's layer
  // is locked.
  journal.recording = false;
  KxDbObjectPointer<KxDbLayerTableRecord>(layer, KxDb::kForWrite)->setIsLocked(true);
  // Added after the edits, so it hears only what undo and redo do. The checks from here on don't
  // end the test on failure, so the listener is always removed before it goes out of scope.
  drawing.addReactor(&listener);
  journal.undo();
  EXPECT_EQ(KxDbObjectPointer<KxDbLine>(line)->endPoint(), KxGePoint3d());
  EXPECT_EQ(drawing.insbase(), KxGePoint3d());
  journal.undo();
  EXPECT_TRUE(line.isErased());
  journal.redo();
  EXPECT_TRUE(KxDbObjectPointer<KxDbLine>(line));
  EXPECT_EQ(listener.heard, L"modified INSBASE gone back ");
  drawing.removeReactor(&listener);
}

}  // namespace
