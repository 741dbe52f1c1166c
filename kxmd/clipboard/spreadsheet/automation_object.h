#pragma once

#include <array>
#include <optional>

#include "kxbase/string.h"
#include "win/dispatch.h"

// A call to another program that failed.
struct AutomationError {};

// What other programs are given and give back. What isn't there counts as 0, as false or as an empty text.
class AutomationValue {
 public:
  AutomationValue() = default;
  AutomationValue(bool value) {
    held_.vt = VT_BOOL;
    held_.boolVal = value ? VARIANT_TRUE : VARIANT_FALSE;
  }
  AutomationValue(int value, WORD type = VT_I4) {
    held_.vt = type;
    held_.lVal = value;
  }
  AutomationValue(double value) {
    held_.vt = VT_R8;
    held_.dblVal = value;
  }
  AutomationValue(const KxString& value) {
    held_.vt = VT_BSTR;
    held_.bstrVal = SysAllocString(value);
  }
  // An argument that is left out.
  static AutomationValue missing() { return {static_cast<int>(DISP_E_PARAMNOTFOUND), VT_ERROR}; }

  AutomationValue(AutomationValue&& other) noexcept : held_(std::exchange(other.held_, {})) {}
  AutomationValue& operator=(AutomationValue&&) = delete;
  ~AutomationValue() { VariantClear(&held_); }

  double number() const;
  int integer() const;
  bool isTrue() const { return number() != 0; }
  KxString text() const { return held_.vt == VT_BSTR ? KxString(held_.bstrVal) : KxString(); }

  const VARIANT& held() const { return held_; }
  VARIANT* receive() { return &held_; }

 private:
  VARIANT held_;
};

// An object of another program, whose members are known by their numbers. Every call throws an
// AutomationError when it fails.
class AutomationObject {
 public:
  AutomationObject() = default;
  explicit AutomationObject(const AutomationValue& value);
  // Starts the program; none when it can't be had.
  static AutomationObject start(const wchar_t* program);

  AutomationObject(AutomationObject&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
  AutomationObject& operator=(AutomationObject&& other) noexcept {
    std::swap(object_, other.object_);
    return *this;
  }
  ~AutomationObject() {
    if (object_) object_->Release();
  }

  explicit operator bool() const { return object_ != nullptr; }

  template <typename... Arguments>
  AutomationValue get(DISPID member, Arguments&&... arguments) const {
    return invoke(member, INVOKE_PROPERTYGET, std::forward<Arguments>(arguments)...);
  }
  template <typename... Arguments>
  AutomationObject object(DISPID member, Arguments&&... arguments) const {
    return AutomationObject(get(member, std::forward<Arguments>(arguments)...));
  }
  template <typename... Arguments>
  AutomationValue call(DISPID member, Arguments&&... arguments) const {
    return invoke(member, INVOKE_FUNC, std::forward<Arguments>(arguments)...);
  }
  template <typename Value>
  void put(DISPID member, Value&& value) const {
    invoke(member, INVOKE_PROPERTYPUT, std::forward<Value>(value));
  }

  // Members that have no number of their own; none when there is no such member.
  std::optional<DISPID> find(const wchar_t* name) const;
  // Nothing happens when there is no such member.
  void putByName(const wchar_t* name, int value) const;

 private:
  template <typename... Arguments>
  AutomationValue invoke(DISPID member, WORD kind, Arguments&&... arguments) const {
    const std::array<AutomationValue, sizeof...(Arguments)> given{
        AutomationValue(std::forward<Arguments>(arguments))...};
    // The last comes first.
    std::array<VARIANT, sizeof...(Arguments)> reversed;
    for (std::size_t i = 0; i < given.size(); ++i) reversed[given.size() - 1 - i] = given[i].held();
    return invokeWith(member, kind, {reversed.data(), static_cast<UINT>(reversed.size())});
  }
  AutomationValue invokeWith(DISPID member, WORD kind, const DISPPARAMS& arguments) const;

  IDispatch* object_ = nullptr;
};
