/*
 * Keeps the look of multileaders in one object, whose text style, line type, arrow and block are
 * hard pointers and so aren't purged while it refers to them.
 */
#pragma once

#include "kxdb/object.h"

// Text height begins at 4 here but at 2.5 in KxDbMLeader, so the two defaults differ.
#define KXDB_MULTILEADER_STYLE_MEMBERS(F, OWN)                    \
  F(KxString, description, setDescription, {})                    \
  F(KxDbHardPointerId, textStyleId, setTextStyleId, {})           \
  F(KxDbHardPointerId, leaderLineTypeId, setLeaderLineTypeId, {}) \
  F(KxDbHardPointerId, arrowSymbolId, setArrowSymbolId, {})       \
  F(KxDbHardPointerId, blockId, setBlockId, {})                   \
  F(double, scale, setScale, 1)                                   \
  F(double, textHeight, setTextHeight, 4)                         \
  F(double, arrowSize, setArrowSize, 4)                           \
  F(double, landingGap, setLandingGap, 2)                         \
  F(double, doglegLength, setDoglegLength, 8)

// How multileaders look: their lines, and the text or the block that they lead to.
class KxDbMLeaderStyle : public KxDbObject {
  KXRX_DECLARE(KxDbMLeaderStyle)
  KXDB_MEMBERS(KXDB_MULTILEADER_STYLE_MEMBERS)
};
