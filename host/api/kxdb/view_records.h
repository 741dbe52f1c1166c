#pragma once

#include "kxbase/geometry.h"
#include "kxdb/symbol_table.h"

namespace KxDb {
enum OrthographicView { kNonOrthoView, kTopView, kBottomView, kFrontView, kBackView, kLeftView, kRightView };
}

// The centre lies in the plane through the target, on axes that the view direction and the twist give.
#define KXDB_VIEW_RECORD_MEMBERS(F, OWN)                                 \
  F(KxGePoint2d, centerPoint, setCenterPoint, {})                        \
  F(double, height, setHeight, 1)                                        \
  F(double, width, setWidth, 1)                                          \
  F(KxGePoint3d, target, setTarget, {})                                  \
  F(KxGeVector3d, viewDirection, setViewDirection, KxGeVector3d::kZAxis) \
  F(double, viewTwist, setViewTwist, 0)                                  \
  F(bool, perspectiveEnabled, setPerspectiveEnabled, false)              \
  F(KxDbHardPointerId, visualStyle, setVisualStyle, {})

// A view as the drawing keeps it.
class KxDbAbstractViewTableRecord : public KxDbSymbolTableRecord {
  KXRX_DECLARE(KxDbAbstractViewTableRecord)
  KXDB_MEMBERS(KXDB_VIEW_RECORD_MEMBERS)

 public:
  // Whether the view looks along an axis, and then from which side.
  bool isViewOrthographic(KxDb::OrthographicView& side) const;
};

#define KXDB_VIEWPORT_RECORD_MEMBERS(F, OWN)              \
  F(KxGePoint2d, lowerLeftCorner, setLowerLeftCorner, {}) \
  F(KxGePoint2d, upperRightCorner, setUpperRightCorner, (KxGePoint2d{1, 1}))

// A viewport of model space, with its place in the window from 0 to 1.
class KxDbViewportTableRecord : public KxDbAbstractViewTableRecord {
  KXRX_DECLARE(KxDbViewportTableRecord)
  KXDB_MEMBERS(KXDB_VIEWPORT_RECORD_MEMBERS)
};

class KxDbViewportTable : public KxDbSymbolTable {
  KXRX_DECLARE(KxDbViewportTable)

 public:
  const KxRxClass* recordClass() const override;
};

// The viewports that are shown have this name.
constexpr const wchar_t* viewportActiveNameStr = L"*Active";

class KxDbDatabase;

// The viewport of model space that the user works in.
KxDbObjectId kxdbGetCurVportTableRecordId(const KxDbDatabase* database);
