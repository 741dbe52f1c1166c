/*
 * Holds an embedded object's frame: four corners for its place, and the object itself as bytes. A
 * working OLE item is made from these bytes when someone first asks for it. From then on they are
 * kept in step both ways: follow reads the frame's bytes into the item, and OnChange writes the
 * item's state back to the frame. Changes of place all go through setPosition.
 */
#include "kxdb/ole_frame.h"

#include <algorithm>

#include "afx/ole_item.h"
#include "host/kxdb/entities/listing.h"
#include "host/kxdb/entities/ole_text.h"
#include "host/kxdb/file/member_walk.h"
#include "host/kxdb/references/file_way_members.h"
#include "kxcore/print.h"
#include "kxdb/open.h"
#include "kxgi/draw.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"

KXDB_DEFINE(KxDbOle2Frame, KxDbEntity, L"OLE2FRAME", KXDB_OLE2_FRAME_MEMBERS)

// The object at work, while the frame keeps it as bytes like its other members.
class OleFrameItem : public COleClientItem {
 public:
  explicit OleFrameItem(KxDbOle2Frame& frame) : frame_(frame) {}

  void follow() {
    // The item is read anew only when the frame's bytes differ from those it last saw, so asking
    // for it repeatedly costs a comparison.
    if (known_ == frame_.itemData_) return;
    // Set before reading, so that bytes which can't be read aren't tried again until they change.
    known_ = frame_.itemData_;
    // Reading may itself report a change. Without this flag OnChange would then write to the frame
    // while it is merely being looked at.
    isFollowing_ = true;
    CMemFile file;
    file.Write(known_.asArrayPtr(), static_cast<std::size_t>(known_.length()));
    // Writing has left the position at the end, where the archive would find nothing to read.
    file.SeekToBegin();
    CArchive archive(&file, CArchive::load);
    try {
      Serialize(archive);
    } catch (const COleException&) {
      // What can't be read shows nothing, and the drawing keeps it.
    }
    isFollowing_ = false;
  }

 protected:
  void OnChange() override {
    if (isFollowing_) return;
    CMemFile file;
    CArchive archive(&file, CArchive::store);
    Serialize(archive);
    std::vector<BYTE> all(file.GetLength());
    file.SeekToBegin();
    file.Read(all.data(), all.size());
    known_.removeAll();
    for (const BYTE byte : all) known_.append(byte);
    keep(known_);
  }

 private:
  void keep(const KxArray<std::uint8_t>& bytes) {
    // How the frame may be written depends on how it is open. Outside a drawing, or when open for
    // write, it is set directly. When open for read it is upgraded and afterwards taken back to
    // read, so that whoever opened it finds it as before. Otherwise it is opened by its id for
    // just this change.
    if (frame_.objectId().isNull() || frame_.isWriteEnabled()) {
      frame_.setItemData(bytes);
    } else if (frame_.isReadEnabled() && frame_.upgradeOpen() == Kstx::eOk) {
      frame_.setItemData(bytes);
      frame_.downgradeOpen();
    } else if (const KxDbObjectPointer<KxDbOle2Frame> open(frame_.objectId(), KxDb::kForWrite); open) {
      open->setItemData(bytes);
    }
  }

  KxDbOle2Frame& frame_;
  KxArray<std::uint8_t> known_;
  bool isFollowing_ = false;
};

KxDbOle2Frame::KxDbOle2Frame() = default;
KxDbOle2Frame::~KxDbOle2Frame() = default;

COleClientItem* KxDbOle2Frame::getOleClientItem() const {
  // Callers must be ready for null, as list is.
  if (!Machine::current().calls.answer(L"getOleClientItem", 1)) return nullptr;
  auto* self = const_cast<KxDbOle2Frame*>(this);
  // Made once and then kept, so the pointer handed out belongs to the frame and must not be
  // deleted by the caller.
  if (!item_) self->item_ = std::make_unique<OleFrameItem>(*self);
  // Done at each request, because the frame's bytes may have been replaced since the last one.
  item_->follow();
  return item_.get();
}

Kstx::ErrorStatus KxDbOle2Frame::setPosition(const Corners& corners) {
  // Must come before the corners are touched: if the change can't begin, the frame keeps all four
  // old ones.
  const Kstx::ErrorStatus status = beginChange();
  if (status != Kstx::eOk) return status;
  upperLeft_ = corners.upperLeft;
  upperRight_ = corners.upperRight;
  lowerLeft_ = corners.lowerLeft;
  lowerRight_ = corners.lowerRight;
  return status;
}

Kstx::ErrorStatus KxDbOle2Frame::setLocation(const KxGePoint3d& location) {
  // The other corners move by the same vector, which keeps size and rotation.
  const KxGeVector3d by = location - upperLeft_;
  return setPosition({location, upperRight_ + by, lowerLeft_ + by, lowerRight_ + by});
}

Kstx::ErrorStatus KxDbOle2Frame::resize(double width, double height) {
  const auto side = [](const KxGeVector3d& now, double length) {
    // A side without length has no direction to grow in, and stays as it is instead of dividing by
    // zero.
    return now.length() > 0 ? now * (length / now.length()) : now;
  };
  const KxGeVector3d across = side(upperRight_ - upperLeft_, width),
                     down = side(lowerLeft_ - upperLeft_, height);
  // The sides keep their directions and the upper left corner stays fixed. The lower right one is
  // their sum, so the result is a parallelogram even if the frame wasn't.
  return setPosition({upperLeft_, upperLeft_ + across, upperLeft_ + down, upperLeft_ + across + down});
}

Kstx::ErrorStatus KxDbOle2Frame::setWcsWidth(double width) {
  const double before = wcsWidth();
  // With the aspect locked, a frame of 4 by 3 set to a width of 8 gets a height of 3 * 8 / 4 = 6.
  // A width of 0 has no aspect to keep, so the height then stays.
  return resize(width, lockAspect() && before > 0 ? wcsHeight() * width / before : wcsHeight());
}

Kstx::ErrorStatus KxDbOle2Frame::setWcsHeight(double height) {
  const double before = wcsHeight();
  return resize(lockAspect() && before > 0 ? wcsWidth() * height / before : wcsWidth(), height);
}

Kstx::ErrorStatus KxDbOle2Frame::assertWriteEnabled(bool, bool) { return beginChange(); }

void KxDbOle2Frame::keepFontRecord() {
  constexpr const wchar_t* kApplication = L"ACAD";
  // A record that is already there is left alone, whatever it holds.
  if (xData(kApplication)) return;
  // A name for the record; then the face, the height of its characters, and that of the text.
  setXData(kApplication, {{.code = KxDbXDataItem::kText, .text = L"Font"},
                          {.code = KxDbXDataItem::kText},
                          {.code = KxDbXDataItem::kLongInteger},
                          {.code = KxDbXDataItem::kReal}});
}

Kstx::ErrorStatus KxDbOle2Frame::transformBy(const KxGeMatrix3d& transform) {
  return setPosition(
      {transform * upperLeft_, transform * upperRight_, transform * lowerLeft_, transform * lowerRight_});
}

bool KxDbOle2Frame::subWorldDraw(KxGiWorldDraw* draw) {
  // The corners go round the frame, with the first repeated to close it. This isn't the order in
  // which setPosition takes them, which would draw a crossed figure.
  const KxGePoint3d outline[] = {upperLeft_, upperRight_, lowerRight_, lowerLeft_, upperLeft_};
  draw->geometry().polyline(5, outline);
  return true;
}

void KxDbOle2Frame::list() const {
  KxDbEntity::list();
  COleClientItem* item = getOleClientItem();
  if (item && !item->GetUserType().empty())
    kxutPrintf(L"  Class: %s\n", Machine::current().modules.caption(item->GetUserType().c_str()));
  if (item && !item->GetLinkSource().empty()) kxutPrintf(L"  Linked to: %s\n", item->GetLinkSource());
  listPoint(L"at", location());
  kxutPrintf(L"  Width %s, height %s\n", shownLength(wcsWidth()), shownLength(wcsHeight()));
  // Without an item, place and size are still listed; only class, link and texts are left out.
  if (!item) return;
  for (const std::wstring& text : textsShownBy(*item)) kxutPrintf(L"  text: %s\n", text);
}
