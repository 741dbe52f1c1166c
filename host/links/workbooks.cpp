#include "host/links/workbooks.h"

#include <algorithm>
#include <stdexcept>

#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/spreadsheets/workbook_file.h"

bool Workbooks::includes(std::wstring_view file) const {
  constexpr std::wstring_view kExtensions[] = {L".xlsx", L".xlsm", L".ods", L".xls", L".xml"};
  return std::any_of(std::begin(kExtensions), std::end(kExtensions), [&](std::wstring_view extension) {
    return file.size() > extension.size() &&
           text::equalNoCase(file.substr(file.size() - extension.size()), extension);
  });
}

SheetTexts Workbooks::read(const std::wstring& file, const std::wstring& sheetName) const {
  std::string bytes;
  const bool isRead = Machine::current().files.read(file, bytes) == FileStatus::Ok;
  const std::optional<Workbook> workbook = isRead ? readWorkbook(bytes) : std::nullopt;
  if (!workbook) throw std::runtime_error("the file can't be read");
  const WorkbookSheet* sheet = workbook->find(sheetName);
  if (!sheet) throw std::runtime_error("the file has no such sheet");
  SheetTexts rows(sheet->cells.empty() ? 0
                                       : static_cast<std::size_t>(sheet->cells.rbegin()->first.first) + 1);
  for (const auto& [place, cell] : sheet->cells) {
    std::vector<std::wstring>& row = rows[static_cast<std::size_t>(place.first)];
    row.resize(static_cast<std::size_t>(place.second) + 1);
    row.back() = cell.text();
  }
  return rows;
}
