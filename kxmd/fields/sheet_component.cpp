/*
 * Opens the sheet set through a SheetSetLibrary and looks for the identifier first among the
 * views, then among the categories; a file that can't be opened gives false.
 */
#include "fields/sheet_component.h"

#include "fields/sheet_set_library.h"

bool isSheetViewComponent(const KxString& file, const KxString& componentId) {
  SheetSetLibrary library;
  const SMDatabase* database = library.open(file);
  const SMComponent* sheetSet = database ? library.tools->getSheetSet(database) : nullptr;
  if (!sheetSet) return false;
  if (library.tools->findSheetView(sheetSet, componentId)) return true;
  KxArray<SMViewCategory> categories;
  library.tools->getViewCategories(sheetSet, categories);
  return std::any_of(categories.begin(), categories.end(), [&](const SMViewCategory& category) {
    // An entry without a category object never matches.
    return category.category && category.id == componentId;
  });
}
