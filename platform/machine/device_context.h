#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/machine/pixels.h"
#include "win/bitmaps.h"

class CDC;
class CGdiObject;

struct HGDIOBJ__ {
  enum Kind { Pen, Brush, Font, Bitmap, Palette } kind;
  COLORREF color = 0;
  int width = 0;
  bool isHollow = false;  // a brush that leaves what is there
  LOGFONTW font = {};
  Pixels pixels = {};
  int depth = 24;                              // of a bitmap's colours
  int selected = 0;                            // into so many device contexts
  std::shared_ptr<CGdiObject> temporary = {};  // the class library's object that is lent out
};

struct HICON__ {
  std::wstring name;
};

// One that its maker must delete.
HGDIOBJ makeTool(const HGDIOBJ__& object);

// A device context that remembers what was drawn on it, in the device's own coordinates.
struct HDC__ {
  struct Drawn {
    enum Shape { Pixel, Line, Area, Text, Focus, Icon, Picture } shape;
    COLORREF color;  // of the brush for an area
    struct Point {
      double x;
      double y;
    };
    std::vector<Point> points;
    std::wstring text = {};
    Pixels pixels = {};
  };

  HDC__() = default;
  ~HDC__() { release(); }
  HDC__(const HDC__&) = delete;
  HDC__& operator=(const HDC__&) = delete;

  Drawn::Point toDevice(int x, int y) const;
  // Puts a picture on the bitmap that is selected, or remembers it.
  void put(const RECT& place, const Pixels& picture);
  HGDIOBJ& selected(HGDIOBJ__::Kind kind);
  // Lets go of the objects that are selected.
  void release();

  int mode = GM_COMPATIBLE;
  XFORM transform;
  HGDIOBJ__ ownPen{.kind = HGDIOBJ__::Pen, .width = 1, .selected = 1};
  HGDIOBJ__ ownBrush{.kind = HGDIOBJ__::Brush, .color = RGB(255, 255, 255), .selected = 1};
  HGDIOBJ__ ownFont{.kind = HGDIOBJ__::Font, .selected = 1};
  HGDIOBJ pen = &ownPen;
  HGDIOBJ brush = &ownBrush;
  HGDIOBJ font = &ownFont;
  HGDIOBJ bitmap = nullptr;  // of a context in memory
  HGDIOBJ palette = nullptr;
  COLORREF textColor = RGB(0, 0, 0);
  COLORREF backColor = RGB(255, 255, 255);
  int backMode = OPAQUE;
  int stretchMode = COLORONCOLOR;
  POINT position;
  std::vector<Drawn> drawn;
  std::shared_ptr<CDC> temporary;  // the class library's object that is lent out
};
