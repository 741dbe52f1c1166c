#pragma once

#include "kxbase/array.h"
#include "kxbase/geometry.h"
#include "kxbase/status.h"
#include "kxdb/cell_range.h"
#include "kxdb/object_id.h"
#include "win/messages.h"

class CWnd;

// Sent to the drawing view before a command that the user has typed becomes active.
constexpr UINT kBeforeCommandMessage = 2023;

// The editor for tables in place, which a module gives the host. It has one table at a time, and of its cells
// a rectangle that is selected; a side of -1 isn't set.
class CVrTableEditor {
 public:
  static constexpr int kDone = 0;
  static constexpr int kNotDone = 3;
  static constexpr int kLocked = 91;

  virtual ~CVrTableEditor();

  // --- begin and end. Where points are picked, those of a press and of where the mouse went.
  virtual int beginEdit(KxDbObjectId table, bool showToolbar, const KxCellRange& range) = 0;
  // Of the table that was set: a whole fragment, a row or a column, as KxDbTable::HitItem names them.
  virtual int beginEditByHeader(int kind, int index, bool showToolbar, int fragment,
                                const KxArray<KxGePoint3d>* points) = 0;
  virtual int beginEditAtPoint(KxDbObjectId table, bool showToolbar, const KxArray<KxGePoint3d>* points) = 0;
  virtual void endEdit() = 0;
  virtual bool isEditing() const = 0;

  // --- the selected cells
  virtual bool selectCellsBetween(const KxGePoint3d& from, const KxGePoint3d& to) = 0;
  virtual bool selectCellAt(const KxGePoint3d& point) = 0;
  virtual void setRange(const KxCellRange& range) = 0;  // without showing it
  virtual int forwardToTableService(int value) = 0;
  virtual int editCellText(bool typesOver, bool fromKey) = 0;
  virtual CWnd* toolbarWindow() const = 0;  // null when there is none
  virtual void setRangeAndRedraw(const KxCellRange& range, bool redraw) = 0;
  virtual void refresh() = 0;
  virtual void editEnding() = 0;  // unless the text of a cell is edited
  virtual void showIndicators() = 0;
  virtual void hideOverlay() = 0;

  // --- the table
  virtual void setTableId(KxDbObjectId table) = 0;
  virtual KxDbObjectId tableId() const = 0;
  // Also gives the cells back to whoever watches the mouse.
  virtual void cancelEdit() = 0;
  virtual KxCellRange getRange() const = 0;
  virtual void setBreakFragment(int index) = 0;
  virtual int breakFragment() const = 0;
  virtual void setLastTableId(KxDbObjectId table) = 0;
  virtual KxDbObjectId tableOrLastTableId() const = 0;

  // Whether the key was for the editor.
  virtual bool filterKey(const MSG& message) = 0;
};
