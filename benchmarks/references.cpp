/*
 * Times three kinds of work that grow with the number of objects: building the tree of nested
 * references, picking a point inside nested blocks, and isolating one object and showing the rest
 * again. Each benchmark builds its drawing once before the loop and reports its size, from which
 * the growth is fitted. addBlock and addReference put the nested blocks together for the first
 * two.
 */
#include <benchmark/benchmark.h>

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/selection.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawings.h"
#include "host/view/picking.h"
#include "kxdb/block_reference.h"
#include "kxdb/curves.h"
#include "kxdb/database.h"
#include "maintenance/references/nesting_tree.h"
#include "utility/object_isolation.h"

namespace {

// Aborts when the table doesn't take the block, so the names within a drawing have to differ.
KxDbObjectId addBlock(KxDbDatabase& drawing, const wchar_t* name) {
  const KxDbObjectPointer<KxDbBlockTable> blocks(drawing.symbolTableId(KxDbBlockTable::desc()),
                                                 KxDb::kForWrite);
  const KxDbObjectPointer<KxDbBlockTableRecord> block(new KxDbBlockTableRecord);
  block->setName(name);
  if (blocks->add(block.get()) != Kstx::eOk) std::abort();
  return block->objectId();
}

KxDbObjectId addReference(KxDbObjectId owner, KxDbObjectId shown) {
  const KxDbObjectPointer<KxDbBlockTableRecord> block(owner, KxDb::kForWrite);
  const KxDbObjectPointer<KxDbBlockReference> reference(new KxDbBlockReference);
  if (block->appendKxDbEntity(reference.get()) != Kstx::eOk) std::abort();
  reference->setBlockTableRecord(shown);
  return reference->objectId();
}

void buildTree(benchmark::State& state) {
  const Host host;
  KxDbDatabase drawing;
  const KxDbObjectId inner = addBlock(drawing, L"inner"), outer = addBlock(drawing, L"outer");
  // The inner block stays empty, so the tree is wide and not deep: 1,000 references side by side
  // below a single root.
  for (int i = 0; i < state.range(0); ++i) addReference(outer, inner);
  const KxDbObjectId root = addReference(drawing.modelSpaceId(), outer);
  for (auto _ : state) benchmark::DoNotOptimize(buildNestingTreeRoot(root));
  state.SetComplexityN(state.range(0));
}
BENCHMARK(buildTree)->RangeMultiplier(10)->Range(1'000, 100'000)->Complexity()->Unit(benchmark::kMillisecond);

// A click where all lines meet. Each block shows the one before it ten times.
void pickInNestedBlocks(benchmark::State& state) {
  Host host;
  KxDbDatabase& drawing = *host.documents.create().database;
  KxDbObjectId block = addBlock(drawing, L"lines");
  for (int i = 0; i < 10; ++i) {
    const KxDbObjectPointer<KxDbBlockTableRecord> lines(block, KxDb::kForWrite);
    const KxDbObjectPointer<KxDbLine> line(new KxDbLine);
    line->setEndPoint({static_cast<double>(i), 1, 0});
    if (lines->appendKxDbEntity(line.get()) != Kstx::eOk) std::abort();
  }
  // Multiplies the lines by ten on each pass. For 1,000, block 10 shows the ten lines ten times
  // and block 100 shows block 10 ten times, which makes 1,000 lines on the screen from ten in the
  // drawing.
  for (int shown = 10; shown < state.range(0); shown *= 10) {
    const KxDbObjectId outer = addBlock(drawing, text::format(L"%d", shown).c_str());
    for (int i = 0; i < 10; ++i) addReference(outer, block);
    block = outer;
  }
  addReference(drawing.modelSpaceId(), block);
  for (auto _ : state) {
    // Set back so that the count doesn't add up over the iterations.
    host.drawings.partsShown = 0;
    if (entityAt(drawing, {}).isNull()) std::abort();
  }
  state.SetComplexityN(state.range(0));
}
BENCHMARK(pickInNestedBlocks)
    ->RangeMultiplier(10)
    ->Range(1'000, 100'000)
    ->Complexity()
    ->Unit(benchmark::kMillisecond);

// All but one of as many objects. The second argument is the mode.
void isolate(benchmark::State& state) {
  Host host;
  const Document& document = host.documents.create();
  host.variables.set(L"OBJECTISOLATIONMODE", static_cast<short>(state.range(1)));
  KxDbObjectId last;
  {
    // The inner block closes model space before the commands run.
    const KxDbObjectPointer<KxDbBlockTableRecord> space(document.database->modelSpaceId(), KxDb::kForWrite);
    for (int i = 0; i < state.range(0); ++i) {
      const KxDbObjectPointer<KxDbCircle> circle(new KxDbCircle);
      space->appendKxDbEntity(circle.get());
      last = circle->objectId();
    }
  }
  for (auto _ : state) {
    // Offered anew in each iteration, so that the same circle is isolated again: of 1,000 circles,
    // 999 are to be hidden.
    host.selection.offered = {last};
    cmdIsolateObjects();
    // Belongs to the measured time and also brings the circles back, so the next iteration starts
    // from the same state.
    cmdUnisolateObjects();
  }
  state.SetComplexityN(state.range(0));
}
// The modes are registered apart so that each gets a growth curve of its own and the two aren't
// fitted together.
BENCHMARK(isolate)->ArgsProduct({{1'000, 10'000, 100'000}, {0}})->Complexity()->Unit(benchmark::kMillisecond);
BENCHMARK(isolate)->ArgsProduct({{1'000, 10'000, 100'000}, {1}})->Complexity()->Unit(benchmark::kMillisecond);

}  // namespace
