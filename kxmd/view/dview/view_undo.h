#pragma once

#include <vector>

#include "view/camera.h"

// What a view was changed by afterwards.
enum class ViewUndoKind { Start, Camera, Hide };

// How a view was before a change.
struct ViewUndoEntry {
  ViewUndoKind kind;
  ViewCamera camera;
  KxGsViewLens lens;
  int renderMode;
};

// In the order of the changes. The first entry is the view at the start and stays there.
using ViewUndoStack = std::vector<ViewUndoEntry>;

void pushViewUndo(ViewUndoStack& stack, const KxGsView& view, ViewUndoKind kind);
void restoreViewUndo(KxGsView& view, const ViewUndoEntry& entry);

// A surface that doesn't keep its picture up to date by itself is drawn anew.
void refreshAfterViewChange();
