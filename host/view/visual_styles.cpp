#include "host/view/visual_styles.h"

#include "host/host.h"
#include "kxdb/dictionary.h"
#include "kxdb/view_records.h"
#include "kxdb/visual_style.h"

namespace {

// The mode in which a view draws the style.
int drawingMode(int type) {
  switch (type) {
    case 0:
      return 3;
    case 1:
      return 5;
    case 5:
      return 1;
    case 6:
      return 2;
    default:
      return 0;
  }
}

}  // namespace

void showVisualStyle(KxDbObjectId id, KxGsViewEx& view) {
  const KxDbObjectPointer<KxDbVisualStyle> style(id);
  if (!style) return;
  view.setMode(drawingMode(style->type()));
  view.setVisualStyle(id);
}

KxDbObjectId kxdbGetViewportVisualStyle() {
  const KxDbDatabase* drawing = kxdbHostApplicationServices()->workingDatabase();
  const KxDbObjectPointer<KxDbViewportTableRecord> record(kxdbGetCurVportTableRecordId(drawing));
  return record ? record->visualStyle() : KxDbObjectId();
}

Kstx::ErrorStatus kxdbSetViewportVisualStyle(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbVisualStyle> style(id);
  Document* document = Host::current().documents.current();
  if (!style || !document) return style ? Kstx::eNoDocument : style.status();
  const KxDbObjectPointer<KxDbViewportTableRecord> record(
      kxdbGetCurVportTableRecordId(document->database.get()), KxDb::kForWrite);
  if (!record) return record.status();
  record->setVisualStyle(id);
  showVisualStyle(id, document->view.surface.currentView());
  return Kstx::eOk;
}

KxDbObjectId kxgiVisualStyleId(const KxDbDatabase* database, const wchar_t* name) {
  KxDbObjectId id;
  const KxDbObjectPointer<KxDbDictionary> styles(database ? database->visualStyleDictionaryId()
                                                          : KxDbObjectId());
  if (styles) styles->getAt(name, id);
  return id;
}

KxString kxdbGetReservedString(int number, bool localized) {
  static constexpr struct {
    int number;
    const wchar_t* name;
    const wchar_t* shown;
  } kNames[] = {
      {12, L"2dWireframe", L"2D Wireframe"}, {13, L"Wireframe", L"3D Wireframe"}, {14, L"Hidden", L"Hidden"}};
  for (const auto& known : kNames)
    if (known.number == number) return localized ? known.shown : known.name;
  return {};
}
