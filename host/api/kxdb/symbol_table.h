#pragma once

#include "kxbase/array.h"
#include "kxbase/string.h"
#include "kxdb/open.h"

#define KXDB_SYMBOL_RECORD_MEMBERS(F, OWN) OWN(KxString, name, {})

// A named object of a table. No two live records of a table have the same name in any case,
// but for viewports.
class KxDbSymbolTableRecord : public KxDbObject {
  KXRX_DECLARE(KxDbSymbolTableRecord)
  KXDB_MEMBERS(KXDB_SYMBOL_RECORD_MEMBERS)

 public:
  KxString getName() const { return name_; }
  Kstx::ErrorStatus setName(const KxString& name);
};

#define KXDB_SYMBOL_TABLE_MEMBERS(F, OWN) OWN(KxArray<KxDbSoftOwnerId>, records, KxArray<KxDbSoftOwnerId>())

class KxDbSymbolTable : public KxDbObject {
  KXRX_DECLARE(KxDbSymbolTable)
  KXDB_MEMBERS(KXDB_SYMBOL_TABLE_MEMBERS)

 public:
  // The new record stays open for writing, and belongs to the caller when it isn't taken.
  Kstx::ErrorStatus add(KxDbSymbolTableRecord* record);

  Kstx::ErrorStatus getIdAt(const KxString& name, KxDbObjectId& id) const;
  bool has(const KxString& name) const;
  template <typename Record>
  Kstx::ErrorStatus getAt(const KxString& name, Record*& record, KxDb::OpenMode mode) const {
    KxDbObjectId id;
    const Kstx::ErrorStatus status = getIdAt(name, id);
    return status == Kstx::eOk ? kxdbOpenObject(record, id, mode) : status;
  }

  // The live records in the order in which they were added.
  KxArray<KxDbObjectId> recordIds() const;

  // The class of the records that the table takes.
  virtual const KxRxClass* recordClass() const;

 private:
  friend class KxDbSymbolTableRecord;
  virtual bool takesOneNameTwice() const { return false; }
};
