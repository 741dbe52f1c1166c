/*
 * Ties the editing of references to one open document. The manager owns the document's single task
 * and hands it out on request, and the task passes the work on to the edit in the document's
 * database. Selection code asks canBeChosen, which reads the task's toggle.
 */
#pragma once

#include <set>

#include "kxcore/reference_edit.h"

// Forward declarations are enough, as only references to these types are used here.
class Document;
class KxDbEntity;

class ReferenceEditTask : public CVrReferenceEditTask {
 public:
  explicit ReferenceEditTask(Document& document) : document_(document) {}

  Kstx::ErrorStatus begin(const KxArray<KxDbObjectId>& path, bool createUniqueNames,
                          bool showAttributeDefinitions, bool lockOthers,
                          const KxArray<KxDbObjectId>& workingSet) override;
  Kstx::ErrorStatus end(bool save) override;
  bool isActive() const override;
  void editedName(KxString& name) const override;
  void editedSpace(KxDbObjectId& space) const override;
  void addToWorkingSet(const KxArray<KxDbObjectId>& ids, bool flagA, bool flagB) override;
  void removeFromWorkingSet(const KxArray<KxDbObjectId>& ids) override;
  void setSelectionToggle(bool on) override { choosesAll_ = on; }
  void checkWorkingSet(KxArray<KxDbObjectId>& ids, bool flagA, bool flagB) override;
  bool selectNestedObjects(const KxArray<KxDbObjectId>& path, KxArray<KxDbObjectId>& workingSet) override;
  std::unique_ptr<CVrPathHighlighter> pathHighlighter(const KxArray<KxDbObjectId>& path) override;
  double lastTextHeight() const override;

  bool choosesAll() const { return choosesAll_; }

  // checkWorkingSet only reads this set and drops the ids that are in it.
  std::set<KxDbObjectId> refused;  // by the check of working sets

 private:
  // A reference, so the document must outlive the task.
  Document& document_;
  // While true, canBeChosen lets objects through that the edit has locked.
  bool choosesAll_ = false;
};

class ReferenceEditManager : public CVrReferenceEditManager {
 public:
  explicit ReferenceEditManager(Document& document) : edit(document) {}
  CVrReferenceEditTask* task(bool make) override;

  // Exists from the start, even while task still answers null.
  ReferenceEditTask edit;

 private:
  bool isMade_ = false;
};

// Whether the user may choose an object: not one that is hidden, or locked while a reference is edited.
bool canBeChosen(const KxDbEntity& entity);
