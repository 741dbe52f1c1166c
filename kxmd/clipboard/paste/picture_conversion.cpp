/*
 * Converts an old-style metafile into a new block of polylines and texts. convertPicture turns the
 * bits into an enhanced metafile and enumerates it; processRecord hands each record to convert and
 * plays those that it leaves. Shapes collect in the order of the records and go into a block only
 * when the whole picture has been read, so a failed enumeration leaves no block. Figures inside a
 * path wait in path_ until it is stroked.
 */
#include "clipboard/paste/picture_conversion.h"

#include <cmath>
#include <memory>
#include <numbers>

#include "access/complain.h"
#include "access/local_message.h"
#include "access/named_blocks.h"
#include "access/variables.h"
#include "clipboard/paste/picture_placement.h"
#include "clipboard/paste/picture_styles.h"
#include "kxcore/main_frame.h"
#include "kxdb/screen_color.h"
#include "kxdb/text.h"
#include "kxdb/vertex_polylines.h"
#include "win/picture_files.h"

namespace {

struct DeletePicture {
  void operator()(HENHMETAFILE picture) const { DeleteEnhMetaFile(picture); }
};
using OwnedPicture = std::unique_ptr<HENHMETAFILE__, DeletePicture>;

using Figure = std::vector<KxGePoint3d>;

// An entity that waits for its block. Vertices need a polyline that is in a drawing.
struct PictureShape {
  std::unique_ptr<KxDbEntity> entity;
  Figure vertices;
};

KxCmColor drawingColor(COLORREF color) {
  // Black becomes color index 7, which is shown in contrast to the background; the mask leaves out
  // the high byte of the COLORREF.
  const bool isBlack = (color & 0xFFFFFF) == 0;
  return isBlack ? KxCmColor(KxCmEntityColor::kByACI, 7) : colorFromScreen(color);
}

// Of the pen, or of the brush of what has no lines.
KxCmColor currentDrawColor(HDC context) {
  LOGPEN pen;
  LOGBRUSH brush;
  // A null pen falls through to the brush, and if that is null too the color stays the default.
  if (GetPenDescription(GetCurrentObject(context, OBJ_PEN), &pen) && pen.lopnStyle != PS_NULL)
    return drawingColor(pen.lopnColor);
  if (GetBrushDescription(GetCurrentObject(context, OBJ_BRUSH), &brush) && brush.lbStyle != BS_NULL)
    return drawingColor(brush.lbColor);
  return {};
}

// Turns the records of a picture into entities, and plays the others so that pens and fonts are the right
// ones.
class CPasteMetaFileProcess {
 public:
  CPasteMetaFileProcess(KxDbDatabase& drawing, const SIZE& view, double unitsPerPixel)
      : drawing_(drawing), placement_(view, unitsPerPixel) {}

  static int processRecord(HDC context, HANDLETABLE* objects, const ENHMETARECORD* record, int count,
                           LPARAM self) {
    // Played records create and select the pens, brushes and fonts that currentDrawColor and
    // addText read back from the context.
    if (!reinterpret_cast<CPasteMetaFileProcess*>(self)->convert(context, *record))
      PlayEnhMetaFileRecord(context, objects, record, static_cast<UINT>(count));
    return 1;
  }

  std::vector<PictureShape> shapes;

 private:
  struct PathFigure {
    Figure points;
    bool isClosed;
  };

  // False for a record that is only to be played.
  bool convert(HDC context, const ENHMETARECORD& record) {
    if (placement_.take(record)) return true;
    const RecordReader reader = readerOf(record);
    switch (record.iType) {
      case EMR_MOVETOEX:
        // The data starts at byte 8, after the type and size that head each record.
        position_ = placement_.point(reader.at<POINT>(8));
        return true;
      case EMR_LINETO:
        return drawOnward(context, {{reader.at<POINT>(8)}, {1}}), true;
      case EMR_POLYBEZIERTO:
      case EMR_POLYLINETO:
      case EMR_POLYBEZIERTO16:
      case EMR_POLYLINETO16:
        // Curves are not computed: the control points of a Bezier become vertices like those of a
        // line.
        return drawOnward(context, pointsOf(record)), true;
      case EMR_POLYBEZIER:
      case EMR_POLYLINE:
      case EMR_POLYPOLYLINE:
      case EMR_POLYBEZIER16:
      case EMR_POLYLINE16:
      case EMR_POLYPOLYLINE16:
        return drawFigures(context, pointsOf(record), false), true;
      case EMR_POLYGON:
      case EMR_POLYPOLYGON:
      case EMR_POLYGON16:
      case EMR_POLYPOLYGON16:
        return drawFigures(context, pointsOf(record), true), true;
      case EMR_EXTTEXTOUTA:
      case EMR_EXTTEXTOUTW:
        return addText(context, record), true;
      case EMR_ARCTO:
      case EMR_POLYDRAW:
      case EMR_STRETCHDIBITS:
      case EMR_POLYDRAW16:
        return true;
    }
    // The range also holds ellipses, rectangles, round rectangles, arcs and chords; they are
    // claimed without making an entity.
    return (record.iType >= EMR_ANGLEARC && record.iType <= EMR_PIE) || convertPath(context, record.iType);
  }

  bool convertPath(HDC context, DWORD type) {
    switch (type) {
      case EMR_BEGINPATH:
        isInPath_ = true;
        path_.clear();
        return true;
      case EMR_ENDPATH:
        // path_ is kept, because the record that strokes or fills it comes after the end.
        isInPath_ = false;
        return true;
      case EMR_ABORTPATH:
        isInPath_ = false;
        path_.clear();
        return true;
      case EMR_STROKEPATH:
      case EMR_STROKEANDFILLPATH:
        // The color is taken now, from the pen selected at the stroke. The exchange leaves path_
        // empty for the next one.
        for (PathFigure& figure : std::exchange(path_, {}))
          makePolyline(context, std::move(figure.points), figure.isClosed);
        return true;
      case EMR_FILLPATH:
      case EMR_SELECTCLIPPATH:
        path_.clear();
        return true;
    }
    return false;
  }

  void drawOnward(HDC context, const RecordPoints& points) {
    // The figure begins at the current position, so it is never empty and back() below is valid
    // even without points.
    Figure figure{position_};
    for (const POINT& point : points.all) figure.push_back(placement_.point(point));
    position_ = figure.back();
    addPolyline(context, std::move(figure), false);
  }

  void drawFigures(HDC context, const RecordPoints& points, bool isClosed) {
    const POINT* next = points.all.data();
    for (const std::size_t count : points.figures) {
      Figure figure;
      // next runs on across figures: with counts 3 and 4 the second figure takes points 3 to 6.
      for (std::size_t i = 0; i < count; ++i) figure.push_back(placement_.point(*next++));
      addPolyline(context, std::move(figure), isClosed && count > 2);
    }
  }

  void addPolyline(HDC context, Figure points, bool isClosed) {
    if (points.size() < 2) return;
    if (isInPath_)
      path_.push_back({std::move(points), isClosed});
    else
      makePolyline(context, std::move(points), isClosed);
  }

  void makePolyline(HDC context, Figure points, bool isClosed) {
    auto line = std::make_unique<KxDb2dPolyline>();
    line->setDatabaseDefaults(&drawing_);
    line->setColor(currentDrawColor(context));
    line->setClosed(isClosed);
    shapes.push_back({std::move(line), std::move(points)});
  }

  void addText(HDC context, const ENHMETARECORD& record) {
    constexpr double kRadiansPerTenth = std::numbers::pi / 1800;
    LOGFONTW font;
    const std::wstring string = textOf(record);
    if (string.empty() || !GetFontDescription(GetCurrentObject(context, OBJ_FONT), &font)) return;
    if (!std::exchange(hasSystemStyle_, true)) makeSystemStyle(drawing_);
    auto text = std::make_unique<KxDbText>();
    text->setDatabaseDefaults(&drawing_);
    text->setColor(drawingColor(GetTextColor(context)));
    if (const KxDbObjectId style = textStyleForFont(drawing_, font); !style.isNull())
      text->setTextStyle(style);
    // For 16 pixels at 96 per inch, 16 * 72 / 96 gives 12 points, which textHeight then converts.
    const double height =
        placement_.textHeight(std::round(font.lfHeight * 72.0 / GetDeviceCaps(context, LOGPIXELSY)));
    // lfOrientation counts tenths of a degree: 900 gives pi / 2.
    const double rotation = font.lfOrientation * kRadiansPerTenth;
    KxGePoint3d position = placement_.point(readerOf(record).at<POINT>(36));
    // Moves the point by one text height across the baseline: for a positive height, down at
    // rotation 0 and to the right at 90 degrees.
    if (!placement_.hasTransform())
      position = position + KxGeVector3d{std::sin(rotation), -std::cos(rotation), 0} * height;
    text->setHeight(height);
    text->setRotation(rotation);
    text->setPosition(position);
    text->setTextString(string.c_str());
    shapes.push_back({std::move(text), {}});
  }

  KxDbDatabase& drawing_;
  PicturePlacement placement_;
  KxGePoint3d position_;
  bool hasSystemStyle_ = false;
  bool isInPath_ = false;
  std::vector<PathFigure> path_;
};

void append(KxDbBlockTableRecord& block, PictureShape& shape) {
  const KxDbObjectPointer<KxDbEntity> entity(shape.entity.release());
  // Must succeed before any vertex is added. A shape that fails is skipped and the others go on.
  if (block.appendKxDbEntity(entity.get()) != Kstx::eOk) return;
  auto* line = KxDb2dPolyline::cast(entity.get());
  // For a text, line is null, but its list is empty and the loop does not run.
  for (const KxGePoint3d& point : shape.vertices) {
    const KxDbObjectPointer<KxDb2dVertex> vertex(new KxDb2dVertex);
    vertex->setPropertiesFrom(line);
    vertex->setPosition(point);
    line->appendVertex(vertex.get());
  }
}

KxDbObjectId makeBlock(KxDbDatabase& drawing, std::vector<PictureShape>& shapes) {
  // Takes the first free name: with WMF0 and WMF1 in the drawing it is WMF2.
  int number = 0;
  const auto name = [&] { return L"WMF" + std::to_wstring(number); };
  while (!findBlock(drawing, name()).isNull()) ++number;
  const auto block = addBlock(drawing, name());
  if (!block) return {};
  for (PictureShape& shape : shapes) append(*block, shape);
  return block->objectId();
}

KxDbObjectId refuse(UINT message, const wchar_t* text) {
  complain(L"%s", messageText(message, text));
  return {};
}

}  // namespace

KxDbObjectId convertPicture(KxDbDatabase& drawing, const std::vector<BYTE>& oldPicture) {
  const OwnedPicture picture(
      SetWinMetaFileBits(static_cast<UINT>(oldPicture.size()), oldPicture.data(), nullptr, nullptr));
  if (!picture) return {};
  const CWnd* view = kxedGetKstxDwgView();
  RECT place{};
  if (view) view->GetClientRect(&place);
  // Also catches a missing view, as place is all zero then. The width must not be 0, since it
  // divides below.
  if (place.left == place.right) return refuse(32052, L"\n***无法在当前环境执行此命令***\n");

  // A VIEWSIZE of 100 and a width of 1000 pixels give 0.05.
  const double unitsPerPixel = realVariable(L"VIEWSIZE").value_or(0) / (2.0 * (place.right - place.left));
  CPasteMetaFileProcess process(drawing, {place.right, place.bottom}, unitsPerPixel);
  const HDC context = CreateCompatibleDC(nullptr);
  const BOOL isWhole = EnumEnhMetaFile(context, picture.get(), CPasteMetaFileProcess::processRecord,
                                       reinterpret_cast<LPARAM>(&process));
  // Freed before the results are checked, so that each return below is covered.
  DeleteDC(context);
  if (!isWhole) return refuse(32053, L"\n***文件内容处理时出错***\n");
  if (process.shapes.empty()) return refuse(32054, L"\n没有任何对象可供转换.\n");
  return makeBlock(drawing, process.shapes);
}
