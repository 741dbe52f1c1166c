#pragma once

#include <map>
#include <memory>
#include <string>

#include "afx/controls.h"
#include "win/bitmaps.h"

class KxDbBlockTableRecord;

class PreviewPicture {
 public:
  PreviewPicture(int width, int height);
  ~PreviewPicture();
  PreviewPicture(const PreviewPicture&) = delete;
  PreviewPicture& operator=(const PreviewPicture&) = delete;

  HDC context() const { return context_; }
  const SIZE size;

 private:
  const HBITMAP bitmap_;
  const HDC context_;
};

// Shows what a block looks like. One that takes long to draw is drawn once, and at first only when the user
// clicks on it.
class CBlockPreview : public CStatic {
 public:
  // To be called when the control has its place.
  void prepare();
  void show(const KxDbBlockTableRecord& block, bool interruptible);
  // Whether the picture only stands for one that took too long.
  bool isIncomplete(const KxDbBlockTableRecord& block) const;

 protected:
  void OnPaint();

  DECLARE_MESSAGE_MAP()

 private:
  using Picture = std::shared_ptr<const PreviewPicture>;
  struct Entry {
    Picture picture;
    bool isComplete;
  };

  SIZE pictureSize() const;
  Picture draw(const KxDbBlockTableRecord& block, bool interruptible);

  std::map<std::wstring, Entry> known_;  // by the names of the blocks
  Picture default_, shown_;
};
