#include "access/complain.h"
#include "access/last_text.h"
#include "access/local_message.h"
#include "access/working_drawing.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/jig.h"
#include "kxcore/prompts.h"
#include "kxdb/database.h"
#include "kxdb/open.h"
#include "text/commands/next_line.h"
#include "text/commands/text_session.h"
#include "text/model/text_banners.h"
#include "text/model/text_prompts.h"
#include "text/model/text_settings.h"
#include "text/model/text_styles.h"
#include "text/model/tolerance.h"

// Where a new line of text stands, and how.

namespace {

constexpr int kDashedLine = 0x20;

class BaselineJig : public KxEdJig {
 public:
  explicit BaselineJig(const KxGePoint3d& from) : end(from), from_(from) {
    setDispPrompt(messageText(31205, L"\n指定文字基线的第二个端点: "));
    setUserInputControls(kDashedLine);
  }

  KxGePoint3d end;

 protected:
  DragStatus sampler() override { return acquirePoint(end, from_); }

 private:
  const KxGePoint3d from_;
};

// Whether a line may follow the last one, which has to lie in the same space.
bool mayContinue(KxDbObjectId last, bool isDriven) {
  const KxDbObjectPointer<KxDbText> text(last);
  if (!text) return false;
  const KxDbDatabase* drawing = workingDrawing();
  return text->ownerId() == drawing->currentSpaceId() || (isDriven && text->ownerId().isNull());
}

}  // namespace

void CTextCmd::stopDriven() const {
  if (isDriven_) kxedEatCommandThroat();
}

bool CTextCmd::promptStyle(bool isCurrentInvalid) {
  const KxString label = justificationLabel(*justification_);
  for (;;) {
    const StyleAnswer answer = promptTextStyleName({true, label, isCurrentInvalid}, styleName_);
    if (answer == StyleAnswer::Accepted) break;
    if (answer == StyleAnswer::Cancelled) return false;
    stopDriven();
  }
  styleChanged_ = true;
  return true;
}

bool CTextCmd::checkStyle() {
  if (const OpenTextStyle style = openTextStyle(styleName_); style && areTextStyleFontsAvailable(style.get()))
    return true;
  complain(messageText(31122, L"\nInvalid current text style."));
  return promptStyle(true);
}

bool CTextCmd::promptPlacement(std::unique_ptr<KxDbText>& next) {
  tellOfTextStyle();
  showTextBanner(styleName_, justificationLabel(*justification_));
  Start start = Start::AskAgain;
  while (start == Start::AskAgain) start = promptStartPoint(next);
  if (start == Start::Failed) return false;
  if (styleChanged_) setCurrentTextStyleName(styleName_);
  if (start == Start::Cancelled) return false;
  if (next) return true;
  if (!hasFixedHeight_ && !promptTextHeight(styleName_, startPoint_, height_)) return false;
  if (hasFixedRotation_) return true;
  const KxString prompt = messageText(31220, L"\n指定文字的旋转角度 <%s>: ");
  if (!promptTextRotation(prompt, startPoint_, rotation_)) return false;
  rotationChanged_ = true;
  return true;
}

CTextCmd::Start CTextCmd::promptStartPoint(std::unique_ptr<KxDbText>& next) {
  if (isPlaced_) return Start::Placed;
  const KxDbObjectId last = lastText();
  const bool goesOn = mayContinue(last, isDriven_);
  if (goesOn && !lastText_) lastText_ = std::make_unique<HighlightedText>(last);
  kxedInitGet(
      goesOn ? 0 : RSG_NONULL,
      keywordText(10218,
                  L"Left Center Right Aligned Middle Fit BLeft BCenter BRight MLeft MCenter MRight TLeft "
                  L"TCenter TRight Style Justify _Left Center Right Aligned Middle Fit BLeft BCenter "
                  L"BRight MLeft MCenter MRight TLeft TCenter TRight Style Justify"));
  KxGePoint3d point;
  switch (kxedGetPoint(nullptr, startPointPrompt(*justification_), point)) {
    case RTNORM:
      return takeStart(point) ? Start::Placed : Start::Failed;
    case RTNONE:
      next = makeNextLineText(last);
      return next ? Start::Placed : Start::Failed;
    case RTCAN:
      return Start::Cancelled;
    case RTKWORD:
      return takeKeyword();
    default:
      return Start::Failed;
  }
}

bool CTextCmd::takeStart(const KxGePoint3d& inUcs) {
  startPoint_ = alignPoint_ = kxdbUcs2Wcs(inUcs);
  if (spansTwoPoints(justification_->horizontal) && !promptBaselineEnd()) return false;
  isPlaced_ = true;
  return true;
}

// The whole base line lies as high above the user's plane as its beginning.
bool CTextCmd::promptBaselineEnd() {
  for (;;) {
    BaselineJig jig(startPoint_);
    if (jig.drag() != KxEdJig::kNormal) return false;
    KxGePoint3d end = kxdbWcs2Ucs(jig.end);
    end.z = kxdbWcs2Ucs(startPoint_).z;
    alignPoint_ = kxdbUcs2Wcs(end);
    if (!isZero(alignPoint_.distanceTo(startPoint_))) break;
    complain(messageText(31206, L"\n两点间距离不能为零。"));
    stopDriven();
  }
  hasFixedRotation_ = true;
  if (justification_->horizontal == KxDbText::kAligned) hasFixedHeight_ = true;
  return true;
}

CTextCmd::Start CTextCmd::takeKeyword() {
  KxString keyword;
  kxedGetInput(keyword);
  if (keyword == L"Style") return takeStyle();
  const TextJustification* chosen =
      keyword == L"Justify" ? promptJustification(styleName_) : findJustification(keyword.view());
  return chosen && takeJustification(*chosen) ? Start::AskAgain : Start::Failed;
}

CTextCmd::Start CTextCmd::takeStyle() {
  if (!promptStyle(false)) return Start::Cancelled;
  height_ = textStyleFixedHeight(styleName_);
  hasFixedHeight_ = !isZero(height_);
  if (!hasFixedHeight_) height_ = currentTextSize();
  return Start::AskAgain;
}

bool CTextCmd::takeJustification(const TextJustification& justification) {
  justification_ = &justification;
  setCurrentJustification(justification);
  kxedInitGet(RSG_NONULL, nullptr);
  KxGePoint3d point;
  if (kxedGetPoint(nullptr, messageText(justification.promptId, justification.prompt), point) != RTNORM)
    return false;
  return takeStart(point);
}
