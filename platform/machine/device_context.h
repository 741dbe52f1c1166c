#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/machine/pixels.h"
#include "win/bitmaps.h"

class CDC;
class CGdiObject;

// Something that was drawn, in the device's own coordinates.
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
  int penStyle = PS_SOLID;  // of a line
  int penWidth = 1;
  LOGFONTW font = {};     // of a text, with its height in pixels
  double textHeight = 0;  // the same, not rounded
};

// What a device context may draw on.
struct DeviceArea {
  double left, top, right, bottom;
};
// False when nothing of the drawn element lies there.
bool cut(Drawn& element, const DeviceArea& area);

struct HGDIOBJ__ {
  enum Kind { Pen, Brush, Font, Bitmap, Palette } kind;
  COLORREF color = 0;
  int width = 0;
  int style = PS_SOLID;   // of a pen
  bool isHollow = false;  // a brush that leaves what is there
  LOGFONTW font = {};
  Pixels pixels = {};
  std::vector<Drawn> drawn = {};               // over the pixels of a bitmap
  int depth = 24;                              // of a bitmap's colours
  int selected = 0;                            // into so many device contexts
  std::shared_ptr<CGdiObject> temporary = {};  // the class library's object that is lent out
};

struct HICON__ {
  std::wstring name;
};

// One that its maker must delete.
HGDIOBJ makeTool(HGDIOBJ__ object);

// How the units of whoever draws become pixels.
struct Mapping {
  int mode = MM_TEXT;
  POINT windowOrigin{}, viewportOrigin{};
  SIZE window{1, 1}, viewport{1, 1};  // never without an extent
};

// What is saved of a device context and comes back.
struct DeviceState {
  int mode = GM_COMPATIBLE;
  XFORM transform;
  Mapping mapping;
  HGDIOBJ pen = nullptr;
  HGDIOBJ brush = nullptr;
  HGDIOBJ font = nullptr;
  HGDIOBJ bitmap = nullptr;  // of a context in memory
  HGDIOBJ palette = nullptr;
  COLORREF textColor = RGB(0, 0, 0);
  COLORREF backColor = RGB(255, 255, 255);
  int backMode = OPAQUE;
  int stretchMode = COLORONCOLOR;
  POINT position;
  std::optional<DeviceArea> clip;

  // All but the palette.
  std::array<HGDIOBJ, 4> tools() const { return {pen, brush, font, bitmap}; }
};

// A device context that remembers what was drawn on it.
struct HDC__ : DeviceState {
  using Drawn = ::Drawn;

  HDC__();
  ~HDC__() { release(); }
  HDC__(const HDC__&) = delete;
  HDC__& operator=(const HDC__&) = delete;

  Drawn::Point toDevice(double x, double y) const;
  // How many pixels a unit has, on the whole.
  double scale() const;
  void add(Drawn element);
  // Puts a picture on the bitmap that is selected, or remembers it.
  void put(const RECT& place, const Pixels& picture);
  HGDIOBJ& selected(HGDIOBJ__::Kind kind);
  // Goes back to the state that was saved as this number, from 1 on.
  void restore(std::size_t number);
  // Lets go of the objects that are selected.
  void release();

  HGDIOBJ__ ownPen{.kind = HGDIOBJ__::Pen, .width = 1, .selected = 1};
  HGDIOBJ__ ownBrush{.kind = HGDIOBJ__::Brush, .color = RGB(255, 255, 255), .selected = 1};
  HGDIOBJ__ ownFont{.kind = HGDIOBJ__::Font, .selected = 1};
  std::vector<Drawn> drawn;        // what isn't on a bitmap
  std::size_t pixelsDrawn = 0;     // of the pictures that came there from records
  std::vector<DeviceState> saved;  // their objects count as selected
  std::shared_ptr<CDC> temporary;  // the class library's object that is lent out
};
