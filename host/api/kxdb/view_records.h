#pragma once

#include "kxdb/symbol_table.h"
#include "kxdb/viewport_settings.h"

// The centre lies in the plane through the target, on axes that the view direction and the twist give.
#define KXDB_VIEW_RECORD_MEMBERS(F, OWN)                                 \
  F(KxGePoint2d, centerPoint, setCenterPoint, {})                        \
  F(double, height, setHeight, 1)                                        \
  F(double, width, setWidth, 1)                                          \
  F(KxGePoint3d, target, setTarget, {})                                  \
  F(KxGeVector3d, viewDirection, setViewDirection, KxGeVector3d::kZAxis) \
  F(double, viewTwist, setViewTwist, 0)                                  \
  F(bool, perspectiveEnabled, setPerspectiveEnabled, false)              \
  F(KxDbHardPointerId, visualStyle, setVisualStyle, {})                  \
  KXDB_VIEW_SETTINGS(F)

// A view as the drawing keeps it.
class KxDbAbstractViewTableRecord : public KxDbSymbolTableRecord,
                                    public KxDbUcsAccess<KxDbAbstractViewTableRecord> {
  KXRX_DECLARE(KxDbAbstractViewTableRecord)
  KXDB_MEMBERS(KXDB_VIEW_RECORD_MEMBERS)

 public:
  // Whether the view looks along an axis, and then from which side.
  bool isViewOrthographic(KxDb::OrthographicView& side) const;
};

#define KXDB_NAMED_VIEW_MEMBERS(F, OWN)                 \
  F(bool, isPaperspaceView, setIsPaperspaceView, false) \
  F(KxString, getLayerState, setLayerState, {})         \
  F(KxString, annotationScale, setAnnotationScale, {})  \
  F(KxDbSoftPointerId, layout, setLayout, {})

// A view that the user has given a name. One of the paper belongs to the layout on which it was kept.
class KxDbViewTableRecord : public KxDbAbstractViewTableRecord {
  KXRX_DECLARE(KxDbViewTableRecord)
  KXDB_MEMBERS(KXDB_NAMED_VIEW_MEMBERS)
};

class KxDbViewTable : public KxDbSymbolTable {
  KXRX_DECLARE(KxDbViewTable)

 public:
  const KxRxClass* recordClass() const override;
};

#define KXDB_VIEWPORT_RECORD_MEMBERS(F, OWN)                                 \
  F(KxGePoint2d, lowerLeftCorner, setLowerLeftCorner, {})                    \
  F(KxGePoint2d, upperRightCorner, setUpperRightCorner, (KxGePoint2d{1, 1})) \
  KXDB_VIEWPORT_SETTINGS(F)

// A viewport of model space, with its place in the window from 0 to 1.
class KxDbViewportTableRecord : public KxDbAbstractViewTableRecord {
  KXRX_DECLARE(KxDbViewportTableRecord)
  KXDB_MEMBERS(KXDB_VIEWPORT_RECORD_MEMBERS)

 public:
  // What CVPORT counts; 0 when the viewport isn't shown.
  int number() const;
};

#define KXDB_VIEWPORT_TABLE_MEMBERS(F, OWN) F(KxDbSoftPointerId, activeRecord, setActiveRecord, {})

// Records of the same name are the viewports of one arrangement. The user works in the active one.
class KxDbViewportTable : public KxDbSymbolTable {
  KXRX_DECLARE(KxDbViewportTable)
  KXDB_MEMBERS(KXDB_VIEWPORT_TABLE_MEMBERS)

 public:
  const KxRxClass* recordClass() const override;

 private:
  bool takesOneNameTwice() const override { return true; }
};

// The viewports that are shown have this name.
constexpr const wchar_t* viewportActiveNameStr = L"*Active";

class KxDbDatabase;

// The viewport of model space that the user works in.
KxDbObjectId kxdbGetCurVportTableRecordId(const KxDbDatabase* database);
