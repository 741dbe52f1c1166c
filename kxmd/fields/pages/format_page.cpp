/*
 * Runs the small dialogs that sit in the frame of a field page and offer formats for its value.
 * FormatPages creates them, moves them onto the frame and shows one at a time, handing it the
 * expression before asking for its format. The shown page reports a changed selection to the
 * owner, which refreshes its preview. The pages must have been created before one is shown,
 * because showing one also hides the windows of the others.
 */
#include "fields/pages/format_page.h"

#include <span>

#include "fields/field_code.h"
#include "fields/field_dialog.h"
#include "fields/pages/format_tokens.h"

namespace {

constexpr int kPrecisionLabel = 40153, kSeparatorLabel = 40154, kValue = 40155, kList = 40156,
              kPrecision = 40157, kSeparator = 40158, kX = 40159, kY = 40160, kZ = 40161, kAdditional = 40162;

constexpr _dlgControlTag kCompactSizing[] = {
    {kValue, 16, 100}, {kList, 16, 100}, {kPrecision, 16, 100}, {kSeparator, 16, 100}};

// A control can have several rows, as the list has here with 16 and 32.
constexpr _dlgControlTag kFullSizing[] = {{kValue, 16, 100},
                                          {kList, 16, 100},
                                          {kList, 32, 100},
                                          {kPrecisionLabel, 2, 100},
                                          {kPrecision, 2, 100},
                                          {kPrecision, 16, 100},
                                          {kSeparatorLabel, 2, 100},
                                          {kSeparator, 2, 100},
                                          {kSeparator, 16, 100},
                                          {kX, 2, 100},
                                          {kY, 2, 100},
                                          {kZ, 2, 100},
                                          {kAdditional, 2, 100}};

constexpr int kSample = 40092, kSampleList = 40094;
constexpr _dlgControlTag kSampleSizing[] = {
    {kSample, 16, 100}, {kSampleList, 16, 100}, {kSampleList, 32, 100}};

// Indexed by CVrFdUiFieldFrmBaseWnd::Layout, so the rows must keep the order of that enum. The
// first two share a template and its controls and differ in their sizing alone.
const struct {
  UINT templateId;
  int caption;
  int value;
  int list;
  std::span<const _dlgControlTag> sizing;
} kLayouts[] = {
    {40150, 40151, kValue, kList, kCompactSizing},
    {40150, 40151, kValue, kList, kFullSizing},
    {40090, 40091, kSample, kSampleList, kSampleSizing},
};

}  // namespace

// Both list controls lead to the virtual OnChanged, so a derived page can react by overriding it,
// without a map entry of its own.
BEGIN_MESSAGE_MAP(CVrFdUiFieldFrmBaseWnd, CKxUiDialog)
ON_LBN_SELCHANGE(kList, &CVrFdUiFieldFrmBaseWnd::OnChanged)
ON_LBN_SELCHANGE(kSampleList, &CVrFdUiFieldFrmBaseWnd::OnChanged)
END_MESSAGE_MAP()

BOOL CVrFdUiFieldFrmBaseWnd::create() { return Create(kLayouts[layout_].templateId, &owner_); }
int CVrFdUiFieldFrmBaseWnd::listControl() const { return kLayouts[layout_].list; }
int CVrFdUiFieldFrmBaseWnd::valueControl() const { return kLayouts[layout_].value; }

BOOL CVrFdUiFieldFrmBaseWnd::OnInitDialog() {
  const BOOL result = CKxUiDialog::OnInitDialog();
  const auto sizing = kLayouts[layout_].sizing;
  SetControlProperty(sizing.data(), static_cast<int>(sizing.size()));
  return result;
}

// The default handler would end this inner dialog by itself and leave the field dialog open around
// it.
void CVrFdUiFieldFrmBaseWnd::OnCancel() { owner_.hostFieldDialog().EndDialog(IDCANCEL); }
void CVrFdUiFieldFrmBaseWnd::OnOK() { owner_.hostFieldDialog().confirm(); }

void CVrFdUiFieldFrmBaseWnd::readAdditionalFormat(const KxString& format) {
  additionalFormat = extractAdditionalFormat(format);
}

void CVrFdUiFieldFrmBaseWnd::setPageTexts(const KxString& caption, const KxString& text) {
  SetDlgItemText(kLayouts[layout_].caption, caption);
  SetDlgItemText(valueControl(), text);
}

KxString CVrFdUiFieldFrmBaseWnd::formattedPreview(const KxString& format) {
  return owner_.formattedPreview(expression, formatClause(format));
}

const KxString* CVrFdUiFieldFrmBaseWnd::existingFormat() const {
  const CVrFdUiFieldDialog& dialog = owner_.hostFieldDialog();
  // The pointer leads into the host dialog, so it is for immediate use and not for keeping.
  return dialog.editingExistingField ? &dialog.existingFormat : nullptr;
}

void CVrFdUiFieldFrmBaseWnd::show(std::initializer_list<int> controls) {
  for (const int id : controls) GetDlgItem(id)->ShowWindow(SW_SHOW);
}

// --- the pages of a page

void FormatPages::create() {
  for (CVrFdUiFieldFrmBaseWnd* page : pages_) page->create();
}

void FormatPages::layout() {
  // A layout can be asked for before the owner has its window, and then there is nothing to place.
  const CWnd* frame = owner_.m_hWnd ? owner_.GetDlgItem(frame_) : nullptr;
  if (!frame) return;
  CRect place;
  frame->GetWindowRect(&place);
  // The pages are children of the owner, so MoveWindow expects its client coordinates, while
  // GetWindowRect gave those of the screen.
  owner_.ScreenToClient(&place);
  for (CVrFdUiFieldFrmBaseWnd* page : pages_)
    if (page->m_hWnd) page->MoveWindow(place);
  owner_.Invalidate();
}

KxString FormatPages::show(CVrFdUiFieldFrmBaseWnd* page, const KxString& expression) {
  // With a null page this hides them all, and the format is empty.
  for (CVrFdUiFieldFrmBaseWnd* each : pages_)
    if (each != page) each->ShowWindow(SW_HIDE);
  if (!page) return {};
  // Must come before buildFormat, since some pages look at the expression to decide on a token,
  // such as %bl3 for variables that mean yes or no.
  page->expression = expression;
  page->ShowWindow(SW_SHOW);
  return page->buildFormat();
}

void FormatPages::saveSettings() const {
  // Hidden pages are called as well; ListFormatPage, for one, checks for itself whether it is
  // visible.
  for (const CVrFdUiFieldFrmBaseWnd* page : pages_) page->saveSettings();
}

void FormatPages::readAdditionalFormat(const KxString& format) {
  // The hidden pages get it too, because a later call of show may bring up another one.
  for (CVrFdUiFieldFrmBaseWnd* page : pages_) page->readAdditionalFormat(format);
}

void FormatPages::removeConversion() {
  // The leading colons are needed, as the member of the same name hides the free function.
  for (CVrFdUiFieldFrmBaseWnd* page : pages_) ::removeConversion(page->additionalFormat);
}
