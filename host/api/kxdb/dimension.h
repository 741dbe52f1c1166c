#pragma once

#include <functional>

#include "kxdb/annotation_members.h"
#include "kxdb/entity.h"

class DimensionParts;
class KxDbDimStyleTableRecord;

// The name of the blocks that draw dimensions. They stand in no table.
constexpr const wchar_t* kKxDbDimensionBlock = L"*D";

// What a dimension keeps for one of the scales for which it is shown. Each kind uses its own of the points.
struct KxDbDimensionData {
  KxGePoint3d chordPoint = {};
  KxGePoint3d farChordPoint = {};
  KxGePoint3d textPosition = {};
  bool isUsingDefaultTextPosition = true;
  KxGePoint3d overrideCenter = {};
  KxGePoint3d jogPoint = {};

  friend bool operator==(const KxDbDimensionData&, const KxDbDimensionData&) = default;
};

// The extended data of every object were dimensions' own in earlier versions. Values below 0, and styles of
// null, are those of the dimension's style.
#define KXDB_DIMENSION_MEMBERS(F, OWN)                                       \
  KXDB_ANNOTATION_MEMBERS(F)                                                 \
  F(KxDbHardPointerId, dimensionStyle, setDimensionStyle, {})                \
  F(KxGeVector3d, normal, setNormal, KxGeVector3d::kZAxis)                   \
  F(KxString, dimensionText, setDimensionText, {})                           \
  F(int, textAttachment, setTextAttachment, 5)                               \
  F(double, textWidth, setTextWidth, 0)                                      \
  OWN(KxGePoint3d, textPosition, {})                                         \
  OWN(bool, isUsingDefaultTextPosition, true)                                \
  OWN(KxDbHardOwnerId, dimBlockId, {})                                       \
  OWN(KxDbHardPointerId, ownDimtxsty, {})                                    \
  OWN(double, ownDimtxt, -1)                                                 \
  OWN(double, ownDimscale, -1)                                               \
  OWN(bool, hasOwnDimlfac, false)                                            \
  OWN(double, ownDimlfac, 1)                                                 \
  OWN(KxArray<KxDbDimensionData>, contextData, KxArray<KxDbDimensionData>()) \
  OWN(KxArray<KxDbXData>, earlierExtendedData, KxArray<KxDbXData>())         \
  OWN(double, ownDimasz, -1)                                                 \
  OWN(double, ownDimexo, -1)                                                 \
  OWN(double, ownDimexe, -1)                                                 \
  OWN(int, ownDimdec, -1)

// Measures between points. It is drawn by a block of its own, which is made anew whenever a changed dimension
// is closed.
class KxDbDimension : public KxDbEntity {
  KXRX_DECLARE(KxDbDimension)
  KXDB_MEMBERS(KXDB_DIMENSION_MEMBERS)

 public:
  ~KxDbDimension() override;

  // As the points have it, without the linear factor; angles in radians.
  virtual double measurement() const = 0;
  // The measured value as it is shown.
  virtual KxString measurementText() const;
  // With what the user wrote around or instead of it.
  KxString shownText() const;

  KxGePoint3d textPosition() const { return textPosition_; }
  // Where the user wants it, from then on.
  Kstx::ErrorStatus setTextPosition(const KxGePoint3d& position);
  bool isUsingDefaultTextPosition() const { return isUsingDefaultTextPosition_; }
  Kstx::ErrorStatus useDefaultTextPosition();

  KxDbObjectId dimtxsty() const;
  Kstx::ErrorStatus setDimtxsty(KxDbObjectId style);
  double dimtxt() const;
  Kstx::ErrorStatus setDimtxt(double height);
  // 0 for an annotative one, which is as large as its scales want it.
  double dimscale() const;
  Kstx::ErrorStatus setDimscale(double scale);
  // Lengths are shown times this; below 0 it only counts on the paper of a layout.
  double dimlfac() const;
  Kstx::ErrorStatus setDimlfac(double factor);

  double dimasz() const;
  Kstx::ErrorStatus setDimasz(double size);
  double dimexo() const;
  Kstx::ErrorStatus setDimexo(double offset);
  double dimexe() const;
  Kstx::ErrorStatus setDimexe(double length);
  int dimdec() const;
  Kstx::ErrorStatus setDimdec(int decimals);

  // The values of its style, and its own in their places.
  Kstx::ErrorStatus getDimstyleData(KxDbDimStyleTableRecord* data) const;

  KxDbObjectId dimBlockId() const { return dimBlockId_; }
  // Without force a block that fits stays as it is. That of a dimension in no drawing goes with it.
  bool recomputeDimBlock(bool force = true);

  const KxArray<KxDbDimensionData>& contextData() const { return contextData_; }
  Kstx::ErrorStatus setContextData(const KxArray<KxDbDimensionData>& data) {
    return change(contextData_, data);
  }

  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;
  KxArray<KxGePoint3d> getStretchPoints() const override;
  Kstx::ErrorStatus moveStretchPointsAt(const KxArray<int>& indices, const KxGeVector3d& offset) override;
  void list() const override;

 protected:
  bool subWorldDraw(KxGiWorldDraw* draw) override;

  using VisitPoint = std::function<void(const wchar_t* member, KxGePoint3d& point)>;
  // The points that give the dimension its place and its value.
  virtual void visitPoints(const VisitPoint& visit) = 0;

 private:
  // What its block shows beside the text.
  virtual void addParts(DimensionParts& parts) const = 0;
  void visitConstPoints(
      const std::function<void(const wchar_t* member, const KxGePoint3d& point)>& visit) const;
  void addText(DimensionParts& parts) const;
};
