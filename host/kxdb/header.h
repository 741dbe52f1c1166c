#pragma once

#include <string>
#include <vector>

#include "kxdb/header_variables.h"
#include "kxdb/object.h"

#define KXDB_HEADER_MEMBERS(F, OWN)                     \
  F(KxDbHardOwnerId, layers, setLayers, {})             \
  F(KxDbHardOwnerId, blocks, setBlocks, {})             \
  F(KxDbHardOwnerId, textStyles, setTextStyles, {})     \
  F(KxDbHardOwnerId, namedObjects, setNamedObjects, {}) \
  F(KxDbHardOwnerId, viewports, setViewports, {})       \
  KXDB_HEADER_VARIABLES(F, OWN)

// The root of a drawing: it owns the tables and the named objects, and holds the drawing's variables.
class KxDbHeader : public KxDbObject {
  KXRX_DECLARE(KxDbHeader)
  KXDB_MEMBERS(KXDB_HEADER_MEMBERS)

 public:
  // The system names of the variables that are not the same in both.
  std::vector<std::wstring> differences(const KxDbHeader& other) const;
};

KxDbHeader& headerOf(const KxDbDatabase& database);
