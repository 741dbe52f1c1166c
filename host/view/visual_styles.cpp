/*
 * Reads and sets the visual style of the view in which the user works, and looks up styles and
 * reserved names. A style is set together with the render mode derived from its type, first on the
 * object that the drawing keeps for the view and then on the view itself. If the first step
 * reports an error, the view on the screen stays as it was.
 */
#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/drawings.h"
#include "host/view/drawing_view.h"
#include "kxdb/dictionary.h"
#include "kxdb/view_records.h"
#include "kxdb/viewport.h"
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

// What the drawing keeps of the view in which the user works; null when there is none.
KxDbObjectId currentViewport() {
  Document* document = Host::current().documents.current();
  KxGsClientViewInfo info;
  if (document) document->view.surface.views.current().getClientViewInfo(info);
  return info.viewportObjectId;
}

}  // namespace

KxDbObjectId kxdbGetViewportVisualStyle() {
  const KxDbObjectPointer<KxDbAbstractViewTableRecord> record(currentViewport());
  if (record) return record->visualStyle();
  // The kept object is either a table record or a viewport in a layout, so the second kind is
  // tried once the first fails to open.
  const KxDbObjectPointer<KxDbViewport> viewport(currentViewport());
  return viewport ? viewport->visualStyle() : KxDbObjectId();
}

Kstx::ErrorStatus kxdbSetViewportVisualStyle(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbVisualStyle> style(id);
  Document* document = Host::current().documents.current();
  // A bad style is reported before a missing document.
  if (!style || !document) return style ? Kstx::eNoDocument : style.status();
  const int mode = drawingMode(style->type());
  // Generic, so that one body serves both kinds of kept object; the answer is the status of the
  // render mode.
  const auto set = [&](auto& viewport) {
    viewport.setVisualStyle(id);
    return viewport.setRenderMode(mode);
  };
  // Stands before the opening for write, because a viewport may lie on a locked layer.
  const LockedLayersOpen all;
  const KxDbObjectPointer<KxDbObject> kept(currentViewport(), KxDb::kForWrite);
  if (!kept) return kept.status();
  const Kstx::ErrorStatus status = kept->isKindOf(KxDbViewport::desc())
                                       ? set(static_cast<KxDbViewport&>(*kept))
                                       : set(static_cast<KxDbAbstractViewTableRecord&>(*kept));
  if (status != Kstx::eOk) return status;
  GsView& view = document->view.surface.views.current();
  view.setMode(mode);
  view.setVisualStyle(id);
  return Kstx::eOk;
}

KxDbObjectId kxgiVisualStyleId(const KxDbDatabase* database, const wchar_t* name) {
  KxDbObjectId id;
  // A null database leads to a null dictionary id, and the answer is then a null id.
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
  } kNames[] = {{12, L"2dWireframe", L"2D Wireframe"},
                {13, L"Wireframe", L"3D Wireframe"},
                {14, L"Hidden", L"Hidden"},
                {17, L"Flat", L"Flat"},
                {18, L"Flat with edges", L"Flat with edges"}};
  for (const auto& known : kNames)
    if (known.number == number) return localized ? known.shown : known.name;
  return {};
}

bool kxdbIsReservedString(const KxString& name, int number) {
  const KxString own = kxdbGetReservedString(number, false);
  // An unknown number gives an empty string, which must not match an empty name. Only the
  // unlocalized name counts, in any case.
  return !own.isEmpty() && own.compareNoCase(name.view()) == 0;
}
