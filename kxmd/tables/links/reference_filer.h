/*
 * Collects object ids by posing as a filer: an object handed to it through dwgOut writes its data,
 * and the four id writers sort the ids into four lists while other values are dropped. Reading
 * calls report success but leave their arguments as they are, so nothing can be loaded through it.
 * The lists grow with each object filed, so the references of one object alone need a fresh filer.
 */
#pragma once

#include "kxdb/filer.h"

namespace TableTools {

// Takes down the ids that an object files, by how it refers to them, and nothing else.
class QlxDbgReferenceFiler : public KxDbDwgFiler {
 public:
  KxRxClass* isA() const override;

  // Stays eOk whatever setFilerStatus is given, so an object that checks it between values isn't
  // stopped by it.
  Kstx::ErrorStatus filerStatus() const override { return Kstx::eOk; }
  FilerType filerType() const override { return kIdFiler; }
  void setFilerStatus(Kstx::ErrorStatus) override {}
  void resetFilerStatus() override {}

  Kstx::ErrorStatus readSoftOwnerId(KxDbObjectId&) override { return Kstx::eOk; }
  Kstx::ErrorStatus writeSoftOwnerId(const KxDbObjectId& id) override { return note(softOwnerIds, id); }
  Kstx::ErrorStatus readHardOwnerId(KxDbObjectId&) override { return Kstx::eOk; }
  Kstx::ErrorStatus writeHardOwnerId(const KxDbObjectId& id) override { return note(hardOwnerIds, id); }
  Kstx::ErrorStatus readHardPointerId(KxDbObjectId&) override { return Kstx::eOk; }
  Kstx::ErrorStatus writeHardPointerId(const KxDbObjectId& id) override { return note(hardPointerIds, id); }
  Kstx::ErrorStatus readSoftPointerId(KxDbObjectId&) override { return Kstx::eOk; }
  Kstx::ErrorStatus writeSoftPointerId(const KxDbObjectId& id) override { return note(softPointerIds, id); }

  Kstx::ErrorStatus readBool(bool&) override { return Kstx::eOk; }
  Kstx::ErrorStatus writeBool(bool) override { return Kstx::eOk; }
  Kstx::ErrorStatus readInt(int&) override { return Kstx::eOk; }
  Kstx::ErrorStatus writeInt(int) override { return Kstx::eOk; }
  Kstx::ErrorStatus readInt64(std::int64_t&) override { return Kstx::eOk; }
  Kstx::ErrorStatus writeInt64(std::int64_t) override { return Kstx::eOk; }
  Kstx::ErrorStatus readDouble(double&) override { return Kstx::eOk; }
  Kstx::ErrorStatus writeDouble(double) override { return Kstx::eOk; }
  Kstx::ErrorStatus readPoint(KxGePoint3d&) override { return Kstx::eOk; }
  Kstx::ErrorStatus writePoint(const KxGePoint3d&) override { return Kstx::eOk; }
  Kstx::ErrorStatus readString(KxString&) override { return Kstx::eOk; }
  Kstx::ErrorStatus writeString(const KxString&) override { return Kstx::eOk; }
  Kstx::ErrorStatus readBytes(KxArray<std::uint8_t>&) override { return Kstx::eOk; }
  Kstx::ErrorStatus writeBytes(const KxArray<std::uint8_t>&) override { return Kstx::eOk; }

  // In the order in which they were filed, without null ids.
  KxArray<KxDbObjectId> hardPointerIds;
  // collectReferencedTables looks only here, so a table held by a hard pointer or by ownership
  // isn't found by it.
  KxArray<KxDbObjectId> softPointerIds;
  KxArray<KxDbObjectId> softOwnerIds;
  KxArray<KxDbObjectId> hardOwnerIds;

 private:
  // Keeps duplicates: an id filed twice stands in the list twice.
  static Kstx::ErrorStatus note(KxArray<KxDbObjectId>& ids, const KxDbObjectId& id) {
    if (!id.isNull()) ids.append(id);
    return Kstx::eOk;
  }
};

}  // namespace TableTools
