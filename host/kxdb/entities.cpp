/*
 * Defines the runtime classes of the basic entities, each with its parent and most with a name and
 * a list of fields. The two abstract ones have no name, and a hatch is a solid without fields of
 * its own.
 */
#include "host/kxdb/field_walk.h"
#include "kxdb/block_reference.h"
#include "kxdb/curves.h"
#include "kxdb/hatch.h"
#include "kxdb/mtext.h"
#include "kxdb/point.h"
#include "kxdb/solid.h"
#include "kxdb/text.h"

KXDB_DEFINE_ABSTRACT(KxDbEntity, KxDbObject, KXDB_ENTITY_FIELDS)
KXRX_DEFINE_ABSTRACT(KxDbCurve, KxDbEntity)
KXDB_DEFINE(KxDbLine, KxDbCurve, L"LINE", KXDB_LINE_FIELDS)
KXDB_DEFINE(KxDbCircle, KxDbCurve, L"CIRCLE", KXDB_CIRCLE_FIELDS)
KXDB_DEFINE(KxDbPoint, KxDbEntity, L"POINT", KXDB_POINT_FIELDS)
KXDB_DEFINE(KxDbSolid, KxDbEntity, L"SOLID", KXDB_SOLID_FIELDS)
KXRX_DEFINE(KxDbHatch, KxDbSolid, L"HATCH")
KXDB_DEFINE(KxDbText, KxDbEntity, L"TEXT", KXDB_TEXT_FIELDS)
KXDB_DEFINE(KxDbMText, KxDbEntity, L"MTEXT", KXDB_MTEXT_FIELDS)
KXDB_DEFINE(KxDbBlockReference, KxDbEntity, L"INSERT", KXDB_BLOCK_REFERENCE_FIELDS)
