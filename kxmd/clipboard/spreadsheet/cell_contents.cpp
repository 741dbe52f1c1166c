/*
 * Builds the formatted content of one table cell: wrap marks in the text become paragraph codes, a
 * group with the font's codes goes around it, and a given number is joined to the result.
 */
#include "clipboard/spreadsheet/cell_contents.h"

#include "access/extras.h"
#include "access/plain_contents.h"
#include "clipboard/spreadsheet/sheet_layout.h"

namespace {

// Characters that would end the name or the group around it.
std::wstring safeName(std::wstring_view name) {
  std::wstring safe(name);
  std::erase_if(safe,
                [](wchar_t c) { return std::wstring_view(L"\\{};|").find(c) != std::wstring_view::npos; });
  return safe;
}

}  // namespace

KxValue cellContents(const CellFont& font, std::wstring_view text, std::optional<double> number) {
  std::wstring contents(plainTextContents(text, PlainLineEnds::Keep).view());
  for (std::size_t at = 0; (at = contents.find(kWrapMark, at)) != contents.npos;)
    contents.replace(at, 1, L"\\P");
  // Bold Arial with the text 12 gives {\fArial|b1|i0|c1|p54;12}.
  const KxString shown =
      KxString().format(L"{\\f%s|b%d|i%d|c1|p54;%s%s}", safeName(font.name), int{font.isBold},
                        int{font.isItalic}, font.isUnderlined ? L"\\L" : L"", contents);
  // Without text the number is dropped, so a cell that looked empty stays so.
  if (!number || text.empty()) return shown;
  return numberInContents(*number, shown);
}
