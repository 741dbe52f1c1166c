#pragma once

#include "kxbase/array.h"
#include "kxbase/string.h"

// The pages on which fields are made.
enum FieldPageKind : unsigned {
  kScalePage,
  kTextPage,
  kDatePage,
  kFileSizePage,
  kFileNamePage,
  kSystemVariablePage,
  kLispVariablePage,
  kDieselPage,
  kHyperlinkPage,
  kObjectPage,
  kFormulaPage,
  kBlockPlaceholderPage,
  kNamedObjectPage,
  kSheetSetPropertyPage,  // the text page, with names of custom properties
  kSheetPropertyPage,     // the same
  kSheetPage,
  kSheetViewPage,
  kSheetPlaceholderPage
};

// The lists in which a field is offered.
enum FieldCategory : unsigned {
  kPlotFields = 1,
  kObjectFields = 2,
  kOtherFields = 4,
  kDateFields = 8,
  kSheetSetFields = 16,
  kDocumentFields = 32,
  kLinkedFields = 64,
  kAllFields = 127
};

// A kind of field that the user can choose. Its template is a format with one text, the page's.
struct FieldCatalogueRow {
  KxString displayName;
  unsigned category = kAllFields;
  unsigned pageKind = kTextPage;
  KxString codeTemplate;
  unsigned hiddenIn = 0;  // a list without the row although its category is there

  bool isListedIn(unsigned list) const { return (category & list) && hiddenIn != list; }
  // What the code asks its evaluator for, as far as the template has it.
  KxString request() const;
};

// First the custom properties of the working drawing.
KxArray<FieldCatalogueRow> buildFieldCatalogue();
