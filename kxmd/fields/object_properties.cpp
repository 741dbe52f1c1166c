#include "fields/object_properties.h"

#include <algorithm>

#include "access/local_message.h"
#include "access/used_automation.h"
#include "kxdb/attribute.h"
#include "kxdb/block_reference.h"
#include "kxdb/block_tools.h"
#include "strings/one_of.h"

namespace {

// What the names of the parts have in common: "Center X" and "Center Y".
KxString nameOfWhole(const KxArray<KxString>& parts) {
  if (parts.length() < 2) return {};
  const std::wstring_view first = parts[0].view();
  const std::size_t blank = first.find(L' ', 1);
  if (blank == first.npos) return first;
  const bool isPartFirst = text::equalNoCase(first.substr(0, blank), L"X");
  return isPartFirst ? first.substr(blank + 1) : first.substr(0, blank);
}

// --- the properties of an object

class ObjectReader {
 public:
  ObjectReader(IUnknown* object, bool isPolyline3d)
      : object_(object),
        elements_(object, IID_IKxPropertyElements),
        display_(object, IID_IKxPropertyDisplay),
        choices_(object, IID_IPerPropertyBrowsing),
        isPolyline3d_(isPolyline3d) {}

  void read(FieldProperties& result, bool isArray) const {
    visitProperties(
        object_, HiddenProperties::Skip, [&](IDispatch& dispatch, DISPID id, const KxString& name) {
          if (!isShown(id) || text::isOneOf(name.view(), {L"Hyperlinks", L"AttachmentPoint"})) return;
          if (isArray && text::isOneOf(name.view(), {L"InsertionPoint"})) return;
          const KxString displayName = displayNameOf(id);
          if (text::isOneOf(name.view(), {L"ObjectName"})) {
            result.objectType = displayName;
            result.all.push_back({messageText(31826, L"对象名称"), name, kTextProperty, {}});
          } else if (const unsigned kind = displayName.isEmpty() ? kNoProperty : kindOf(dispatch, id, name)) {
            result.all.push_back({displayName, name, kind, {}});
          }
        });
  }

 private:
  bool isShown(DISPID id) const {
    bool isShown = true;
    if (display_) display_->IsShown(id, &isShown);
    return isShown;
  }

  KxString displayNameOf(DISPID id) const {
    KxArray<KxString> parts;
    KxArray<DWORD> cookies;
    KxString name;
    if (elements_ && SUCCEEDED(elements_->GetElementStrings(id, parts, cookies))) name = nameOfWhole(parts);
    BSTR text = nullptr;
    if (name.isEmpty() && display_ && SUCCEEDED(display_->GetDisplayName(id, &text))) name = taken(text);
    return name;
  }

  bool hasNamesForValues(DISPID id) const {
    std::vector<std::wstring> names;
    std::vector<DWORD> cookies;
    return choices_ && SUCCEEDED(choices_->GetPredefinedStrings(id, names, cookies)) &&
           names.size() == cookies.size();
  }

  unsigned kindOf(IDispatch& dispatch, DISPID id, const KxString& name) const {
    VARIANT value;
    if (FAILED(dispatch.Invoke(id, LOCALE_SYSTEM_DEFAULT, INVOKE_PROPERTYGET, nullptr, &value)))
      return kNoProperty;
    const unsigned kind = kindOfValue(value, id);
    VariantClear(&value);
    return propertyValueKind(name, kind, isPolyline3d_);
  }

  unsigned kindOfValue(const VARIANT& value, DISPID id) const {
    switch (value.vt) {
      case VT_ARRAY | VT_R8: {
        const std::size_t size = value.parray->elements.size();
        return size == 2 || size == 3 ? kPointProperty : kNoProperty;
      }
      case VT_I2:
      case VT_I4:
      case VT_UI2:
      case VT_UI4:
        return hasNamesForValues(id) ? kNameProperty : kIntegerProperty;
      case VT_R8:
        return kRealProperty;
      case VT_BSTR:
        return kTextProperty;
      case VT_BOOL:
        return kBooleanProperty;
      case VT_DISPATCH:
      case VT_UNKNOWN:
        return Used<IUnknown>(value.punkVal, IID_IKxTextValue) ? kTextProperty : kNoProperty;
      default:
        return kNoProperty;
    }
  }

  IUnknown* object_;
  const Used<IKxPropertyElements> elements_;
  const Used<IKxPropertyDisplay> display_;
  const Used<IPerPropertyBrowsing> choices_;
  const bool isPolyline3d_;
};

void addAttributes(const KxDbBlockReference& reference, FieldProperties& result) {
  for (const KxDbObjectId& id : reference.attributeIds())
    if (const KxDbObjectPointer<KxDbAttribute> attribute(id); attribute)
      result.all.push_back({attribute->tag(), L"TextString", kTextProperty, id});
}

unsigned kindOfDynamic(const KxDbDynamicProperty& property) {
  if (text::isOneOf(property.name.view(), {L"UpdatedAngle"})) return kAngleProperty;
  switch (property.typeCode) {
    case 1:
    case 40:
      return propertyValueKind(property.name, kRealProperty);
    case 2:
    case 3:
    case 4:
    case 70:
    case 90:
    case 160:
      return propertyValueKind(property.name, kIntegerProperty);
    case 5:
    case 300:
      return kTextProperty;
    case 12:
    case 14:
      return kPointProperty;
    default:
      return kNoProperty;
  }
}

void addDynamicProperties(KxDbObjectId reference, FieldProperties& result) {
  const KxDbDynBlocksTools* tools = kxdbGetDynBlocksTools(false);
  if (!tools || !tools->isDynamicBlockReference(reference)) return;
  for (const KxDbDynamicProperty& property : tools->properties(reference)) {
    const int index = tools->propertyIndex(reference, property.name);
    const unsigned kind = kindOfDynamic(property);
    if (property.isVisible && index >= 0 && kind != kNoProperty)
      result.all.push_back(
          {property.displayName, KxString().format(L"Parameter(%d).%s", index, property.name), kind, {}});
  }
}

void collect(KxDbObjectId id, FieldProperties& result) {
  const KxDbConstraintsTools* constraints = kxdbGetConstraintsTools(false);
  Used<IUnknown> automation;
  bool isPolyline3d = false, isReference = false;
  {
    const KxDbObjectPointer<KxDbObject> object(id);
    if (!object) return;
    isPolyline3d = std::wstring_view(object->isA()->name()) == L"KxDb3dPolyline";
    isReference = KxDbBlockReference::cast(object.get()) != nullptr;
    if (FAILED(KxAxGetIUnknownOfObject2(automation.receive(), object.get(), KstxGetIDispatch(false), false,
                                        true)))
      return;
  }
  ObjectReader(automation.get(), isPolyline3d)
      .read(result, isReference && constraints && constraints->isArray(id));
  if (!isReference) return;
  if (const KxDbObjectPointer<KxDbBlockReference> reference(id); reference) addAttributes(*reference, result);
  addDynamicProperties(id, result);
}

// --- the properties that a block's references will have

constexpr struct {
  const wchar_t* name;
  unsigned kind;
} kOfReferences[] = {
    {L"ObjectName", kTextProperty},
    {L"TrueColor", kTextProperty},
    {L"Layer", kTextProperty},
    {L"Linetype", kTextProperty},
    {L"PlotStyleName", kTextProperty},
    {L"Material", kTextProperty},
    {L"EffectiveName", kTextProperty},
    {L"InsUnits", kTextProperty},
    {L"Lineweight", kLineweightProperty},
    {L"InsertionPoint", kPointProperty},
    {L"Rotation", kAngleProperty},
    {L"XEffectiveScaleFactor", kRealProperty},
    {L"YEffectiveScaleFactor", kRealProperty},
    {L"ZEffectiveScaleFactor", kRealProperty},
    {L"InsUnitsFactor", kRealProperty},
    {L"LinetypeScale", kRealProperty},
};

KxString displayNameIn(const wchar_t* className, DISPID id) {
  KxString name;
  KxArray<KxString> parts;
  if (KxOpmGetDisplayName(className, id, name)) return name;
  if (!KxOpmGetElementString(className, id, parts) || parts.length() < 2) return {};
  return parts[0].view().substr(0, parts[0].view().find(L' ', 1));
}

void collectOfReferences(KxDbObjectId block, FieldProperties& result) {
  KxDbBlockReference reference;
  reference.setBlockTableRecord(block);
  GUID id;
  Used<IUnknown> automation;
  if (reference.getClassID(&id) != Kstx::eOk || FAILED(KxAxGetIUnknownOfClassId(id, automation.receive())))
    return;
  visitProperties(automation.get(), HiddenProperties::Visit,
                  [&](IDispatch&, DISPID property, const KxString& name) {
                    const auto* offered =
                        std::find_if(std::begin(kOfReferences), std::end(kOfReferences),
                                     [&](const auto& row) { return name.compareNoCase(row.name) == 0; });
                    if (offered == std::end(kOfReferences)) return;
                    const KxString displayName = text::isOneOf(name.view(), {L"ObjectName"})
                                                     ? messageText(31826, L"对象名称")
                                                     : displayNameIn(reference.isA()->name(), property);
                    if (!displayName.isEmpty()) result.all.push_back({displayName, name, offered->kind, {}});
                  });
}

// Whatever the host's objects do, what was read until then is there.
FieldProperties collected(void (*collect)(KxDbObjectId, FieldProperties&), KxDbObjectId id) {
  FieldProperties result;
  const AutomationUse use;
  if (!use.isReady) return result;
  try {
    collect(id, result);
  } catch (...) {
  }
  return result;
}

}  // namespace

FieldProperties fieldPropertiesOf(KxDbObjectId id) { return collected(collect, id); }

FieldProperties fieldPropertiesOfReferences(KxDbObjectId block) {
  FieldProperties result = collected(collectOfReferences, block);
  if (const KxDbObjectPointer<KxDbSymbolTableRecord> record(block); record)
    result.objectType = record->getName();
  return result;
}

KxString presentPropertyName(const KxString& name, KxDbObjectId object) {
  constexpr int kAnyArray = -1;
  constexpr struct {
    const wchar_t *name, *present;
    int arrayType;
  } kNames[] = {
      {L"RowsWithExpression", L"RowCount", kAnyArray},
      {L"RowSpacingWithExpression", L"RowSpacing", kAnyArray},
      {L"Levels", L"LevelCount", kAnyArray},
      {L"AngleBetween", L"AngleBetweenItems", kAnyArray},
      {L"PolarItems", L"Itemcount", kAnyArray},
      {L"Items", L"ColumnCount", KxDbConstraintsTools::kRectangular},
      {L"ItemSpacing", L"ColumnSpacing", KxDbConstraintsTools::kRectangular},
      {L"Items", L"Itemcount", KxDbConstraintsTools::kPolar},
  };
  const KxDbConstraintsTools* tools = kxdbGetConstraintsTools(false);
  const bool isArray = tools && tools->isArray(object);
  for (const auto& row : kNames)
    if (name.compareNoCase(row.name) == 0 &&
        (row.arrayType == kAnyArray || (isArray && tools->arrayType(object) == row.arrayType)))
      return row.present;
  return name;
}
