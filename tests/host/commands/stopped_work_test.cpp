/*
 * Checks that a command interrupted halfway leaves the drawing and its undo steps as they were.
 * The fixture draws a row of circles; a test then installs a callback that counts how often the
 * program asks for an interruption and answers yes at a chosen count. The callback has to be
 * removed before anything else is typed, or it would count on in the next command.
 */
#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_state.h"
#include "kxcore/drawing_operations.h"
#include "kxdb/curves.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/support/host_test.h"

namespace {

// Somebody who changes his mind while a command works on all that he has drawn.
class StoppedWork : public DocumentTest {
 protected:
  static constexpr int kCount = 40;

  StoppedWork() {
    type({L"circle 0,0 1"});
    for (int i = 1; i < kCount; ++i) type({L"copy last", L"", L"0,0 3,0"});
    // The erasure is undone, so the drawing holds kCount + 1 circles and one step waits to be
    // redone. A stopped command mustn't discard that step.
    type({L"circle 500,0 9", L"erase last", L""});
    journal.undo();
  }

  Journal& journal = drawing.database->state().journal;

  // All that a user can tell his drawing by.
  std::wstring listed() {
    // Cleared first, so that two results can be compared as whole texts.
    host.machine.transcript.clear();
    type({L"list all", L""});
    return shown();
  }
};

TEST_F(StoppedWork, IsTakenBack) {
  const std::wstring before = listed();
  const std::initializer_list<const wchar_t*> kCommands[] = {
      {L"erase all", L""},
      {L"move all", L"", L"0,0 1,1"},
      {L"copy all", L"", L"0,0 1,1"},
      {L"scale all", L"", L"0,0 2"},
      {L"rotate all", L"", L"0,0 30"},
      {L"mirror all", L"", L"0,0 1,1", L"yes"},
      {L"stretch -9,-9 999,9", L"0,0 1,1"},
      {L"block sign", L"0,0", L"all", L""},
      {L"list all", L""},
  };
  User& user = host.machine.user;
  for (const auto& command : kCommands) {
    int asked = 0;
    // Choosing the objects has asked once for each of them.
    const bool isChosen = std::wstring_view(*command.begin()).find(L"stretch") != 0;
    // The stop has to fall into the work itself, not into the choosing. For erase all that is 41 +
    // 20 + 2 = 63; stretch, which isn't asked while choosing, stops at 20 + 2 = 22.
    const int stop = (isChosen ? kCount + 1 : 0) + kCount / 2 + static_cast<int>(command.size());
    // It says yes a single time, so the work of taking back isn't interrupted in turn.
    user.hasInterrupted = [&] { return ++asked == stop; };
    host.machine.transcript.clear();
    type(command);
    user.hasInterrupted = nullptr;
    EXPECT_NE(shown().find(L"was stopped"), std::wstring::npos) << *command.begin() << shown();
    EXPECT_EQ(listed(), before) << *command.begin();
  }
  // Redoing erases the circle at 500 again, which leaves 40 of the 41.
  journal.redo();
  EXPECT_EQ(entityCount(), kCount) << "what was taken back before can still be redone";
  // These undo the erasure, the circle at 500 and the last copy: 41, 40, then 39 objects. A step
  // left over from a stopped command would make the count differ.
  for (int i = 0; i < 3; ++i) journal.undo();
  EXPECT_EQ(entityCount(), kCount - 1) << "no step is left of what was stopped";
}

TEST_F(StoppedWork, LeavesWhatWasErasedBefore) {
  type({L"erase last", L""});
  const auto erased = vrdbGetCommandEraseEntity(drawing.database.get());
  ASSERT_EQ(erased.length(), 1);
  int asked = 0;
  // The circle at 500 is gone already, so choosing asks 40 times and the stop comes at the 20th
  // question after that.
  host.machine.user.hasInterrupted = [&] { return ++asked == kCount + kCount / 2; };
  type({L"erase all", L""});
  host.machine.user.hasInterrupted = nullptr;
  EXPECT_EQ(entityCount(), kCount);
  EXPECT_EQ(vrdbGetCommandEraseEntity(drawing.database.get()), erased) << "OOPS brings it back";
}

TEST_F(StoppedWork, GoesOnWhereItCouldNotBeTakenBack) {
  // With the journal off nothing could bring back the objects erased so far, so the command has to
  // finish although the callback keeps saying yes.
  journal.setControl(0);
  int asked = 0;
  host.machine.user.hasInterrupted = [&] { return ++asked > kCount + kCount / 2; };
  type({L"erase all", L""});
  host.machine.user.hasInterrupted = nullptr;
  EXPECT_EQ(entityCount(), 0);
}

}  // namespace
