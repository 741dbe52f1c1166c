/*
 * Converts between the VARIANTs of an IDispatch call and the ProgramValue that members work with.
 * Kinds of VARIANT that valueOf has no case for become an empty value, not an error.
 */
#include "platform/spreadsheets/program_object.h"

namespace {

ProgramValue valueOf(const VARIANT& given) {
  switch (given.vt) {
    case VT_BOOL:
      return given.boolVal != VARIANT_FALSE;
    case VT_I2:
    case VT_I4:
      return static_cast<int>(given.lVal);
    case VT_R8:
      return given.dblVal;
    case VT_BSTR:
      return std::wstring(given.bstrVal ? given.bstrVal : L"");
    default:
      return {};
  }
}

}  // namespace

ProgramArguments argumentsOf(const DISPPARAMS* given) {
  ProgramArguments arguments;
  // DISPPARAMS holds the last argument first, so walking down from cArgs puts the first one at
  // index 0.
  for (UINT i = given ? given->cArgs : 0; i > 0; --i) arguments.push_back(valueOf(given->rgvarg[i - 1]));
  return arguments;
}

void putResult(const ProgramValue& value, VARIANT* result) {
  auto* const* object = std::get_if<IDispatch*>(&value);
  if (!result) {
    // An object in the value carries a reference that belongs to the caller; where nobody takes
    // the result, it has to be released here.
    if (object) (*object)->Release();
    return;
  }
  *result = {};
  if (object) {
    result->vt = VT_DISPATCH;
    result->punkVal = *object;
  } else if (const auto* truth = std::get_if<bool>(&value)) {
    result->vt = VT_BOOL;
    result->boolVal = *truth ? VARIANT_TRUE : VARIANT_FALSE;
  } else if (const auto* number = std::get_if<int>(&value)) {
    result->vt = VT_I4;
    result->lVal = *number;
  } else if (const auto* real = std::get_if<double>(&value)) {
    result->vt = VT_R8;
    result->dblVal = *real;
  } else if (const auto* text = std::get_if<std::wstring>(&value)) {
    result->vt = VT_BSTR;
    result->bstrVal = SysAllocString(text->c_str());
  }
}
