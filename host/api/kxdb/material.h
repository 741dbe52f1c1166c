/*
 * Keeps a material as a drawing object with just a description.
 */
#pragma once

#include "kxdb/object.h"

#define KXDB_MATERIAL_MEMBERS(F, OWN) F(KxString, description, setDescription, {})

class KxDbMaterial : public KxDbObject {
  KXRX_DECLARE(KxDbMaterial)
  KXDB_MEMBERS(KXDB_MATERIAL_MEMBERS)
};
