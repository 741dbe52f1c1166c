/*
 * Prints a note when a file about to be read is open in this session with unsaved changes, and is
 * silent otherwise.
 */
#include "host/files/unsaved_changes.h"

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "kxcore/print.h"

void tellOfUnsavedChanges(std::wstring_view file) {
  const Document* open = Host::current().documents.findFile(file);
  if (open && open->isModified())
    kxutPrintf(L"%s is open here with unsaved changes. It is read as it was saved last.\n", file);
}
