#pragma once

#include "host/links/workbooks.h"

// Text files with a line for each row and separators between the cells. They have a single sheet, of any
// name.
class CommaSeparatedFiles : public Workbooks {
 public:
  bool includes(std::wstring_view file) const override;
  bool canBeWritten() const override { return true; }
  // In the encoding that the file has.
  void write(const std::wstring& file, const SheetTexts& changes) const override;
};

// Writes a new file with commas between the cells.
void exportCommaSeparated(const std::wstring& file, const std::vector<std::vector<std::wstring>>& rows);
