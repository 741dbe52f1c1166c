#include "fields/field_pages.h"

#include <vector>

#include "fields/field_catalogue.h"

namespace {

template <typename Page>
std::unique_ptr<FieldPage> make(CVrFdUiFieldDialog& dialog) {
  return std::make_unique<Page>(dialog);
}

const std::vector<FieldPageMaker> kMakers = {
    // {kScalePage, 40090, true, make<CVrFdUiFieldScaleDialog>},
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
