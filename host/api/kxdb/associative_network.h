#pragma once

#include "kxdb/object.h"

class KxDbDatabase;
class KxDbTextRecords;
class KxEdJig;

#define KXDB_ASSOC_NETWORK_MEMBERS(F, OWN) \
  F(KxArray<KxDbHardPointerId>, getActions, setActions, KxArray<KxDbHardPointerId>())

// Groups of constraints, and further networks.
class KxDbAssocNetwork : public KxDbObject {
  KXRX_DECLARE(KxDbAssocNetwork)
  KXDB_MEMBERS(KXDB_ASSOC_NETWORK_MEMBERS)

 public:
  // The drawing's own; null when it has none.
  static KxDbObjectId getInstanceFromDatabase(const KxDbDatabase* database);
  // That of one object, such as a block; null when it has none.
  static KxDbObjectId getInstanceFromObject(KxDbObjectId object);
};

class KxDbAssoc2dConstraintGroup : public KxDbObject {
  KXRX_DECLARE(KxDbAssoc2dConstraintGroup)
};

// The host's service 9, where constraints are at work.
class KxDbConstraintEvaluator : public KxRxObject {
  KXRX_DECLARE(KxDbConstraintEvaluator)

 public:
  static constexpr int kNumber = 9;
  virtual void evaluate(const KxDbAssoc2dConstraintGroup& group) = 0;
  // Null when its objects have no texts.
  virtual KxDbTextRecords* textRecords() { return nullptr; }
};

// The host's service 20, which sees to everything that follows other objects by constraints.
class KxDbNetworkEvaluator : public KxRxObject {
  KXRX_DECLARE(KxDbNetworkEvaluator)

 public:
  static constexpr int kNumber = 20;
  virtual void evaluate(bool afterCommand) = 0;
  // Hears of a drag before it begins.
  virtual void onDrag(KxEdJig& /*jig*/, int /*first*/, int /*second*/, bool /*flag*/) {}
  // The same for objects that are dragged themselves. Whoever answers true hears of the end too.
  virtual bool beginObjectDrag(const KxArray<KxDbObjectId>& /*objects*/) { return false; }
  virtual void endObjectDrag(bool /*dropped*/) {}
};
