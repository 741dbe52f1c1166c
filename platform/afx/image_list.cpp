#include "afx/image_list.h"

#include "platform/machine/machine.h"

CImageList::~CImageList() = default;

BOOL CImageList::Create(int width, int height, UINT flags, int, int) {
  Machine::current().calls.add(L"CImageList::Create", L"%d, %d, %d", width, height, flags);
  return TRUE;
}

int CImageList::Add(HICON icon) { return icon ? count_++ : -1; }
