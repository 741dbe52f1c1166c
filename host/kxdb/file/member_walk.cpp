/*
 * Files the members that take more than one plain filer call: points, vectors, colors,
 * transparencies and ids. Each write function has a read function that must ask for the same
 * values in the same order, since the filer gets them as a plain sequence.
 */
#include "host/kxdb/file/member_walk.h"

KXRX_DEFINE_ABSTRACT(KxDbDwgFiler, KxRxObject)

void writeMember(KxDbDwgFiler& filer, const KxGePoint2d& value) {
  filer.writeDouble(value.x);
  filer.writeDouble(value.y);
}

void readMember(KxDbDwgFiler& filer, KxGePoint2d& value) {
  filer.readDouble(value.x);
  filer.readDouble(value.y);
}

void writeMember(KxDbDwgFiler& filer, const KxGeVector3d& value) {
  filer.writePoint({value.x, value.y, value.z});
}

void readMember(KxDbDwgFiler& filer, KxGeVector3d& value) {
  // Starts from the present value, so a read that delivers nothing leaves the vector as it was.
  KxGePoint3d tip{value.x, value.y, value.z};
  filer.readPoint(tip);
  value = tip.asVector();
}

void writeMember(KxDbDwgFiler& filer, const KxCmColor& value) {
  // The color's word passes through a signed int and back with its bits intact: 0xC2000000 is
  // filed as -1040187392 and becomes 0xC2000000 again in readMember.
  filer.writeInt(static_cast<int>(value.color()));
  filer.writeString(value.colorName());
  filer.writeString(value.bookName());
}

void readMember(KxDbDwgFiler& filer, KxCmColor& value) {
  int word = static_cast<int>(value.color());
  KxString name = value.colorName(), book = value.bookName();
  filer.readInt(word);
  filer.readString(name);
  filer.readString(book);
  value.setRGBM(static_cast<std::uint32_t>(word));
  value.setNames(name, book);
}

void writeMember(KxDbDwgFiler& filer, const KxCmTransparency& value) {
  filer.writeInt(static_cast<int>(value.serializeOut()));
}

void readMember(KxDbDwgFiler& filer, KxCmTransparency& value) {
  int word = static_cast<int>(value.serializeOut());
  filer.readInt(word);
  value.serializeIn(static_cast<std::uint32_t>(word));
}

void writeId(KxDbDwgFiler& filer, KxDbReference kind, const KxDbObjectId& id) {
  // The filer has a method for each kind of reference, and the kind reaches it only through this
  // choice. A new kind needs a case here and in readId, or its ids would be skipped without a
  // sign.
  switch (kind) {
    case KxDbReference::SoftOwner:
      filer.writeSoftOwnerId(id);
      return;
    case KxDbReference::HardOwner:
      filer.writeHardOwnerId(id);
      return;
    case KxDbReference::HardPointer:
      filer.writeHardPointerId(id);
      return;
    case KxDbReference::SoftPointer:
      filer.writeSoftPointerId(id);
      return;
  }
}

void readId(KxDbDwgFiler& filer, KxDbReference kind, KxDbObjectId& id) {
  switch (kind) {
    case KxDbReference::SoftOwner:
      filer.readSoftOwnerId(id);
      return;
    case KxDbReference::HardOwner:
      filer.readHardOwnerId(id);
      return;
    case KxDbReference::HardPointer:
      filer.readHardPointerId(id);
      return;
    case KxDbReference::SoftPointer:
      filer.readSoftPointerId(id);
      return;
  }
}
