#include "host/kxdb/number_signs.h"

#include <climits>
#include <cmath>

#include "host/kxdb/cell_values.h"
#include "host/kxdb/typed_numbers.h"
#include "host/kxdb/value_format.h"
#include "kxdb/data_link.h"
#include "kxdb/table.h"

namespace {

constexpr text::NumberSigns kPoints{L'.', L','}, kCommas{L',', L'.'};

bool isNumber(const KxValue& value) { return value.get<int>() || value.get<double>(); }

// The usual format has eight decimals.
bool areSame(double one, double other) {
  constexpr double kHalfDecimal = 5.1e-9, kRounding = 1e-14;
  return std::abs(one - other) <= kHalfDecimal + kRounding * std::abs(one);
}

bool reads(std::wstring_view text, const text::NumberSigns& signs, double number) {
  const auto read = numberWith(signs, text);
  return read && areSame(*read, number);
}

std::wstring withOtherSigns(std::wstring text) {
  for (wchar_t& c : text) c = c == L',' ? L'.' : c == L'.' ? L',' : c;
  return text;
}

}  // namespace

KxString formatOr(const KxString& usual, const KxValue& value) {
  const KxString& own = value.getFormat();
  return own.isEmpty() || own == kDecimalCommas || own == kPointInDoubt ? usual + own.view() : own;
}

KxValue withSigns(KxValue number, const text::NumberSigns& signs, bool isPointInDoubt) {
  if (!isNumber(number) || !number.getFormat().isEmpty()) return number;
  if (signs.hasDecimalCommas()) number.setFormat(kDecimalCommas);
  if (isPointInDoubt) number.setFormat(kPointInDoubt);
  return number;
}

std::optional<text::NumberSigns> signsOf(const KxValue& number) {
  if (!isNumber(number)) return std::nullopt;
  if (number.getFormat().find(kDecimalCommas) >= 0) return text::signsWithDecimal(L',');
  const double held = number.get<int>() ? *number.get<int>() : *number.get<double>();
  if (number.look().isEmpty() || number.look().find(kNumberInLook) >= 0)
    return held == std::round(held) ? std::nullopt : std::optional(kPoints);
  const KxString text = withoutCodes(number.look());
  const bool hasPoints = reads(text.view(), kPoints, held), hasCommas = reads(text.view(), kCommas, held);
  return hasPoints == hasCommas ? std::nullopt
                                : std::optional(text::signsWithDecimal(hasCommas ? L',' : L'.'));
}

void CommonSigns::add(const KxValue& number) {
  constexpr int kTelling = 200;
  if (commas_ + points_ >= kTelling) return;
  const int weight = areKnown() ? 2 : 3;  // the first one decides where they are even
  if (const auto signs = signsOf(number)) (signs->hasDecimalCommas() ? commas_ : points_) += weight;
}

void CommonSigns::add(const KxDbTable& table) {
  constexpr int kTelling = 100;
  const KxArray<KxDbTableCell>& cells = table.cells();
  for (int i = 0; i < std::min(cells.length(), kTelling); ++i)
    for (const KxDbCellContent& content : cells[i].contents)
      if (content.value.getFormat() != kPointInDoubt) add(content.value);
}

namespace {

// Those that its reader sees, who knows nothing of how the number came there.
std::optional<text::NumberSigns> shownSigns(const KxDbTable& table, int row, int column, int content) {
  const KxValue held = table.value(row, column, content);
  const KxString format = table.dataFormat(row, column);
  const bool showsFormat =
      isNumber(held) && !format.isEmpty() && (held.look().isEmpty() || held.look().find(kNumberInLook) >= 0);
  return showsFormat
             ? text::signsWithDecimal(static_cast<wchar_t>(ValueFormat(format.view()).decimalSeparator))
             : signsOf(held);
}

}  // namespace

TypedSigns signsOfTyped(const KxDbTable& table, int row, int column, int content, const KxString& text) {
  const KxString typed = withoutCodes(text);
  const auto replaced = shownSigns(table, row, column, content);
  const KxDbObjectPointer<KxDbDataLink> link(table.getDataLink(row, column));
  const int decimal = link ? link->lastFile().decimal : 0;
  const auto ofList =
      decimal ? std::optional(text::signsWithDecimal(static_cast<wchar_t>(decimal))) : std::nullopt;
  // In 2.600 the point is what it was in 2.500, but 2.345 in place of 1,00 tells nothing.
  const std::size_t sign = typed.view().find_first_of(L".,");
  const bool goesOn =
      sign == std::wstring_view::npos ||
      table.textString(row, column, content).view().find(typed.view()[sign]) != std::wstring_view::npos;
  const std::optional<text::NumberSigns> own = text::ownNumberSigns(), none;
  // Who corrects 18.25 means a number too.
  const KxValue held = table.value(row, column, content);
  const bool isPointUnusual =
      replaced && !replaced->hasDecimalCommas() ? held.getFormat() == kPointInDoubt : own->hasDecimalCommas();
  for (const auto& signs : {goesOn ? replaced : none, sign == std::wstring_view::npos ? ofList : none, own,
                            own->hasDecimalCommas() ? std::optional(kPoints) : none, replaced, ofList})
    if (signs && numberWith(*signs, typed))
      return {*signs, !signs->hasDecimalCommas() && isPointUnusual && mayNumberSomething(typed)};
  return {};
}

namespace {

// Whether the cell's user may have meant something else than the number that its text reads as.
bool mayBeNoNumber(const KxDbTable& table, int row, int column, const ListColumn& list) {
  const KxValue held = table.value(row, column);
  // Beside 1.250 for a thousand, 12.50 would tell others that it is one and a quarter.
  return table.fieldId(row, column).isNull() && table.dataFormat(row, column).isEmpty() &&
         mayNumberSomething(table.textString(row, column)) && !list.hasOnlyThousands &&
         (held.getFormat() == kPointInDoubt || !list.showsDecimals);
}

}  // namespace

std::wstring textForList(const KxDbTable& table, int row, int column, const ListColumn& list) {
  const text::NumberSigns& signs = list.signs;
  const std::wstring shown(table.textString(row, column).view());
  const KxValue held = table.value(row, column);
  const auto number = isNumber(held) ? shownNumber(held) : std::nullopt;
  if (!number || reads(shown, signs, *number)) return shown;
  const auto read = numberInList(shown, signs);
  if (read && areSame(*read, *number) && mayBeNoNumber(table, row, column, list)) return shown;
  const std::wstring other = withOtherSigns(shown);
  if (reads(other, signs, *number)) return other;
  // A length in feet, say.
  const bool isReadable = numberWith(kPoints, shown) || numberWith(kCommas, shown);
  if (!isReadable)
    return signsOf(held).value_or(signs).hasDecimalCommas() == signs.hasDecimalCommas() ? shown : other;
  const KxString rounded =
      withSigns(*number, signs)
          .format(kPlainNumber + std::wstring(signs.hasDecimalCommas() ? kDecimalCommas : L""));
  return std::wstring(rounded.view());
}

std::vector<std::vector<std::wstring>> textsForNewList(const KxDbTable& table) {
  const text::NumberSigns& signs = text::ownNumberSigns();
  const auto texts = [&](const auto& textAt) {
    std::vector<std::vector<std::wstring>> rows(static_cast<std::size_t>(table.numRows()));
    for (int row = 0; row < table.numRows(); ++row)
      for (int column = 0; column < table.numColumns(); ++column)
        rows[static_cast<std::size_t>(row)].push_back(textAt(row, column));
    return rows;
  };
  // What is surely a number tells how its column is written.
  constexpr wchar_t kSeparator = L';';
  const auto numbers = texts([&](int row, int column) {
    const std::wstring text = textForList(table, row, column, {.signs = signs});
    return numberWith(signs, text) ? text : std::wstring();
  });
  ListNumbers writing{.decimal = signs.decimal};
  writing.find(DelimitedText(delimited(numbers, kSeparator), INT_MAX, kSeparator));
  return texts([&](int row, int column) {
    ListColumn list = writing.column(column);
    list.signs = signs;
    return textForList(table, row, column, list);
  });
}
