#pragma once

#include <string>
#include <vector>

#include "kxdb/header_variables.h"
#include "kxdb/object.h"

#define KXDB_ROOT_MEMBERS(F, OWN)                       \
  F(KxDbHardOwnerId, layers, setLayers, {})             \
  F(KxDbHardOwnerId, blocks, setBlocks, {})             \
  F(KxDbHardOwnerId, textStyles, setTextStyles, {})     \
  F(KxDbHardOwnerId, namedObjects, setNamedObjects, {}) \
  F(KxDbHardOwnerId, viewports, setViewports, {})

// The root of a drawing, which owns the tables and the named objects.
class KxDbRoot : public KxDbObject {
  KXRX_DECLARE(KxDbRoot)
  KXDB_MEMBERS(KXDB_ROOT_MEMBERS)
};

// Together with the drawing's variables.
class KxDbHeader : public KxDbRoot {
  KXRX_DECLARE(KxDbHeader)
  KXDB_MEMBERS(KXDB_HEADER_VARIABLES)

 public:
  // The system names of the variables that are not the same in both.
  std::vector<std::wstring> differences(const KxDbHeader& other) const;
};

KxDbHeader& headerOf(const KxDbDatabase& database);
