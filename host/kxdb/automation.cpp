/*
 * Shows the properties of drawing objects through COM, for reading only. The list of properties of
 * a class is the base of it all: a member's number is its place in that list plus one, and names,
 * types and choices are found by it. An AutomationObject keeps the object's id and no pointer, so
 * that each call looks for the live object anew. It is made for an object, or for a class alone by
 * its GUID. The KxOpm functions answer by class name and number without any COM object.
 */
#include "kxdb/automation.h"

#include "host/kxdb/drawings.h"
#include "host/kxdb/properties/property.h"
#include "kxbase/rx_class.h"
#include "platform/ole/counted.h"

namespace {

// Holds no data: all it has to offer is that it answers a query for IKxTextValue.
class TextValue final : public Counted<IUnknown> {
 public:
  HRESULT QueryInterface(const IID& id, void** object) override {
    return IsEqualGUID(id, IID_IUnknown) || IsEqualGUID(id, IID_IKxTextValue)
               ? giveInterface<IUnknown>(*this, object)
               : E_NOINTERFACE;
  }
};

using Properties = std::vector<const ObjectProperty*>;

// Members count from 1; null for another number.
const ObjectProperty* propertyAt(const Properties& properties, DISPID member) {
  // With three properties, members 1 to 3 give places 0 to 2, while 0 and 4 give null. The test
  // against 1 comes first, as a negative number would turn into a huge one in the cast.
  return member < 1 || static_cast<std::size_t>(member) > properties.size()
             ? nullptr
             : properties[static_cast<std::size_t>(member - 1)];
}

// Describes each property as one function that gets it. Index 0 has the memid 1, which
// GetDocumentation turns back into the name of the first property. It has its own copy of the list
// and so may outlive the object that made it.
class TypeInfo final : public Counted<ITypeInfo> {
 public:
  explicit TypeInfo(Properties properties) : properties_(std::move(properties)) {}

  HRESULT QueryInterface(const IID& id, void** object) override {
    return IsEqualGUID(id, IID_IUnknown) ? giveInterface<ITypeInfo>(*this, object) : E_NOINTERFACE;
  }
  HRESULT GetTypeAttr(TYPEATTR* attributes) override {
    attributes->cFuncs = static_cast<WORD>(properties_.size());
    return S_OK;
  }
  HRESULT GetFuncDesc(UINT index, FUNCDESC* description) override {
    if (index >= properties_.size()) return E_FAIL;
    *description = {.memid = static_cast<DISPID>(index + 1), .invkind = INVOKE_PROPERTYGET, .wFuncFlags = 0};
    return S_OK;
  }
  // The caller has to free the name, as with any BSTR that is handed out.
  HRESULT GetDocumentation(DISPID member, BSTR* name) override {
    const ObjectProperty* property = propertyAt(properties_, member);
    if (!property) return DISP_E_MEMBERNOTFOUND;
    *name = SysAllocString(property->name);
    return S_OK;
  }

 private:
  const Properties properties_;
};

// A colour is told by the type of the property, whatever its value holds, and so has to be tested
// first. The others go by the type of the value. A value of none of these types leaves the result
// as it came in.
void put(const ObjectProperty& property, const KxValue& value, VARIANT& result) {
  if (property.type == ObjectProperty::kColor) {
    result.vt = VT_UNKNOWN;
    result.punkVal = new TextValue;
  } else if (const auto* text = value.get<KxString>()) {
    result.vt = VT_BSTR;
    result.bstrVal = SysAllocString(text->kszPtr());
  } else if (const auto* real = value.get<double>()) {
    result.vt = VT_R8;
    result.dblVal = *real;
  } else if (const auto* point = value.get<KxGePoint3d>()) {
    result.vt = VT_ARRAY | VT_R8;
    result.parray = new SAFEARRAY{{point->x, point->y, point->z}};
  } else if (const auto* number = value.get<int>()) {
    const bool isSwitch = property.type == ObjectProperty::kSwitch;
    result.vt = isSwitch ? VT_BOOL : VT_I4;
    result.boolVal = isSwitch && *number ? VARIANT_TRUE : VARIANT_FALSE;
    result.lVal = *number;
  }
}

// Of a class alone when there is no object.
class AutomationObject final
    : public Counted<IDispatch, IPerPropertyBrowsing, IKxPropertyElements, IKxPropertyDisplay> {
 public:
  // The class settles the list once, so that the members keep their numbers as long as this lives.
  AutomationObject(const KxRxClass* objectClass, KxDbObjectId id)
      : properties_(propertiesOf(objectClass)), id_(id) {}

  // Several bases mean several IUnknown parts. COM wants the same pointer for each query for
  // IUnknown, hence the one within IDispatch answers for both ids.
  HRESULT QueryInterface(const IID& id, void** object) override {
    if (IsEqualGUID(id, IID_IUnknown) || IsEqualGUID(id, IID_IDispatch))
      return giveInterface<IDispatch>(*this, object);
    if (IsEqualGUID(id, IID_IPerPropertyBrowsing)) return giveInterface<IPerPropertyBrowsing>(*this, object);
    if (IsEqualGUID(id, IID_IKxPropertyElements)) return giveInterface<IKxPropertyElements>(*this, object);
    if (IsEqualGUID(id, IID_IKxPropertyDisplay)) return giveInterface<IKxPropertyDisplay>(*this, object);
    return E_NOINTERFACE;
  }

  HRESULT GetTypeInfo(UINT index, DWORD, ITypeInfo** information) override {
    if (index != 0) return E_FAIL;
    *information = new TypeInfo(properties_);
    return S_OK;
  }
  HRESULT GetIDsOfNames(LPCWSTR name, DWORD, DISPID* member) override {
    // The name may differ in case. The number is the one that TypeInfo gives as memid, and that
    // Invoke takes.
    for (std::size_t i = 0; i < properties_.size(); ++i)
      if (text::equalNoCase(properties_[i]->name, name)) {
        *member = static_cast<DISPID>(i + 1);
        return S_OK;
      }
    return DISP_E_UNKNOWNNAME;
  }
  HRESULT Invoke(DISPID member, DWORD, WORD kind, const DISPPARAMS*, VARIANT* result) override {
    const ObjectProperty* property = find(member);
    const auto* object = liveObject<KxDbObject>(id_);
    // An unknown member, or a call that isn't for getting a property, is refused whether or not
    // there is an object. E_FAIL is left for an object that is gone, and for a class alone.
    if (!property || kind != INVOKE_PROPERTYGET) return DISP_E_MEMBERNOTFOUND;
    if (!object) return E_FAIL;
    put(*property, property->get(*object), *result);
    return S_OK;
  }
  HRESULT GetPredefinedStrings(DISPID member, std::vector<std::wstring>& strings,
                               std::vector<DWORD>& cookies) override {
    const ObjectProperty* property = find(member);
    if (!property || property->type != ObjectProperty::kChoice) return E_FAIL;
    strings.assign(property->choices.begin(), property->choices.end());
    cookies.clear();
    // The cookie is the place of the choice, so that the third one has 2.
    for (std::size_t i = 0; i < strings.size(); ++i) cookies.push_back(static_cast<DWORD>(i));
    return S_OK;
  }
  HRESULT GetElementStrings(DISPID member, KxArray<KxString>& names, KxArray<DWORD>& cookies) override {
    const ObjectProperty* property = find(member);
    if (!property || property->type != ObjectProperty::kPoint) return E_FAIL;
    names.removeAll();
    cookies.removeAll();
    // The index that append returns serves as the cookie: three names get 0, 1 and 2.
    for (const std::wstring& name : property->elementNames())
      cookies.append(static_cast<DWORD>(names.append(name)));
    return S_OK;
  }
  // That of the object's kind is the kind itself. A point has names only for its parts.
  HRESULT GetDisplayName(DISPID member, BSTR* name) override {
    const ObjectProperty* property = find(member);
    if (!property || property->type == ObjectProperty::kPoint) return E_FAIL;
    const auto* object = liveObject<KxDbObject>(id_);
    // For a class alone there is no object to ask, so that ObjectName gets its display name like
    // the other properties.
    const bool isKind = std::wstring_view(property->name) == L"ObjectName" && object;
    *name = SysAllocString(isKind ? property->get(*object).format().kszPtr() : property->displayName);
    return S_OK;
  }
  HRESULT IsShown(DISPID member, bool* isShown) override {
    *isShown = find(member) != nullptr;
    return S_OK;
  }

 private:
  const ObjectProperty* find(DISPID member) const { return propertyAt(properties_, member); }

  const Properties properties_;
  const KxDbObjectId id_;
};

HRESULT make(const KxRxClass* objectClass, KxDbObjectId id, IUnknown** unknown) {
  *unknown = static_cast<IDispatch*>(new AutomationObject(objectClass, id));
  return S_OK;
}

// Hashes the class name in the way of FNV-1a, but by whole characters, so that a class has the
// same id in each run without being registered. The low 32 bits fill the first field, the upper 32
// the next two, and each of the last eight bytes is the top byte after one more multiplication. A
// change to the name or to the steps here changes the id.
GUID idOf(const KxRxClass& record) {
  constexpr std::uint64_t kPrime = 1099511628211ULL;
  std::uint64_t hash = 14695981039346656037ULL;
  for (const wchar_t* c = record.name(); *c; ++c) hash = (hash ^ static_cast<std::uint64_t>(*c)) * kPrime;
  GUID id{static_cast<DWORD>(hash), static_cast<WORD>(hash >> 32), static_cast<WORD>(hash >> 48), {}};
  for (BYTE& byte : id.Data4) {
    hash *= kPrime;
    byte = static_cast<BYTE>(hash >> 56);
  }
  return id;
}

const ObjectProperty* propertyOf(const wchar_t* className, DISPID number) {
  return propertyAt(propertiesOf(kxrxFindKxRxClass(className)), number);
}

}  // namespace

IDispatch* KstxGetIDispatch(bool) { return nullptr; }

// Only the class and the id are taken from the object, not the pointer.
HRESULT KxAxGetIUnknownOfObject2(IUnknown** unknown, KxDbObject* object, IDispatch*, bool, bool) {
  return unknown && object ? make(object->isA(), object->objectId(), unknown) : E_POINTER;
}

Kstx::ErrorStatus KxDbObject::getClassID(GUID* id) const {
  if (!id) return Kstx::eNullPtr;
  *id = idOf(*isA());
  return Kstx::eOk;
}

HRESULT KxAxGetIUnknownOfClassId(const GUID& id, IUnknown** unknown) {
  // The hash can't be turned back into a name, so the id of each class derived from KxDbObject is
  // worked out until one matches.
  for (const KxRxClass* record : kxrxClassDictionary())
    if (record->isDerivedFrom(KxDbObject::desc()) && IsEqualGUID(idOf(*record), id))
      return make(record, {}, unknown);
  return E_FAIL;
}

// A point is refused here, as its names are those of its parts, which KxOpmGetElementString gives.
// That one refuses everything else, so that at most one of the two answers for a property.
bool KxOpmGetDisplayName(const wchar_t* className, DISPID number, KxString& name) {
  const ObjectProperty* property = propertyOf(className, number);
  if (!property || property->type == ObjectProperty::kPoint) return false;
  name = property->displayName;
  return true;
}

bool KxOpmGetElementString(const wchar_t* className, DISPID number, KxArray<KxString>& names) {
  const ObjectProperty* property = propertyOf(className, number);
  if (!property || property->type != ObjectProperty::kPoint) return false;
  names.removeAll();
  for (const std::wstring& name : property->elementNames()) names.append(name);
  return true;
}
