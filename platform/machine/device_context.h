#pragma once

#include <vector>

#include "win/gdi.h"

struct HGDIOBJ__ {
  enum Kind { Pen, Brush } kind;
  COLORREF color;
  int width;
  int selected = 0;  // into so many device contexts
};

// A device context that remembers what was drawn on it, in the device's own coordinates.
struct HDC__ {
  struct Drawn {
    enum Shape { Pixel, Line, Area } shape;
    COLORREF color;  // of the brush for an area
    struct Point {
      double x;
      double y;
    };
    std::vector<Point> points;
  };

  HDC__() = default;
  HDC__(const HDC__&) = delete;
  HDC__& operator=(const HDC__&) = delete;

  Drawn::Point toDevice(int x, int y) const;

  int mode = GM_COMPATIBLE;
  XFORM transform;
  HGDIOBJ__ ownPen{HGDIOBJ__::Pen, RGB(0, 0, 0), 1, 1};
  HGDIOBJ__ ownBrush{HGDIOBJ__::Brush, RGB(255, 255, 255), 0, 1};
  HGDIOBJ pen = &ownPen;
  HGDIOBJ brush = &ownBrush;
  POINT position;
  std::vector<Drawn> drawn;
};
