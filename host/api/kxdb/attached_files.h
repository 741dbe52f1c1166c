#pragma once

#include "kxdb/entity.h"

// Pictures and other documents that a drawing shows. This host keeps what they are, and draws none of them.

#define KXDB_RASTER_IMAGE_DEF_MEMBERS(F, OWN)        \
  F(KxString, sourceFileName, setSourceFileName, {}) \
  F(KxString, activeFileName, setActiveFileName, {})

// The active file is the one that was found in the place of the source.
class KxDbRasterImageDef : public KxDbObject {
  KXRX_DECLARE(KxDbRasterImageDef)
  KXDB_MEMBERS(KXDB_RASTER_IMAGE_DEF_MEMBERS)
};

#define KXDB_RASTER_IMAGE_MEMBERS(F, OWN) F(KxDbHardPointerId, imageDefId, setImageDefId, {})

class KxDbRasterImage : public KxDbEntity {
  KXRX_DECLARE(KxDbRasterImage)
  KXDB_MEMBERS(KXDB_RASTER_IMAGE_MEMBERS)
};

class KxDbWipeout : public KxDbRasterImage {
  KXRX_DECLARE(KxDbWipeout)
};

#define KXDB_UNDERLAY_DEFINITION_MEMBERS(F, OWN)        \
  F(KxString, getSourceFileName, setSourceFileName, {}) \
  F(KxString, getItemName, setItemName, {})

// The item is a sheet or a page of the file.
class KxDbUnderlayDefinition : public KxDbObject {
  KXRX_DECLARE(KxDbUnderlayDefinition)
  KXDB_MEMBERS(KXDB_UNDERLAY_DEFINITION_MEMBERS)
};

#define KXDB_UNDERLAY_REFERENCE_MEMBERS(F, OWN) F(KxDbHardPointerId, definitionId, setDefinitionId, {})

class KxDbUnderlayReference : public KxDbEntity {
  KXRX_DECLARE(KxDbUnderlayReference)
  KXDB_MEMBERS(KXDB_UNDERLAY_REFERENCE_MEMBERS)
};

class KxDbDwfReference : public KxDbUnderlayReference {
  KXRX_DECLARE(KxDbDwfReference)
};
class KxDbPdfReference : public KxDbUnderlayReference {
  KXRX_DECLARE(KxDbPdfReference)
};
class KxDbDgnReference : public KxDbUnderlayReference {
  KXRX_DECLARE(KxDbDgnReference)
};
