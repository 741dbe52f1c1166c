#pragma once

#include <string>
#include <string_view>

#include "strings/characters.h"
#include "strings/format.h"

// The host's wide string.
class KxString {
 public:
  KxString() = default;
  KxString(const wchar_t* text) : text_(text ? text : L"") {}
  KxString(std::wstring_view text) : text_(text) {}
  KxString(const std::wstring& text) : text_(text) {}

  const wchar_t* kszPtr() const { return text_.c_str(); }
  operator const wchar_t*() const { return text_.c_str(); }
  std::wstring_view view() const { return text_; }

  int length() const { return static_cast<int>(text_.size()); }
  bool isEmpty() const { return text_.empty(); }
  void setEmpty() { text_.clear(); }

  int compare(std::wstring_view other) const { return text_.compare(other); }
  int compareNoCase(std::wstring_view other) const { return text::compareNoCase(text_, other); }
  int find(std::wstring_view part) const { return static_cast<int>(static_cast<long>(text_.find(part))); }

  KxString& makeUpper() {
    text_ = text::upper(text_);
    return *this;
  }

  template <typename... Args>
  KxString& format(const wchar_t* form, const Args&... arguments) {
    text_ = text::format(form ? form : L"", arguments...);
    return *this;
  }

  KxString& operator+=(std::wstring_view more) {
    text_ += more;
    return *this;
  }
  friend bool operator==(const KxString&, const KxString&) = default;
  friend bool operator==(const KxString& a, const wchar_t* b) { return a.text_ == (b ? b : L""); }

 private:
  std::wstring text_;
};

inline KxString operator+(KxString a, std::wstring_view b) { return a += b; }

// Texts that the host hands over belong to the caller, who gives them back with kxutDelBuffer.
wchar_t* kxutNewString(const wchar_t* text);
void kxutDelBuffer(wchar_t*& text);
