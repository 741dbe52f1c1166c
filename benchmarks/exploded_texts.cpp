#include <benchmark/benchmark.h>

#include "benchmarks/measures.h"
#include "host/commands/new_entity.h"
#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/commands.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_state.h"
#include "kxdb/block.h"
#include "kxdb/mtext.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "utility/explode_text.h"
#include "utility/text_vectorizer.h"

namespace {

// What can't be left out: drawing the text, and putting all that it draws into a drawing.
void placeDrawn(KxDbObjectId id) {
  std::vector<std::unique_ptr<KxDbEntity>> pieces =
      KxGiDrawTextForExplode(*KxDbObjectPointer<KxDbEntity>(id)).takeOutput();
  KxDbDatabase drawing;
  const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.modelSpaceId(), KxDb::kForWrite);
  for (std::unique_ptr<KxDbEntity>& piece : pieces)
    space->appendKxDbEntity(KxDbObjectPointer<KxDbEntity>(piece.release()).get());
}

// One text of many letters, in lines that break by themselves.
void explodeText(benchmark::State& state) {
  Host host;
  KxDbDatabase& drawing = *host.documents.create().database;
  host.commands.addCommand(L"BENCHMARK", L"EXPLODETEXT", L"EXPLODETEXT", 0, cmdExplodeText, nullptr);
  KxDbObjectId id;
  {
    const auto text = draw<KxDbMText>();
    id = text->objectId();
    text->setTextStyle(drawing.textstyle());
    text->setTextHeight(2.5);
    text->setWidth(400);
    std::wstring contents;
    for (std::int64_t i = 0; i < state.range(0); ++i) contents += i % 6 == 5 ? L' ' : L'a';
    text->setContents(contents);
  }
  for (auto _ : state) {
    for (const wchar_t* step : {L"explodetext", L"all", L""}) host.machine.user.does(step);
    host.commandLine.run();
    state.PauseTiming();
    drawing.state().journal.undo();
    state.ResumeTiming();
  }
  state.counters["limit"] = 2 * milliseconds([&] { placeDrawn(id); });
}
BENCHMARK(explodeText)->RangeMultiplier(10)->Range(1'000, 100'000)->Unit(benchmark::kMillisecond);

}  // namespace
