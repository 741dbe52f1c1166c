#pragma once

#include "kxdb/entity.h"
#include "kxdb/viewport_settings.h"

// How it shows the model.
#define KXDB_VIEWPORT_VIEW(F)                                            \
  F(KxGePoint3d, viewTarget, setViewTarget, {})                          \
  F(KxGeVector3d, viewDirection, setViewDirection, KxGeVector3d::kZAxis) \
  F(KxGePoint2d, viewCenter, setViewCenter, {})                          \
  F(double, viewHeight, setViewHeight, 1)                                \
  F(double, twistAngle, setTwistAngle, 0)                                \
  F(bool, perspectiveEnabled, setPerspectiveEnabled, false)              \
  F(KxDbHardPointerId, visualStyle, setVisualStyle, {})                  \
  F(KxString, annotationScale, setAnnotationScale, {})                   \
  KXDB_VIEW_SETTINGS(F)

// A viewport may be cut along an entity beside it. The centre, the width and the height lie on the paper;
// what starts with "view" tells what is seen there.
#define KXDB_VIEWPORT_MEMBERS(F, OWN)                                   \
  F(int, number, setNumber, 0)                                          \
  F(KxGePoint3d, centerPoint, setCenterPoint, {})                       \
  F(double, width, setWidth, 1)                                         \
  F(double, height, setHeight, 1)                                       \
  F(bool, isLocked, setIsLocked, false)                                 \
  KXDB_VIEWPORT_VIEW(F)                                                 \
  KXDB_VIEWPORT_SETTINGS(F)                                             \
  F(KxDbSoftPointerId, nonRectClipEntityId, setNonRectClipEntityId, {}) \
  F(bool, isOn, setIsOn, true)                                          \
  OWN(bool, clipsAlongEntity, true)                                     \
  OWN(KxArray<KxDbSoftPointerId>, frozenLayers, KxArray<KxDbSoftPointerId>())

// A hole in the paper through which a layout shows model space.
class KxDbViewport : public KxDbEntity, public KxDbUcsAccess<KxDbViewport> {
  KXRX_DECLARE(KxDbViewport)
  KXDB_MEMBERS(KXDB_VIEWPORT_MEMBERS)

 public:
  // Starts it as new ones are in that drawing.
  void setDatabaseDefaults(const KxDbDatabase* database);
  // How large the model is on the paper; 0 when the viewport shows nothing.
  double customScale() const { return viewHeight() > 0 ? height() / viewHeight() : 0; }
  // Whether it is cut along an entity now. Without one there is nothing to switch on.
  bool isNonRectClipOn() const;
  Kstx::ErrorStatus setNonRectClipOn(bool on) { return change(clipsAlongEntity_, on); }

  // Layers that aren't seen here, whatever other views show.
  KxArray<KxDbObjectId> getFrozenLayerList() const;
  bool isLayerFrozenInViewport(KxDbObjectId layer) const { return frozenLayers_.contains(layer); }
  Kstx::ErrorStatus freezeLayersInViewport(const KxArray<KxDbObjectId>& layers);
  Kstx::ErrorStatus thawLayersInViewport(const KxArray<KxDbObjectId>& layers);

  // Its sides stay parallel to those of the paper, and what it shows grows with it.
  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;
  void list() const override;

 protected:
  bool subWorldDraw(KxGiWorldDraw* draw) override;
};
