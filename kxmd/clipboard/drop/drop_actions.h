#pragma once

#include "kxcore/drag_manager.h"
#include "kxdb/database.h"
#include "kxdb/entity.h"

// What is done with the things that can be dropped, each at a point in world coordinates.

// Objects of the drawing that the user has chosen and dragged.
void dropOwnObjects(KxDbDatabase& drawing, const CVrDragItem& item, int code, const KxGePoint3d& at);
void dropDrawing(KxDbDatabase& drawing, const CVrDragItem& item, int code, const KxGePoint3d& at);
void dropObject(KxDbDatabase& drawing, const CVrDragItem& item, const KxGePoint3d& at);
void dropText(KxDbDatabase& drawing, const CVrDragItem& item, const KxGePoint3d& at);
