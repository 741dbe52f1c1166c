/*
 * Files the members of an object as a list of typed values. Writing appends through put; reading
 * goes through take, which checks the type of the value at next_ and then moves on by one. Class
 * names and struct marks stand in the same list, and hasMember tells by them whether the class or
 * struct being read has a value left. The first error stays in status_, and reads after it leave
 * their targets unchanged until the status is set anew.
 */
#pragma once

#include "host/kxdb/file/object_record.h"

// Writes to the end of a list of values and reads from its start.
class RecordFiler : public KxDbDwgFiler {
 public:
  // The list isn't copied, so it has to outlive the filer. Here values_ and written_ are the same
  // list, and what was appended can be read back by the same filer.
  explicit RecordFiler(std::vector<StoredValue>& values) : values_(values), written_(&values) {}
  // Only for reading.
  explicit RecordFiler(const std::vector<StoredValue>& values) : values_(values) {}

  void writeClass(const KxRxClass* owner) override { put(owner); }
  void readClass(const KxRxClass* owner) override;
  void writeMark(KxDbStructMark mark) override { put(mark); }
  void readMark(KxDbStructMark mark) override;
  bool hasMember() override;

  bool isAtEnd() const { return next_ == values_.size(); }

  Kstx::ErrorStatus filerStatus() const override { return status_; }
  FilerType filerType() const override { return kCopyFiler; }
  void setFilerStatus(Kstx::ErrorStatus status) override { status_ = status; }
  void resetFilerStatus() override { status_ = Kstx::eOk; }

  // The four kinds of reference share one type in the list, so each read names the kind that it
  // expects and takeId compares it.
  Kstx::ErrorStatus readSoftOwnerId(KxDbObjectId& id) override {
    return takeId(KxDbReference::SoftOwner, id);
  }
  Kstx::ErrorStatus writeSoftOwnerId(const KxDbObjectId& id) override {
    return put(StoredId{KxDbReference::SoftOwner, id});
  }
  Kstx::ErrorStatus readHardOwnerId(KxDbObjectId& id) override {
    return takeId(KxDbReference::HardOwner, id);
  }
  Kstx::ErrorStatus writeHardOwnerId(const KxDbObjectId& id) override {
    return put(StoredId{KxDbReference::HardOwner, id});
  }
  Kstx::ErrorStatus readHardPointerId(KxDbObjectId& id) override {
    return takeId(KxDbReference::HardPointer, id);
  }
  Kstx::ErrorStatus writeHardPointerId(const KxDbObjectId& id) override {
    return put(StoredId{KxDbReference::HardPointer, id});
  }
  Kstx::ErrorStatus readSoftPointerId(KxDbObjectId& id) override {
    return takeId(KxDbReference::SoftPointer, id);
  }
  Kstx::ErrorStatus writeSoftPointerId(const KxDbObjectId& id) override {
    return put(StoredId{KxDbReference::SoftPointer, id});
  }

  Kstx::ErrorStatus readBool(bool& value) override { return take(value); }
  Kstx::ErrorStatus writeBool(bool value) override { return put(value); }
  Kstx::ErrorStatus readInt(int& value) override { return take(value); }
  Kstx::ErrorStatus writeInt(int value) override { return put(value); }
  Kstx::ErrorStatus readInt64(std::int64_t& value) override { return take(value); }
  Kstx::ErrorStatus writeInt64(std::int64_t value) override { return put(value); }
  // With a point next, value keeps what the caller had in it, and the point is left for the read
  // that follows.
  Kstx::ErrorStatus readDouble(double& value) override {
    // Earlier dimensions had no width for their texts, and go on with a place.
    return isNext<KxGePoint3d>() ? status_ : take(value);
  }
  Kstx::ErrorStatus writeDouble(double value) override { return put(value); }
  // In the same way, an int that comes next is not used up, and value stays as it was.
  Kstx::ErrorStatus readPoint(KxGePoint3d& value) override {
    // Earlier drawings had no axes for paper, and go on with the number of their named variables.
    return isNext<int>() ? status_ : take(value);
  }
  Kstx::ErrorStatus writePoint(const KxGePoint3d& value) override { return put(value); }
  Kstx::ErrorStatus readString(KxString& value) override { return take(value); }
  Kstx::ErrorStatus writeString(const KxString& value) override { return put(value); }
  Kstx::ErrorStatus readBytes(KxArray<std::uint8_t>& value) override { return take(value); }
  Kstx::ErrorStatus writeBytes(const KxArray<std::uint8_t>& value) override { return put(value); }

 protected:
  // An index into the list, which Version1Filer notes to know where a mark belongs.
  std::size_t position() const { return next_; }

 private:
  void passOverSurplus();

  // A filer that only reads answers eNotApplicable and leaves status_ as it is, so reading can go
  // on.
  Kstx::ErrorStatus put(StoredValue value) {
    if (written_) written_->push_back(std::move(value));
    return written_ ? status_ : Kstx::eNotApplicable;
  }

  template <typename Type>
  bool isNext() const {
    return !isAtEnd() && std::holds_alternative<Type>(values_[next_]);
  }

  template <typename Type>
  Kstx::ErrorStatus take(Type& value) {
    // The end of the list and a value of another type are the same error. Neither value nor next_
    // changes then, and an error from before isn't overwritten.
    const Type* stored = isAtEnd() ? nullptr : std::get_if<Type>(&values_[next_]);
    if (status_ == Kstx::eOk && !stored) status_ = Kstx::eFilerError;
    if (status_ != Kstx::eOk) return status_;
    value = *stored;
    ++next_;
    return status_;
  }

  Kstx::ErrorStatus takeId(KxDbReference kind, KxDbObjectId& id) {
    KxString name;
    // Where earlier drawings name a linetype, which is then found by that.
    if (isNext<KxString>()) return take(name);
    // The kind can be compared only once take has moved on. A reference of the wrong kind is
    // therefore used up, but it sets the error and id stays unchanged.
    StoredId stored{kind, {}};
    if (take(stored) == Kstx::eOk && stored.kind != kind) status_ = Kstx::eFilerError;
    if (status_ == Kstx::eOk) id = stored.id;
    return status_;
  }

  const std::vector<StoredValue>& values_;
  // Null for a filer that only reads.
  std::vector<StoredValue>* written_ = nullptr;
  // isAtEnd tests for equality, so this must not go beyond values_.size(); each step forward comes
  // after a test for the end.
  std::size_t next_ = 0;
  Kstx::ErrorStatus status_ = Kstx::eOk;
};
