/*
 * Defines classes that get no methods of their own here, each with its base class and mostly with
 * a name. Those made with KXDB_DEFINE also pass a list of members, the others do not.
 */
#include "host/kxdb/file/member_walk.h"
#include "kxdb/attached_files.h"
#include "kxdb/block_reference.h"
#include "kxdb/rare_entities.h"

// The base decides what a class inherits: a trace is a solid, and a wipeout is a raster image. The
// underlay reference has a null name, and the three kinds derived from it bring their own.
KXRX_DEFINE(KxDbMInsertBlock, KxDbBlockReference, L"INSERT")
KXRX_DEFINE(KxDbTrace, KxDbSolid, L"TRACE")
KXRX_DEFINE(KxDbPolygonMesh, KxDbEntity, L"POLYLINE")
KXRX_DEFINE(KxDbMline, KxDbEntity, L"MLINE")
KXDB_DEFINE(KxDbRasterImageDef, KxDbObject, L"IMAGEDEF", KXDB_RASTER_IMAGE_DEF_MEMBERS)
KXDB_DEFINE(KxDbRasterImage, KxDbEntity, L"IMAGE", KXDB_RASTER_IMAGE_MEMBERS)
KXRX_DEFINE(KxDbWipeout, KxDbRasterImage, L"WIPEOUT")
KXDB_DEFINE(KxDbUnderlayDefinition, KxDbObject, L"UNDERLAYDEFINITION", KXDB_UNDERLAY_DEFINITION_MEMBERS)
KXDB_DEFINE(KxDbUnderlayReference, KxDbEntity, nullptr, KXDB_UNDERLAY_REFERENCE_MEMBERS)
KXRX_DEFINE(KxDbDwfReference, KxDbUnderlayReference, L"DWFUNDERLAY")
KXRX_DEFINE(KxDbPdfReference, KxDbUnderlayReference, L"PDFUNDERLAY")
KXRX_DEFINE(KxDbDgnReference, KxDbUnderlayReference, L"DGNUNDERLAY")
