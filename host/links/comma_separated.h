#pragma once

#include "host/links/linked_files.h"

// Text files with a line for each row and commas between the cells. They have a single sheet, of any name.
class CommaSeparatedFiles : public LinkedFileKind {
 public:
  bool includes(std::wstring_view file) const override;
  SheetTexts read(const std::wstring& file, const std::wstring& sheet) const override;
  bool canBeWritten() const override { return true; }
  // In the encoding that the file has.
  void write(const std::wstring& file, const std::wstring& sheet, const SheetTexts& rows) const override;
};
