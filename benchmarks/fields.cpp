#include <benchmark/benchmark.h>

#include "fields/field_code.h"
#include "fields/field_edit.h"
#include "fields/field_node.h"
#include "fields/update_fields.h"
#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/cell_writing.h"
#include "kxdb/block_reference.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "kxdb/mtext.h"
#include "kxdb/table.h"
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

// All in one text, which follows them.
void updateFieldsOfOneText(benchmark::State& state) {
  Host host;
  KxDbDatabase& drawing = *host.documents.create().database;
  const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.currentSpaceId(), KxDb::kForWrite);
  KxDbObjectPointer<KxDbMText> text(new KxDbMText);
  space->appendKxDbEntity(text.get());
  std::wstring contents;
  KxArray<KxDbField*> fields;
  for (int i = 0; i < state.range(0); ++i) {
    contents += text::format(L"%%<\\_FldIdx %d>%% ", i);
    fields.append(new KxDbField);
    fields.last()->setFieldCode(L"\\AcVar TEXTSIZE");
  }
  text->setContents(contents.c_str(), fields);
  text.close();
  double size = 1;
  for (auto _ : state) {
    drawing.setTextsize(++size);
    if (updateFieldsOfObjects(space->entityIds()).updated != state.range(0)) std::abort();
  }
  state.SetComplexityN(state.range(0));
}
BENCHMARK(updateFieldsOfOneText)
    ->RangeMultiplier(4)
    ->Range(500, 8'000)
    ->Complexity()
    ->Unit(benchmark::kMillisecond);

// Each row adds its number to what the row above has.
void updateRunningTotals(benchmark::State& state) {
  Host host;
  KxDbDatabase& drawing = *host.documents.create().database;
  const int rows = static_cast<int>(state.range(0));
  KxDbObjectPointer<KxDbTable> table(new KxDbTable);
  table->setNumRows(rows);
  table->setNumColumns(1);
  KxDbObjectPointer<KxDbBlockTableRecord>(drawing.currentSpaceId(), KxDb::kForWrite)
      ->appendKxDbEntity(table.get());
  for (int row = rows - 1; row > 0; --row)
    writeTyped(*table, row, 0, 0, text::format(L"=A%d+%d", row, row).c_str());
  const KxDbObjectId id = table->objectId();
  table.close();
  for (auto _ : state)
    if (updateFieldsOfObjects({id}).updated != rows - 1) std::abort();
  state.SetComplexityN(state.range(0));
}
BENCHMARK(updateRunningTotals)
    ->RangeMultiplier(10)
    ->Range(100, 10'000)
    ->Complexity()
    ->Unit(benchmark::kMillisecond);

// A character comes and goes at the end of a formula with so many fields.
void typeInFormula(benchmark::State& state) {
  Host host;
  host.documents.create();
  FieldNode root;
  CWnd window;
  window.Create(L"window", L"", WS_POPUP, {}, nullptr, 0);
  CFieldEditCtrl edit;
  edit.Create(0, {}, &window, 1);
  edit.rootNode = &root;
  for (int i = 0; i < state.range(0); ++i) {
    root.children.push_back(std::make_unique<FieldNode>());
    KxDbField& field = *root.children.back()->field;
    field.setFieldCode(text::format(L"\\AcExpr (%d)", i));
    field.evaluate();
    edit.codeText += (KxString(L"+") + placeholderOf(&field).view()).view();
  }
  edit.loadText();
  for (auto _ : state)
    for (const wchar_t typed : {L'1', L'\b'}) edit.SendMessage(WM_CHAR, static_cast<WPARAM>(typed));
  window.DestroyWindow();
  state.SetComplexityN(state.range(0));
}
BENCHMARK(typeInFormula)->RangeMultiplier(10)->Range(10, 1'000)->Complexity()->Unit(benchmark::kMicrosecond);

}  // namespace
