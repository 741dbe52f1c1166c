#include "fields/field_page.h"

#include <numbers>

#include "fields/field_dialog.h"
#include "kxbase/status.h"
#include "kxcore/units.h"
#include "kxcore/variables.h"

namespace {

constexpr int kMostDigits = 8;

KxString decimalText(double value) {
  constexpr int kDecimal = 2;
  KxString text;
  kxdbRToS3(value, kDecimal, kMostDigits, text);
  return text;
}

}  // namespace

BEGIN_MESSAGE_MAP(CVrFdUiFieldBaseDialog, CKxUiDialog)
ON_WM_SIZE()
END_MESSAGE_MAP()

void CVrFdUiFieldBaseDialog::OnSize(UINT type, int width, int height) {
  CKxUiDialog::OnSize(type, width, height);
  layoutPages();
}

void FieldPage::OnCancel() { fieldDialog_.EndDialog(IDCANCEL); }
void FieldPage::OnOK() { fieldDialog_.confirm(); }

KxString CVrFdUiFieldFormatBaseDialog::valueText(const KxString& expression) {
  if (expression.compareNoCase(L"Lisp.pi") == 0) return decimalText(std::numbers::pi);
  KxResBuf value;
  if (kxedGetVar(expression, &value) != RTNORM) return {};
  kxutDelBuffer(value.text);
  const KxGePoint3d& point = value.point;
  switch (value.type) {
    case RTPOINT:
      return KxString().format(L"%f , %f", point.x, point.y);
    case RT3DPOINT:
      return KxString().format(L"%f , %f , %f", point.x, point.y, point.z);
    case RTREAL:
      return decimalText(value.real);
    default:
      return {};
  }
}

KxString CVrFdUiFieldFormatBaseDialog::formattedPreview(const KxString& expression,
                                                        const KxString& formatClause) {
  return hostFieldDialog().evaluateFieldCode(KxString(L"\\AcVar ") + expression.view() + formatClause.view());
}
