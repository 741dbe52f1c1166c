/*
 * Base for tests of field results, with helpers that build tables, edit cells, change settings,
 * save, and undo or redo, and others that read results back. The helpers that edit open an
 * UndoStep which ends as they return, so a test reads results of a finished step; called within a
 * step of the test's own, they become part of it. Cells are addressed by row and column from 0.
 * Adding a table opens no step here.
 */
#pragma once

#include "host/kxcore/undo_step.h"
#include "host/kxdb/cell_writing.h"
#include "host/kxdb/settings.h"
#include "kxdb/curves.h"
#include "kxdb/field.h"
#include "kxdb/mtext.h"
#include "kxdb/table.h"
#include "tests/support/host_test.h"

// Changes fields and what they read, each in a step of its own.
class FieldResultsTest : public DocumentTest {
 protected:
  KxDbObjectId addTable(int rows, int columns) {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(database.modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbTable> table(new KxDbTable);
    table->setNumRows(rows);
    table->setNumColumns(columns);
    space->appendKxDbEntity(table.get());
    return table->objectId();
  }

  // As one edit of a cell, with codes and texts around a field.
  void put(KxDbObjectId id, int row, int column, const std::wstring& code, const std::wstring& before = L"",
           const std::wstring& after = L"") {
    const UndoStep step(&database, L"edit");
    const KxDbObjectPointer<KxDbTable> table(id, KxDb::kForWrite);
    KxDbMText text;
    auto* field = new KxDbField;
    field->setFieldCode(code.c_str());
    // The index 0 refers to the one field in the list, and the texts around it may hold format
    // codes. The MText merely carries the contents to the cell.
    text.setContents((before + L"%<\\_FldIdx 0>%" + after).c_str(), {field});
    writeText(*table, row, column, 0, text, text.contents());
  }
  void write(KxDbObjectId id, int row, int column, const std::wstring& typed) {
    const UndoStep step(&database, L"edit");
    writeTyped(*KxDbObjectPointer<KxDbTable>(id, KxDb::kForWrite), row, column, 0, typed.c_str());
  }

  void set(const wchar_t* name, int value) {
    const UndoStep step(&database, name);
    // Settings are held as short here, so the value has to fit into one.
    ASSERT_TRUE(settings().set(name, static_cast<short>(value), &database));
  }
  void save(const wchar_t* file) {
    const UndoStep step(&database, L"SAVEAS");
    ASSERT_EQ(database.saveAs(file), Kstx::eOk);
  }
  void undo() {
    const UndoStep step(&database, L"U");
    journal.undo();
  }
  void redo() {
    const UndoStep step(&database, L"REDO");
    journal.redo();
  }

  static std::wstring areaOf(KxDbObjectId id) {
    return text::format(L"\\AcObjProp Object(%%<\\_ObjId %llu>%%).Area", id.number());
  }
  static std::wstring textAt(KxDbObjectId table, int row, int column = 0) {
    return std::wstring(KxDbObjectPointer<KxDbTable>(table)->textString(row, column).view());
  }

  // Both refer into the fixture's drawing and are bound once. The journal is reached through
  // database, which therefore has to be declared first.
  KxDbDatabase& database = *drawing.database;
  Journal& journal = database.state().journal;
};
