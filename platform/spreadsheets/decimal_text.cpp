#include "platform/spreadsheets/decimal_text.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <optional>

#include "platform/strings/regional_numbers.h"
#include "strings/format.h"

namespace {

// Spreadsheets show no more of a number, and round what they show by its decimal digits.
constexpr int kMostDigits = 15;

struct Decimal {
  std::wstring whole;     // empty below 1
  std::wstring fraction;  // as many digits as were asked for
};

Decimal rounded(double number, int places) {
  char text[40];
  std::snprintf(text, sizeof text, "%.*e", kMostDigits - 1, number);
  std::string digits(1, text[0]);
  digits.append(text + 2, kMostDigits - 1);
  const int wholeDigits = std::atoi(text + kMostDigits + 2) + 1;
  if (wholeDigits <= 0) digits.insert(0, static_cast<std::size_t>(1 - wholeDigits), '0');
  const int before = std::max(wholeDigits, 1);
  const auto kept = static_cast<std::size_t>(before + places);
  const bool goesUp = kept < digits.size() && digits[kept] >= '5';
  digits.resize(kept, '0');
  digits.insert(digits.begin(), '0');
  for (std::size_t i = digits.size(); goesUp && i-- > 0;) {
    if (digits[i] != '9') {
      ++digits[i];
      break;
    }
    digits[i] = '0';
  }
  const auto point = static_cast<std::size_t>(before) + 1;
  const std::size_t first = std::min(digits.find_first_not_of('0'), point);
  return {std::wstring(digits.begin() + static_cast<std::ptrdiff_t>(first),
                       digits.begin() + static_cast<std::ptrdiff_t>(point)),
          std::wstring(digits.begin() + static_cast<std::ptrdiff_t>(point), digits.end())};
}

bool isPlace(wchar_t c) { return c == L'0' || c == L'#' || c == L'?'; }

// One letter of the code for each, and texts whole.
struct Slot {
  wchar_t code;  // 0 for a text
  std::wstring text;
};

// What a digit that isn't there leaves in its place.
std::wstring emptyPlace(wchar_t place) { return place == L'0' ? L"0" : place == L'?' ? L" " : L""; }

// Digits for all places up to the end, the last digit in the last place.
std::wstring filledWhole(const std::vector<Slot>& slots, std::wstring digits, bool isGrouped) {
  std::wstring reversed;
  int shown = 0;
  const auto addDigit = [&](wchar_t digit) {
    if (isGrouped && shown > 0 && shown % 3 == 0) reversed += text::ownNumberSigns().thousands;
    reversed += digit;
    ++shown;
  };
  const auto first =
      std::find_if(slots.begin(), slots.end(), [](const Slot& slot) { return isPlace(slot.code); });
  for (auto slot = slots.rbegin(); slot != slots.rend(); ++slot) {
    if (!isPlace(slot->code)) {
      reversed.append(slot->text.rbegin(), slot->text.rend());
      continue;
    }
    if (!digits.empty()) {
      addDigit(digits.back());
      digits.pop_back();
    } else if (slot->code == L'0') {
      addDigit(L'0');
    } else {
      reversed += emptyPlace(slot->code);
    }
    if (&*slot == &*first)
      for (; !digits.empty(); digits.pop_back()) addDigit(digits.back());
  }
  return {reversed.rbegin(), reversed.rend()};
}

std::wstring filledFraction(const std::vector<Slot>& slots, std::wstring digits) {
  const std::size_t needed = digits.find_last_not_of(L'0') + 1;
  std::wstring text;
  std::size_t at = 0;
  for (const Slot& slot : slots) {
    if (!isPlace(slot.code)) {
      text += slot.text;
      continue;
    }
    text += at < needed ? std::wstring(1, digits[at]) : emptyPlace(slot.code);
    ++at;
  }
  return text;
}

std::wstring decimalSign(bool isThere) {
  return isThere ? std::wstring(1, text::ownNumberSigns().decimal) : L"";
}

// A section cut at its point, exponent or bar.
struct DecimalParts {
  std::vector<Slot> whole, fraction, exponent;
  bool hasPoint = false, hasExponent = false, isGrouped = false, hasPlus = false;
  double factor = 1;
};

int placesOf(const std::vector<Slot>& slots) {
  return static_cast<int>(
      std::count_if(slots.begin(), slots.end(), [](const Slot& slot) { return isPlace(slot.code); }));
}

DecimalParts partsOf(const FormatSection& section) {
  DecimalParts parts;
  std::vector<Slot>* into = &parts.whole;
  int commas = 0;  // behind the last place
  for (const FormatPiece& piece : section.pieces) {
    if (piece.kind == FormatPiece::Exponent) {
      parts.hasExponent = true;
      parts.hasPlus = piece.text == L"+";
      into = &parts.exponent;
    } else if (piece.kind != FormatPiece::Code) {
      into->push_back({0, piece.text});
    } else {
      for (const wchar_t c : piece.text) {
        if (isPlace(c)) {
          if (commas > 0 && into == &parts.whole) parts.isGrouped = true;
          commas = 0;
          into->push_back({c, {}});
        } else if (c == L',') {
          if (placesOf(*into) > 0) ++commas;
        } else if (c == L'.' && !parts.hasPoint) {
          parts.hasPoint = true;
          into = &parts.fraction;
        } else {
          if (c == L'%') parts.factor *= 100;
          into->push_back({0, std::wstring(1, c)});
        }
        if (c == L'.') {
          parts.factor /= std::pow(1000, commas);
          commas = 0;
        }
      }
    }
  }
  parts.factor /= std::pow(1000, commas);
  return parts;
}

std::wstring scientificText(double number, const DecimalParts& parts) {
  const int step = std::max(placesOf(parts.whole), 1), places = placesOf(parts.fraction);
  const auto mantissa = [&](int exponent) { return rounded(number * std::pow(10, -exponent), places); };
  int exponent = number == 0 ? 0 : static_cast<int>(std::floor(std::log10(number)));
  exponent = static_cast<int>(std::floor(static_cast<double>(exponent) / step)) * step;
  if (!std::isfinite(std::pow(10, -exponent))) return generalText(number);
  if (mantissa(exponent).whole.size() > static_cast<std::size_t>(step)) exponent += step;
  const Decimal digits = mantissa(exponent);
  const std::wstring sign = exponent < 0 ? L"-" : parts.hasPlus ? L"+" : L"";
  return filledWhole(parts.whole, digits.whole, parts.isGrouped) + decimalSign(parts.hasPoint) +
         filledFraction(parts.fraction, digits.fraction) + L"E" + sign +
         filledWhole(parts.exponent, std::to_wstring(std::abs(exponent)), false);
}

// The nearest fraction whose denominator has so many digits at most.
std::pair<double, int> nearestFraction(double part, int digits) {
  const int most = static_cast<int>(std::pow(10, std::clamp(digits, 1, 4))) - 1;
  std::pair<double, int> best{0, 1};
  double difference = part;
  for (int below = 1; below <= most && difference > 1e-12; ++below) {
    const double above = std::round(part * below);
    const double now = std::abs(part - above / below);
    if (now < difference - 1e-12) {
      difference = now;
      best = {above, below};
    }
  }
  return best;
}

// Such as "# ?/?", with the whole number before, or "#/8".
std::optional<std::wstring> fractionText(double number, const FormatSection& section) {
  const auto isBar = [](const FormatPiece& piece) {
    return piece.kind == FormatPiece::Code && piece.text == L"/";
  };
  const auto bar = std::find_if(section.pieces.begin(), section.pieces.end(), isBar);
  if (bar == section.pieces.end() || bar == section.pieces.begin() || bar + 1 == section.pieces.end())
    return std::nullopt;
  std::wstring below, behind;
  for (auto piece = bar + 1; piece != section.pieces.end(); ++piece) {
    const bool isBelow = piece->text.find_first_not_of(L"0123456789#?") == piece->text.npos;
    (isBelow && behind.empty() ? below : behind) += piece->text;
  }
  const int denominator = std::atoi(std::string(below.begin(), below.end()).c_str());
  const bool hasWhole = std::any_of(section.pieces.begin(), bar - 1, [](const FormatPiece& piece) {
    return piece.kind == FormatPiece::Code && isPlace(piece.text[0]);
  });
  double whole = hasWhole ? std::floor(number) : 0;
  const double part = number - whole;
  auto [top, bottom] = denominator > 0 ? std::pair(std::round(part * denominator), denominator)
                                       : nearestFraction(part, static_cast<int>(below.size()));
  if (hasWhole && top == bottom) {
    ++whole;
    top = 0;
  }
  if (hasWhole && top == 0) return text::format(L"%.0f%s", whole, behind);
  const std::wstring fraction = text::format(L"%.0f/%d%s", top, bottom, behind);
  return whole > 0 ? text::format(L"%.0f %s", whole, fraction) : fraction;
}

}  // namespace

std::wstring decimalText(double number, const FormatSection& section) {
  if (const auto fraction = fractionText(number, section)) return *fraction;
  const DecimalParts parts = partsOf(section);
  if (parts.hasExponent) return scientificText(number, parts);
  const double scaled = number * parts.factor;
  if (!std::isfinite(scaled)) return generalText(number);
  const Decimal digits = rounded(scaled, placesOf(parts.fraction));
  return filledWhole(parts.whole, digits.whole, parts.isGrouped) + decimalSign(parts.hasPoint) +
         filledFraction(parts.fraction, digits.fraction);
}

std::wstring generalText(double number) {
  constexpr std::size_t kRoom = 11;
  const double size = std::abs(number);
  std::wstring text;
  if (size >= 1e11 || (size != 0 && size < 1e-9))
    text = text::format(L"%.6g", size);
  else
    for (int digits = 11; digits > 0 && (text.empty() || text.size() > kRoom); --digits)
      text = text::format(L"%.*g", digits, size);
  std::replace(text.begin(), text.end(), L'e', L'E');
  std::replace(text.begin(), text.end(), L'.', text::ownNumberSigns().decimal);
  return number < 0 && text != L"0" ? L"-" + text : text;
}
