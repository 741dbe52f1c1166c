/*
 * Takes format strings apart into their tokens and puts parts of them together again. The lookups
 * go through findToken, which first marks off the %ps token, because its free text may look like
 * other tokens. A piece runs from its per-cent sign to the next one, so literal text behind a
 * token belongs to it. The texts in %ps are escaped on the way in and unescaped on the way out,
 * and findUnescaped tells their real separators from escaped ones.
 */
#include "fields/pages/format_tokens.h"

#include <algorithm>

#include "kxcore/units.h"
#include "strings/one_of.h"
#include "utility/setvar/variable_kinds.h"

namespace {

constexpr auto kNone = std::wstring_view::npos;
constexpr std::wstring_view kAffixes = L"%ps";
constexpr std::wstring_view kEscaped = L"\\\"',[]";

struct Piece {
  std::size_t start;
  std::size_t end;
};

Piece upToNextToken(std::wstring_view format, std::size_t start) {
  // The search skips the sign and two letters of the token itself. In "%lu2%pr8" the piece from 0
  // ends at 4, and the last piece ends with the format.
  return {start, std::min(format.find(L'%', start + kAffixes.size()), format.size())};
}

std::optional<Piece> findAffixes(std::wstring_view format) {
  const std::size_t start = format.find(kAffixes);
  if (start == kNone) return std::nullopt;
  // A per-cent sign can stand in the texts, so the end is the first bracket that isn't escaped.
  // Without one the token is cut off like the others.
  const int end = findUnescaped(format.substr(start), L']');
  return end < 0 ? upToNextToken(format, start) : Piece{start, start + static_cast<std::size_t>(end) + 1};
}

std::optional<Piece> findToken(std::wstring_view format, std::wstring_view token) {
  const std::optional<Piece> affixes = findAffixes(format);
  if (token == kAffixes) return affixes;
  std::size_t start = format.find(token);
  // The hit lies within the texts and is no token. In "%ps[%ct8,]%ct2" the search for %ct hits 4,
  // inside 0 to 10, and goes on from 10 to the real one.
  if (affixes && start >= affixes->start && start < affixes->end) start = format.find(token, affixes->end);
  return start == kNone ? std::nullopt : std::optional(upToNextToken(format, start));
}

KxString pieceOf(std::wstring_view format, std::wstring_view token) {
  const std::optional<Piece> piece = findToken(format, token);
  return piece ? KxString(format.substr(piece->start, piece->end - piece->start)) : KxString();
}

KxString escapeFormatText(const KxString& text) {
  std::wstring escaped;
  for (const wchar_t c : text.view()) {
    if (kEscaped.find(c) != kNone) escaped += L'\\';
    escaped += c;
  }
  return escaped;
}

KxString unescapeFormatText(const KxString& text) {
  std::wstring plain;
  const std::wstring_view from = text.view();
  for (std::size_t i = 0; i < from.size(); ++i) {
    // A backslash before another character is kept as it is. Stepping over the first of two also
    // keeps the second from being taken for an escape.
    if (from[i] == L'\\' && i + 1 < from.size() && kEscaped.find(from[i + 1]) != kNone) ++i;
    plain += from[i];
  }
  return plain;
}

}  // namespace

std::optional<int> codeOf(const KxString& format, const wchar_t* token) {
  const KxString piece = pieceOf(format.view(), token);
  const std::wstring_view text = piece.view().substr(std::min(piece.view().size(), kAffixes.size()));
  constexpr std::size_t kMostDigits = 9;
  const std::size_t digits = std::min(text.find_first_not_of(L"0123456789"), text.size());
  // Nine digits fit an int, so stoi can't overflow. "%qf2816" gives 2816, while "%sn" has no
  // digits and gives none.
  if (digits == 0 || digits > kMostDigits) return std::nullopt;
  return std::stoi(std::wstring(text.substr(0, digits)));
}

bool removeFormatToken(const wchar_t* token, KxString& format) {
  const std::optional<Piece> piece = findToken(format.view(), token);
  // Text behind the token goes with it: without %qf, "%lu2%qf2816:1" is just "%lu2".
  if (piece) format = KxString(format.view().substr(0, piece->start)) + format.view().substr(piece->end);
  return piece.has_value();
}

KxString extractAdditionalFormat(const KxString& format) {
  // Comes first, because the loop below would keep its %ct4 and lose the %qf1 with the unit's
  // text.
  if (format.find(kSquareFeet) >= 0) return kSquareFeet;
  KxString tokens;
  // The result has the order of this list, not that of the format: "%ct2%ps[a,b]" becomes
  // "%ps[a,b]%ct2".
  for (const std::wstring_view token : {kAffixes, std::wstring_view(L"%ds"), std::wstring_view(L"%zs"),
                                        std::wstring_view(L"%ct"), std::wstring_view(L"%th")})
    tokens += pieceOf(format.view(), token).view();
  return tokens;
}

void removeConversion(KxString& additionalFormat) {
  if (additionalFormat == kSquareFeet) additionalFormat.setEmpty();
  removeFormatToken(L"%ps", additionalFormat);
  // Other codes of %ct, such as %ct2, stay.
  removeFormatToken(L"%ct8", additionalFormat);
}

double conversionFactorOf(const KxString& format) {
  constexpr double kInchesInFoot = 12;
  // A format without %ct counts as code 1 and leaves the value unchanged. Code 4 turns square
  // inches into square feet, so 288 becomes 2.
  switch (codeOf(format, L"%ct").value_or(1)) {
    case 2:
      return kInchesInFoot;
    case 3:
      return 1 / kInchesInFoot;
    case 4:
      return 1 / (kInchesInFoot * kInchesInFoot);
    case 8:
    case 9:
      break;
    default:
      return 1;
  }
  constexpr std::size_t kArgument = 4;  // behind %ct8
  const KxString token = pieceOf(format.view(), L"%ct");
  const std::size_t end = token.view().find(L']');
  // Codes 8 and 9 carry their factor in brackets: "%ct8[25.4]" has the closing one at 9, and the
  // four characters from 5 are read. Without brackets the factor is 1.
  if (!token.view().substr(kArgument).starts_with(L'[') || end == kNone) return 1;
  double factor = 1;
  constexpr int kDecimal = 2;
  kxdbDisToF(KxString(token.view().substr(kArgument + 1, end - kArgument - 1)), kDecimal, &factor);
  return factor;
}

// --- texts around the value

ValueAffixes affixesOf(const KxString& format) {
  const KxString token = pieceOf(format.view(), kAffixes);
  // A token that was cut off for want of its bracket fails here and gives no texts.
  if (!token.view().starts_with(L"%ps[") || !token.view().ends_with(L']')) return {};
  const std::wstring_view both = token.view().substr(4, token.view().size() - 5);
  // Only the separating comma has no backslash, as affixesToken escapes those in the texts.
  const int comma = findUnescaped(both, L',');
  if (comma < 0) return {};
  const auto at = static_cast<std::size_t>(comma);
  return {unescapeFormatText(both.substr(0, at)), unescapeFormatText(both.substr(at + 1))};
}

KxString affixesToken(const ValueAffixes& affixes) {
  // Two empty texts give no token at all. A prefix "a,b" alone gives "%ps[a\,b,]", where the last
  // comma separates.
  if (affixes.prefix.isEmpty() && affixes.suffix.isEmpty()) return {};
  return KxString().format(L"%%ps[%s,%s]", escapeFormatText(affixes.prefix),
                           escapeFormatText(affixes.suffix));
}

int findUnescaped(const KxString& text, wchar_t character) {
  const std::wstring_view all = text.view();
  for (std::size_t at = all.find(character); at != kNone; at = all.find(character, at + 1)) {
    const std::size_t before = all.substr(0, at).find_last_not_of(L'\\') + 1;  // 0 behind the very first
    // An even number of backslashes are pairs that stand for themselves, so the character is free;
    // an odd one leaves a backslash that escapes it.
    if ((at - before) % 2 == 0) return static_cast<int>(at);
  }
  return -1;
}

bool isBooleanSysvar(const KxString& name) {
  // The names listed are switches too, but answering false for them keeps the pages from adding
  // %bl3.
  return isSwitchVariable(name.view()) &&
         !text::isOneOf(name.view(), {L"DIMFXLON", L"DIMSAH", L"HANDLES", L"BLIPMODE", L"MTEXTAUTOSTACK"});
}
