#include "platform/strings/misread_text.h"

#include <algorithm>
#include <iterator>

#include "platform/strings/code_page.h"
#include "strings/characters.h"

namespace {

constexpr std::size_t kEnough = 100'000;  // letters
constexpr const char *kChinesePage = "GB18030", *kJapanesePage = "windows-932";

bool isPlainLetter(wchar_t c) { return (c >= L'a' && c <= L'z') || (c >= L'A' && c <= L'Z'); }

// What bytes become that mean nothing in a code page.
bool isNoLetter(wchar_t c) { return c == 0xFFFD || c == 0x1A || (c >= 0x80 && c < 0xA0); }

// Western words have a few letters of their own among plain ones, and East Asian ones don't. A rare one
// alone doesn't stand beside plain ones even.
bool looksMisread(std::wstring_view special, bool isBehindLetter, bool isBeforeLetter, bool areRare) {
  constexpr wchar_t kFirstEastern = 0x2E80, kLastLatin = 0x24F;
  const auto has = [&](auto isOne) { return std::any_of(special.begin(), special.end(), isOne); };
  if (has([](wchar_t c) { return c >= kFirstEastern; }))
    return areRare && special.size() == 1 ? isBehindLetter || isBeforeLetter
                                          : isBehindLetter && isBeforeLetter;
  return special.size() > 1 && !isBehindLetter && !isBeforeLetter &&
         has([](wchar_t c) { return c <= kLastLatin; });
}

bool areWordsOdd(std::wstring_view text, bool areRare = false) {
  int misread = 0, all = 0;
  for (std::size_t at = 0; at < text.size(); ++at) {
    const std::size_t start = at;
    while (at < text.size() && text[at] >= 0x80) ++at;
    if (at == start) continue;
    ++all;
    misread += looksMisread(text.substr(start, at - start), start > 0 && isPlainLetter(text[start - 1]),
                            at < text.size() && isPlainLetter(text[at]), areRare);
  }
  return 2 * misread > all;
}

// The pairs of bytes that the everyday letters of a language have.
struct CommonPairs {
  unsigned char firstFrom, firstTo, secondFrom;
};
constexpr CommonPairs kChinese{0xA1, 0xD7, 0xA1}, kJapanese{0x81, 0x98, 0x40};

struct PairCounts {
  int known = 0;
  int others = 0;

  bool areMostlyKnown() const { return known > 9 * others; }
};

PairCounts pairsIn(const CommonPairs& common, std::string_view bytes) {
  PairCounts counts;
  for (std::size_t at = 0; at < bytes.size(); ++at) {
    const auto first = static_cast<unsigned char>(bytes[at]);
    if (first < 0x80) continue;
    const auto second = static_cast<unsigned char>(at + 1 < bytes.size() ? bytes[at + 1] : 0);
    const bool isKnown = first >= common.firstFrom && first <= common.firstTo && second >= common.secondFrom;
    ++(isKnown ? counts.known : counts.others);
    at += second >= common.secondFrom;
  }
  return counts;
}

// Whether each pair is a special letter before a plain one, as in "\u00D6l" or "\u00D6L" but not in
// "\u00E9F": lists in which all East Asian letters look so are rare.
bool looksWestern(std::string_view bytes) {
  constexpr unsigned char kFirstLetter = 0xC0, kFirstSmall = 0xDF;
  bool hasPair = false;
  for (std::size_t at = 0; at < bytes.size(); ++at) {
    const auto first = static_cast<unsigned char>(bytes[at]);
    if (first <= 0x80) continue;
    const auto next = static_cast<unsigned char>(++at < bytes.size() ? bytes[at] : 0);
    if (first < kFirstLetter || !isPlainLetter(next) || (first >= kFirstSmall && next <= 'Z')) return false;
    hasPair = true;
  }
  return hasPair;
}

// Whether all special letters are single half-width ones beside numbers, as "45\u00B0" and "\u00D825" read.
bool areMeasuresMisread(std::wstring_view text) {
  // What degrees, plus-minus, powers, micro, fractions and diameters become.
  constexpr std::wstring_view kSigns = L"\uFF70\uFF71\uFF72\uFF73\uFF75\uFF7C\uFF7D\uFF7E\uFF98";
  const auto isDigit = [&](std::size_t at) {
    return at < text.size() && text[at] >= L'0' && text[at] <= L'9';
  };
  bool hasSign = false;
  for (std::size_t at = 0; at < text.size(); ++at) {
    if (text[at] < 0x80) continue;
    if (kSigns.find(text[at]) == kSigns.npos || !(isDigit(at - 1) || isDigit(at + 1))) return false;
    hasSign = true;
  }
  return hasSign;
}

// Their everyday letters have the bytes of the Chinese ones.
bool isLikeChinese(std::string_view codePage) {
  constexpr std::string_view kPages[] = {"windows-874", "windows-949", "windows-950"};
  return std::find(std::begin(kPages), std::end(kPages), codePage) != std::end(kPages);
}

// Western dashes, dots and quotes have the first bytes of everyday Japanese letters, but stand alone.
bool looksJapanese(std::wstring_view text, std::string_view bytes, const PairCounts& japanese) {
  if (japanese.known <= japanese.others) return false;
  const auto isSpecial = [](wchar_t c) { return c >= 0x80; };
  const auto areTwo = [&](wchar_t one, wchar_t next) { return isSpecial(one) && isSpecial(next); };
  if (std::adjacent_find(text.begin(), text.end(), areTwo) == text.end()) return false;
  const std::wstring there = text::fromCodePage(bytes, kJapanesePage);
  return std::none_of(there.begin(), there.end(), isNoLetter) && !areWordsOdd(there, true);
}

}  // namespace

Letters lettersOf(std::wstring_view text, std::string_view bytes, std::string_view codePage) {
  text = text.substr(0, kEnough);
  bytes = bytes.substr(0, kEnough);
  if (std::any_of(text.begin(), text.end(), isNoLetter)) return Letters::Wrong;
  const PairCounts chinese = pairsIn(kChinese, bytes), japanese = pairsIn(kJapanese, bytes);
  bool isOther = false, areRare = false;
  if (codePage == kChinesePage) {
    isOther = japanese.known > std::max(japanese.others, chinese.known) || looksWestern(bytes);
    areRare = !chinese.areMostlyKnown();
  } else if (!isLikeChinese(codePage)) {
    isOther = chinese.areMostlyKnown() && !areWordsOdd(text::fromCodePage(bytes, kChinesePage));
    if (codePage == kJapanesePage) {
      isOther = isOther || areMeasuresMisread(text);
      areRare = !japanese.areMostlyKnown();
    } else {
      isOther = isOther || looksJapanese(text, bytes, japanese);
    }
  }
  return isOther || areWordsOdd(text, areRare) ? Letters::Doubtful : Letters::Right;
}
