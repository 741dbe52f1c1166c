#pragma once

#include <cstdint>
#include <memory>

#include "kxbase/array.h"
#include "kxbase/geometry.h"
#include "kxbase/rx_object.h"
#include "kxbase/status.h"
#include "kxbase/string.h"
#include "kxdb/object_id.h"

// Where the members of a struct start and end.
enum class KxDbStructMark { Start, End };

class KxDbSharedMembers;

// Takes the members that an object writes, or gives them back in the same order.
class KxDbDwgFiler : public KxRxObject {
  KXRX_DECLARE(KxDbDwgFiler)

 public:
  enum FilerType { kFileFiler = 0, kCopyFiler = 1, kUndoFiler = 2, kIdFiler = 7 };

  // The first failure since the last reset.
  virtual Kstx::ErrorStatus filerStatus() const = 0;
  virtual FilerType filerType() const = 0;
  virtual void setFilerStatus(Kstx::ErrorStatus status) = 0;
  virtual void resetFilerStatus() = 0;

  // What was written may hold more members of a class or a struct than it has today, or fewer. Those of a
  // class come after its name; hasMember tells a reader whether the next one is there.
  virtual void writeClass(const KxRxClass* /*owner*/) {}
  virtual void readClass(const KxRxClass* /*owner*/) {}
  virtual void writeMark(KxDbStructMark /*mark*/) {}
  virtual void readMark(KxDbStructMark /*mark*/) {}
  virtual bool hasMember() { return true; }

  // Only an undo filer takes members that the object goes on sharing with what is kept of it.
  virtual void writeShared(const std::shared_ptr<const KxDbSharedMembers>& /*members*/) {}
  virtual std::shared_ptr<const KxDbSharedMembers> readShared() { return nullptr; }

  virtual Kstx::ErrorStatus readSoftOwnerId(KxDbObjectId& id) = 0;
  virtual Kstx::ErrorStatus writeSoftOwnerId(const KxDbObjectId& id) = 0;
  virtual Kstx::ErrorStatus readHardOwnerId(KxDbObjectId& id) = 0;
  virtual Kstx::ErrorStatus writeHardOwnerId(const KxDbObjectId& id) = 0;
  virtual Kstx::ErrorStatus readHardPointerId(KxDbObjectId& id) = 0;
  virtual Kstx::ErrorStatus writeHardPointerId(const KxDbObjectId& id) = 0;
  virtual Kstx::ErrorStatus readSoftPointerId(KxDbObjectId& id) = 0;
  virtual Kstx::ErrorStatus writeSoftPointerId(const KxDbObjectId& id) = 0;

  virtual Kstx::ErrorStatus readBool(bool& value) = 0;
  virtual Kstx::ErrorStatus writeBool(bool value) = 0;
  virtual Kstx::ErrorStatus readInt(int& value) = 0;
  virtual Kstx::ErrorStatus writeInt(int value) = 0;
  virtual Kstx::ErrorStatus readInt64(std::int64_t& value) = 0;
  virtual Kstx::ErrorStatus writeInt64(std::int64_t value) = 0;
  virtual Kstx::ErrorStatus readDouble(double& value) = 0;
  virtual Kstx::ErrorStatus writeDouble(double value) = 0;
  virtual Kstx::ErrorStatus readPoint(KxGePoint3d& value) = 0;
  virtual Kstx::ErrorStatus writePoint(const KxGePoint3d& value) = 0;
  virtual Kstx::ErrorStatus readString(KxString& value) = 0;
  virtual Kstx::ErrorStatus writeString(const KxString& value) = 0;
  virtual Kstx::ErrorStatus readBytes(KxArray<std::uint8_t>& value) = 0;
  virtual Kstx::ErrorStatus writeBytes(const KxArray<std::uint8_t>& value) = 0;
};
