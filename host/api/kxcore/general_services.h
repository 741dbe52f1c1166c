#pragma once

#include "kxbase/array.h"
#include "kxbase/rx_object.h"
#include "kxbase/status.h"
#include "kxdb/object_id.h"

class KxDbAuditor;
class KxDbAuditReporter;
class KxDbDatabase;
class KxDbEntity;
class KxDbLayoutManager;
class KxDbNamedObjects;
class KxDbObject;
class KxDbViewport;
class KxDbViewportTable;
class KxDbViewportTableRecord;

// Undo and redo as the user has them, on any drawing.
class KxEdUndoController {
 public:
  virtual ~KxEdUndoController();

  // Above 0 nothing may be undone now.
  virtual int undoBusyLevel(const KxDbDatabase* database) const = 0;

  virtual bool canUndo(const KxDbDatabase* database) const = 0;
  virtual void undoStep(KxDbDatabase* database) = 0;
  virtual bool canRedo(const KxDbDatabase* database) const = 0;
  virtual void redoStep(KxDbDatabase* database) = 0;

  virtual void labelNextEntry(KxDbDatabase* database, const wchar_t* label) = 0;
  // All steps between begin and end are undone as one.
  virtual void setGroup(KxDbDatabase* database, bool begin) = 0;
  virtual bool isGroupOpen(const KxDbDatabase* database) const = 0;
  // Steps inside an open group, to whose beginnings the command can go back by itself.
  virtual void placeStep(KxDbDatabase* database) = 0;
  virtual bool canStepBack(const KxDbDatabase* database) const = 0;
  virtual void stepBack(KxDbDatabase* database) = 0;
  virtual void placeMark(KxDbDatabase* database) = 0;
  virtual bool hasMark(const KxDbDatabase* database) const = 0;
  // Undoes everything when there is no mark.
  virtual void undoToMark(KxDbDatabase* database) = 0;

  virtual void discardUndoHistory(KxDbDatabase* database) = 0;
  // Sets UNDOCTL too.
  virtual void setUndoControl(KxDbDatabase* database, int value) = 0;
};

// The host's service 3: what belongs to no other object.
class KxEdGeneralServices : public KxRxObject {
  KXRX_DECLARE(KxEdGeneralServices)

 public:
  static constexpr int kNumber = 3;

  using PrintFunction = int (*)(const wchar_t* text);

  virtual KxEdUndoController* undoController() = 0;

  virtual const KxDbNamedObjects& namedObjects() const = 0;

  virtual KxDbAuditor* auditor() = 0;
  // Who hears of the auditor's findings from now on, nobody when given none, and how the host itself prints.
  virtual void setAuditReporter(KxDbAuditReporter* reporter, PrintFunction print) = 0;
  virtual void defaultAuditReport(int errors, int fixes) = 0;

  // The viewport in which the user works, of model space or of a layout.
  virtual KxDbObjectId currentViewport(const KxDbDatabase* database) const = 0;
  virtual KxDbObjectId activeRecord(const KxDbViewportTable* table) const = 0;
  virtual Kstx::ErrorStatus setActiveRecord(KxDbViewportTable* table, KxDbObjectId record) = 0;
  virtual KxDbLayoutManager* layoutManager() = 0;
  // The layout on which the user works, or would work outside of model space; null when there is none.
  virtual KxDbObjectId currentLayout(const KxDbDatabase* database) const = 0;
  // Those on the same layout as an entity.
  virtual KxArray<KxDbObjectId> viewportsBeside(const KxDbEntity* entity) const = 0;
  // The mode in which a viewport of either kind draws.
  virtual int renderMode(const KxDbObject* viewport) const = 0;
  virtual Kstx::ErrorStatus setRenderMode(KxDbObject* viewport, int mode) = 0;
  virtual void prepareFor3D(KxDbViewportTableRecord* record) = 0;
  // Has a viewport that is new on a layout show the model from the direction that it has.
  virtual void setUpView(KxDbViewport* viewport) = 0;
};
