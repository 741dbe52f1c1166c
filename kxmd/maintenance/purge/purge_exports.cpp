/*
 * Purges a whole drawing without questions, using an engine made for the one call.
 * purgeQuestionless() collects before it purges and gives up if collecting fails.
 */
#include "maintenance/purge/purge_exports.h"

#include "kxdb/database.h"
#include "maintenance/purge/purge_orphans.h"

namespace {

bool purgeQuestionless(PurgeEngine& engine, std::uint32_t flags) {
  if (!engine.collect(flags)) return false;
  bool confirm = false;
  KxArray<KxDbObjectId> skipped;
  return engine.purge(L"ALL", L"*", confirm, true, false, skipped, nullptr, flags);
}

}  // namespace

extern "C" bool batPurgeAll(KxDbDatabase* database, std::uint32_t flags) {
  PurgeEngine engine(database, L"ALL", L"*");
  // Goes first, so that the collecting below already sees the drawing without the orphaned data.
  if (flags & kPurgeOrphanedDgnData) purgeOrphanedDgnData(engine, true);
  return purgeQuestionless(engine, flags);
}

extern "C" bool purgeAll(KxDbDatabase* database) {
  PurgeEngine engine(database, L"ALL", L"*");
  engine.quiet = true;
  return purgeQuestionless(engine, 0);
}
