#pragma once

#include "kxbase/array.h"
#include "kxbase/status.h"
#include "kxbase/string.h"
#include "win/dispatch.h"

class KxDbObject;

// The objects of a drawing as other programs have them, with their properties by name.

// Beside IDispatch and IPerPropertyBrowsing, they offer these.

// A property of several parts, such as a point, has a name for each.
class IKxPropertyElements : public IUnknown {
 public:
  virtual HRESULT GetElementStrings(DISPID property, KxArray<KxString>& names, KxArray<DWORD>& cookies) = 0;

 protected:
  ~IKxPropertyElements() = default;
};
constexpr IID IID_IKxPropertyElements{
    0x4BD84EC4, 0x00CA, 0x4F3C, {0xB0, 0xF5, 0xD2, 0x06, 0xC0, 0x2A, 0xB9, 0x36}};

// How users see a property, and whether they do.
class IKxPropertyDisplay : public IUnknown {
 public:
  virtual HRESULT GetDisplayName(DISPID property, BSTR* name) = 0;
  virtual HRESULT IsShown(DISPID property, bool* isShown) = 0;

 protected:
  ~IKxPropertyDisplay() = default;
};
constexpr IID IID_IKxPropertyDisplay{
    0xBD2ECD8E, 0x0233, 0x44FF, {0xA4, 0x10, 0x1B, 0x8A, 0xD6, 0x5D, 0x3E, 0x57}};

// Offered by a value that is an object and reads as a text, such as a colour.
constexpr IID IID_IKxTextValue{0x89560CD6, 0xF641, 0x4D1B, {0xA6, 0x2D, 0x9C, 0x97, 0x9D, 0x9B, 0x07, 0xBF}};

// Of the application; null, for it has none.
IDispatch* KstxGetIDispatch(bool addRef);

// The object may be closed then.
HRESULT KxAxGetIUnknownOfObject2(IUnknown** unknown, KxDbObject* object, IDispatch* application, bool flagA,
                                 bool flagB);

// Of a class instead of an object, whose properties have no values.
HRESULT KxAxGetIUnknownOfClassId(const GUID& id, IUnknown** unknown);

// The same names by the class of the objects. Both answer false when there is none.
bool KxOpmGetDisplayName(const wchar_t* className, DISPID property, KxString& name);
bool KxOpmGetElementString(const wchar_t* className, DISPID property, KxArray<KxString>& names);
