#pragma once

#include "host/links/workbooks.h"
#include "kxdb/data_link.h"

// Text files with a line for each row and separators between the cells. They have a single sheet, of any
// name.
class CommaSeparatedFiles : public Workbooks {
 public:
  bool includes(std::wstring_view file) const override;
  LinkedSheet read(const std::wstring& file, const std::wstring& sheet, const KxCellRange& range,
                   ListForm& form) const override;
  bool canBeWritten() const override { return true; }
  void write(const std::wstring& file, const SheetTexts& changes, ListForm& form) const override {
    changeList(file, changes, form);
  }

 private:
  Workbook open(const std::wstring& file, const WorkbookPart& wanted, ListForm& form) const override {
    return readList(file, wanted, form);
  }
};

// What a link knows of its list, and of the numbers there.
ListForm formOf(const KxDbLinkedFile& known);
ListNumbers numbersOf(const KxDbLinkedFile& known);
void setForm(KxDbLinkedFile& known, const ListForm& form);

// Finds the numbers in the texts of a list.
void readNumbers(LinkedSheet& sheet);
