#pragma once

#include "win/gdi.h"

// Older pictures count in words of 16 bits. Those of today's programs carry their enhanced form in comments,
// in pieces.

enum OldRecordFunction : WORD {
  kEnd = 0,
  kSetBackMode = 0x0102,
  kSetMapMode = 0x0103,
  kDeleteObject = 0x01F0,
  kSelectObject = 0x012D,
  kSetTextColor = 0x0209,
  kSetWindowOrigin = 0x020B,
  kSetWindowExtent = 0x020C,
  kLineTo = 0x0213,
  kMoveTo = 0x0214,
  kCreatePen = 0x02FA,
  kCreateFont = 0x02FB,
  kCreateBrush = 0x02FC,
  kPolygon = 0x0324,
  kPolyline = 0x0325,
  kSetPixel = 0x041F,
  kTextOut = 0x0521,
  kPolyPolygon = 0x0538,
  kEscape = 0x0626,
  kExtTextOut = 0x0A32,
  kStretchBitmap = 0x0F43,
};

constexpr std::size_t kOldPictureHead = 18;  // bytes before the first record
constexpr WORD kCommentEscape = 15;
constexpr DWORD kCommentSignature = 0x43464D57;
constexpr std::size_t kPieceStart = 44;  // in the record of a piece
