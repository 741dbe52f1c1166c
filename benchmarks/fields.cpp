#include <benchmark/benchmark.h>

#include "fields/update_fields.h"
#include "host/host.h"
#include "kxdb/block_reference.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "kxdb/mtext.h"
#include "strings/format.h"

namespace {

void addText(KxDbBlockTableRecord& block) {
  const KxDbObjectPointer<KxDbMText> text(new KxDbMText);
  block.appendKxDbEntity(text.get());
  auto* field = new KxDbField;
  field->setFieldCode(L"\\AcVar TEXTSIZE");
  text->setContents(L"%<\\_FldIdx 0>%", {field});
}

// A tenth of the texts stand in blocks of their own.
void updateFields(benchmark::State& state) {
  Host host;
  KxDbDatabase& drawing = *host.documents.create().database;
  const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.currentSpaceId(), KxDb::kForWrite);
  for (int i = 0; i < state.range(0); ++i) {
    if (i % 10 != 0) {
      addText(*space);
      continue;
    }
    const KxDbObjectPointer<KxDbBlockTable> blocks(drawing.symbolTableId(KxDbBlockTable::desc()),
                                                   KxDb::kForWrite);
    const KxDbObjectPointer<KxDbBlockTableRecord> block(new KxDbBlockTableRecord);
    block->setName(text::format(L"Block %d", i));
    blocks->add(block.get());
    addText(*block);
    const KxDbObjectPointer<KxDbBlockReference> reference(new KxDbBlockReference);
    space->appendKxDbEntity(reference.get());
    reference->setBlockTableRecord(block->objectId());
  }
  for (auto _ : state)
    if (updateFieldsOfObjects(space->entityIds()).updated != state.range(0)) std::abort();
  state.SetComplexityN(state.range(0));
}
BENCHMARK(updateFields)
    ->RangeMultiplier(10)
    ->Range(1'000, 100'000)
    ->Complexity()
    ->Unit(benchmark::kMillisecond);

}  // namespace
