/*
 * Finds the sheet set file of the working drawing, opens it and reads names of custom properties
 * from one component, the sheet or the set itself. One call fills both lists, and the level asked
 * for picks the one returned.
 */
#include "fields/custom_sheet_properties.h"

#include "access/host_access.h"
#include "access/working_drawing.h"
#include "fields/sheet_set_library.h"
#include "kxcore/general_services.h"
#include "kxdb/database.h"
#include "kxdb/layout.h"

namespace {

// Empty in model space.
KxString currentLayoutName(const KxDbDatabase& drawing) {
  if (drawing.tilemode()) return {};
  const KxDbObjectPointer<KxDbLayout> layout(hostGeneralServices()->currentLayout(&drawing));
  return layout ? layout->layoutName() : KxString();
}

}  // namespace

KxArray<KxString> customSheetProperties(bool sheetSetLevel) {
  const KxDbDatabase* drawing = workingDrawing();
  KxArray<KxString> ofSheetSet, ofSheet;
  KxString file;
  if (!drawing || !kxutGetSheetSetPath(drawing, file)) return ofSheet;
  SheetSetLibrary library;
  const SMDatabase* database = library.open(file);
  if (!database) return ofSheet;
  const SMComponent* sheet =
      sheetSetLevel ? nullptr
                    : library.tools->findSheet(database, drawing->getFilename(), currentLayoutName(*drawing));
  // The set stands in when its level is asked for, and also when no sheet matches the drawing's
  // file and layout name.
  const SMComponent* component = sheet ? sheet : library.tools->getSheetSet(database);
  if (component) library.tools->getCustomPropertyNames(component, ofSheetSet, ofSheet);
  return sheetSetLevel ? ofSheetSet : ofSheet;
}
