#pragma once

#include "fields/field_catalogue.h"
#include "kxdb/object_id.h"

class KxDbField;

// A field that the dialog was opened for, as its page reads it.
struct ExistingField {
  bool editingExistingField = false;  // a page can show it
  int existingRow = -1;               // in the catalogue
  unsigned existingCategory = 0;
  unsigned existingPageKind = 0;
  KxString existingFormat;      // without quotes; the address of a hyperlink
  KxString existingExpression;  // variable, expression or name of the property; the text of a hyperlink
  KxString existingRawCode;
  KxDbObjectId existingObjectId;
  KxArray<KxDbObjectId> existingObjectIds = KxArray<KxDbObjectId>();  // that a formula names

  // Whether it belongs on the page for rows of this kind.
  bool isExisting(unsigned pageKind) const { return editingExistingField && existingPageKind == pageKind; }

  // Recognises a field, or leaves everything empty but its code.
  void read(const KxDbField& field, const KxArray<FieldCatalogueRow>& catalogue);
};
