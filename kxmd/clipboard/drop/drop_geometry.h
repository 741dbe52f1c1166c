#pragma once

#include <optional>

#include "kxcore/drag_manager.h"
#include "win/types.h"

// What is done with a dropped drawing, by the codes of the drag manager and of the menu: others above 0
// nothing, others below it the same as 0.
enum DropCode {
  kMoveHere = 1,
  kCopyHere = 2,
  kBlockHere = 3,        // of objects that are copied
  kInsertObjects = -1,   // a drawing is taken apart here
  kInsertBlock = -2,     // it stays a block
  kInsertAtOrigin = -3,  // its objects keep their coordinates
  kNothing = 0,          // only in the menu
};

struct DropResult {
  bool isDone = false;
  std::optional<int> choice = {};  // none when there was no menu
};

// What was dropped where; it may have to wait for its turn while others come.
struct Drop {
  HWND window = nullptr;
  CVrDragItem item = {};
  POINT pixel{};
  int code = 0;
};
// As the drag manager knows the last one.
Drop lastDrop(HWND window);

// Carries it out. With the menu the user says what he wants.
DropResult dropGeometry(const Drop& drop, bool showsMenu);

// Makes the drawing that the window shows the current one.
void activateDocumentOf(HWND window);

void cmdDropgeom();
