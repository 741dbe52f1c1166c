#pragma once

#include <concepts>
#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>

namespace text {

// One argument of a format, with what it really is: a format that asks for something else prints nothing.
class FormatArgument {
 public:
  struct Integer {
    unsigned long long bits;
    int width;  // in bytes
    bool isSigned;
  };

  template <std::integral T>
  FormatArgument(T value)
      : value_(Integer{static_cast<unsigned long long>(value), static_cast<int>(sizeof(T)),
                       std::signed_integral<T>}) {}
  FormatArgument(double value) : value_(value) {}
  FormatArgument(const wchar_t* value) : value_(value ? std::wstring_view(value) : std::wstring_view()) {}
  FormatArgument(const char* value) : value_(value ? std::string_view(value) : std::string_view()) {}
  FormatArgument(const std::wstring& value) : value_(std::wstring_view(value)) {}
  FormatArgument(std::wstring_view value) : value_(value) {}
  template <typename T>
  requires(std::is_class_v<T>&& std::convertible_to<const T&, const wchar_t*>) FormatArgument(const T& value)
      : FormatArgument(static_cast<const wchar_t*>(value)) {}

  const Integer* integer() const { return std::get_if<Integer>(&value_); }
  const double* real() const { return std::get_if<double>(&value_); }
  const std::wstring_view* wide() const { return std::get_if<std::wstring_view>(&value_); }
  const std::string_view* narrow() const { return std::get_if<std::string_view>(&value_); }

 private:
  std::variant<Integer, double, std::wstring_view, std::string_view> value_;
};

std::wstring formatArguments(std::wstring_view format, std::initializer_list<FormatArgument> arguments);

// %s takes wide text and %S narrow text, whatever the length prefix.
template <typename... Args>
std::wstring format(std::wstring_view format, const Args&... arguments) {
  return formatArguments(format, {FormatArgument(arguments)...});
}

}  // namespace text
