/*
 * Wraps a std::wstring that converts by itself to and from plain wide pointers, with null taken as
 * empty text when constructing, formatting and comparing.
 */
#pragma once

#include <string>
#include <string_view>

#include "strings/format.h"

// The class library's wide string.
class CString {
 public:
  CString() = default;
  CString(const wchar_t* text) : text_(text ? text : L"") {}
  CString(std::wstring_view text) : text_(text) {}

  // Points into text_, so it is good only until the string changes or goes.
  operator const wchar_t*() const { return text_.c_str(); }
  int GetLength() const { return static_cast<int>(text_.size()); }
  bool IsEmpty() const { return text_.empty(); }

  template <typename... Args>
  void Format(const wchar_t* form, const Args&... arguments) {
    text_ = text::format(form ? form : L"", arguments...);
  }

  friend bool operator==(const CString&, const CString&) = default;
  friend bool operator==(const CString& a, const wchar_t* b) { return a.text_ == (b ? b : L""); }

 private:
  std::wstring text_;
};
