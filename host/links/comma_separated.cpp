#include "host/links/comma_separated.h"

#include "host/kxdb/typed_numbers.h"
#include "platform/strings/file_names.h"

bool CommaSeparatedFiles::includes(std::wstring_view file) const { return text::hasExtension(file, L".csv"); }

LinkedSheet CommaSeparatedFiles::read(const std::wstring& file, const std::wstring& sheet,
                                      const KxCellRange& range, ListForm& form) const {
  LinkedSheet read = Workbooks::read(file, sheet, range, form);
  read.writing = form.numbers;
  readNumbers(read);
  return read;
}

// Cells take numbers with a decimal point for such. Who writes 4,50 into a list with points means a number
// too.
void readNumbers(LinkedSheet& sheet) {
  constexpr text::NumberSigns kCommas{L',', L'.'}, kCommasAndBlanks{L',', L' '};
  for (const auto& [place, text] : sheet.texts) {
    const bool hasCommas = sheet.writing.at(place.second).hasDecimalCommas();
    if (!hasCommas && (text.find(L',') == text.npos || numberIn(text))) continue;
    auto number = numberIn(text, kCommas);
    if (!number) number = numberIn(text, kCommasAndBlanks);
    if (number) sheet.numbers[place] = *number;
  }
}
