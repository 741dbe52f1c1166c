#pragma once

#include <memory>

#include "kxbase/array.h"
#include "kxbase/status.h"
#include "kxbase/string.h"
#include "kxdb/object_id.h"

class KxApDocument;

// Shows the user which reference of a path is meant. A path names references from the inside out.
class CVrPathHighlighter {
 public:
  virtual ~CVrPathHighlighter();
  virtual void highlight(KxDbObjectId reference, bool on) = 0;
  // Lets the user choose among what the reference shows. False when he cancels.
  virtual bool selectNested(KxArray<KxDbObjectId>& chosen, KxDbObjectId reference) = 0;
  // Ends such a choice.
  virtual void completeSelection(const KxArray<KxDbObjectId>& chosen, KxDbObjectId reference, bool flag) = 0;
};

// Edits what a reference shows in its place: copies of the objects, the working set, lie in the current space
// until the end. Only then does the block change, or the file of the drawing that it stands for.
class CVrReferenceEditTask {
 public:
  virtual ~CVrReferenceEditTask();

  virtual Kstx::ErrorStatus begin(const KxArray<KxDbObjectId>& path, bool createUniqueNames,
                                  bool showAttributeDefinitions, bool lockOthers,
                                  const KxArray<KxDbObjectId>& workingSet) = 0;
  // Unless it succeeds, the edit stays open, and the user knows why.
  virtual Kstx::ErrorStatus end(bool save) = 0;

  virtual bool isActive() const = 0;
  virtual void editedName(KxString& name) const = 0;
  virtual void editedSpace(KxDbObjectId& space) const = 0;

  virtual void addToWorkingSet(const KxArray<KxDbObjectId>& ids, bool flagA, bool flagB) = 0;
  virtual void removeFromWorkingSet(const KxArray<KxDbObjectId>& ids) = 0;
  // While it is on, the user may also choose what is locked.
  virtual void setSelectionToggle(bool on) = 0;
  // Takes out what can't be edited.
  virtual void checkWorkingSet(KxArray<KxDbObjectId>& ids, bool flagA, bool flagB) = 0;
  // Lets the user choose.
  virtual bool selectNestedObjects(const KxArray<KxDbObjectId>& path, KxArray<KxDbObjectId>& workingSet) = 0;
  virtual std::unique_ptr<CVrPathHighlighter> pathHighlighter(const KxArray<KxDbObjectId>& path) = 0;

  // Of the text that was changed last.
  virtual double lastTextHeight() const = 0;
};

// One for each document.
class CVrReferenceEditManager {
 public:
  virtual ~CVrReferenceEditManager();
  // Null when there is none yet and none is to be made.
  virtual CVrReferenceEditTask* task(bool make) = 0;
};

// Null where there is no document.
CVrReferenceEditManager* kxedReferenceEditManager(KxApDocument* document);
