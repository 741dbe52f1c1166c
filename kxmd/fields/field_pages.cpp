#include "fields/field_pages.h"

#include <vector>

#include "fields/field_catalogue.h"
#include "fields/pages/block_page.h"
#include "fields/pages/choice_pages.h"
#include "fields/pages/date_page.h"
#include "fields/pages/file_name_page.h"
#include "fields/pages/formula_page.h"
#include "fields/pages/named_object_page.h"
#include "fields/pages/sheet_placeholder_page.h"
#include "fields/pages/sheet_set_page.h"
#include "fields/pages/typed_pages.h"
#include "fields/pages/variable_pages.h"

namespace {

template <typename Page>
std::unique_ptr<FieldPage> make(CVrFdUiFieldDialog& dialog) {
  return std::make_unique<Page>(dialog);
}

const std::vector<FieldPageMaker> kMakers = {
    {kScalePage, 40090, true, make<CVrFdUiFieldScaleDialog>},
    {kTextPage, 40090, true, make<CVrFdUiFieldStringDialog>},
    {kDatePage, 40110, false, make<CVrFdUiFieldDateDialog>},
    {kFileSizePage, 40090, false, make<CVrFdUiFieldBytesDialog>},
    {kFileNamePage, 40110, false, make<CVrFdUiFieldFileDialog>},
    {kSystemVariablePage, 40130, false, make<CVrFdUiFieldFormatSysvarDialog>},
    {kLispVariablePage, 40130, false, make<CVrFdUiFieldFormatLspvarDialog>},
    {kObjectPage, 40080, false, make<CVrFdUiFieldFormatObjPropDialog>},
    {kFormulaPage, 40140, false, make<CVrFdUiFieldFormatFormulaDialog>},
    {kBlockPlaceholderPage, 40080, false, make<CVrFdUiFieldFormatBlockPHDialog>},
    {kNamedObjectPage, 40123, false, make<CVrFdUiFieldFormatNamedObjDialog>},
    {kSheetPage, 40193, false, make<CVrFdUiFieldFormatSheetSetDialog>},
    {kSheetPlaceholderPage, 40194, false, make<CVrFdUiFieldFormatSheetSetInplaceDialog>},
    {kDieselPage, 40200, false, make<CVrFdUiFieldDieselDialog>},
    {kHyperlinkPage, 40210, false, make<CVrFdUiFieldHyplnkDialog>},
};

// Some rows share a page.
unsigned servingKind(unsigned pageKind) {
  switch (pageKind) {
    case kSheetSetPropertyPage:
    case kSheetPropertyPage:
      return kTextPage;
    case kSheetViewPage:
      return kSheetPage;
    default:
      return pageKind;
  }
}

}  // namespace

const FieldPageMaker* fieldPageMaker(unsigned pageKind) {
  for (const FieldPageMaker& maker : kMakers)
    if (maker.pageKind == servingKind(pageKind)) return &maker;
  return nullptr;
}
