#pragma once

#include <cstdint>
#include <vector>

#include "win/types.h"

using HRESULT = std::int32_t;
constexpr HRESULT S_OK = 0;
constexpr HRESULT E_FAIL = static_cast<HRESULT>(0x80004005);
constexpr HRESULT E_ACCESSDENIED = static_cast<HRESULT>(0x80070005);
constexpr bool SUCCEEDED(HRESULT status) { return status >= 0; }
constexpr bool FAILED(HRESULT status) { return status < 0; }

// A text that one program hands to another, which frees it.
using BSTR = wchar_t*;
BSTR SysAllocString(LPCWSTR text);
void SysFreeString(BSTR text);

constexpr WORD VT_EMPTY = 0;
constexpr WORD VT_I2 = 2;
constexpr WORD VT_I4 = 3;
constexpr WORD VT_R8 = 5;
constexpr WORD VT_BSTR = 8;
constexpr WORD VT_DISPATCH = 9;
constexpr WORD VT_ERROR = 10;  // also an argument that is left out
constexpr WORD VT_BOOL = 11;
constexpr WORD VT_UNKNOWN = 13;
constexpr WORD VT_UI2 = 18;
constexpr WORD VT_UI4 = 19;
constexpr WORD VT_ARRAY = 0x2000;  // with the type of the elements
constexpr std::int16_t VARIANT_TRUE = -1;
constexpr std::int16_t VARIANT_FALSE = 0;

class IUnknown;

// Of doubles, which are the only ones here.
struct SAFEARRAY {
  std::vector<double> elements;
};

struct VARIANT {
  WORD vt = VT_EMPTY;
  LONG lVal = 0;
  BSTR bstrVal = nullptr;
  std::int16_t boolVal = VARIANT_FALSE;
  double dblVal = 0;
  IUnknown* punkVal = nullptr;
  SAFEARRAY* parray = nullptr;
};
// Frees what it holds.
HRESULT VariantClear(VARIANT* value);
