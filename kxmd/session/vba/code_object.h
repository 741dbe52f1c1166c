#pragma once

#include <type_traits>
#include <utility>

#include "kxcore/vba.h"

// A reference to an object of a project's code, released at its end.
template <typename Interface>
class CodeObject {
 public:
  CodeObject() = default;
  explicit CodeObject(Interface* object) : object_(object) {}
  CodeObject(CodeObject&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
  CodeObject& operator=(CodeObject&& other) noexcept {
    std::swap(object_, other.object_);
    return *this;
  }
  ~CodeObject() {
    if (object_) object_->Release();
  }

  explicit operator bool() const { return object_ != nullptr; }
  Interface* operator->() const { return object_; }
  Interface& operator*() const { return *object_; }

 private:
  Interface* object_ = nullptr;
};

// What a getter gives; none when it fails.
template <typename Result, typename Object, typename Owner>
CodeObject<Result> fetch(Object& object, HRESULT (Owner::*getter)(Result**)) {
  Result* result = nullptr;
  const HRESULT status = (object.*getter)(&result);
  CodeObject<Result> fetched(result);
  return SUCCEEDED(status) ? std::move(fetched) : CodeObject<Result>();
}
template <typename Result, typename Object, typename Owner, typename Which>
CodeObject<Result> fetch(Object& object, HRESULT (Owner::*getter)(Which, Result**),
                         const std::type_identity_t<Which>& which) {
  Result* result = nullptr;
  const HRESULT status = (object.*getter)(which, &result);
  CodeObject<Result> fetched(result);
  return SUCCEEDED(status) ? std::move(fetched) : CodeObject<Result>();
}

// A text for one call.
class BorrowedText {
 public:
  explicit BorrowedText(const wchar_t* text) : text_(SysAllocString(text)) {}
  ~BorrowedText() { SysFreeString(text_); }
  BorrowedText(const BorrowedText&) = delete;
  BorrowedText& operator=(const BorrowedText&) = delete;

  operator BSTR() const { return text_; }
  // As the name of an item.
  VARIANT asItem() const { return {.vt = VT_BSTR, .lVal = 0, .bstrVal = text_}; }

 private:
  BSTR text_;
};

inline VARIANT itemNumber(LONG number) { return {.vt = VT_I4, .lVal = number, .bstrVal = nullptr}; }

// Empty when the getter fails.
template <typename Object>
KxString ownText(Object& object, HRESULT (Object::*getter)(BSTR*)) {
  BSTR text = nullptr;
  const HRESULT status = (object.*getter)(&text);
  const KxString own = SUCCEEDED(status) ? text : L"";
  SysFreeString(text);
  return own;
}
