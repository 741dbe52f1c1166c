/*
 * Lets a subclass hear which object ids an object writes, and with what kind of reference, without
 * storing anything. The four id writers are final and go through hear into the virtual writeId,
 * the one method that a subclass must supply. Plain values are dropped with eOk, so writing goes
 * on to the members behind them. Reads answer eNotApplicable, as nothing is kept that could be
 * read back.
 */
#pragma once

#include "kxdb/filer.h"

// For those who only want to hear of some members that an object writes.
class WrittenMembers : public KxDbDwgFiler {
 public:
  // The status stays eOk whatever setFilerStatus is given, so an error that is set here can't be
  // asked for afterwards.
  Kstx::ErrorStatus filerStatus() const override { return Kstx::eOk; }
  FilerType filerType() const override { return kIdFiler; }
  void setFilerStatus(Kstx::ErrorStatus) override {}
  void resetFilerStatus() override {}

  Kstx::ErrorStatus writeSoftOwnerId(const KxDbObjectId& id) final {
    return hear(KxDbReference::SoftOwner, id);
  }
  Kstx::ErrorStatus writeHardOwnerId(const KxDbObjectId& id) final {
    return hear(KxDbReference::HardOwner, id);
  }
  Kstx::ErrorStatus writeHardPointerId(const KxDbObjectId& id) final {
    return hear(KxDbReference::HardPointer, id);
  }
  Kstx::ErrorStatus writeSoftPointerId(const KxDbObjectId& id) final {
    return hear(KxDbReference::SoftPointer, id);
  }
  // These stay open to overriding, unlike the id writers, so a subclass may listen to some plain
  // values too.
  Kstx::ErrorStatus writeBool(bool) override { return Kstx::eOk; }
  Kstx::ErrorStatus writeInt(int) override { return Kstx::eOk; }
  Kstx::ErrorStatus writeInt64(std::int64_t) override { return Kstx::eOk; }
  Kstx::ErrorStatus writeDouble(double) override { return Kstx::eOk; }
  Kstx::ErrorStatus writePoint(const KxGePoint3d&) override { return Kstx::eOk; }
  Kstx::ErrorStatus writeString(const KxString&) override { return Kstx::eOk; }
  Kstx::ErrorStatus writeBytes(const KxArray<std::uint8_t>&) override { return Kstx::eOk; }

  // The reads leave their argument as it was, so a caller has to look at the status before using
  // it.
  Kstx::ErrorStatus readSoftOwnerId(KxDbObjectId&) override { return Kstx::eNotApplicable; }
  Kstx::ErrorStatus readHardOwnerId(KxDbObjectId&) override { return Kstx::eNotApplicable; }
  Kstx::ErrorStatus readHardPointerId(KxDbObjectId&) override { return Kstx::eNotApplicable; }
  Kstx::ErrorStatus readSoftPointerId(KxDbObjectId&) override { return Kstx::eNotApplicable; }
  Kstx::ErrorStatus readBool(bool&) override { return Kstx::eNotApplicable; }
  Kstx::ErrorStatus readInt(int&) override { return Kstx::eNotApplicable; }
  Kstx::ErrorStatus readInt64(std::int64_t&) override { return Kstx::eNotApplicable; }
  Kstx::ErrorStatus readDouble(double&) override { return Kstx::eNotApplicable; }
  Kstx::ErrorStatus readPoint(KxGePoint3d&) override { return Kstx::eNotApplicable; }
  Kstx::ErrorStatus readString(KxString&) override { return Kstx::eNotApplicable; }
  Kstx::ErrorStatus readBytes(KxArray<std::uint8_t>&) override { return Kstx::eNotApplicable; }

 private:
  // Null ids arrive here as well, since hear passes on what it gets. There is no result, because
  // hear answers eOk in any case.
  virtual void writeId(KxDbReference kind, KxDbObjectId id) = 0;

  Kstx::ErrorStatus hear(KxDbReference kind, KxDbObjectId id) {
    writeId(kind, id);
    return Kstx::eOk;
  }
};
