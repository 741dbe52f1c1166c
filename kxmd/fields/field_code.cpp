/*
 * Builds and takes apart the text of field codes: placeholders, the marks around an embedded code,
 * the request after the evaluator, quotes, addresses and formats. The functions keep no state and
 * work on text alone. Most come in pairs, one to write and one to read, and both sides must change
 * together or codes already written can't be read back.
 */
#include "fields/field_code.h"

#include <charconv>

#include "access/replace_text.h"

namespace {

const wchar_t* keywordOf(CodePlaceholder kind) {
  switch (kind) {
    case CodePlaceholder::ObjectId:
      return L"%<\\_ObjId ";
    case CodePlaceholder::FieldAddress:
      return L"%<\\_FldPtr ";
    case CodePlaceholder::FieldIndex:
      return L"%<\\_FldIdx ";
  }
  return L"";
}

constexpr std::wstring_view kEnd = L">%";

// Marks a placeholder whose number can't be read; it is still reported, with its place in the
// code.
constexpr std::uint64_t kNoNumber = ~0ull;

// Blanks around the number are allowed, anything else is not: " 42 " gives 42, while "4 2", a
// sign, an empty text or an overflow gives kNoNumber.
std::uint64_t numberIn(std::wstring_view text) {
  const std::string digits(text.begin(), text.end());
  const std::size_t first = digits.find_first_not_of(' ');
  if (first == digits.npos) return kNoNumber;
  const char* const end = digits.data() + digits.find_last_not_of(' ') + 1;
  std::uint64_t number = 0;
  const auto result = std::from_chars(digits.data() + first, end, number);
  return result.ec == std::errc() && result.ptr == end ? number : kNoNumber;
}

}  // namespace

KxString placeholderText(CodePlaceholder kind, std::uint64_t number) {
  return KxString(keywordOf(kind)) + std::to_wstring(number) + kEnd;
}

// The number is the address in memory, so the text means something just while that field object
// exists.
KxString placeholderOf(const KxDbField* field) {
  return placeholderText(CodePlaceholder::FieldAddress, reinterpret_cast<std::uintptr_t>(field));
}

// Positions are half open: in "a" followed by the placeholder for object 7, start is 1 and end is
// 14, the length of the whole text.
std::vector<FoundPlaceholder> findPlaceholders(std::wstring_view code, CodePlaceholder kind) {
  const std::wstring_view keyword = keywordOf(kind);
  std::vector<FoundPlaceholder> found;
  for (std::size_t start = code.find(keyword); start != code.npos; start = code.find(keyword, start)) {
    const std::size_t number = start + keyword.size();
    const std::size_t end = code.find(kEnd, number);
    // Without an end mark here there is none further on either, so the search can stop.
    if (end == code.npos) break;
    found.push_back({start, end + kEnd.size(), numberIn(code.substr(number, end - number))});
    start = end + kEnd.size();
  }
  return found;
}

KxString embeddedCode(const KxString& code) { return KxString(L"%<") + code.view() + kEnd; }

// Takes off one mark at either end, so fields within keep theirs; a code without marks comes back
// as it is.
KxString bareCode(const KxString& embedded) {
  std::wstring_view code = embedded.view();
  if (code.starts_with(L"%<")) code.remove_prefix(2);
  if (code.ends_with(kEnd)) code.remove_suffix(kEnd.size());
  return code;
}

// A version may follow the evaluator.
KxString requestIn(const KxString& code) {
  // The first blank ends the evaluator together with its version, and the format stays in the
  // result. A code without a blank has no request.
  const std::size_t blank = code.view().find(L' ');
  return blank == std::wstring_view::npos ? KxString() : KxString(code.view().substr(blank + 1));
}

KxString objectPropertyRequest(std::uint64_t object, const KxString& property) {
  return KxString(L"Object(") + placeholderText(CodePlaceholder::ObjectId, object).view() + L")." +
         property.view();
}

KxString escapeQuotes(const KxString& text) { return replaceAllText(text, L"\"", L"\\\""); }

KxString unescapeQuotes(const KxString& text) { return replaceAllText(text, L"\\\"", L"\""); }

// Within an address only the first sign has a meaning.
KxString escapeAddress(const KxString& address) { return replaceAllText(address, L"##", L"#%23"); }

KxString unescapeAddress(const KxString& address) { return replaceAllText(address, L"#%23", L"##"); }

KxString formatClause(const KxString& format) {
  return format.isEmpty() ? KxString() : KxString(L" \\f \"") + format.view() + L"\"";
}

int evaluationOptionFor(const KxString& code) {
  constexpr int kOnRequest = 32, kAlways = 63;
  constexpr std::wstring_view kDate = L"\\AcVar Date";
  // Date must end the code or be followed by a blank, so SaveDate and longer names that begin with
  // Date don't count.
  const bool isDate = code.view().ends_with(kDate) || code.find(std::wstring(kDate) + L" ") >= 0;
  return isDate ? kOnRequest : kAlways;
}
