/*
 * Puts hatches between other entities and checks that HATCHTOBACK moves them behind the rest and
 * reports how many. The order in model space is read as a string with one letter for each entity.
 * The command relies on DRAWORDER, so the second test replaces that to see what is said when
 * nothing moves.
 */
#include "host/kxcore/commands.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "kxdb/block.h"
#include "kxdb/hatch.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/support/command_test.h"

namespace {

class HatchToBack : public CommandTest {
 protected:
  void hatch() {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    // Added directly to model space, as the order is all that matters and the hatch needs no
    // boundary.
    const KxDbObjectPointer<KxDbHatch> area(new KxDbHatch);
    space->appendKxDbEntity(area.get());
  }

  // The kinds of all entities from back to front.
  std::wstring order() const {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId());
    std::wstring kinds;
    for (const KxDbObjectId id : space->entityIds()) kinds += id.objectClass()->dxfName()[0];
    return kinds;
  }
};

TEST_F(HatchToBack, MovesAllHatchesBehindTheRest) {
  type({L"hatchtoback"});
  EXPECT_NE(shown().find(L"\nNo hatch objects found."), std::wstring::npos);
  type({L"circle 0,0 1"});
  hatch();
  type({L"line 0,0 1,1", L""});
  hatch();
  EXPECT_EQ(order(), L"CHLH");
  host.machine.transcript.clear();
  type({L"hatchtoback"});
  // The circle and the line keep their order between themselves.
  EXPECT_EQ(order(), L"HHCL");
  EXPECT_NE(shown().find(L"\n2 hatch object(s) sent to back."), std::wstring::npos);
  // The prompt of the command used underneath must stay hidden, and CMDECHO must be back at 1
  // afterwards.
  EXPECT_EQ(shown().find(L"Select objects"), std::wstring::npos);
  EXPECT_EQ(host.variables.integer(L"CMDECHO"), 1);
}

TEST_F(HatchToBack, ClaimsNothingWhenTheOrderCannotBeChanged) {
  hatch();
  // Takes the place of DRAWORDER with a command that does nothing, so the hatch stays where it
  // was.
  host.commands.addCommand(
      L"HOST", L"DRAWORDER", L"DRAWORDER", 0, [] {}, nullptr);
  type({L"hatchtoback"});
  EXPECT_EQ(shown().find(L"hatch object"), std::wstring::npos) << shown();
  EXPECT_EQ(host.variables.integer(L"CMDECHO"), 1);
}

}  // namespace
