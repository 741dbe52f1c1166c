#pragma once

#include <set>
#include <string>
#include <vector>

#include "afx/ole_item.h"
#include "kxbase/string.h"
#include "win/metafiles.h"

// A font with which an object writes.
struct OleFontRecord {
  KxString faceName;
  int height = 0;  // pixels
  int pointSize = 0;
  double textHeight = 0;  // millimetres in the drawing, also where that counts in inches

  // Of the font itself.
  double ownHeight() const;
};

int pointSizeOf(double pixels);

// Finds the fonts in the picture of an object.
class COleFontScale {
 public:
  // Small ones first.
  static std::vector<OleFontRecord> collectFonts(COleClientItem& item, const SIZE& extent);

 private:
  static int processRecord(HDC context, HANDLETABLE* objects, const ENHMETARECORD* record, int count,
                           LPARAM self);
  void noteFont(HDC context, const ENHMETARECORD& record);

  std::vector<OleFontRecord> fonts_;
  std::set<std::pair<std::wstring, int>> known_;
};
