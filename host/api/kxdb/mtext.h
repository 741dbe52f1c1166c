#pragma once

#include <memory>

#include "kxbase/array.h"
#include "kxbase/geometry.h"
#include "kxdb/annotation_members.h"
#include "kxdb/entity.h"

class KxDbField;
class KxDbTextEditorServices;
class MTextState;

// Characters of one line that look alike.
struct KxDbMTextFragment {
  KxGePoint3d location;  // where their baseline starts
  KxString text;
  double height = 0;
  double widthFactor = 1;
  double oblique = 0;  // in radians
  KxCmEntityColor color;
};

#define KXDB_MTEXT_MEMBERS(F, OWN)                                              \
  KXDB_ANNOTATION_MEMBERS(F)                                                    \
  OWN(KxString, contents, {})                                                   \
  F(KxGePoint3d, location, setLocation, {})                                     \
  F(KxGeVector3d, normal, setNormal, KxGeVector3d::kZAxis)                      \
  F(KxGeVector3d, direction, setDirection, KxGeVector3d::kXAxis)                \
  F(KxDbHardPointerId, textStyle, setTextStyle, {})                             \
  F(double, textHeight, setTextHeight, 0)                                       \
  F(double, width, setWidth, 0)                                                 \
  F(double, height, setHeight, 0)                                               \
  F(int, attachment, setAttachment, 1)                                          \
  F(int, lineSpacingStyle, setLineSpacingStyle, 1)                              \
  F(double, lineSpacingFactor, setLineSpacingFactor, 1)                         \
  F(bool, backgroundFillOn, setBackgroundFill, false)                           \
  F(KxCmColor, getBackgroundFillColor, setBackgroundFillColor, {})              \
  F(double, getBackgroundScaleFactor, setBackgroundScaleFactor, 1.5)            \
  F(double, getBackgroundTransparency, setBackgroundTransparency, 0)            \
  F(bool, useBackgroundColorOn, setUseBackgroundColor, false)                   \
  F(KxDbMText::ColumnType, getColumnType, setColumnType, KxDbMText::kNoColumns) \
  F(int, getColumnCount, setColumnCount, 1)                                     \
  F(double, getColumnWidth, setColumnWidth, 0)                                  \
  F(double, getColumnGutterWidth, setColumnGutterWidth, 0)                      \
  F(bool, getColumnAutoHeight, setColumnAutoHeight, false)                      \
  OWN(KxArray<double>, columnHeights, KxArray<double>())

// Text of several lines with format codes in its contents. A width or height of 0 is the text's own. The
// attachment goes from 1 (top left) over 2 (top centre) to 9 (bottom right); the line spacing style is 1 for
// at least and 2 for exactly.
class KxDbMText : public KxDbEntity {
  KXRX_DECLARE(KxDbMText)

 public:
  enum ColumnType : int { kNoColumns = 0, kStaticColumns = 1, kDynamicColumns = 2 };
  static const wchar_t* const paragraphBreak;

  KXDB_MEMBERS(KXDB_MTEXT_MEMBERS)

 public:
  KxDbMText();
  ~KxDbMText() override;

  // With the values of fields in their places.
  KxString contents() const;
  Kstx::ErrorStatus contents(KxString& contents) const;
  Kstx::ErrorStatus setContents(const KxString& contents);
  // With %<\_FldIdx n>% where the n-th of the fields stands. These are closed; the text keeps them, or copies
  // of those that belong to another.
  Kstx::ErrorStatus setContents(const KxString& contents, const KxArray<KxDbField*>& fields);
  // For text that is being typed: keeps the fields. Answers whether the text should be redrawn now, which can
  // wait while the user types on.
  bool updateContents(const KxString& contents);
  // As it reads, without codes.
  Kstx::ErrorStatus text(KxString& plain) const;

  // The angle from the x axis that the text's plane has by itself.
  double rotation() const;
  Kstx::ErrorStatus setRotation(double angle);
  Kstx::ErrorStatus setAttachmentMovingLocation(int attachment);

  // Of the lines as they are laid out: the width of the longest, and the height down to the last baseline.
  double actualWidth() const;
  double actualHeight() const;

  // 0 when the column has none of its own.
  double getColumnHeight(int column) const;
  Kstx::ErrorStatus setColumnHeight(int column, double height);
  // All settings of columns, and also the heights of those beyond their number.
  Kstx::ErrorStatus setColumnsOf(const KxDbMText& other);
  // What the lines take in a column that has no height of its own.
  double getManualColumnHeight(int column) const;

  // Lays the text out, and gives it away a run of equal characters at a time until the callback answers 0.
  using FragmentCallback = int (*)(const KxDbMTextFragment& fragment, void* data);
  void explodeFragments(FragmentCallback callback, void* data = nullptr) const;

  // Where the text is delivered whenever it is laid out; setting contents then does so at once.
  void setTextEditorServices(KxDbTextEditorServices* services);
  // For one that stands for single-line text.
  void setStaysOnOneLine(bool stays);

  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;
  void list() const override;

 protected:
  bool subWorldDraw(KxGiWorldDraw* draw) override;

 private:
  friend Kstx::ErrorStatus kxdbGetBackgroundFillPoints(const KxDbMText* text, KxArray<KxGePoint3d>& points,
                                                       const KxGeVector3d& normal);

  std::unique_ptr<MTextState> state_;
};

// The corners of each area that the text's background fills, with the first again as the fifth point. Fails
// for a text whose background isn't filled.
Kstx::ErrorStatus kxdbGetBackgroundFillPoints(const KxDbMText* text, KxArray<KxGePoint3d>& points,
                                              const KxGeVector3d& normal);

// Tells the engine that the text is that of a table's cell.
void kxdbPrepareCellText(KxDbMText& text);
