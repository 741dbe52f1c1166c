#include "host/links/comma_separated.h"

#include "host/kxdb/typed_numbers.h"
#include "platform/strings/file_names.h"

bool CommaSeparatedFiles::includes(std::wstring_view file) const { return text::hasExtension(file, L".csv"); }

// Cells take numbers with a decimal point for such. Who writes 4,50 into a list with points means a number
// too.
LinkedSheet CommaSeparatedFiles::read(const std::wstring& file, const std::wstring& sheet,
                                      const KxCellRange& range, ListForm& form) const {
  LinkedSheet read = Workbooks::read(file, sheet, range, form);
  for (const auto& [place, text] : read.texts) {
    const bool mayHaveCommas = form.hasDecimalCommas || (text.find(L',') != text.npos && !numberIn(text));
    const auto number = mayHaveCommas ? numberIn(text, {L',', L'.'}) : std::nullopt;
    if (number) read.numbers[place] = *number;
  }
  return read;
}
