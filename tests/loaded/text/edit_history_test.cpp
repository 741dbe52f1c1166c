/*
 * Runs ddedit with random edits, undos and misses and compares the drawing with a model of what it
 * should hold. act() queues the steps of one action and changes the expected texts at once.
 * session() hands the steps over one by one through the more callback and compares when the
 * command asks for the next object. Afterwards u and redo are tried on the command as a whole. The
 * test also counts how often the transcript says that everything is undone.
 */
#include <deque>

#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "kxdb/block.h"
#include "kxdb/dimension.h"
#include "kxdb/layer.h"
#include "kxdb/mtext.h"
#include "kxdb/text.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tests/support/command_test.h"
#include "tests/support/random_numbers.h"

namespace {

using Texts = std::vector<std::wstring>;

// What can be edited, and how the user does that. "%s" stands for what he writes.
constexpr struct Thing {
  const wchar_t* pick;
  // The index in texts(), which follows the order in which the constructor adds the objects. 4 is
  // left out here, as that text is on the locked layer.
  Texts::size_type text;
  std::initializer_list<const wchar_t*> write;
  std::initializer_list<const wchar_t*> keep;
  std::initializer_list<const wchar_t*> giveUp;
} kThings[] = {
    {L"!pick 11,11", 0, {L"!key ctrl+a", L"!type %s"}, {L"!key enter"}, {L"!esc"}},
    {L"!pick 11,31", 1, {L"!key ctrl+a", L"!type %s"}, {L"!key ctrl+enter"}, {L"!esc", L"!click no"}},
    {L"!pick 11,51", 2, {L"!set 40383 %s"}, {L"!click ok"}, {L"!esc"}},
    {L"!pick 60,90", 3, {L"!key ctrl+a", L"!type %s"}, {L"!key ctrl+enter"}, {L"!esc", L"!click no"}},
    {L"last", 5, {L"!key ctrl+a", L"!type %s"}, {L"!key enter"}, {L"!esc"}},
};

class EditHistory : public CommandTest {
 protected:
  // The order matters: it fixes the indexes in kThings, and "newest" has to come last for the pick
  // "last" to find it. The locked text is moved to its layer while it is still the newest entity.
  EditHistory() {
    type({L"-text", L"10,10", L"4", L"0", L"line"});
    type({L"-mtext", L"10,34", L"h", L"4", L"90,20", L"lines", L""});
    type({L"attdef", L"name", L"Whose?", L"nobody", L"", L"10,50", L"4"});
    type({L"dimaligned", L"10,70", L"110,70", L"60,90"});
    type({L"-text", L"10,110", L"4", L"0", L"locked"});
    const KxDbObjectPointer<KxDbLayerTable> layers(drawing.database->symbolTableId(KxDbLayerTable::desc()),
                                                   KxDb::kForWrite);
    const KxDbObjectPointer<KxDbLayerTableRecord> locked(new KxDbLayerTableRecord);
    locked->setName(L"Locked");
    locked->setIsLocked(true);
    layers->add(locked.get());
    newest<KxDbEntity>(KxDb::kForWrite)->setLayer(locked->objectId());
    type({L"-text", L"10,130", L"4", L"0", L"newest"});
  }

  KxDbObjectPointer<KxDbBlockTableRecord> space() const {
    return KxDbObjectPointer<KxDbBlockTableRecord>(drawing.database->currentSpaceId());
  }

  Texts texts() const {
    Texts all;
    for (const KxDbObjectId id : space()->entityIds()) {
      const KxDbObjectPointer<KxDbEntity> entity(id);
      if (const auto* line = KxDbText::cast(entity.get())) all.emplace_back(line->textString().view());
      if (const auto* lines = KxDbMText::cast(entity.get())) all.emplace_back(lines->contents().view());
      if (const auto* size = KxDbDimension::cast(entity.get()))
        all.emplace_back(size->dimensionText().view());
    }
    return all;
  }

  int below(int limit) { return static_cast<int>(random() % static_cast<unsigned>(limit)); }

  void add(std::initializer_list<const wchar_t*> more, const std::wstring& written = L"") {
    for (const wchar_t* step : more) steps.push_back(text::format(step, written));
  }

  // The state is saved even if the edit is given up, because undo counts that as a step too. Two
  // of three edits are kept on average.
  void edit(const Thing& thing) {
    const std::wstring written = text::format(L"w%d", below(1000));
    earlier.push_back(now);
    add({thing.pick});
    add(thing.write, written);
    const bool isKept = below(3) > 0;
    add(isKept ? thing.keep : thing.giveUp);
    if (isKept) now[thing.text] = written;
  }

  void undo() {
    add({L"undo"});
    if (!earlier.empty()) {
      now = earlier.back();
      earlier.pop_back();
    }
    // Counts each undo after which nothing is left, so also one that found nothing: one edit and
    // two undos make 2.
    emptyUndos += earlier.empty();
  }

  void act() {
    switch (below(8)) {
      case 0:
        return add({L"!pick 11,111"});  // on the locked layer
      case 1:
        return add({L"!pick 500,500"});  // nothing is there
      case 2:
      case 3:
      case 4:
        return undo();
      default:
        return edit(kThings[below(std::size(kThings))]);
    }
  }

  // One command with some edits; each is looked at when the command asks for the next one.
  void session(int actions) {
    const Texts before = now;
    earlier.clear();
    steps = {L"ddedit"};
    host.machine.user.more = [&]() -> std::optional<std::wstring> {
      // With the queue empty and the command still running, it is asking for the next object, so
      // the last action is done. EXPECT is used because ASSERT can't return from a lambda with a
      // value. When the actions are used up, an empty answer or Esc ends the command.
      if (steps.empty() && host.commandLine.isCommandActive()) {
        EXPECT_EQ(texts(), now) << log;
        actions-- > 0 ? act() : add({below(2) ? L"" : L"!esc"});
      }
      if (steps.empty()) return std::nullopt;
      const std::wstring step = steps.front();
      steps.pop_front();
      log += step + L"|";
      return step;
    };
    host.commandLine.run();
    host.machine.user.more = nullptr;
    ASSERT_EQ(texts(), now) << log;
    // u is tried only if the texts differ, so that this command has a change to take back.
    if (now == before) return;
    type({L"u"});
    ASSERT_EQ(texts(), before) << log;
    // About half of these sessions stay undone, and the next one starts from there.
    if (below(2)) return now = before, void();
    type({L"redo"});
    ASSERT_EQ(texts(), now) << log;
  }

  RandomNumbers random;
  std::deque<std::wstring> steps;
  Texts now;
  std::vector<Texts> earlier;  // before each edit of the command
  int emptyUndos = 0;
  std::wstring log;
};

TEST_F(EditHistory, GoesBackOneEditAtATime) {
  now = texts();
  // A failed ASSERT leaves only session(), so the loop has to look for failures itself.
  for (int i = 0; i < 25 && !HasFailure(); ++i) session(below(20));
  int told = 0;
  constexpr std::wstring_view kAllUndone = L"命令已完全放弃。";
  // The transcript spans all sessions, as emptyUndos does.
  for (std::size_t at = 0; (at = shown().find(kAllUndone, at)) != std::wstring::npos; ++at) ++told;
  EXPECT_EQ(told, emptyUndos) << log;
}

}  // namespace
