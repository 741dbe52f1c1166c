/*
 * Measures how the time and the memory for one text grow with its number of fields. All benchmarks
 * take their text from writeFields: addWrittenText times its way into the model space, the others
 * edit it in the in-place editor. The call that edits returns only when the edit is over, so the
 * keys are pressed from inside user.more, the callback that is asked for further steps.
 */
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <chrono>

#include "host/commands/new_entity.h"
#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_state.h"
#include "kxdb/block.h"
#include "kxdb/field.h"
#include "kxdb/mtext.h"
#include "kxdb/services.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/user/input.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"

// What a person waits for, and what is kept for undo, who edits a text with many fields.
namespace {

// A placeholder names its field by the index in the array, so both must grow together: two fields
// give "%<\_FldIdx 0>% %<\_FldIdx 1>% ". The text style comes from the working database, so a
// document has to be created before.
void writeFields(KxDbMText& text, std::int64_t fieldCount) {
  std::wstring contents;
  KxArray<KxDbField*> fields;
  for (int i = 0; i < fieldCount; ++i) {
    contents += text::format(L"%%<\\_FldIdx %d>%% ", i);
    fields.append(new KxDbField);
    fields.last()->setFieldCode(L"\\AcVar TEXTSIZE");
    fields.last()->evaluate();
  }
  text.setTextStyle(kxdbHostApplicationServices()->workingDatabase()->textstyle());
  text.setTextHeight(2.5);
  text.setWidth(400);
  text.setContents(contents, fields);
}

KxDbObjectId addText(std::int64_t fieldCount) {
  const auto text = draw<KxDbMText>();
  writeFields(*text, fieldCount);
  return text->objectId();
}

// A text that was written before it stands in the drawing.
void addWrittenText(benchmark::State& state) {
  Host host;
  const Document& document = host.documents.create();
  // Open for all passes, so that opening the space isn't measured.
  const KxDbObjectPointer<KxDbBlockTableRecord> space(document.database->modelSpaceId(), KxDb::kForWrite);
  for (auto _ : state) {
    state.PauseTiming();
    const KxDbObjectPointer<KxDbMText> text(new KxDbMText);
    writeFields(*text, state.range(0));
    state.ResumeTiming();
    if (space->appendKxDbEntity(text.get()) != Kstx::eOk) std::abort();
  }
  state.SetComplexityN(state.range(0));
}

// Large blocks, which malloc maps on their own, are missing in the first number and are added by
// the second.
std::size_t takenMemory() {
  const auto taken = mallinfo2();
  return taken.uordblks + taken.hblkhd;
}

void press(Machine& machine, const wchar_t* step) {
  machine.input.take(Step::parse(step));
  machine.pump.run();
}

enum class Part { Opening, Ending };

// From the user's wish until he can type, or until he has the drawing again.
void editWhole(benchmark::State& state, Part part) {
  using Clock = std::chrono::steady_clock;
  Host host;
  Journal& journal = host.documents.create().database->state().journal;
  const KxDbObjectId id = addText(state.range(0));
  // Taken when the text stands already, so that only what the edits leave behind is counted.
  const std::size_t before = takenMemory();
  for (auto _ : state) {
    journal.beginStep(L"edit");
    KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
    const auto begin = Clock::now();
    Clock::time_point opened, typed;
    host.machine.user.more = [&]() -> std::optional<std::wstring> {
      // The first request for a step means that the editor is ready, which ends the opening.
      opened = Clock::now();
      press(host.machine, L"!key x");
      // The letter lies between the two times and counts for neither part.
      typed = Clock::now();
      KxEdInplaceTextEditor::instance().session()->finishEdit(0, true, false);
      return std::nullopt;
    };
    const int result = KxEdInplaceTextEditor::instance().editMText(text.get(), true, false, false);
    if (result != kTextEdited) std::abort();
    // With begin at 0 ms, opened at 40, typed at 45 and the return at 60, the opening took 40 ms
    // and the ending 15.
    const auto taken = part == Part::Opening ? opened - begin : Clock::now() - typed;
    state.SetIterationTime(std::chrono::duration<double>(taken).count());
    // The ending is held against the opening of the same pass; the last pass's value stays.
    if (part == Part::Ending)
      state.counters["limit"] = std::chrono::duration<double, std::milli>(opened - begin).count();
    text.close();
    journal.endStep();
  }
  // The average divides by the passes: 3 MB more after three edits are shown as 1 MB. What the
  // editor still holds is in it, as it is withdrawn only afterwards.
  state.counters["bytes"] =
      benchmark::Counter(static_cast<double>(takenMemory() - before), benchmark::Counter::kAvgIterations);
  KxEdInplaceTextEditor::withdraw();
}

void openEdit(benchmark::State& state) { editWhole(state, Part::Opening); }
void endEdit(benchmark::State& state) { editWhole(state, Part::Ending); }

void pressInText(benchmark::State& state, std::initializer_list<const wchar_t*> keys) {
  Host host;
  host.documents.create();
  const KxDbObjectPointer<KxDbMText> text(addText(state.range(0)), KxDb::kForWrite);
  host.machine.user.more = [&]() -> std::optional<std::wstring> {
    // Typed before measuring, so that the first backspace of typeAndErase has a letter of its own
    // to take.
    press(host.machine, L"!key x");
    const std::size_t before = takenMemory();
    // The whole measured loop runs within one edit, so neither opening nor ending it is in the
    // time.
    for (auto _ : state)
      for (const wchar_t* key : keys) press(host.machine, key);
    state.counters["bytes"] =
        benchmark::Counter(static_cast<double>(takenMemory() - before), benchmark::Counter::kAvgIterations);
    return std::nullopt;
  };
  KxEdInplaceTextEditor::instance().editMText(text.get(), true, false, false);
  KxEdInplaceTextEditor::withdraw();
}

// Letters and new lines in a row are one step of the edit's own undo.
void typeLine(benchmark::State& state) { pressInText(state, {L"!key enter", L"!key x"}); }

// Two steps each time.
void typeAndErase(benchmark::State& state) { pressInText(state, {L"!key backspace", L"!key x"}); }

// Runs with 1,000, 10,000 and 100,000 fields, one pass each, for every pass adds another text to
// the same space.
BENCHMARK(addWrittenText)
    ->RangeMultiplier(10)
    ->Range(1'000, 100'000)
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);
// Manual time is needed here and for endEdit, because editWhole times only a part of each pass.
BENCHMARK(openEdit)
    ->RangeMultiplier(10)
    ->Range(1'000, 100'000)
    ->Iterations(3)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK(endEdit)
    ->RangeMultiplier(10)
    ->Range(1'000, 100'000)
    ->Iterations(3)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK(typeLine)->RangeMultiplier(10)->Range(1'000, 100'000)->Iterations(5)->Unit(benchmark::kMillisecond);
BENCHMARK(typeAndErase)
    ->RangeMultiplier(10)
    ->Range(1'000, 100'000)
    ->Iterations(5)
    ->Unit(benchmark::kMillisecond);

}  // namespace
