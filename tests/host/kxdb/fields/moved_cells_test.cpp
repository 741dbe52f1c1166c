#include "host/kxcore/documents.h"
#include "host/kxdb/cell_writing.h"
#include "host/kxdb/drawing_state.h"
#include "kxdb/block.h"
#include "kxdb/clone.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "kxdb/mtext.h"
#include "kxdb/table.h"
#include "tests/support/host_test.h"

namespace {

// Formulas whose cells move away under them.
class MovedCells : public DocumentTest {
 protected:
  using Table = KxDbObjectPointer<KxDbTable>;

  Table addTable() {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    Table table(new KxDbTable);
    table->setNumRows(6);
    table->setNumColumns(5);
    space->appendKxDbEntity(table.get());
    return table;
  }

  KxDbObjectId addText(const std::wstring& formula) {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbMText> text(new KxDbMText);
    space->appendKxDbEntity(text.get());
    auto* field = new KxDbField;
    field->setFieldCode((L"\\AcExpr (" + formula + L") \\f \"A1\"").c_str());
    text->setContents(L"%<\\_FldIdx 0>%", {field});
    return text->objectId();
  }

  // Behind its evaluator, with # for the number of the table.
  static std::wstring formulaOf(KxDbObjectId textField, KxDbObjectId table = {}) {
    const KxDbObjectPointer<KxDbField> whole(textField);
    const KxDbObjectPointer<KxDbField> field(whole->childIds()[0]);
    std::wstring code(field->getFieldCode().view());
    const std::wstring number = std::to_wstring(table.number());
    for (std::size_t at = code.find(number); at != code.npos; at = code.find(number))
      code.replace(at, number.size(), L"#");
    return code.substr(9, code.rfind(L')') - 9);
  }
  static std::wstring formulaOfText(KxDbObjectId text, KxDbObjectId table) {
    KxDbObjectId field;
    KxDbObjectPointer<KxDbMText>(text)->getField(L"TEXT", field);
    return formulaOf(field, table);
  }
};

TEST_F(MovedCells, AreFollowedByTheFormulasOfTheirTable) {
  const struct {
    const wchar_t* formula;
    Kstx::ErrorStatus (*change)(KxDbTable& table);
    const wchar_t* now;
  } cases[] = {
      {L"Sum(A3:A4)", [](KxDbTable& t) { return t.insertRowsAndInherit(2, 2, 1); }, L"Sum(A4:A5)"},
      {L"sum(a3 : A4)+a2", [](KxDbTable& t) { return t.insertRowsAndInherit(3, 2, 2); }, L"sum(A3:A6)+a2"},
      {L"Sum(A4:A3,B2)", [](KxDbTable& t) { return t.insertRowsAndInherit(4, 3, 1); }, L"Sum(A4:A3,B2)"},
      {L"Average(A2:A4)", [](KxDbTable& t) { return t.deleteRows(1, 1); }, L"Average(A2:A3)"},
      {L"Average(A2:A4)", [](KxDbTable& t) { return t.deleteRows(3, 1); }, L"Average(A2:A3)"},
      {L"Count(A2:A4)+A5", [](KxDbTable& t) { return t.deleteRows(1, 3); }, L"Count(#REF!)+A2"},
      {L"C2+2.C2*1.5e2-1e-2*.5E2+E2", [](KxDbTable& t) { return t.insertColumnsAndInherit(2, 1, 1); },
       L"D2+2.D2*1.5e2-1e-2*.5E2+F2"},
      {L"B2+C2", [](KxDbTable& t) { return t.deleteColumns(1, 1); }, L"#REF!+B2"},
      // What isn't there yet doesn't move when the table only grows.
      {L"A7", [](KxDbTable& t) { return t.setNumRows(7); }, L"A7"},
      {L"A3", [](KxDbTable& t) { return t.mergeCells(1, 2, 0, 0); }, L"A3"},
      {L"A3", [](KxDbTable& t) { return t.breakBefore({2}, 1, 0); }, L"A3"},
  };
  for (const auto& [formula, change, now] : cases) {
    const Table table = addTable();
    writeTyped(*table, 0, 0, 0, (L"=" + std::wstring(formula)).c_str());
    ASSERT_EQ(change(*table), Kstx::eOk);
    EXPECT_EQ(formulaOf(table->fieldId(0, 0)), now) << formula;
  }
}

TEST_F(MovedCells, AreFollowedByTextsAndOtherTables) {
  Table table = addTable(), other = addTable();
  const KxDbObjectId id = table->objectId(), otherId = other->objectId();
  const std::wstring named = text::format(L"Table(%%<\\_ObjId %llu>%%)", id.number());
  const std::wstring formula =
      named + L".Evaluate(Sum(A1:A3))+" + named + L" . A3*" + named + L".Sum(A3 ,B3)";
  writeTyped(*other, 0, 0, 0, (L"=A3+" + formula + L"+A3").c_str());
  writeTyped(*table, 5, 0, 0, text::format(L"=A3+Table(%llu).A3", otherId.number()).c_str());
  table.close();
  other.close();
  const KxDbObjectId text = addText(formula);
  const auto formulas = [&] {
    return formulaOf(Table(otherId)->fieldId(0, 0), id) + L" / " + formulaOfText(text, id);
  };
  const std::wstring before = formulas();
  drawing.database->state().journal.beginStep(L"row");
  Table(id, KxDb::kForWrite)->insertRowsAndInherit(1, 1, 1);
  drawing.database->state().journal.endStep();
  const std::wstring marked = L"Table(%<\\_ObjId #>%)";
  const std::wstring followed =
      marked + L".Evaluate(Sum(A1:A4))+" + marked + L" . A4*" + marked + L".Sum(A4 ,B4)";
  EXPECT_EQ(formulas(), L"A3+" + followed + L"+A3 / " + followed);
  EXPECT_EQ(formulaOf(Table(id)->fieldId(6, 0), otherId), L"A4+Table(%<\\_ObjId #>%).A3");
  const std::wstring after = formulas();
  drawing.database->state().journal.undo();
  EXPECT_EQ(formulas(), before);
  drawing.database->state().journal.redo();
  EXPECT_EQ(formulas(), after);

  // A table that is gone for a while is still the one that they name.
  Table(id, KxDb::kForWrite)->erase();
  Table(otherId, KxDb::kForWrite)->insertRowsAndInherit(1, 1, 1);
  KxDbObjectPointer<KxDbObject>(id, KxDb::kForWrite, true)->erase(false);
  EXPECT_EQ(formulas(), L"A4+" + followed + L"+A4 / " + followed);
}

TEST_F(MovedCells, ATextThatGoesWithoutItsTableKeepsItsResult) {
  const KxDbObjectId id = addTable()->objectId();
  Table(id, KxDb::kForWrite)->setValue(0, 0, 0, 30);
  const KxDbObjectId text = addText(text::format(L"Table(%%<\\_ObjId %llu>%%).A1", id.number()));
  const auto contents = [](const KxDbDatabase& database) {
    const KxArray<KxDbObjectId> all =
        KxDbObjectPointer<KxDbBlockTableRecord>(database.modelSpaceId())->entityIds();
    KxString shown;
    KxDbObjectPointer<KxDbMText>(all[all.length() - 1])->text(shown);
    return shown;
  };
  vrdbEvaluateFields(drawing.database.get(), 32, true);
  EXPECT_EQ(contents(*drawing.database), L"A130");
  KxDbDatabase other;
  KxDbIdMapping mapping;
  ASSERT_EQ(kxdbDeepCloneObjects({text}, other.modelSpaceId(), mapping), Kstx::eOk);
  vrdbEvaluateFields(&other, 32, true);
  EXPECT_EQ(contents(other), L"A130");
  Table(id, KxDb::kForWrite)->deleteRows(0, 1);
  vrdbEvaluateFields(drawing.database.get(), 32, true);
  EXPECT_EQ(contents(*drawing.database), L"####") << "the cell is gone";
}

}  // namespace
