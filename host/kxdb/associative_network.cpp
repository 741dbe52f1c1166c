#include "kxdb/associative_network.h"

#include "host/kxdb/drawings.h"
#include "host/kxdb/member_walk.h"
#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "kxdb/hosted_texts.h"

KXDB_DEFINE(KxDbAssocNetwork, KxDbObject, L"ASSOCNETWORK", KXDB_ASSOC_NETWORK_MEMBERS)
KXRX_DEFINE(KxDbAssoc2dConstraintGroup, KxDbObject, L"ASSOC2DCONSTRAINTGROUP")
KXRX_DEFINE_ABSTRACT(KxDbConstraintEvaluator, KxRxObject)
KXRX_DEFINE_ABSTRACT(KxDbNetworkEvaluator, KxRxObject)
KXRX_DEFINE_ABSTRACT(KxDbHostedTexts, KxRxObject)
KxDbTextRecords::~KxDbTextRecords() = default;

KxDbObjectId KxDbAssocNetwork::getInstanceFromDatabase(const KxDbDatabase* database) {
  KxDbObjectId id;
  const auto* named = database ? liveObject<KxDbDictionary>(database->namedObjectsDictionaryId()) : nullptr;
  if (named) named->getAt(L"ACAD_ASSOCNETWORK", id);
  return id;
}
