/*
 * Asks for a shortcut first, and for the spreadsheet program only on REGDB_E_CLASSNOTREG.
 */
#include "platform/ole/class_objects.h"

HRESULT CoCreateInstance(const GUID& wanted, IUnknown*, DWORD, const IID& id, void** object) {
  *object = nullptr;
  const HRESULT status = createShortcut(wanted, id, object);
  return status == REGDB_E_CLASSNOTREG ? createSpreadsheetProgram(wanted, id, object) : status;
}
