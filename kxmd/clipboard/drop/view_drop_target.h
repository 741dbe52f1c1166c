#pragma once

#include <memory>

#include "afx/image_list.h"
#include "clipboard/drop/drag_manager.h"
#include "clipboard/drop/drop_preview.h"

// Takes what the user drops on a drawing view, and shows it to him on the way.
class CViewDropTarget : public CVrDropTarget {
 public:
  explicit CViewDropTarget(HWND window);
  ~CViewDropTarget() override;
  CViewDropTarget(const CViewDropTarget&) = delete;
  CViewDropTarget& operator=(const CViewDropTarget&) = delete;

  HWND window() const override { return window_; }
  DWORD dragEnter(const COleDataObject& data, DWORD keys, const POINT& at) override;
  void dragLeave() override;
  DWORD dragOver(const COleDataObject& data, DWORD keys, const POINT& at) override;
  bool performDrop() override;
  bool drop(const COleDataObject& data, DWORD effect, const POINT& at) override;
  DWORD dropEx(const COleDataObject& data, DWORD usual, DWORD allowed, const POINT& at) override;
  void declareKinds() override;
  void endDrag() override;

 private:
  void beginDragFeedback(const COleDataObject& data, const POINT& at);
  void clearDragFeedback();

  const HWND window_;
  std::unique_ptr<ShownPreview> preview_;   // of a drawing
  std::unique_ptr<class DragImage> image_;  // of a tool
};
