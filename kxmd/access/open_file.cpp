#include "access/open_file.h"

#include "access/local_message.h"
#include "afx/file.h"
#include "kstx/message_box.h"
#include "kxcore/files.h"

bool isOpenFile(const KxString& path) {
  CFile file;
  return kxutPathExists(path) && !file.Open(path, CFile::modeRead | CFile::shareExclusive);
}

void refuseOpenFile(const wchar_t* caption, UINT buttons) {
  KxUiMessageBox(messageText(34003, L"文件被打开，无法替换。\n请指定其他文件名。"), caption,
                 buttons | MB_ICONEXCLAMATION);
}
