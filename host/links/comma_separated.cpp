/*
 * Reads lists through the general workbook reader, then finds the numbers in their texts by the
 * decimal sign the reading came upon. Converts between the form a link stores and the one the
 * reader takes and alters, so that the next reading can start from what this one found.
 */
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

ListNumbers numbersOf(const KxDbLinkedFile& known) {
  // With one column the separator is given as 0, whatever is stored. A decimal sign that is known
  // but still open is passed on, yet not as settled.
  return {.decimal = static_cast<wchar_t>(known.decimal),
          .separator = static_cast<wchar_t>(known.columns == 1 ? 0 : known.separator),
          .isSettled = known.decimal && !known.isDecimalOpen};
}

ListForm formOf(const KxDbLinkedFile& known) {
  return {.separator = static_cast<wchar_t>(known.separator),
          .codePage = text::toUtf8(known.codePage.view()),
          .contents = known.contents,
          .numbers = numbersOf(known)};
}

void setForm(KxDbLinkedFile& known, const ListForm& form) {
  // The count of columns isn't part of the form, though numbersOf reads it: the caller has to
  // store it himself.
  known.separator = static_cast<int>(form.separator);
  known.codePage = text::fromUtf8(form.codePage);
  known.contents = form.contents;
  known.decimal = static_cast<int>(form.numbers.decimal);
  known.isDecimalOpen = !form.numbers.isSettled;
}

// Cells read those with points themselves.
void readNumbers(LinkedSheet& sheet) {
  const text::NumberSigns signs = sheet.writing.signs();
  if (!signs.hasDecimalCommas()) return;
  for (const auto& [place, text] : sheet.texts)
    if (const auto number = numberIn(text, signs)) sheet.numbers[place] = *number;
}
