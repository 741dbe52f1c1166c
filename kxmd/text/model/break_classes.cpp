#include "text/model/break_classes.h"

#include <unicode/uchar.h>

#include <cstdint>
#include <initializer_list>
#include <iterator>

namespace {

using enum BreakClass;
using Classes = std::uint64_t;

constexpr Classes set(std::initializer_list<BreakClass> classes) {
  Classes result = 0;
  for (const BreakClass one : classes) result |= Classes{1} << static_cast<int>(one);
  return result;
}

constexpr Classes range(BreakClass first, BreakClass last) {
  Classes result = 0;
  for (int i = static_cast<int>(first); i <= static_cast<int>(last); ++i) result |= Classes{1} << i;
  return result;
}

constexpr Classes kAfterZeroWidthSpace = set({SG, WJ, ZWJ, B2}) | range(BB, IN) | range(OP, XX);
constexpr Classes kAfterBlank = kAfterZeroWidthSpace | set({GL});
constexpr Classes kBeforeIdeographs = set({SG, B2, EM, H2, H3}) | range(ID, RI) | set({XX});
constexpr Classes kAfterLetter = kBeforeIdeographs | set({BB});
constexpr Classes kAfterSign = kAfterLetter | set({AI});
constexpr Classes kAfterEmoji = kAfterSign | set({EB});
constexpr Classes kAfterAmbiguous = kAfterEmoji | set({OP, NU, PR, HL, SA});
constexpr Classes kAfterIdeograph = kAfterAmbiguous | set({AL});
constexpr Classes kBeforeTab = set({BB});

// The classes before which a line may break, by the class in front of them.
constexpr Classes kAllowed[] = {
    /* BK */ kAfterBlank,
    /* CR */ 0,
    /* LF */ range(BK, XX) & ~set({CR}),
    /* CM */ kAfterSign,
    /* NL */ kAfterSign,
    /* SG */ kAfterIdeograph,
    /* WJ */ 0,
    /* ZW */ kAfterZeroWidthSpace,
    /* GL */ kBeforeTab,
    /* SP */ kAfterBlank,
    /* ZWJ */ kBeforeIdeographs | set({AI}),
    /* B2 */ kAfterIdeograph,
    /* BA */ kAfterBlank,
    /* BB */ set({CM}),
    /* HY */ kAfterSign,
    /* CB */ kBeforeTab,
    /* CL */ kAfterSign,
    /* CP */ kAfterSign,
    /* EX */ kAfterSign,
    /* IN */ kAfterEmoji,
    /* NS */ kAfterSign | set({BK, ZW, SP, BA}),
    /* OP */ kBeforeTab,
    /* QU */ kBeforeTab,
    /* IS */ kAfterSign,
    /* NU */ kAfterSign,
    /* PO */ kAfterSign,
    /* PR */ kBeforeTab,
    /* SY */ kAfterSign,
    /* AI */ kAfterAmbiguous,
    /* AL */ kAfterLetter,
    /* CJ */ kAfterSign,
    /* EB */ kAfterEmoji,
    /* EM */ kAfterIdeograph,
    /* H2 */ kAfterIdeograph,
    /* H3 */ kAfterIdeograph,
    /* HL */ kAfterSign,
    /* ID */ kAfterIdeograph,
    /* JL */ kAfterIdeograph,
    /* JV */ kAfterIdeograph,
    /* JT */ kAfterIdeograph,
    /* RI */ kAfterIdeograph,
    /* SA */ kAfterSign,
    /* XX */ kAfterIdeograph,
};

constexpr Classes kAcrossSigns = set({B2, AI, EM, H2, H3, ID, JL, JV, JT, RI, XX});

bool contains(Classes classes, BreakClass one) { return classes >> static_cast<int>(one) & 1; }

// The standard's classes in the order of their numbers there.
constexpr BreakClass kStandard[] = {XX, AI, AL, B2, BA, BB, BK, CB, CL, CM, CR, EX, GL, HY, ID,
                                    IN, IS, LF, NS, NU, OP, PO, PR, QU, SA, SG, SP, SY, ZW, NL,
                                    WJ, H2, H3, JL, JT, JV, CP, CJ, HL, RI, EB, EM, ZWJ};
static_assert(std::size(kStandard) == U_LB_ZWJ + 1);

// Where drawings differ from the standard.
struct Exception {
  wchar_t first, last;
  BreakClass breakClass;
};
constexpr Exception kExceptions[] = {
    {0x0009, 0x0009, BB}, {0x000B, 0x000B, IN}, {0x00AD, 0x00AD, HY}, {0x00B4, 0x00B4, IN},
    {0x2010, 0x2014, HY}, {0x2028, 0x2028, BA}, {0x2029, 0x2029, IN}, {0x3000, 0x3000, ID},
};

}  // namespace

BreakClass breakClassOf(wchar_t character) {
  if (character > 0xFFFF) return SG;
  for (const Exception& one : kExceptions)
    if (character >= one.first && character <= one.last) return one.breakClass;
  const auto standard = static_cast<std::size_t>(u_getIntPropertyValue(character, UCHAR_LINE_BREAK));
  return standard < std::size(kStandard) ? kStandard[standard] : XX;
}

bool isBreakAllowed(BreakClass before, BreakClass after) {
  return contains(kAllowed[static_cast<std::size_t>(before)], after);
}

bool breaksAcrossSigns(BreakClass letter) { return contains(kAcrossSigns, letter); }
