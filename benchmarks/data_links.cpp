#include <benchmark/benchmark.h>

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "kxdb/block.h"
#include "kxdb/data_link.h"
#include "kxdb/dictionary.h"
#include "kxdb/table.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "utility/tray/changed_data_links.h"
#include "utility/tray/watch_list.h"

namespace {

void addLinkedTable(KxDbDatabase& drawing, KxDbDictionary& links, const std::wstring& name) {
  const KxDbObjectPointer<KxDbDataLink> link(new KxDbDataLink);
  link->setName(name);
  link->setDataAdapterId(L"AcExcel");
  link->setConnectionString(L"C:\\prices.csv");
  links.setAt(name, link.get());
  const KxDbObjectPointer<KxDbTable> table(new KxDbTable);
  KxDbObjectPointer<KxDbBlockTableRecord>(drawing.modelSpaceId(), KxDb::kForWrite)
      ->appendKxDbEntity(table.get());
  table->setDataLink({0, 0, 0, 0}, link->objectId(), false);
}

// Comes with every key that the user presses.
void lookAtDataLinks(benchmark::State& state) {
  Host host;
  host.machine.files.replace(L"C:\\prices.csv", "1\n");
  KxDbDatabase& drawing = *host.documents.create().database;
  {
    const KxDbObjectPointer<KxDbDictionary> links(new KxDbDictionary);
    KxDbObjectPointer<KxDbDictionary>(drawing.namedObjectsDictionaryId(), KxDb::kForWrite)
        ->setAt(kKxDbDataLinks, links.get());
    for (int i = 0; i < state.range(0); ++i) addLinkedTable(drawing, *links, std::to_wstring(i));
  }
  WatchList watched;
  for (auto _ : state) {
    KxArray<KxDbObjectId> changed;
    KxArray<KxDbImpDate> dates;
    collectChangedDataLinks(changed, dates);
    benchmark::DoNotOptimize(mergeWatchedDates(watched, changed, dates));
  }
  state.SetComplexityN(state.range(0));
}
BENCHMARK(lookAtDataLinks)->Arg(10)->Arg(100)->Arg(1'000)->Unit(benchmark::kMicrosecond)->Complexity();

}  // namespace
