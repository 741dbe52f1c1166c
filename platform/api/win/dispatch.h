#pragma once

#include <string>
#include <vector>

#include "win/automation.h"
#include "win/guid.h"

// Objects that one program offers to another. Whoever is given one releases it.

constexpr HRESULT E_NOINTERFACE = static_cast<HRESULT>(0x80004002);
constexpr HRESULT E_POINTER = static_cast<HRESULT>(0x80004003);
constexpr HRESULT DISP_E_MEMBERNOTFOUND = static_cast<HRESULT>(0x80020003);
constexpr HRESULT DISP_E_PARAMNOTFOUND = static_cast<HRESULT>(0x80020004);
constexpr HRESULT DISP_E_UNKNOWNNAME = static_cast<HRESULT>(0x80020006);
constexpr HRESULT CO_E_CLASSSTRING = static_cast<HRESULT>(0x800401F3);
constexpr HRESULT REGDB_E_CLASSNOTREG = static_cast<HRESULT>(0x80040154);
constexpr HRESULT RPC_E_CHANGED_MODE = static_cast<HRESULT>(0x80010106);

using IID = GUID;
using DISPID = LONG;

inline bool IsEqualGUID(const GUID& a, const GUID& b) { return a == b; }

class IUnknown {
 public:
  // Another interface of the same object.
  virtual HRESULT QueryInterface(const IID& id, void** object) = 0;
  virtual unsigned long AddRef() = 0;
  virtual unsigned long Release() = 0;

 protected:
  ~IUnknown() = default;
};

// What can be done with a member, of which a property may have several.
constexpr int INVOKE_FUNC = 1;
constexpr int INVOKE_PROPERTYGET = 2;
constexpr int INVOKE_PROPERTYPUT = 4;
constexpr WORD FUNCFLAG_FHIDDEN = 0x40;
constexpr WORD FUNCFLAG_FNONBROWSABLE = 0x400;
constexpr DWORD LOCALE_SYSTEM_DEFAULT = 0x800;

struct FUNCDESC {
  DISPID memid = 0;
  int invkind = 0;
  WORD wFuncFlags = 0;
};
struct TYPEATTR {
  WORD cFuncs = 0;
};

class ITypeInfo : public IUnknown {
 public:
  virtual HRESULT GetTypeAttr(TYPEATTR* attributes) = 0;
  virtual HRESULT GetFuncDesc(UINT index, FUNCDESC* description) = 0;
  virtual HRESULT GetDocumentation(DISPID member, BSTR* name) = 0;

 protected:
  ~ITypeInfo() = default;
};

// What a member is given, the last argument first.
struct DISPPARAMS {
  const VARIANT* rgvarg = nullptr;
  UINT cArgs = 0;
};

class IDispatch : public IUnknown {
 public:
  virtual HRESULT GetTypeInfo(UINT index, DWORD locale, ITypeInfo** information) = 0;
  virtual HRESULT GetIDsOfNames(LPCWSTR name, DWORD locale, DISPID* member) = 0;
  // There may be neither arguments nor a result.
  virtual HRESULT Invoke(DISPID member, DWORD locale, WORD kind, const DISPPARAMS* arguments,
                         VARIANT* result) = 0;

 protected:
  ~IDispatch() = default;
};

class IPerPropertyBrowsing : public IUnknown {
 public:
  // The texts that a property has for its values, and the cookies by which it knows them.
  virtual HRESULT GetPredefinedStrings(DISPID member, std::vector<std::wstring>& strings,
                                       std::vector<DWORD>& cookies) = 0;

 protected:
  ~IPerPropertyBrowsing() = default;
};

constexpr IID IID_IUnknown{0, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};
constexpr IID IID_IDispatch{0x20400, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};
constexpr IID IID_IPerPropertyBrowsing{
    0x376BD3AA, 0x3845, 0x101B, {0x84, 0xED, 0x08, 0x00, 0x2B, 0x2E, 0xC7, 0x13}};

// A thread says how it wants to be called before it uses such objects, and ends that as often. Another way
// than the one it has is refused.
constexpr DWORD COINIT_MULTITHREADED = 0;
constexpr DWORD COINIT_APARTMENTTHREADED = 2;
HRESULT CoInitializeEx(void* reserved, DWORD way);
void CoUninitialize();

// Starts another program, which is registered under a name, and gives its object.
HRESULT CLSIDFromProgID(LPCWSTR name, GUID* id);
constexpr DWORD CLSCTX_LOCAL_SERVER = 4;
HRESULT CoCreateInstance(const GUID& program, IUnknown* outer, DWORD context, const IID& id, void** object);
