#pragma once

#include "host/links/linked_files.h"

// Files of spreadsheet programs. Cells give the texts that they show there.
class Workbooks : public LinkedFileKind {
 public:
  bool includes(std::wstring_view file) const override;
  LinkedSheet read(const std::wstring& file, const std::wstring& sheet, const KxCellRange& range,
                   ListForm& form) const override;

 private:
  virtual Workbook open(const std::wstring& file, const WorkbookPart& wanted, ListForm& form) const;
};
