/*
 * Fills a combo box with text style names while its window is being created, leaving out shape
 * files and dependent styles.
 */
#include "text/commands/dialogs/text_style_box.h"

#include "kxdb/dependent_records.h"
#include "text/model/text_style_list.h"

BEGIN_MESSAGE_MAP(CTextStyleComboBox, CComboBox)
ON_MESSAGE(WM_CREATE, &CTextStyleComboBox::OnCreate)
END_MESSAGE_MAP()

LRESULT CTextStyleComboBox::OnCreate(WPARAM, LPARAM) {
  // The window's own creation has to run first, as AddString needs the finished list.
  const LRESULT result = Default();
  for (const OpenTextStyle& style : collectMatchingTextStyles(L"*"))
    if (!style->isShapeFile() && !kxdbIsDependent(*style)) AddString(style->getName());
  SetCurSel(0);
  return result;
}
