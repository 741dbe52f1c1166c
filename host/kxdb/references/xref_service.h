/*
 * Declares the service through which external reference blocks are reloaded.
 */
#pragma once

#include "kxdb/external_references.h"

class XrefService : public CVrXrefService {
 public:
  void reload(const KxArray<KxDbObjectId>& blocks) override;
};
