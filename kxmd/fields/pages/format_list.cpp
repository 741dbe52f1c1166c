/*
 * Fills a list box with readable names while a parallel vector keeps the format behind each row,
 * so a row's index leads from one to the other. The rows come from fixed tables or, for dates,
 * from writing the present moment in a range of pictures. Filling selects the row whose index was
 * stored in the settings, and saveSelection writes the index back. For an existing field, select
 * can then move the selection to the row that matches its format.
 */
#include "fields/pages/format_list.h"

#include "access/local_message.h"
#include "fields/field_settings.h"
#include "fields/pages/format_tokens.h"
#include "kxdb/value.h"

namespace {

// The first entry has no %tc token, and that is how select finds it for a format without one.
constexpr FormatChoice kCases[] = {
    {31640, L"(无)", L""},           {31641, L"大写", L"%tc1"},       {31642, L"小写", L"%tc2"},
    {31643, L"首字母大写", L"%tc3"}, {31644, L"标题大小写", L"%tc4"},
};

constexpr FormatChoice kScales[] = {
    {31633, L"(无)", L"%lu2%qf2816"},
    {31634, L"#:1", L"%lu2%qf2816:1"},
    {31635, L"1:#", L"1:%lu2%ct1%qf2816"},
    {31636, L"1\" = #'", L"1\\\" = %lu2%zs12%ct9[0.0833333333333333]'"},
    {31637, L"#\" = 1'", L"%lu4%pr8%ct2%qf2816 = 1'"},
    {31638, L"#\" = 1'-0\"", L"%lu4%pr8%ct2%qf2816 = 1'-0\\\""},
    {31639, L"使用比例名称", L"%sn"},
};

constexpr FormatChoice kFileSizes[] = {
    {31645, L"字节", L"%ld%by1"},
    {31646, L"KB", L"%.2f%by2"},
    {31647, L"MB", L"%.2f%by3"},
};

constexpr FormatChoice kLineweights[] = {
    {31828, L"毫米", L"%.2f mm%lw1"},
    {31829, L"英寸", L"%.3f\\\"%lw2"},
};

// The stored setting is an index, so the order matters: these take 0 to 20 and the regional ones
// 21 to 25. An entry inserted in between would shift what users have saved.
constexpr const wchar_t* kPictures[] = {
    L"M/d/yyyy",
    L"dddd, MMMM dd, yyyy",
    L"MMMM d, yyyy",
    L"M/d/yy",
    L"yyyy-MM-dd",
    L"d-MMM-yy",
    L"M.d.yyyy",
    L"MMM. d, yy",
    L"d MMMM yyyy",
    L"dd.MM.yyyy",
    L"dd/MM/yyyy",
    L"yyyy/MM/dd",
    L"yyyy-M-d",
    L"MMMM yy",
    L"MMM-yy",
    L"M/d/yyyy h:mm tt",
    L"M/d/yyyy h:mm:ss tt",
    L"h:mm tt",
    L"h:mm:ss tt",
    L"HH:mm",
    L"HH:mm:ss",
};

constexpr FormatChoice kRegionalPictures[] = {
    {31650, L"%s (区域长日期)", L"%#x"}, {31651, L"%s (区域长日期时间)", L"%#c"},
    {31652, L"%s (区域短日期)", L"%x"},  {31653, L"%s (区域短日期时间)", L"%c"},
    {31654, L"%s (区域时间)", L"%X"},
};

}  // namespace

const std::span<const FormatChoice> kTextCases = kCases;
const std::span<const FormatChoice> kScaleFormats = kScales;
const std::span<const FormatChoice> kFileSizeFormats = kFileSizes;
const std::span<const FormatChoice> kLineweightFormats = kLineweights;

void FormatList::add(const KxString& text, const KxString& format) {
  // The row and the index in formats_ agree only while the box appends, so it must not sort its
  // entries.
  AddString(text);
  formats_.push_back(format);
}

void FormatList::fill(std::span<const FormatChoice> choices, const KxString& setting) {
  ResetContent();
  formats_.clear();
  for (const FormatChoice& choice : choices) add(messageText(choice.message, choice.text), choice.format);
  SetCurSel(readFieldDialogSetting(setting, GetCount(), 0));
}

void FormatList::fillWithDates(const KxString& setting, int defaultEntry) {
  // Read once, so that the samples all show the same moment.
  const KxValue now = KxDbImpDate(KxDbImpDate::kLocalTime);
  const auto sample = [&](const wchar_t* picture) {
    const KxString text = now.format(picture);
    // A picture that gives no text is shown itself, which avoids a blank row.
    return text.isEmpty() ? KxString(picture) : text;
  };
  for (const wchar_t* picture : kPictures) add(sample(picture), picture);
  for (const FormatChoice& choice : kRegionalPictures)
    add(KxString().format(messageText(choice.message, choice.text), sample(choice.format)), choice.format);
  SetCurSel(readFieldDialogSetting(setting, GetCount(), defaultEntry));
}

void FormatList::saveSelection(const KxString& setting) const {
  // Without a selection the index is -1, and the setting keeps its former value.
  if (GetCurSel() >= 0) writeFieldDialogSetting(setting, GetCurSel());
}

KxString FormatList::format() const {
  const int selected = GetCurSel();
  return selected < 0 ? KxString() : formats_[static_cast<std::size_t>(selected)];
}

bool FormatList::select(const KxString& format, const wchar_t* token) {
  const auto found = std::find_if(formats_.begin(), formats_.end(), [&](const KxString& each) {
    // Two formats that both lack the token compare equal too. With %tc, "%tc2" finds the third
    // text case, and a format without %tc finds the first.
    return token ? codeOf(each, token) == codeOf(format, token) : each == format;
  });
  if (found != formats_.end()) SetCurSel(static_cast<int>(found - formats_.begin()));
  return found != formats_.end();
}

KxString evaluatorSuffixFor(const KxString& scaleFormat) {
  // Without a %ct code the comparison with 9 is simply false. Of the scales, the entry with %ct9
  // and the one with %sn get the suffix.
  const bool isNew = scaleFormat == L"%sn" || codeOf(scaleFormat, L"%ct") == 9;
  return isNew ? L".16.2" : L"";
}
