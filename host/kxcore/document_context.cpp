/*
 * Looks up named data, decides what belongs to the working set and leads from a context to the
 * command line of the host.
 */
#include "host/kxcore/document_context.h"

#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/references/reference_edit.h"

CVrNamedData::~CVrNamedData() = default;
CVrSecondaryView::~CVrSecondaryView() = default;
CVrDocContext::~CVrDocContext() = default;
CVrInputHistory::~CVrInputHistory() = default;

bool NamedData::getObjectId(const wchar_t* name, KxDbObjectId& id) const {
  const auto found = ids_.find(name);
  if (found == ids_.end()) return false;
  // Written only on success, so a value that the caller put there before survives a miss.
  id = found->second;
  return true;
}

bool NamedData::getReal(const wchar_t* name, double& value) const {
  const auto found = reals.find(name);
  if (found != reals.end()) value = found->second;
  return found != reals.end();
}

bool DocContext::isInWorkingSet(KxDbObjectId id) const {
  const auto* object = liveObject<KxDbObject>(id);
  // An id without a live object counts as inside; only an object locked by a reference edit is
  // outside.
  return !object || !isLockedByReferenceEdit(*object);
}

// One object plays both parts, whichever context is asked.
CVrCommandLine* DocContext::commandLineOf() { return &Host::current().commandLine; }
CVrCommandRepeater* DocContext::commandRepeaterOf() { return &Host::current().commandLine; }
