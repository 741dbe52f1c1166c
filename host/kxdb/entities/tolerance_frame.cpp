/*
 * Defines KxDbFcf as an entity named TOLERANCE with its member list.
 */
#include "kxdb/tolerance_frame.h"

#include "host/kxdb/file/member_walk.h"

KXDB_DEFINE(KxDbFcf, KxDbEntity, L"TOLERANCE", KXDB_FCF_MEMBERS)
