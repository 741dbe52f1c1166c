#pragma once

#include "access/clipboard_access.h"
#include "clipboard/spreadsheet/sheet_import.h"
#include "host/kxcore/documents.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/user_settings.h"
#include "platform/spreadsheets/copied_cells.h"
#include "tests/support/host_test.h"
#include "win/files.h"

// Cells that are copied in a spreadsheet program and come into a drawing.
class SheetTest : public DocumentTest {
 protected:
  // The programs that open the copy see the sheet with all that no file tells.
  void copy(const WorkbookSheet& sheet, const WorkbookRange& range,
            CopiedFrom program = CopiedFrom::FirstProgram) {
    copyCells(L"C:\\prices.xlsx", sheet, range, program);
    programs.onOpen = [sheet](Workbook& opened) { opened.sheets = {sheet}; };
  }

  static void drop(const wchar_t* format) { put(format, std::nullopt); }
  // In place of what lies there; nothing takes the format away.
  static void put(const wchar_t* format, const std::optional<std::string>& bytes) {
    const UINT changed = RegisterClipboardFormatW(format);
    const ClipboardAccess clipboard(nullptr);
    std::map<UINT, std::vector<BYTE>> kept;
    for (const wchar_t* name : {L"XML Spreadsheet", L"Biff8", L"Object Descriptor", L"ObjectLink",
                                L"HTML Format", L"WPS Spreadsheets 6.0 Format"})
      if (const auto block = clipboard.read(RegisterClipboardFormatW(name)))
        kept[RegisterClipboardFormatW(name)] = *block;
    kept.erase(changed);
    if (bytes) kept[changed] = {bytes->begin(), bytes->end()};
    EmptyClipboard();
    for (const auto& [id, block] : kept) clipboard.write(id, block);
  }
  static std::string block(const wchar_t* format) {
    const ClipboardAccess clipboard(nullptr);
    const auto bytes = clipboard.read(RegisterClipboardFormatW(format));
    return bytes ? std::string(bytes->begin(), bytes->end()) : std::string();
  }

  std::unique_ptr<KxDbTable> import() { return importSheetAsTable(*drawing.database, HiddenLines::LeaveOut); }

  // Line by line, with bars between the cells.
  static std::wstring textsOf(const KxDbTable* table) {
    std::wstring all;
    for (int row = 0; table && row < table->numRows(); ++row)
      for (int column = 0; column < table->numColumns(); ++column)
        all += std::wstring(table->textString(row, column).view()) +
               (column + 1 < table->numColumns() ? L"|" : L"\n");
    return all;
  }

  // What must be as it was after every import.
  void expectNothingLeft() {
    EXPECT_EQ(programs.running, 0);
    EXPECT_EQ(programs.openWorkbooks, 0);
    EXPECT_EQ(programs.formulas, std::vector<std::wstring>());
    EXPECT_EQ(programs.macros, 0);
    EXPECT_TRUE(static_cast<bool>(ClipboardAccess(nullptr)));
    wchar_t folder[MAX_PATH];
    GetTempPathW(MAX_PATH, folder);
    EXPECT_EQ(host.machine.files.list(folder).size(), 0u);
  }

  static WorkbookCell cell(const WorkbookFormat& format, decltype(WorkbookCell::value) value) {
    return {std::move(value), std::make_shared<WorkbookFormat>(format)};
  }

  SpreadsheetPrograms& programs = host.machine.settings.spreadsheets;
};
