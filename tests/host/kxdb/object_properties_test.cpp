/*
 * Checks that the properties of drawing objects read the same from field codes, from the property
 * list of a class and from the COM interfaces. Several tests type a command to make an object,
 * then ask said for a property of the newest one; said builds a field naming the object by its id
 * number, evaluates it and returns the text. A property that cannot be had, because the object is
 * erased, lies in another drawing or lacks it, gives empty text.
 */
#include "host/kxcore/documents.h"
#include "host/kxdb/block_tools.h"
#include "host/kxdb/properties/property.h"
#include "kxdb/angular_dimensions.h"
#include "kxdb/automation.h"
#include "kxdb/block_reference.h"
#include "kxdb/field.h"
#include "kxdb/mtext.h"
#include "kxdb/named_objects.h"
#include "kxdb/polyline.h"
#include "kxdb/viewport.h"
#include "tests/host/kxdb/drawing_test.h"

namespace {

class ObjectProperties : public DocumentTest {
 protected:
  KxString said(KxDbObjectId id, const wchar_t* property, const wchar_t* format = L"") {
    KxDbField field;
    // format turns %% into a single %, so the code reads %<\_ObjId n>% with the id number in place
    // of n.
    field.setFieldCode(text::format(L"\\AcObjProp Object(%%<\\_ObjId %llu>%%).%s", id.number(), property));
    field.setFormat(format);
    field.evaluate(32, drawing.database.get());
    return field.getFieldCode(KxDbField::kEvaluatedText);
  }
};

TEST_F(ObjectProperties, AreShownByFields) {
  type({L"CIRCLE", L"1000000,0", L"2"});
  EXPECT_EQ(said(newest(), L"Area", L"%lu2%pr4"), L"12.5664");
  EXPECT_EQ(said(newest(), L"center", L"%lu2%pr0%pt3%ls59"), L"1000000;0");
  EXPECT_EQ(said(newest(), L"Lineweight", L"%.2f mm%lw1"), L"ByLayer");
  EXPECT_EQ(said(newest(), L"Layer", L"%tc1"), L"0");
  EXPECT_EQ(said(newest(), L"Visible", L"%bl2"), L"Yes");
  // Line weights count hundredths of a millimetre: 35 is 0.35 mm, or 0.35 / 25.4 = 0.014 inches.
  KxDbObjectPointer<KxDbEntity>(newest(), KxDb::kForWrite)->setLineWeight(35);
  EXPECT_EQ(said(newest(), L"Lineweight", L"%.2f mm%lw1"), L"0.35 mm");
  EXPECT_EQ(said(newest(), L"Lineweight", L"%.3f\\\"%lw2"), L"0.014\"");
  EXPECT_EQ(said(newest(), L"Lineweight", L"%.3f\"%lw2"), L"0.014\"");
  type({L"LINE", L"0,0", L"0,5", L""});
  EXPECT_EQ(said(newest(), L"Angle", L"%au0%pr0"), L"90");
  EXPECT_EQ(said(newest(), L"Area"), L"");
  EXPECT_EQ(said(drawing.database->layerZero(), L"Name"), L"0");
  const KxDbObjectId style = drawing.database->tablestyle();
  EXPECT_EQ(said(style, L"Name", L"%tc1"), L"STANDARD");

  const KxDbObjectId line = newest();
  // The pick at 0,2 hits the line, which runs from 0,0 to 0,5. Its id can still be asked, but
  // gives no properties once the line is erased.
  type({L"ERASE", L"0,2", L""});
  EXPECT_EQ(said(line, L"Length"), L"");
  KxDbDatabase other;
  EXPECT_EQ(said(other.layerZero(), L"Name"), L"") << "of another drawing";
}

TEST_F(ObjectProperties, OfADimensionSayWhatItShows) {
  type({L"dimlinear 0,0 100,0 50,20"});
  KxDbObjectPointer<KxDbDimension>(newest(), KxDb::kForWrite)->setDimlfac(2);
  EXPECT_EQ(said(newest(), L"Measurement", L"%lu2%pr0"), L"200");
  // The empty answer turns down picking an object, so a vertex and two end points follow: 0,0 with
  // 9,0 and 0,9 spans 90 degrees.
  type({L"dimangular", L"", L"0,0 9,0 0,9 5,5"});
  EXPECT_EQ(said(newest(), L"Measurement", L"%au0%pr0"), L"90");
  const auto all = propertiesOf(KxDb3PointAngularDimension::desc());
  EXPECT_EQ(std::count_if(all.begin(), all.end(),
                          [](const ObjectProperty* property) {
                            return std::wstring_view(property->name) == L"Measurement";
                          }),
            1);
}

TEST_F(ObjectProperties, AreaCountsBulges) {
  const auto outline = std::make_unique<KxDbPolyline>();
  // A rectangle of 4 by 2 makes 8. Bulge 1 turns the side from 4,0 to 4,2 into a half circle of
  // radius 1 bowing outwards, which adds π / 2.
  outline->setVertices({{{0, 0}, 0}, {{4, 0}, 1}, {{4, 2}, 0}, {{0, 2}, 0}});
  const ObjectProperty* area = findProperty(outline->isA(), L"AREA");
  ASSERT_TRUE(area);
  EXPECT_NEAR(*area->get(*outline).get<double>(), 8 + std::numbers::pi / 2, 1e-9);
}

// What other programs see of an object fits what its fields show.
TEST_F(ObjectProperties, AreThereForOtherPrograms) {
  type({L"CIRCLE", L"1,2", L"3"});
  IUnknown* unknown = nullptr;
  {
    const KxDbObjectPointer<KxDbObject> circle(newest());
    ASSERT_EQ(KxAxGetIUnknownOfObject2(&unknown, circle.get(), KstxGetIDispatch(false), false, true), S_OK);
  }
  IDispatch* dispatch = nullptr;
  IKxPropertyElements* elements = nullptr;
  IKxPropertyDisplay* display = nullptr;
  // A successful QueryInterface takes a reference, which the release loop at the end gives back,
  // so that the last Release can reach 0.
  ASSERT_EQ(unknown->QueryInterface(IID_IDispatch, reinterpret_cast<void**>(&dispatch)), S_OK);
  ASSERT_EQ(unknown->QueryInterface(IID_IKxPropertyElements, reinterpret_cast<void**>(&elements)), S_OK);
  ASSERT_EQ(unknown->QueryInterface(IID_IKxPropertyDisplay, reinterpret_cast<void**>(&display)), S_OK);
  void* none = nullptr;
  EXPECT_EQ(unknown->QueryInterface(IID_IKxTextValue, &none), E_NOINTERFACE);
  ITypeInfo* type = nullptr;
  ASSERT_EQ(dispatch->GetTypeInfo(0, LOCALE_SYSTEM_DEFAULT, &type), S_OK);
  TYPEATTR attributes;
  type->GetTypeAttr(&attributes);
  std::wstring seen;
  for (UINT i = 0; i < attributes.cFuncs; ++i) {
    FUNCDESC function;
    BSTR name = nullptr, shown = nullptr;
    VARIANT value;
    ASSERT_EQ(type->GetFuncDesc(i, &function), S_OK);
    ASSERT_EQ(type->GetDocumentation(function.memid, &name), S_OK);
    ASSERT_EQ(dispatch->Invoke(function.memid, LOCALE_SYSTEM_DEFAULT, INVOKE_PROPERTYGET, nullptr, &value),
              S_OK);
    KxArray<KxString> parts;
    KxArray<DWORD> cookies;
    // Points answer with one string per coordinate, of which the first is taken; the other
    // properties give no such strings and are asked for a display name instead.
    if (elements->GetElementStrings(function.memid, parts, cookies) != S_OK)
      display->GetDisplayName(function.memid, &shown);
    seen += text::format(L"%s=%s:%d ", name, shown ? shown : parts[0].kszPtr(), value.vt);
    if (value.vt == VT_UNKNOWN) {
      // On success none holds a second reference to the value. Release gives that one back and
      // VariantClear drops the variant's own.
      EXPECT_EQ(value.punkVal->QueryInterface(IID_IKxTextValue, &none), S_OK);
      value.punkVal->Release();
    }
    SysFreeString(name);
    SysFreeString(shown);
    VariantClear(&value);
  }
  // The number after each name is the variant type: 8 a string, 3 a long, 5 a double, 11 a
  // boolean, 13 an IUnknown, and 8197 = 8192 + 5 an array of doubles.
  EXPECT_EQ(seen,
            L"ObjectName=Circle:8 Handle=Handle:8 TrueColor=Color:13 Layer=Layer:8 Linetype=Linetype:8 "
            L"LinetypeScale=Linetype scale:5 Lineweight=Lineweight:3 Visible=Visible:11 Center=Center X:8197 "
            L"Radius=Radius:5 Diameter=Diameter:5 Circumference=Circumference:5 Area=Area:5 "
            L"Normal=Normal X:8197 ");
  for (IUnknown* used : std::initializer_list<IUnknown*>{type, display, elements, dispatch}) used->Release();
  EXPECT_EQ(unknown->Release(), 0) << "all that was taken was given back";
}

TEST_F(ObjectProperties, OfAClassHaveNamesToo) {
  const std::unique_ptr<KxDbBlockReference> reference(new KxDbBlockReference);
  GUID id;
  ASSERT_EQ(reference->getClassID(&id), Kstx::eOk);
  IUnknown* unknown = nullptr;
  ASSERT_EQ(KxAxGetIUnknownOfClassId(id, &unknown), S_OK);
  unknown->Release();
  const auto all = propertiesOf(KxDbBlockReference::desc());
  KxString name;
  KxArray<KxString> parts;
  int points = 0, others = 0;
  // Dispatch ids count from 1 up to the number of properties. Each is to answer to one of the two
  // functions, so the sums together must reach that number.
  for (DISPID i = 1; i <= static_cast<DISPID>(all.size()); ++i) {
    points += KxOpmGetElementString(L"KxDbBlockReference", i, parts);
    others += KxOpmGetDisplayName(L"KxDbBlockReference", i, name);
  }
  EXPECT_EQ(points, 1);
  EXPECT_EQ(points + others, static_cast<int>(all.size()));
}

TEST_F(ObjectProperties, OfADynamicBlockGoByTheirNumber) {
  type({L"CIRCLE", L"1,2", L"3"});
  auto& tools = host.part<BlockTools>();
  // The circle stands in for a dynamic block, since the parameters are kept by object id.
  // Parameter(n) counts from 0 and the name must fit that entry, so Parameter(1).Width is empty.
  tools.dynamicBlocks[newest()] = {{L"Width", L"Width", 40, true, 5.5}, {L"Side", L"Side", 5, true, L"left"}};
  EXPECT_EQ(said(newest(), L"Parameter(1).Side"), L"left");
  EXPECT_EQ(said(newest(), L"Parameter(0).Width", L"%lu2%pr1"), L"5.5");
  EXPECT_EQ(said(newest(), L"Parameter(1).Width"), L"");
  EXPECT_EQ(said(newest(), L"Parameter(-1).Width"), L"");
}

// Each shows the other's text.
TEST_F(ObjectProperties, ContentsThatLeadBackFail) {
  const auto add = [&] {
    const KxDbObjectPointer<KxDbMText> text(new KxDbMText);
    KxDbObjectPointer<KxDbBlockTableRecord>(drawing.database->currentSpaceId(), KxDb::kForWrite)
        ->appendKxDbEntity(text.get());
    text->setContents(L"x");
    return text->objectId();
  };
  const KxDbObjectId texts[] = {add(), add()};
  for (int i = 0; i < 2; ++i) {
    auto* field = new KxDbField;
    field->setFieldCode(
        text::format(L"\\AcObjProp Object(%%<\\_ObjId %llu>%%).TextString", texts[1 - i].number()));
    KxDbObjectPointer<KxDbMText>(texts[i], KxDb::kForWrite)->setContents(L"a%<\\_FldIdx 0>%", {field});
  }
  // Each text is an "a" followed by the other's contents. If the loop were followed they would
  // grow with each evaluation, so a length of at most 3 after three rounds shows that it was cut.
  for (int i = 0; i < 3; ++i) vrdbEvaluateFields(drawing.database.get(), 32, true);
  for (const KxDbObjectId& id : texts) EXPECT_LE(KxDbObjectPointer<KxDbMText>(id)->contents().length(), 3);
}

}  // namespace
