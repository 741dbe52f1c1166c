/*
 * Drags a pasted entity with the cursor until the user picks its place. For block references run
 * starts the drag again after each keyword, which changes the scale, the rotation or the base
 * point. The handlers then renew offset_, and update adds it to the sampled point, so the chosen
 * base point stays at the cursor. Texts and OLE frames have a plain jig without keywords.
 */
#include "clipboard/paste/paste_jigs.h"

#include "access/current_space.h"
#include "access/local_message.h"
#include "access/object_access.h"
#include "access/user_plane.h"
#include "kxbase/status.h"
#include "kxcore/prompts.h"
#include "kxdb/mtext.h"
#include "kxdb/ole_frame.h"
#include "kxdb/open.h"

namespace {

constexpr int kTakesAnyPoint = 128;
constexpr int kFirstRotation = 9, kBasePoint = 11;  // of the keywords; those before them are for the scale

struct Prompt {
  std::uint32_t id;
  const wchar_t* text;
};

// Each axis has a keyword for the preview too, which does the same.
constexpr Prompt kScales[] = {
    {32062, L"指定 XYZ 轴的比例因子 <1>: "}, {32063, L"指定预览 XYZ 轴的比例因子 <1>: "},
    {32064, L"指定 X 比例因子 <1>: "},       {32065, L"指定预览 X 比例因子 <1>: "},
    {32066, L"指定 Y 比例因子 <1>: "},       {32067, L"指定预览 Y 比例因子 <1>: "},
    {32068, L"指定 Z 比例因子 <1>: "},       {32069, L"指定预览 Z 比例因子 <1>: "},
};
constexpr Prompt kRotations[] = {{32070, L"指定旋转角度 <0>: "}, {32071, L"指定预览旋转角度 <0>: "}};

// Shows the block where it is while the user picks a point on it.
class ShownCopy {
 public:
  explicit ShownCopy(const KxDbBlockReference& reference)
      : id_(appendToCurrentSpace(std::unique_ptr<KxDbEntity>(static_cast<KxDbEntity*>(reference.clone())))) {}
  ~ShownCopy() {
    if (const auto copy = openObjectSafe<KxDbEntity>(id_, KxDb::kForWrite); copy) copy->erase();
  }
  ShownCopy(const ShownCopy&) = delete;
  ShownCopy& operator=(const ShownCopy&) = delete;

  explicit operator bool() const { return !id_.isNull(); }

 private:
  const KxDbObjectId id_;
};

}  // namespace

bool CPasteBlockInsertPointJig::run() {
  for (;;) {
    isPickingBase_ = false;
    setDispPrompt(messageText(32051, L"指定插入点: "));
    const int status = drag();
    if (status == kCancel) return false;
    // No keyword: the last sampled point is applied once more and the drag is done.
    if (status < 1) return update();
    const bool goesOn = status == kBasePoint       ? pickBasePoint()
                        : status >= kFirstRotation ? onRotateKeyword(status)
                                                   : onScaleKeyword(status);
    // Giving up in a keyword's prompt ends the whole paste, not just that step.
    if (!goesOn) return false;
  }
}

KxEdJig::DragStatus CPasteBlockInsertPointJig::sampler() {
  setUserInputControls(isPickingBase_ ? 0 : kTakesAnyPoint);
  if (isPickingBase_) {
    setKeywordList(L"");
    return acquirePoint(picked_);
  }
  // The place in this list is the status that drag returns: Scale is 1, PZscale 8, Rotate 9,
  // PRotate 10 and Basepoint 11. kScales, kRotations and the constants above rely on that order.
  setKeywordList(keywordText(10231,
                             L"Scale PScale Xscale PXscale Yscale PYscale Zscale PZscale Rotate "
                             L"PRotate Basepoint _Scale PScale Xscale PXscale Yscale PYscale "
                             L"Zscale PZscale Rotate PRotate Basepoint"));
  return acquirePoint(insertionPoint_);
}

bool CPasteBlockInsertPointJig::update() {
  // The block has to stand still while a point on it is picked.
  if (!isPickingBase_) reference_.setPosition(insertionPoint_ + offset_);
  return true;
}

// The base point stays where it is on the block when that changes.
void CPasteBlockInsertPointJig::updateBaseOffset() { offset_ = -(reference_.blockTransform() * base_); }

bool CPasteBlockInsertPointJig::onScaleKeyword(int status) {
  const Prompt& prompt = kScales[status - 1];
  double factor = 1;
  // Zero is refused, since pickBasePoint needs the inverse of the block's transform.
  kxedInitGet(RSG_NOZERO, nullptr);
  if (kxedGetDist(nullptr, messageText(prompt.id, prompt.text), factor) == RTCAN) return false;
  KxGeVector3d scale = reference_.scaleFactors();
  // Status 3 and 4 both give 1, the X axis; 1 and 2 give 0.
  const int axis = (status - 1) / 2;  // 0 for all of them
  if (axis == 0 || axis == 1) scale.x = factor;
  if (axis == 0 || axis == 2) scale.y = factor;
  if (axis == 0 || axis == 3) scale.z = factor;
  reference_.setScaleFactors(scale);
  // With base_ (2, 0, 0) and an unrotated block scaled by 3, offset_ becomes (-6, 0, 0): a cursor
  // at x = 10 puts the reference at x = 4.
  updateBaseOffset();
  return true;
}

bool CPasteBlockInsertPointJig::onRotateKeyword(int status) {
  const Prompt& prompt = kRotations[status - kFirstRotation];
  double angle = 0;
  kxedInitGet(0, nullptr);
  if (kxedGetAngle(nullptr, messageText(prompt.id, prompt.text), angle) == RTCAN) return false;
  reference_.setRotation(userRotation() + angle);
  updateBaseOffset();
  return true;
}

bool CPasteBlockInsertPointJig::pickBasePoint() {
  const ShownCopy copy(reference_);
  if (!copy) return false;
  isPickingBase_ = true;
  picked_ = reference_.position();
  setDispPrompt(messageText(32072, L"指定基点: "));
  if (drag() == kCancel) return false;
  // Kept in block coordinates, so that it stays the same point when scale or rotation change
  // later.
  base_ = reference_.blockTransform().inverse() * (picked_ - reference_.position());
  updateBaseOffset();
  return true;
}

KxEdJig::DragStatus CPasteInsertPointJig::sampler() {
  setUserInputControls(0);
  return acquirePoint(point_);
}

bool CPasteInsertPointJig::update() {
  if (auto* text = KxDbMText::cast(&entity_)) return text->setLocation(point_) == Kstx::eOk;
  auto* frame = KxDbOle2Frame::cast(&entity_);
  if (!frame) return false;
  const auto [upperLeft, upperRight, lowerLeft, lowerRight] = frame->position();
  // Moves all corners alike, so size and shape stay.
  const KxGeVector3d way = point_ - lowerLeft;
  return frame->setPosition({upperLeft + way, upperRight + way, point_, lowerRight + way}) == Kstx::eOk;
}
