/*
 * Carries calls to other programs through IDispatch and turns their results into plain numbers. A
 * failed call throws, while a program that can't be started gives an empty object and a member
 * that doesn't exist gives no number, so callers can test for both.
 */
#include "clipboard/spreadsheet/automation_object.h"

#include <cmath>
#include <limits>

double AutomationValue::number() const {
  switch (held_.vt) {
    case VT_BOOL:
      // VARIANT_TRUE is -1, so the comparison is what makes true count as 1.
      return held_.boolVal != VARIANT_FALSE;
    case VT_I2:
    case VT_I4:
      return held_.lVal;
    case VT_R8:
      return std::isfinite(held_.dblVal) ? held_.dblVal : 0;
    default:
      return 0;
  }
}

int AutomationValue::integer() const {
  constexpr double kLeast = std::numeric_limits<int>::min(), kMost = std::numeric_limits<int>::max();
  // Converting a double that doesn't fit an int is undefined, so it is clamped first: 3e9 gives
  // 2147483647. Fractions are cut off, so 2.9 gives 2.
  return static_cast<int>(std::clamp(number(), kLeast, kMost));
}

AutomationObject::AutomationObject(const AutomationValue& value) {
  const bool isObject = value.held().vt == VT_DISPATCH && value.held().punkVal;
  if (!isObject ||
      FAILED(value.held().punkVal->QueryInterface(IID_IDispatch, reinterpret_cast<void**>(&object_))))
    throw AutomationError();
}

AutomationObject AutomationObject::start(const wchar_t* program) {
  AutomationObject started;
  GUID id;
  if (SUCCEEDED(CLSIDFromProgID(program, &id)))
    CoCreateInstance(id, nullptr, CLSCTX_LOCAL_SERVER, IID_IDispatch,
                     reinterpret_cast<void**>(&started.object_));
  return started;
}

std::optional<DISPID> AutomationObject::find(const wchar_t* name) const {
  DISPID member = 0;
  // Without an object the status is a failure other than an unknown name, so this throws.
  const HRESULT status = object_ ? object_->GetIDsOfNames(name, LOCALE_SYSTEM_DEFAULT, &member) : E_POINTER;
  if (status == DISP_E_UNKNOWNNAME) return std::nullopt;
  if (FAILED(status)) throw AutomationError();
  return member;
}

void AutomationObject::putByName(const wchar_t* name, int value) const {
  if (const auto member = find(name)) put(*member, value);
}

AutomationValue AutomationObject::invokeWith(DISPID member, WORD kind, const DISPPARAMS& arguments) const {
  AutomationValue result;
  if (!object_ || FAILED(object_->Invoke(member, LOCALE_SYSTEM_DEFAULT, kind, &arguments, result.receive())))
    throw AutomationError();
  return result;
}
