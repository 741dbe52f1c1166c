#pragma once

#include <memory>

#include "kxbase/array.h"
#include "kxbase/geometry.h"
#include "kxdb/entity.h"

class KxDbTextEditorServices;
class MTextState;

#define KXDB_MTEXT_FIELDS(F, OWN)                                               \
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

  KXDB_FIELDS(KXDB_MTEXT_FIELDS)

 public:
  KxDbMText();
  ~KxDbMText() override;

  KxString contents() const { return contents_; }
  Kstx::ErrorStatus contents(KxString& contents) const;
  Kstx::ErrorStatus setContents(const KxString& contents);

  // 0 when the column has none of its own.
  double getColumnHeight(int column) const;
  Kstx::ErrorStatus setColumnHeight(int column, double height);

  // Where the text is delivered whenever it is laid out; setting contents then does so at once.
  void setTextEditorServices(KxDbTextEditorServices* services);

 private:
  std::unique_ptr<MTextState> state_;
};
