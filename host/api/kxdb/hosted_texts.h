#pragma once

#include <memory>

#include "kxdb/entity.h"

// The host's service 111, which knows the entities whose text belongs to another part of the application.
class KxDbHostedTexts : public KxRxObject {
  KXRX_DECLARE(KxDbHostedTexts)

 public:
  static constexpr int kNumber = 111;
  virtual bool accepts(const KxDbEntity& entity) const = 0;
};

// Gives such a text to be edited, and hears when that is done.
class KxDbTextRecords {
 public:
  virtual ~KxDbTextRecords();
  virtual std::unique_ptr<KxDbEntity> record(const KxDbEntity& entity) = 0;
  virtual void onEdited(KxDbObjectId id) = 0;
};
