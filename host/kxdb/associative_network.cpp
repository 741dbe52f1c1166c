/*
 * Finds the associative network of a whole drawing or of a single object. Both are kept under the
 * same key, the one in the dictionary of named objects, the other in the object's extension
 * dictionary. The runtime classes around such networks are defined here too.
 */
#include "kxdb/associative_network.h"

#include "host/kxdb/drawings.h"
#include "host/kxdb/file/member_walk.h"
#include "host/kxdb/named_objects.h"
#include "kxdb/assoc_dependency.h"
#include "kxdb/database.h"
#include "kxdb/hosted_texts.h"

KXDB_DEFINE(KxDbAssocNetwork, KxDbObject, L"ASSOCNETWORK", KXDB_ASSOC_NETWORK_MEMBERS)
KXRX_DEFINE(KxDbAssoc2dConstraintGroup, KxDbObject, L"ASSOC2DCONSTRAINTGROUP")
KXRX_DEFINE(KxDbAssocDependency, KxDbObject, L"ASSOCDEPENDENCY")
KXRX_DEFINE_ABSTRACT(KxDbConstraintEvaluator, KxRxObject)
KXRX_DEFINE_ABSTRACT(KxDbNetworkEvaluator, KxRxObject)
KXRX_DEFINE_ABSTRACT(KxDbHostedTexts, KxRxObject)
KxDbTextRecords::~KxDbTextRecords() = default;

KxDbObjectId KxDbAssocNetwork::getInstanceFromDatabase(const KxDbDatabase* database) {
  return database ? entryOf(database->namedObjectsDictionaryId(), L"ACAD_ASSOCNETWORK") : KxDbObjectId();
}

// Null when the id leads to no live object.
KxDbObjectId KxDbAssocNetwork::getInstanceFromObject(KxDbObjectId object) {
  const auto* owner = liveObject<KxDbObject>(object);
  return owner ? entryOf(owner->extensionDictionary(), L"ACAD_ASSOCNETWORK") : KxDbObjectId();
}
