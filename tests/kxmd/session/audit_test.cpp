/*
 * Damages drawings or plants findings, runs AUDIT and compares its printed lines, its repairs and
 * its report file. The fixture's audit() returns the output of one run, so a test can ask first
 * without fixing, then with fixing, and once more to see that nothing is left. The last two tests
 * turn on AUDITCTL, under which the report goes to a file named after the drawing, which therefore
 * has to be saved first.
 */
#include "host/kxcore/documents.h"
#include "host/kxcore/general_services.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawing_state.h"
#include "kxdb/block.h"
#include "kxdb/block_reference.h"
#include "kxdb/curves.h"
#include "kxdb/layer.h"
#include "platform/machine/clock.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/support/command_test.h"
#include "tests/support/full_disk.h"

namespace {

class Audit : public CommandTest {
 protected:
  Audit() { type({}); }

  // Refers to the auditor's own list, so a test that assigns to it decides what the next run
  // reports without having to damage a drawing.
  std::vector<KxDbAuditFinding>& findings = host.generalServices.drawingAuditor.findings;

  // The lines that the command printed, without its prompt.
  std::wstring audit(const wchar_t* answer) {
    // Cleared first, so that the result holds the lines of this run alone and can be compared as a
    // whole.
    host.machine.transcript.clear();
    type({L"audit", answer});
    return host.machine.transcript.text(Channel::Print);
  }

  std::string report(const wchar_t* path) {
    std::string contents;
    host.machine.files.read(path, contents);
    return contents;
  }

  KxDbObjectId layerOf(KxDbObjectId id) { return KxDbObjectPointer<KxDbEntity>(id)->layerId(); }
};

TEST_F(Audit, ShowsWhatIsKnownOfEachFinding) {
  // The %s would show if a finding were used as a format string. Empty parts are left out together
  // with their labels, so the third finding prints only a line break, yet it counts among the 3
  // errors.
  findings = {{L"100%s", L"-1", L">0", L"1"}, {L"Name", L"", L"", L"0"}, {L"", L"", L"", L""}};
  EXPECT_EQ(audit(L""),
            L"100%s, -1, Validation: <>0>, Default value is: <1>.\n"
            L"Name, Default value is: <0>.\n\n"
            L"Total errors found 3 fixed 0\n");
  EXPECT_EQ(audit(L"y"),
            L"100%s, -1, Validation: <>0>, Replaced by: <1>.\n"
            L"Name, Replaced by: <0>.\n\n"
            L"Total errors found 3 fixed 3\n");
  // Cancelling at the question prints nothing, not even the totals.
  EXPECT_EQ(audit(L"!esc"), L"");
}

TEST_F(Audit, FixesWhatReferredToAnErasedLayerAndCanBeUndone) {
  type({L"circle 0,0 1"});
  KxDbObjectId lost, circle;
  {
    // The pointers are confined to this block, so that the objects they hold open are released
    // before the command needs them.
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId());
    circle = space->entityIds()[0];
    const KxDbObjectPointer<KxDbLayerTable> layers(drawing.database->symbolTableId(KxDbLayerTable::desc()),
                                                   KxDb::kForWrite);
    const KxDbObjectPointer<KxDbLayerTableRecord> layer(new KxDbLayerTableRecord);
    layer->setName(L"Walls");
    layers->add(layer.get());
    lost = layer->objectId();
    KxDbObjectPointer<KxDbEntity>(circle, KxDb::kForWrite)->setLayer(lost);
    // The circle has to be put on the layer before this, so that it is left with the id of an
    // erased layer.
    layer->erase();
  }
  // Answering no must report the finding and leave the circle as it is; answering yes then moves
  // it to layer zero, and a third run finds nothing more.
  EXPECT_TRUE(audit(L"n").ends_with(L"Default value is: <0>.\nTotal errors found 1 fixed 0\n")) << shown();
  EXPECT_EQ(layerOf(circle), lost);
  EXPECT_TRUE(audit(L"y").ends_with(L"Replaced by: <0>.\nTotal errors found 1 fixed 1\n")) << shown();
  EXPECT_EQ(layerOf(circle), drawing.database->layerZero());
  EXPECT_EQ(audit(L"y"), L"Total errors found 0 fixed 0\n");
  // A single undo takes back the whole repair, so the circle refers to the erased layer again.
  drawing.database->state().journal.undo();
  EXPECT_EQ(layerOf(circle), lost);
}

TEST_F(Audit, BringsALostBlockBackAndRemovesWhatShowsNone) {
  // Makes a block of the circle and copies the reference that replaced it, which leaves two
  // references to Bolt in model space.
  type({L"circle 0,0 1", L"block", L"Bolt", L"0,0", L"last", L"", L"copy last", L"", L"0,0 9,0"});
  const KxArray<KxDbObjectId> both =
      KxDbObjectPointer<KxDbBlockTableRecord>(drawing.database->modelSpaceId())->entityIds();
  const KxDbObjectId block = KxDbObjectPointer<KxDbBlockReference>(both[0])->blockTableRecord();
  // Two different kinds of damage: the first reference still names a block, though an erased one,
  // while the second names none at all.
  KxDbObjectPointer<KxDbObject>(block, KxDb::kForWrite)->erase();
  KxDbObjectPointer<KxDbBlockReference>(both[1], KxDb::kForWrite)->setBlockTableRecord({});
  EXPECT_TRUE(audit(L"n").ends_with(L"Total errors found 2 fixed 0\n")) << shown();
  EXPECT_TRUE(block.isErased());
  EXPECT_TRUE(audit(L"y").ends_with(L"Total errors found 2 fixed 2\n")) << shown();
  // The erased block can be brought back because the first reference still has its id. The second
  // has nothing to show, so it is the reference itself that goes.
  EXPECT_FALSE(block.isErased() || both[0].isErased());
  EXPECT_EQ(KxDbObjectPointer<KxDbBlockReference>(both[0])->blockTableRecord(), block);
  EXPECT_TRUE(both[1].isErased());
  EXPECT_EQ(audit(L"y"), L"Total errors found 0 fixed 0\n");
}

TEST_F(Audit, PassesOverWhatWentWithAPurgedBlock) {
  // The block outer contains a reference to inner. Purging runs twice because inner is in use
  // until outer is gone; afterwards the reference inside the purged outer names a purged block,
  // which must not count as an error.
  type({L"circle 0,0 1", L"block", L"inner", L"0,0",    L"last",       L"",  L"block",
        L"outer",        L"0,0",   L"last",  L"",       L"erase last", L"",  L"-purge",
        L"blocks",       L"*",     L"no",    L"-purge", L"blocks",     L"*", L"no"});
  EXPECT_EQ(audit(L""), L"Total errors found 0 fixed 0\n");
}

TEST_F(Audit, KeepsTheEarlierReportWhenTheDiskIsFull) {
  ASSERT_EQ(drawing.database->saveAs(L"C:\\plan.dwg"), Kstx::eOk);
  host.machine.files.replace(L"C:\\plan.adt", "earlier");
  host.variables.set(L"AUDITCTL", short{1});
  // Made only after the drawing and the earlier report are stored, because writing fails from here
  // on.
  const FullDisk full;
  EXPECT_NE(audit(L"").find(L"C:\\plan.adt"), std::wstring::npos);
  EXPECT_EQ(report(L"C:\\plan.adt"), "earlier");
}

TEST_F(Audit, WritesItsReportBesideTheDrawing) {
  // The last character has no place in the report's single-byte text and becomes a question mark
  // there.
  findings = {{L"Größe 图", L"", L"", L"1"}};
  // Seconds since the start of 1970, which gives the 9th of September 2001, 01:46:40, in the
  // heading expected below.
  host.machine.clock.startDate = 1'000'000'000;
  const struct {
    const wchar_t *drawing, *report;
  } cases[] = {
      {L"C:\\plan.dwg", L"C:\\plan.adt"}, {L"C:\\plan.a", L"C:\\plan.adt"}, {L"C:\\ab", L"C:\\ab.adt"}};
  for (const auto& c : cases) {
    ASSERT_EQ(drawing.database->saveAs(c.drawing), Kstx::eOk);
    audit(L"");
    // No report is written while AUDITCTL is off. The end of each round sets it back to 0 and
    // removes the file, so that this holds for the next case too.
    EXPECT_FALSE(host.machine.files.exists(c.report));
    host.variables.set(L"AUDITCTL", short{1});
    // Longer than the new report, so its tail would remain and spoil the exact comparison if the
    // file weren't cut to its new length.
    host.machine.files.replace(c.report,
                               "an older report, which is longer than what there is to say now\n\n\n\n");
    audit(L"");
    // The literal is split before the e because a hex escape takes in every hex digit that
    // follows, and e is one.
    EXPECT_EQ(report(c.report), "   " + text::toUtf8(c.drawing) +
                                    "   Sun Sep  9 01:46:40 2001\r\n\r\n"
                                    "Gr\xF6\xDF"
                                    "e ?, Default value is: <1>.\r\n");
    host.variables.set(L"AUDITCTL", short{0});
    host.machine.files.remove(c.report);
  }
}

}  // namespace
