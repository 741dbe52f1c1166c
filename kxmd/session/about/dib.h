#pragma once

#include <cstdio>
#include <memory>
#include <vector>

#include "afx/pictures.h"

// A picture as it stands in a bitmap file: the header with its colours, and the rows of pixels.
class CDIBitmap {
 public:
  bool isEmpty() const { return pixels_.empty(); }
  // Of a picture with few colours; null for the others.
  HPALETTE palette() const { return palette_ ? palette_->m_hObject : nullptr; }
  int width() const;
  int height() const;  // also of one whose rows begin at the top

  // Each leaves the picture empty when it fails.
  bool createFromBitmap(CDC& context, const CBitmap& bitmap);
  bool loadFile(const wchar_t* path);
  bool loadFromFile(std::FILE* file);

  bool saveFile(const wchar_t* path) const;
  bool saveToFile(std::FILE* file) const;

  void draw(CDC& context, int x, int y) const { drawStretched(context, x, y, width(), height()); }
  void drawStretched(CDC& context, int x, int y, int toWidth, int toHeight) const;
  // Answers the number of rows painted.
  int paintSection(CDC& context, const CRect& to, const CRect& from) const;

 private:
  const BITMAPINFO* info() const { return reinterpret_cast<const BITMAPINFO*>(info_.data()); }
  bool read(std::FILE* file);

  void createPalette();

  std::vector<BYTE> info_;
  std::vector<BYTE> pixels_;
  std::unique_ptr<CGdiObject> palette_;
};
