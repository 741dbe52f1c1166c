#pragma once

#include <memory>
#include <string>
#include <vector>

#include "win/gdi.h"

class CDC;
class CGdiObject;

struct HGDIOBJ__ {
  enum Kind { Pen, Brush, Font } kind;
  COLORREF color = 0;
  int width = 0;
  bool isHollow = false;  // a brush that leaves what is there
  LOGFONTW font = {};
  int selected = 0;                            // into so many device contexts
  std::shared_ptr<CGdiObject> temporary = {};  // the class library's object that is lent out
};

// A device context that remembers what was drawn on it, in the device's own coordinates.
struct HDC__ {
  struct Drawn {
    enum Shape { Pixel, Line, Area, Text, Focus } shape;
    COLORREF color;  // of the brush for an area
    struct Point {
      double x;
      double y;
    };
    std::vector<Point> points;
    std::wstring text = {};
  };

  HDC__() = default;
  ~HDC__() { release(); }
  HDC__(const HDC__&) = delete;
  HDC__& operator=(const HDC__&) = delete;

  Drawn::Point toDevice(int x, int y) const;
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
  COLORREF textColor = RGB(0, 0, 0);
  COLORREF backColor = RGB(255, 255, 255);
  int backMode = OPAQUE;
  POINT position;
  std::vector<Drawn> drawn;
  std::shared_ptr<CDC> temporary;  // the class library's object that is lent out
};
