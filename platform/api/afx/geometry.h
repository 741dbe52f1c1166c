/*
 * Adds constructors and arithmetic to the plain SIZE, POINT and RECT without adding fields, so the
 * objects can be passed where the plain structures are wanted.
 */
#pragma once

#include "win/types.h"

struct CSize : SIZE {
  CSize() = default;
  CSize(LONG width, LONG height) : SIZE{width, height} {}
  CSize(SIZE size) : SIZE(size) {}
};

struct CPoint : POINT {
  CPoint() = default;
  CPoint(LONG px, LONG py) : POINT{px, py} {}
  CPoint(POINT point) : POINT(point) {}
};

struct CRect : RECT {
  CRect() = default;
  CRect(LONG l, LONG t, LONG r, LONG b) : RECT{l, t, r, b} {}
  CRect(const RECT& rect) : RECT(rect) {}
  CRect(POINT from, SIZE size) : RECT{from.x, from.y, from.x + size.cx, from.y + size.cy} {}

  int Width() const { return right - left; }
  int Height() const { return bottom - top; }
  CSize Size() const { return {Width(), Height()}; }
  CPoint TopLeft() const { return {left, top}; }
  /* Division drops the fraction toward zero: edges 0 and 5 give 2, edges -5 and 0 give -2. */
  CPoint CenterPoint() const { return {(left + right) / 2, (top + bottom) / 2}; }
  BOOL IsRectEmpty() const { return right <= left || bottom <= top; }
  /* Right and bottom lie outside: from 0 to 10, 9 is a hit and 10 is not, which fits Width() being
     10. */
  BOOL PtInRect(POINT at) const { return at.x >= left && at.x < right && at.y >= top && at.y < bottom; }

  void SetRect(LONG l, LONG t, LONG r, LONG b) { *this = CRect(l, t, r, b); }
  void OffsetRect(LONG x, LONG y) { *this = CRect(left + x, top + y, right + x, bottom + y); }
  void InflateRect(LONG x, LONG y) { *this = CRect(left - x, top - y, right + x, bottom + y); }
  /* Nothing stops the edges from crossing: a width of 4 deflated by 3 becomes -2, which
     IsRectEmpty reports as empty. */
  void DeflateRect(LONG x, LONG y) { InflateRect(-x, -y); }
  void DeflateRect(LONG l, LONG t, LONG r, LONG b) {
    *this = CRect(left + l, top + t, right - r, bottom - b);
  }
};
