/*
 * Declares the host's general services and the undo controller they hand out. GeneralServices owns
 * its controller and auditor as members, so the pointers it returns last as long as it does and
 * aren't the caller's to delete. Layouts and undo history live elsewhere: in a part of the host,
 * and in each database.
 */
#pragma once

#include "host/kxdb/auditor.h"
#include "kxcore/general_services.h"

/* It has no fields, so one controller serves all databases; which history a call concerns is
   decided by its database argument alone. That pointer is followed unchecked and must not be null. */
class UndoController : public KxEdUndoController {
 public:
  int undoBusyLevel(const KxDbDatabase* database) const override;
  bool canUndo(const KxDbDatabase* database) const override;
  void undoStep(KxDbDatabase* database) override;
  bool canRedo(const KxDbDatabase* database) const override;
  void redoStep(KxDbDatabase* database) override;
  void labelNextEntry(KxDbDatabase* database, const wchar_t* label) override;
  void setGroup(KxDbDatabase* database, bool begin) override;
  bool isGroupOpen(const KxDbDatabase* database) const override;
  void placeStep(KxDbDatabase* database) override;
  bool canStepBack(const KxDbDatabase* database) const override;
  void stepBack(KxDbDatabase* database) override;
  void placeMark(KxDbDatabase* database) override;
  bool hasMark(const KxDbDatabase* database) const override;
  void undoToMark(KxDbDatabase* database) override;
  void discardUndoHistory(KxDbDatabase* database) override;
  void setUndoControl(KxDbDatabase* database, int value) override;
};

class GeneralServices : public KxEdGeneralServices {
 public:
  KxEdUndoController* undoController() override { return &undo_; }
  const KxDbNamedObjects& namedObjects() const override;
  KxDbAuditor* auditor() override { return &drawingAuditor; }
  void setAuditReporter(KxDbAuditReporter* reporter, PrintFunction print) override;
  void defaultAuditReport(int errors, int fixes) override;
  KxDbObjectId currentViewport(const KxDbDatabase* database) const override;
  KxDbObjectId activeRecord(const KxDbViewportTable* table) const override;
  Kstx::ErrorStatus setActiveRecord(KxDbViewportTable* table, KxDbObjectId record) override;
  KxDbLayoutManager* layoutManager() override;
  KxDbObjectId currentLayout(const KxDbDatabase* database) const override;
  KxArray<KxDbObjectId> viewportsBeside(const KxDbEntity* entity) const override;
  int renderMode(const KxDbObject* viewport) const override;
  Kstx::ErrorStatus setRenderMode(KxDbObject* viewport, int mode) override;
  void prepareFor3D(KxDbViewportTableRecord* record) override;
  void setUpView(KxDbViewport* viewport) override;

  /* Public, so that host code can reach the auditor without the interface. Its reporter should be
     changed through setAuditReporter, which also keeps the ledger in step. */
  Auditor drawingAuditor;

 private:
  /* Set together with the reporter and replaced at every call of setAuditReporter; while it is
     null, defaultAuditReport prints nothing. */
  PrintFunction print_ = nullptr;
  UndoController undo_;
};
