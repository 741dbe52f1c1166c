#include "afx/file.h"

#include "platform/machine/machine.h"

BOOL CFile::Open(LPCWSTR name, UINT flags) {
  Files& files = Machine::current().files;
  const auto written = files.lastWriteTime(name);
  const bool isHeld = (flags & shareDenyWrite) && files.heldElsewhere.contains(files.fullName(name));
  if (isOpen_ || !written || files.isFolder(name) || isHeld) return FALSE;
  lastWriteTime_ = *written;
  isOpen_ = true;
  return TRUE;
}
