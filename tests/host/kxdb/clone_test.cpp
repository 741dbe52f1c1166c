#include "kxdb/clone.h"

#include "kxdb/view_records.h"
#include "kxdb/visual_style.h"
#include "tests/host/kxdb/drawing_test.h"

namespace {

using CloneTest = DrawingTest;

KxDbObjectId addTo(KxDbObjectId dictionary, const wchar_t* name, KxDbObject* object) {
  const KxDbObjectPointer<KxDbObject> added(object);
  KxDbObjectPointer<KxDbDictionary>(dictionary, KxDb::kForWrite)->setAt(name, object);
  return object->objectId();
}

KxDbObjectId entry(KxDbObjectId dictionary, const wchar_t* name) {
  KxDbObjectId id;
  if (const KxDbObjectPointer<KxDbDictionary> open(dictionary); open) open->getAt(name, id);
  return id;
}

TEST_F(CloneTest, AnotherDrawingGetsWhatADictionaryOwns) {
  const KxDbObjectId own = addTo(drawing.namedObjectsDictionaryId(), L"Own", new KxDbDictionary);
  const KxDbObjectId inside = addTo(own, L"Inside", new KxDbDictionary);
  KxDbDatabase other;
  const KxDbObjectId viewport = kxdbGetCurVportTableRecordId(&drawing);
  for (const KxDbObjectId& dictionary : {drawing.visualStyleDictionaryId(), inside}) {
    const KxDbObjectId style = addTo(dictionary, L"Sketch", new KxDbVisualStyle);
    KxDbObjectPointer<KxDbVisualStyle>(style, KxDb::kForWrite)->setType(6);
    {
      const KxDbObjectPointer<KxDbViewportTableRecord> record(viewport, KxDb::kForWrite);
      record->setName(dictionary == inside ? L"Second" : L"First");
      record->setVisualStyle(style);
    }
    KxDbIdMapping mapping;
    ASSERT_EQ(kxdbDeepCloneObjects({viewport}, other.symbolTableId(KxDbViewportTable::desc()), mapping),
              Kstx::eOk);
    const KxDbObjectId cloned =
        KxDbObjectPointer<KxDbViewportTableRecord>(mapping.compute(viewport).value)->visualStyle();
    const KxDbObjectId place = dictionary == inside
                                   ? entry(entry(other.namedObjectsDictionaryId(), L"OWN"), L"Inside")
                                   : other.visualStyleDictionaryId();
    EXPECT_EQ(cloned, entry(place, L"Sketch"));
    EXPECT_EQ(KxDbObjectPointer<KxDbVisualStyle>(cloned)->type(), 6);
  }
}

}  // namespace
