/*
 * Formats a text in the manner of printf, with arguments that know their own types. The formatter
 * walks the format once, copies plain characters and reads each directive into its parts, taking
 * arguments in order. Numbers are handed to snprintf with a format rebuilt from the checked parts,
 * while characters and texts are cut and padded here. An argument that is absent or of the wrong
 * type prints nothing.
 */
#include "strings/format.h"

#include <cstdio>
#include <optional>

#include "strings/characters.h"

namespace text {

namespace {

// Refers to the format and the arguments without owning them, so both must live until run is done.
// It is for a single run, which moves the result out.
class Formatter {
 public:
  Formatter(std::wstring_view format, std::initializer_list<FormatArgument> arguments)
      : format_(format), next_(arguments.begin()), end_(arguments.end()) {}

  std::wstring run() {
    while (at_ < format_.size()) {
      if (format_[at_] != L'%') {
        result_ += format_[at_++];
      } else if (at_ + 1 < format_.size() && format_[at_ + 1] == L'%') {
        result_ += L'%';
        at_ += 2;
      } else {
        ++at_;
        directive();
      }
    }
    return std::move(result_);
  }

 private:
  struct Directive {
    std::string flags;
    std::optional<int> width;
    std::optional<int> precision;
    wchar_t conversion = 0;
  };

  // Far beyond any text of a drawing, and small enough not to exhaust memory.
  static constexpr int kLargestField = 4096;

  // Leaves what is no directive as it stands.
  void directive() {
    // The percent sign has been passed already, so one step back lets an unknown directive be
    // copied whole.
    const std::size_t start = at_ - 1;
    Directive d;
    while (at_ < format_.size() && std::wstring_view(L"-+ #0").find(format_[at_]) != std::wstring_view::npos)
      d.flags += static_cast<char>(format_[at_++]);
    d.width = number();
    // Only a width from an argument can be negative here. As in printf, -5 means a width of 5,
    // aligned to the left.
    if (d.width && *d.width < 0) {
      d.flags += '-';
      d.width = -*d.width;
    }
    if (at_ < format_.size() && format_[at_] == L'.') {
      ++at_;
      d.precision = number().value_or(0);
      // As in printf, a negative precision from an argument counts as none, while a point without
      // digits means 0.
      if (*d.precision < 0) d.precision.reset();
    }
    skipLength();
    if (at_ < format_.size()) d.conversion = format_[at_++];
    // A format that ends too early leaves the conversion at 0, which isn't in the list either, so
    // its beginning is copied as text.
    if (std::wstring_view(L"diuxXofFeEgGcCsS").find(d.conversion) == std::wstring_view::npos) {
      result_ += format_.substr(start, at_ - start);
      return;
    }
    if (const FormatArgument* argument = take()) print(d, *argument);
  }

  // None when there are no digits, which differs from 0. An asterisk uses up an argument even if
  // that isn't an integer, so the later ones keep their order.
  std::optional<int> number() {
    if (at_ < format_.size() && format_[at_] == L'*') {
      ++at_;
      const FormatArgument* argument = take();
      if (!argument || !argument->integer()) return std::nullopt;
      const auto value = static_cast<int>(argument->integer()->bits);
      return std::max(-kLargestField, std::min(value, kLargestField));
    }
    std::optional<int> value;
    // Limits the value after each digit, so that it can't overflow: 99999 reaches 999, then 4096,
    // and stays there.
    for (; at_ < format_.size() && isDigit(format_[at_]); ++at_)
      value = std::min(kLargestField, value.value_or(0) * 10 + static_cast<int>(format_[at_] - L'0'));
    return value;
  }

  // Lengths such as the "I64" in "%I64d" say nothing that the argument doesn't know, so they are
  // dropped and the number's own length is put in later.
  void skipLength() {
    if (format_.substr(at_, 3) == L"I64" || format_.substr(at_, 3) == L"I32") at_ += 3;
    while (at_ < format_.size() &&
           std::wstring_view(L"hlwLzjt").find(format_[at_]) != std::wstring_view::npos)
      ++at_;
  }

  const FormatArgument* take() { return next_ == end_ ? nullptr : next_++; }

  void print(const Directive& d, const FormatArgument& argument) {
    switch (d.conversion) {
      case L'd':
      case L'i':
        if (argument.integer()) integer(d, *argument.integer(), "ll", 'd');
        return;
      case L'u':
      case L'x':
      case L'X':
      case L'o':
        if (argument.integer()) integer(d, *argument.integer(), "ll", static_cast<char>(d.conversion));
        return;
      case L'f':
      case L'F':
      case L'e':
      case L'E':
      case L'g':
      case L'G':
        if (argument.real()) number(d, "", static_cast<char>(d.conversion), *argument.real());
        return;
      case L'c':
      case L'C':
        if (argument.integer()) {
          const auto c = static_cast<wchar_t>(argument.integer()->bits);
          text(d, std::wstring_view(&c, 1));
        }
        return;
      case L's':
        if (argument.wide()) text(d, *argument.wide());
        return;
      case L'S':
        if (argument.narrow()) text(d, fromUtf8(*argument.narrow()));
        return;
      default:
        return;
    }
  }

  void integer(const Directive& d, FormatArgument::Integer value, const char* length, char conversion) {
    // Unsigned forms show just the bytes that the argument had: with a width of 4, bits that are
    // all set print as ffffffff under "x". Eight bytes are left out because a shift by 64 is
    // undefined.
    if (conversion != 'd' && value.width < 8) value.bits &= (1ULL << (value.width * 8)) - 1;
    if (conversion == 'd')
      number(d, length, conversion, static_cast<long long>(value.bits));
    else
      number(d, length, conversion, value.bits);
  }

  template <typename T>
  void number(const Directive& d, const char* length, char conversion, T value) {
    std::string format = "%" + d.flags;
    if (d.width) format += std::to_string(*d.width);
    if (d.precision) format += "." + std::to_string(*d.precision);
    format += length;
    format += conversion;
    // The first call only measures. The second needs room for the closing 0 as well, which is then
    // taken off.
    const int size = std::snprintf(nullptr, 0, format.c_str(), value);
    if (size <= 0) return;
    std::string printed(static_cast<std::size_t>(size) + 1, '\0');
    std::snprintf(printed.data(), printed.size(), format.c_str(), value);
    printed.pop_back();
    result_.append(printed.begin(), printed.end());
  }

  // The precision cuts before the width pads, so "%-5.2s" makes "ab" and three blanks of "abc".
  // Padding is blanks even with a 0 flag.
  void text(const Directive& d, std::wstring_view value) {
    if (d.precision) value = value.substr(0, static_cast<std::size_t>(*d.precision));
    const auto width = static_cast<std::size_t>(d.width.value_or(0));
    const std::wstring padding(width > value.size() ? width - value.size() : 0, L' ');
    const bool left = d.flags.find('-') != std::string::npos;
    if (!left) result_ += padding;
    result_ += value;
    if (left) result_ += padding;
  }

  std::wstring_view format_;
  std::size_t at_ = 0;
  const FormatArgument* next_;
  const FormatArgument* end_;
  std::wstring result_;
};

}  // namespace

std::wstring formatArguments(std::wstring_view format, std::initializer_list<FormatArgument> arguments) {
  return Formatter(format, arguments).run();
}

}  // namespace text
