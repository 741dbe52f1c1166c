/*
 * Serves as a source of made-up data: an object that reads its fields from this filer gets values
 * that are easily lost or changed in storing, while whatever is written to it is dropped. The
 * numbers and strings come from one shared counter, so they depend on the order of the reads. The
 * status is returned by each read and write but does not stop a read from filling its value.
 */
#pragma once

#include <functional>

#include "kxdb/filer.h"
#include "strings/format.h"

// Gives every field that is read from it another value, none of them a usual default.
class FillingFiler : public KxDbDwgFiler {
 public:
  // Owned ids must name objects that nothing else owns, so they are made one by one.
  FillingFiler(bool flag, KxDbObjectId pointer, std::function<KxDbObjectId()> makeOwned)
      : flag_(flag), pointer_(pointer), makeOwned_(std::move(makeOwned)) {}

  Kstx::ErrorStatus filerStatus() const override { return status_; }
  FilerType filerType() const override { return kCopyFiler; }
  void setFilerStatus(Kstx::ErrorStatus status) override { status_ = status; }
  void resetFilerStatus() override { status_ = Kstx::eOk; }

  // Makes a new object for each read, while the pointers below can share one id, as pointing to an
  // object does not claim it.
  Kstx::ErrorStatus readSoftOwnerId(KxDbObjectId& id) override { return give(id, makeOwned_()); }
  Kstx::ErrorStatus readHardOwnerId(KxDbObjectId& id) override { return give(id, makeOwned_()); }
  Kstx::ErrorStatus readHardPointerId(KxDbObjectId& id) override { return give(id, pointer_); }
  Kstx::ErrorStatus readSoftPointerId(KxDbObjectId& id) override { return give(id, pointer_); }
  // The same answer for each flag; a second filer with the opposite one is needed to move flags of
  // both defaults.
  Kstx::ErrorStatus readBool(bool& value) override { return give(value, flag_); }
  // Also the length of lists and the type of values that have one.
  Kstx::ErrorStatus readInt(int& value) override { return give(value, 2 + ++count_ % 5); }
  // Far outside the range of int, and not exact as a double. The counter is positive here, so the
  // sum cannot overflow.
  Kstx::ErrorStatus readInt64(std::int64_t& value) override { return give(value, INT64_MIN + ++count_); }
  Kstx::ErrorStatus readDouble(double& value) override { return give(value, ++count_ / 3.0); }
  Kstx::ErrorStatus readPoint(KxGePoint3d& value) override {
    // Raised once, ahead of the braces, because two coordinates use it. The negative zero equals 0
    // in a comparison but has a sign to lose.
    ++count_;
    return give(value, {count_ / 7.0, -0.0, 1e-300 * count_});
  }
  Kstx::ErrorStatus readString(KxString& value) override {
    // Holds line breaks, a backslash, a tab, a letter outside Latin and half of a surrogate pair,
    // so text that is stored line by line has to escape it properly.
    return give(value, KxString(text::format(L"%d\r\n\\P\t图%c", ++count_, 0xD800)));
  }

  Kstx::ErrorStatus readBytes(KxArray<std::uint8_t>& value) override { return give(value, {0, 255, 10}); }

  Kstx::ErrorStatus writeSoftOwnerId(const KxDbObjectId&) override { return status_; }
  Kstx::ErrorStatus writeHardOwnerId(const KxDbObjectId&) override { return status_; }
  Kstx::ErrorStatus writeHardPointerId(const KxDbObjectId&) override { return status_; }
  Kstx::ErrorStatus writeSoftPointerId(const KxDbObjectId&) override { return status_; }
  Kstx::ErrorStatus writeBool(bool) override { return status_; }
  Kstx::ErrorStatus writeInt(int) override { return status_; }
  Kstx::ErrorStatus writeInt64(std::int64_t) override { return status_; }
  Kstx::ErrorStatus writeDouble(double) override { return status_; }
  Kstx::ErrorStatus writePoint(const KxGePoint3d&) override { return status_; }
  Kstx::ErrorStatus writeString(const KxString&) override { return status_; }
  Kstx::ErrorStatus writeBytes(const KxArray<std::uint8_t>&) override { return status_; }

 private:
  template <typename Type>
  Kstx::ErrorStatus give(Type& value, const Type& filling) {
    value = filling;
    return status_;
  }

  bool flag_;
  KxDbObjectId pointer_;
  std::function<KxDbObjectId()> makeOwned_;
  // Raised before use, so the first value read already uses 1. Integers stay between 2 and 6: the
  // first read gives 3, the fifth gives 2.
  int count_ = 0;
  Kstx::ErrorStatus status_ = Kstx::eOk;
};
