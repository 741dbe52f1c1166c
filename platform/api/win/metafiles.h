#pragma once

#include <cstddef>

#include "win/gdi.h"

// Pictures that are kept as the calls that draw them. Enhanced ones hold records in the published layout: a
// type and a size, both 32 bits wide, and then the values of the call.
struct HENHMETAFILE__;
using HENHMETAFILE = HENHMETAFILE__*;

enum EnhMetaRecordType : DWORD {
  EMR_HEADER = 1,
  EMR_POLYBEZIER = 2,
  EMR_POLYGON = 3,
  EMR_POLYLINE = 4,
  EMR_POLYBEZIERTO = 5,
  EMR_POLYLINETO = 6,
  EMR_POLYPOLYLINE = 7,
  EMR_POLYPOLYGON = 8,
  EMR_SETWINDOWEXTEX = 9,
  EMR_SETWINDOWORGEX = 10,
  EMR_SETVIEWPORTEXTEX = 11,
  EMR_SETVIEWPORTORGEX = 12,
  EMR_EOF = 14,
  EMR_SETPIXELV = 15,
  EMR_SETMAPMODE = 17,
  EMR_SETBKMODE = 18,
  EMR_SETTEXTCOLOR = 24,
  EMR_SETBKCOLOR = 25,
  EMR_MOVETOEX = 27,
  EMR_SAVEDC = 33,
  EMR_RESTOREDC = 34,
  EMR_SETWORLDTRANSFORM = 35,
  EMR_MODIFYWORLDTRANSFORM = 36,
  EMR_SELECTOBJECT = 37,
  EMR_CREATEPEN = 38,
  EMR_CREATEBRUSHINDIRECT = 39,
  EMR_DELETEOBJECT = 40,
  EMR_ANGLEARC = 41,
  EMR_RECTANGLE = 43,
  EMR_PIE = 47,
  EMR_LINETO = 54,
  EMR_ARCTO = 55,
  EMR_POLYDRAW = 56,
  EMR_BEGINPATH = 59,
  EMR_ENDPATH = 60,
  EMR_FILLPATH = 62,
  EMR_STROKEANDFILLPATH = 63,
  EMR_STROKEPATH = 64,
  EMR_SELECTCLIPPATH = 67,
  EMR_ABORTPATH = 68,
  EMR_STRETCHDIBITS = 81,
  EMR_EXTCREATEFONTINDIRECTW = 82,
  EMR_EXTTEXTOUTA = 83,
  EMR_EXTTEXTOUTW = 84,
  EMR_POLYBEZIER16 = 85,
  EMR_POLYGON16 = 86,
  EMR_POLYLINE16 = 87,
  EMR_POLYBEZIERTO16 = 88,
  EMR_POLYLINETO16 = 89,
  EMR_POLYPOLYLINE16 = 90,
  EMR_POLYPOLYGON16 = 91,
  EMR_POLYDRAW16 = 92,
  EMR_EXTCREATEPEN = 95,
};

struct ENHMETARECORD {
  DWORD iType;
  DWORD nSize;  // of the whole record, in bytes
};

// How an object of a device context looks; false when there is none of that kind.
struct LOGPEN {
  int lopnStyle = PS_SOLID;
  POINT lopnWidth;
  COLORREF lopnColor = 0;
};
constexpr int BS_SOLID = 0;
constexpr int BS_NULL = 1;
struct LOGBRUSH {
  int lbStyle = BS_SOLID;
  COLORREF lbColor = 0;
};
constexpr UINT OBJ_PEN = 1;
constexpr UINT OBJ_BRUSH = 2;
constexpr UINT OBJ_FONT = 6;
HGDIOBJ GetCurrentObject(HDC context, UINT kind);
BOOL GetPenDescription(HPEN pen, LOGPEN* description);
BOOL GetBrushDescription(HBRUSH brush, LOGBRUSH* description);
COLORREF GetTextColor(HDC context);

// A context whose drawing becomes a picture. The frame, in hundredths of a millimetre, is what the picture
// shows; all that is drawn when there is none.
HDC CreateEnhMetaFileW(HDC reference, LPCWSTR file, const RECT* frame, LPCWSTR description);
// Ends the context.
HENHMETAFILE CloseEnhMetaFile(HDC context);
BOOL DeleteEnhMetaFile(HENHMETAFILE picture);

// Answer the size, or the number of bytes that were copied.
UINT GetEnhMetaFileBits(HENHMETAFILE picture, UINT size, BYTE* bytes);
// Null when the bytes aren't those of a picture.
HENHMETAFILE SetEnhMetaFileBits(UINT size, const BYTE* bytes);
// What the picture shows, in hundredths of a millimetre.
RECT EnhMetaFileFrame(HENHMETAFILE picture);

// The objects that a picture has made so far. The first place stands for the picture itself.
using HANDLETABLE = HGDIOBJ;
// Answers 0 to end the walk.
using ENHMFENUMPROC = int (*)(HDC context, HANDLETABLE* objects, const ENHMETARECORD* record, int objectCount,
                              LPARAM data);
// False when the walk was ended or the picture is damaged. What the records change in the context goes back
// at the end.
BOOL EnumEnhMetaFile(HDC context, HENHMETAFILE picture, ENHMFENUMPROC procedure, LPARAM data);
BOOL PlayEnhMetaFileRecord(HDC context, HANDLETABLE* objects, const ENHMETARECORD* record, UINT objectCount);
// Draws it into the place.
BOOL PlayEnhMetaFile(HDC context, HENHMETAFILE picture, const RECT* place);

// What stands before the bytes of an older picture where programs exchange it. The extents are in hundredths
// of a millimetre.
struct METAFILEPICT {
  LONG mm = MM_ANISOTROPIC;
  LONG xExt = 0;
  LONG yExt = 0;
};

constexpr int EmfToWmfBitsFlagsEmbedEmf = 1;
// The older form of a picture. Answers the size; fills the buffer when there is one that is large enough.
UINT GdipEmfToWmfBits(HENHMETAFILE picture, UINT size, BYTE* bytes, int mappingMode, int flags);
// The enhanced form of an older picture; null when the bytes aren't those of one.
HENHMETAFILE SetWinMetaFileBits(UINT size, const BYTE* bytes, HDC reference, const METAFILEPICT* description);
