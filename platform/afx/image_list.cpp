/*
 * Models a list of pictures by their count and width alone, without their pixels. Create and Add
 * derive the count from the width of a strip, Draw records the picture's number in the device
 * context, and the dragging calls are just logged.
 */
#include "afx/image_list.h"

#include "afx/pictures.h"
#include "platform/machine/call_log.h"
#include "platform/machine/device_context.h"
#include "platform/machine/machine.h"

CImageList::~CImageList() = default;

BOOL CImageList::Create(int width, int height, UINT flags, int, int) {
  Machine::current().calls.add(L"CImageList::Create", L"%d, %d, %d", width, height, flags);
  width_ = width;
  return TRUE;
}

BOOL CImageList::Create(UINT bitmap, int width, int, COLORREF) {
  CBitmap strip;
  BITMAP size;
  if (!strip.LoadBitmap(bitmap) || !strip.GetBitmap(&size)) return FALSE;
  // A strip 64 pixels wide with pictures of 16 holds 4; a remainder is dropped.
  count_ = size.bmWidth / width;
  width_ = width;
  return TRUE;
}

// Records a square with sides of width_, as no height is kept. Numbers outside 0 to count_ - 1
// draw nothing.
BOOL CImageList::Draw(CDC* context, int picture, POINT at, UINT) const {
  if (picture < 0 || picture >= count_) return FALSE;
  const HDC drawn = context->m_hDC;
  drawn->add({Drawn::Icon,
              0,
              {drawn->toDevice(at.x, at.y), drawn->toDevice(at.x + width_, at.y + width_)},
              text::format(L"(picture %d)", picture)});
  return TRUE;
}

int CImageList::Add(CBitmap* strip, COLORREF) {
  BITMAP size;
  // A width of 0 would make the division below fail.
  if (!width_ || !strip->GetBitmap(&size)) return -1;
  const int first = count_;
  count_ += size.bmWidth / width_;
  return first;
}

int CImageList::Add(HICON icon) { return icon ? count_++ : -1; }

static BOOL logged(const wchar_t* call, const POINT& at) {
  Machine::current().calls.add(call, L"%d, %d", at.x, at.y);
  return TRUE;
}

BOOL CImageList::BeginDrag(int picture, POINT hotSpot) {
  // The order of the tests logs a drag only for a picture that exists.
  return picture >= 0 && picture < count_ && logged(L"CImageList::BeginDrag", hotSpot);
}
BOOL CImageList::DragEnter(CWnd*, POINT at) { return logged(L"CImageList::DragEnter", at); }
BOOL CImageList::DragMove(POINT at) { return logged(L"CImageList::DragMove", at); }
BOOL CImageList::DragShowNolock(BOOL show) {
  Machine::current().calls.add(L"CImageList::DragShowNolock", L"%d", show);
  return TRUE;
}
void CImageList::EndDrag() { Machine::current().calls.add(L"CImageList::EndDrag"); }
