#pragma once

#include <vector>

#include "host/kxdb/drawings.h"
#include "kxdb/audit.h"

// Finds references that lead nowhere, entities without a layer and references without a block.
class Auditor : public KxDbAuditor {
 public:
  void auditDatabase(KxDbDatabase* database, KxDbAuditInfo& info) override;

  KxDbAuditReporter* reporter = nullptr;
  std::vector<KxDbAuditFinding> findings;  // reported before those of the drawing itself

 private:
  void checkReferences(KxDbObjectId id, bool fix) const;
  void checkLayer(KxDbObjectId id, bool fix) const;
  void checkBlock(KxDbObjectId id, bool fix) const;
  void report(const KxDbAuditFinding& finding) const;
};
