#pragma once

#include <memory>

#include "kxbase/geometry.h"
#include "kxdb/entity.h"
#include "kxdb/file_way.h"

class COleClientItem;
class OleFrameItem;

// The natural size is that of the object itself, in hundredths of a millimetre; 0 while nobody knows it.
#define KXDB_OLE2_FRAME_MEMBERS(F, OWN)                                    \
  OWN(KxGePoint3d, upperLeft, {})                                          \
  OWN(KxGePoint3d, upperRight, {})                                         \
  OWN(KxGePoint3d, lowerLeft, {})                                          \
  OWN(KxGePoint3d, lowerRight, {})                                         \
  F(int, outputQuality, setOutputQuality, 2)                               \
  F(bool, lockAspect, setLockAspect, true)                                 \
  F(int, naturalWidth, setNaturalWidth, 0)                                 \
  F(int, naturalHeight, setNaturalHeight, 0)                               \
  F(KxArray<std::uint8_t>, itemData, setItemData, KxArray<std::uint8_t>()) \
  F(KxDbFileWay, fileWay, setFileWay, {})

// Shows an object of another application.
class KxDbOle2Frame : public KxDbEntity {
  KXRX_DECLARE(KxDbOle2Frame)
  KXDB_MEMBERS(KXDB_OLE2_FRAME_MEMBERS)

 public:
  struct Corners {
    KxGePoint3d upperLeft, upperRight, lowerLeft, lowerRight;
  };

  KxDbOle2Frame();
  ~KxDbOle2Frame() override;

  // The object itself, which goes with the frame. What is done to it changes the drawing. Null when there
  // can't be any.
  COleClientItem* getOleClientItem() const;

  KxGePoint3d location() const { return upperLeft_; }
  Kstx::ErrorStatus setLocation(const KxGePoint3d& location);
  Corners position() const { return {upperLeft_, upperRight_, lowerLeft_, lowerRight_}; }
  Kstx::ErrorStatus setPosition(const Corners& corners);

  // While its aspect is locked, each side takes the other one along.
  double wcsWidth() const { return upperLeft_.distanceTo(upperRight_); }
  double wcsHeight() const { return upperLeft_.distanceTo(lowerLeft_); }
  Kstx::ErrorStatus setWcsWidth(double width);
  Kstx::ErrorStatus setWcsHeight(double height);

  // Counts the frame as changed, so that it can be taken back, though none of its members has changed.
  Kstx::ErrorStatus assertWriteEnabled(bool keepsUndo = true, bool isModified = true);

  // What it tells of the font of its text, in its extended data; empty until somebody has chosen one.
  void keepFontRecord();

  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;
  void list() const override;

 protected:
  bool subWorldDraw(KxGiWorldDraw* draw) override;

 private:
  friend class OleFrameItem;
  Kstx::ErrorStatus resize(double width, double height);

  std::unique_ptr<OleFrameItem> item_;
};
