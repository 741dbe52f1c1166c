/*
 * Tells the user why copied cells can't go where they were to be pasted. Two of the messages use
 * the plain message box, while the one about merged cells fills in a dialog of its own. Each text
 * is asked for by number, with the English wording beside it.
 */
#include "tables/copying/paste_messages.h"

#include "access/display_scale.h"
#include "access/local_message.h"
#include "access/resource_scope.h"
#include "kstx/message_box.h"
#include "tables/toolbar/message_box.h"
#include "win/dialog.h"

namespace {

// The first sentence of both the mismatch and the overlap message, each of which adds its own
// advice.
KxString cannotPasteText() {
  return messageText(45202, L"The copied cells cannot be pasted into the specified target range.");
}

}  // namespace

void showRangeMismatchMessage() {
  const KxString advice =
      messageText(45203,
                  L"When you select a target range, make sure that the number of rows and columns match the "
                  L"number of rows and columns in the copied cell range.");
  KxUiMessageBox(cannotPasteText() + L"\r\n\r\n" + advice.view(),
                 messageText(45201, L"Table - Range Mismatch"), MB_OK);
}

void showLockedCellsMessage() {
  KxUiMessageBox(messageText(45207, L"The selected cells are locked and data cannot be pasted into them."),
                 messageText(45206, L"Table - Cannot Paste into Locked Cells"), MB_OK);
}

void showRangeOverlapMessage() {
  // Declared first so that it is in force for the texts, the box and the whole run of the dialog.
  const ResourceModuleScope resources;
  const KxString advice = messageText(
      45205,
      L"The target range includes merged cells. As you paste, make sure that the copied cells do not overlap "
      L"the merged cells.");
  TableUITools::CMessageBoxEx box;
  box.caption = messageText(45204, L"Table - Range Overlap");
  // With OK hidden, the cancel button carries the Close caption.
  box.showsOk = false;
  box.cancelCaption = messageText(43360, L"&Close");
  box.textLeft = scaleForDpi(10);
  box.icon = TableUITools::CMessageBoxEx::kNoIcon;
  box.size = {360, 120};
  box.lines = {{cannotPasteText(), box.firstColor, true},
               {KxString(L"\r\n") + advice.view(), box.secondColor, false}};
  box.DoModal();
}
