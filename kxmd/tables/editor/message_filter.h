#pragma once

#include <utility>

#include "kxcore/documents.h"
#include "kxdb/layout_manager.h"
#include "kxdb/reactor.h"
#include "tables/editor/hover_tips.h"
#include "tables/editor/watched_tables.h"
#include "tables/overlay/shown_overlay.h"

class KxEdTableInplaceEditor;

// Watches the drawings for the table editor, and knows what the user does with the mouse in their views.
// There is one for as long as the module is loaded.
class CKxTableMsgFilter : private KxApDocManagerReactor,
                          private KxDbLayoutManagerReactor,
                          private KxDbDatabaseReactor {
 public:
  static CKxTableMsgFilter* current() { return current_; }  // null when there is none
  static void install();
  static void withdraw();

  ~CKxTableMsgFilter() override;

  // --- ends of an edit
  void endTableSelection();
  void endTableEdit(bool deselects);

  // --- what the hook has found to be for the editor; those that answer may leave it to the host
  bool onKeyDown(const MSG& message);
  bool onLButtonDown(const MSG& message);
  void onLButtonUp(const MSG& message);
  bool onLButtonDblClk(const MSG& message);
  void onRButtonDown(const MSG& message);

  void watchSelectedTables();
  // When there is nothing else to do: shows what has become of the edited table and the user's choice.
  void onIdle();

  bool isSuspended = false;     // messages pass by while something runs that the editor has started
  bool isEditActive = false;    // whether the editor gets more than presses of the left button
  bool isPicking = false;       // from a press of the left button to its release
  bool isAskingCorner = false;  // the other corner of a drag
  bool isDirty = false;         // something has changed since the last idle time
  ShownOverlay indicators;      // of a table that is selected as a whole
  WatchedTables watchedTables;
  TableHoverTips tips;

 private:
  CKxTableMsgFilter();

  void documentToBeDestroyed(KxApDocument* document) override;
  void documentToBeDeactivated(KxApDocument*) override { endTableSelection(); }
  void documentActivated(KxApDocument*) override;
  void layoutToBeSwitched(KxDbObjectId, KxDbObjectId) override { endTableSelection(); }
  void layoutSwitched(KxDbObjectId) override { endTableSelection(); }
  void objectModified(const KxDbDatabase* database, const KxDbObject* object) override;
  void objectUnAppended(const KxDbDatabase* database, const KxDbObject* object) override;
  void objectErased(const KxDbDatabase* database, const KxDbObject* object, bool isErased) override;

  bool press(const MSG& message);
  void endDrag(const KxGePoint3d& corner);
  bool pickHeader(int item, int index, int fragment, const KxGePoint3d& at);
  bool pickCells(KxDbObjectId table, const KxGePoint3d& at);
  bool getDragCorner(const KxGePoint3d& pressed, TablePoints& points);
  void showEditedTable(KxEdTableInplaceEditor& editor);

  static inline CKxTableMsgFilter* current_ = nullptr;
  bool isSelecting_ = false;  // what the user has chosen is set here, not by him
};

// Keeps messages away from the table editor for as long as it lives.
class SuspendedTableHook {
 public:
  SuspendedTableHook()
      : filter_(CKxTableMsgFilter::current()),
        before_(filter_ && std::exchange(filter_->isSuspended, true)) {}
  ~SuspendedTableHook() {
    if (filter_ && filter_ == CKxTableMsgFilter::current()) filter_->isSuspended = before_;
  }
  SuspendedTableHook(const SuspendedTableHook&) = delete;
  SuspendedTableHook& operator=(const SuspendedTableHook&) = delete;

 private:
  CKxTableMsgFilter* const filter_;
  const bool before_;
};

void focusDrawingView();
// Tells the user that the data of a cell can't be edited.
void printLockedCell();
