/*
 * Makes a new table of copied spreadsheet cells by trying one source after the other. The XML copy
 * fills a table directly; if that fails without stopping the import, the Biff8 copy is read
 * through a spreadsheet program into SheetData and laid out from there. A copy from WPS takes this
 * second way with its own reader.
 */
#include "clipboard/spreadsheet/sheet_import.h"

#include "clipboard/paste/place_entity.h"
#include "clipboard/spreadsheet/automation_reader.h"
#include "clipboard/spreadsheet/copied_xml_sheet.h"
#include "clipboard/spreadsheet/sheet_layout.h"
#include "clipboard/spreadsheet/xml_reader.h"
#include "clipboard/spreadsheet/xml_table.h"

namespace {

using NewTable = std::unique_ptr<KxDbTable>;

NewTable placed(NewTable table, const KxDbDatabase& drawing) {
  placeEntityInUcs(table.get(), &drawing, KxGePoint3d());
  return table;
}

bool fillFromXml(COleItemAgentExcel& agent, KxDbTable& table) {
  const TemporaryFile file = copiedXmlSheet();
  if (file.path().isEmpty() || !loadXmlSpreadsheet(agent, file.path())) return false;
  fillTableFromXmlSheet(agent, agent.sheet, table);
  return true;
}

NewTable tableThrough(bool (*read)(COleItemAgent&), KxDbDatabase& drawing, HiddenLines hidden) {
  COleItemAgent agent(drawing);
  // A reader may return true without data, as after a message about too many cells, so both are
  // tested.
  if (!read(agent) || !agent.sheetData) return nullptr;
  // With empty lists dropHiddenLines keeps all lines.
  if (hidden == HiddenLines::Keep) {
    agent.sheetData->hiddenRows.clear();
    agent.sheetData->hiddenColumns.clear();
  }
  auto table = std::make_unique<KxDbTable>();
  return fillTableFromSheetData(agent, *agent.sheetData, *table) ? placed(std::move(table), drawing)
                                                                 : nullptr;
}

}  // namespace

NewTable importSheetAsTable(KxDbDatabase& drawing, HiddenLines hidden) {
  auto table = std::make_unique<KxDbTable>();
  COleItemAgentExcel agent(drawing);
  // After a failure this table is abandoned, and tableThrough starts with a new one.
  if (fillFromXml(agent, *table)) return placed(std::move(table), drawing);
  return agent.importStopped ? nullptr : tableThrough(readClipboardWorkbook, drawing, hidden);
}

NewTable importWpsSheetAsTable(KxDbDatabase& drawing) {
  return tableThrough(readWpsClipboardSheet, drawing, HiddenLines::Keep);
}
