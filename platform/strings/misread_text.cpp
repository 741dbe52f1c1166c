#include "platform/strings/misread_text.h"

#include <algorithm>
#include <iterator>

#include "platform/strings/code_page.h"
#include "strings/characters.h"

namespace {

constexpr std::size_t kEnough = 100'000;  // letters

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
constexpr CommonPairs kChinese{0xA1, 0xD7, 0xA1}, kJapanese{0x81, 0x97, 0x40};

bool areMostly(const CommonPairs& common, std::string_view bytes) {
  int known = 0, others = 0;
  for (std::size_t at = 0; at < bytes.size(); ++at) {
    const auto first = static_cast<unsigned char>(bytes[at]);
    if (first < 0x80) continue;
    const auto second = static_cast<unsigned char>(at + 1 < bytes.size() ? bytes[at + 1] : 0);
    const bool isKnown = first >= common.firstFrom && first <= common.firstTo && second >= common.secondFrom;
    ++(isKnown ? known : others);
    at += second >= common.secondFrom;
  }
  return known > 9 * others;
}

// Their everyday letters have the bytes of the Chinese ones.
bool isLikeChinese(std::string_view codePage) {
  constexpr std::string_view kPages[] = {"windows-874", "windows-949", "windows-950"};
  return std::find(std::begin(kPages), std::end(kPages), codePage) != std::end(kPages);
}

}  // namespace

Letters lettersOf(std::wstring_view text, std::string_view bytes, std::string_view codePage) {
  constexpr const char *kChinesePage = "GB18030", *kJapanesePage = "windows-932";
  text = text.substr(0, kEnough);
  bytes = bytes.substr(0, kEnough);
  if (std::any_of(text.begin(), text.end(), isNoLetter)) return Letters::Wrong;
  const bool isChinese = areMostly(kChinese, bytes), isJapanese = areMostly(kJapanese, bytes);
  bool isOther = false, areRare = false;
  if (codePage == kChinesePage) {
    isOther = isJapanese;
    areRare = !isChinese;
  } else {
    isOther = isChinese && !isLikeChinese(codePage) && !areWordsOdd(text::fromCodePage(bytes, kChinesePage));
    areRare = codePage == kJapanesePage && !isJapanese;
  }
  return isOther || areWordsOdd(text, areRare) ? Letters::Doubtful : Letters::Right;
}
