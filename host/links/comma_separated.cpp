#include "host/links/comma_separated.h"

#include "host/kxdb/typed_numbers.h"
#include "platform/strings/file_names.h"

bool CommaSeparatedFiles::includes(std::wstring_view file) const { return text::hasExtension(file, L".csv"); }

// Cells take numbers with a decimal point for such.
LinkedSheet CommaSeparatedFiles::read(const std::wstring& file, const std::wstring& sheet,
                                      const KxCellRange& range, ListForm& form) const {
  LinkedSheet read = Workbooks::read(file, sheet, range, form);
  if (!form.hasDecimalCommas) return read;
  for (const auto& [place, text] : read.texts)
    if (const auto number = numberWithDecimalComma(text)) read.numbers[place] = *number;
  return read;
}
