/*
 * Places a multiline text with a field by letting the user drag it. run makes the text with the
 * present value of the field and then repeats the drag, in which sampler takes points and keywords
 * and update moves the text. A keyword leads to a prompt that changes the text for the next drag.
 * Once a point is accepted, the field itself goes into the text, which is then added.
 */
#include "fields/field_jig.h"

#include "access/complain.h"
#include "access/last_text.h"
#include "access/local_message.h"
#include "access/plain_contents.h"
#include "access/user_plane.h"
#include "access/variables.h"
#include "access/working_drawing.h"
#include "dialogs/length_field.h"
#include "kxbase/status.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxdb/database.h"
#include "strings/characters.h"
#include "text/model/text_styles.h"

namespace {

constexpr int kTakesAnyPoint = 0x80;
constexpr int kOnRequest = 32;
// Follows the order of the keywords in sampler, because run compares the answer of drag with these
// numbers.
enum Keyword { kHeight = 1, kJustify };

// The index plus 1 is the attachment: TL gives 1, MC 5 and BR 9. A change of the order would
// change what is set.
constexpr const wchar_t* kJustifications[] = {L"TL", L"TC", L"TR", L"ML", L"MC", L"MR", L"BL", L"BC", L"BR"};

}  // namespace

KxDbObjectId CVrCmdField::run() {
  if (field_.field->getFieldCode().isEmpty()) return {};
  makeText();
  for (;;) {
    setDispPrompt(messageText(31821, L"\n指定起点或 [高度(H)/对正(J)]: "));
    switch (static_cast<int>(drag())) {
      case kNormal: {
        setRealVariable(L"TEXTSIZE", text_->textHeight());
        // Read before text_ is moved away in the call below. The contents then change from the
        // plain value to a reference with index 0, which names the first field of the list passed
        // with it.
        const KxDbObjectId style = text_->textStyle();
        // On a locked layer the text can't be changed any more once it is there.
        text_->setContents(L"%<\\_FldIdx 0>%", {field_.commit().release()});
        return addText(std::move(text_), style);
      }
      case kNull:
        complain(messageText(31822, L"\n需要点或选项关键字。"));
        break;
      case kHeight:
        // Enter keeps the height and the drag goes on; a cancelled prompt ends the command without
        // a text.
        if (!promptHeight()) return {};
        break;
      case kJustify:
        if (!promptJustification()) return {};
        break;
      default:
        return {};
    }
  }
}

void CVrCmdField::makeText() {
  KxDbDatabase* drawing = workingDrawing();
  const KxDbObjectId style = drawing->textstyle();
  const KxString styleName = textStyleNameOf(style);
  double height = std::abs(textStyleFixedHeight(styleName));
  // A style without a fixed height gives 0 and takes TEXTSIZE instead: with 2.5 there the text
  // gets 2.5, while a fixed height of 3 stays 3.
  if (height <= 1e-10) height = realVariable(L"TEXTSIZE").value_or(height);
  kxutPrintf(messageText(31825, L"\nMTEXT 当前文字样式:  “%s”  文字高度:  %s"), styleName,
             shownLength(height));

  field_.field->setEvaluationOption(kOnRequest);
  // Evaluated before the text is made, which shows this value during the drag, or dashes if there
  // is none.
  field_.field->evaluate();
  const KxString value = field_.field->getFieldCode(KxDbField::kEvaluatedText);

  text_ = std::make_unique<KxDbMText>();
  text_->setTextStyle(style);
  text_->setTextHeight(height);
  text_->setNormal(userNormal());
  text_->setDirection(userXAxis());
  text_->setLocation(location_);
  text_->setContents(value.isEmpty() ? KxString(L"----")
                                     : plainTextContents(value.view(), PlainLineEnds::Keep));
}

KxEdJig::DragStatus CVrCmdField::sampler() {
  setUserInputControls(kTakesAnyPoint);
  setKeywordList(keywordText(10230, L"Height Justify _Height Justify"));
  KxGePoint3d now;
  const DragStatus status = acquirePoint(now);
  // Keywords, an empty answer and a cancel go straight to run, and location_ keeps the last point.
  if (status != kNormal) return status;
  // Reports an unmoved point as no change, so that the text needn't be updated for it.
  if (now.isEqualTo(location_)) return kNoChange;
  location_ = now;
  return kNormal;
}

bool CVrCmdField::update() {
  text_->setLocation(location_);
  return true;
}

bool CVrCmdField::promptHeight() {
  double height = 0;
  // The prompt itself refuses zero and negative heights. An empty answer is allowed and comes back
  // as RTNONE, which leaves the height alone.
  kxedInitGet(RSG_NOZERO | RSG_NONEG | 8, nullptr);
  const int status = kxedGetDist(
      nullptr, KxString().format(messageText(31823, L"\n指定高度 <%s>: "), shownLength(text_->textHeight())),
      height);
  if (status == RTNORM) text_->setTextHeight(height);
  return status == RTNORM || status == RTNONE;
}

bool CVrCmdField::promptJustification() {
  kxedInitGet(0, keywordText(10208, L"TL TC TR ML MC MR BL BC BR _TL TC TR ML MC MR BL BC BR"));
  KxString answer;
  const int status =
      kxedGetKword(messageText(31824,
                               L"\n输入对正 [左上(TL)/中上(TC)/右上(TR)/左中(ML)/正中(MC)/右中(MR)/左下"
                               L"(BL)/中下(BC)/右下(BR)] <左上>: "),
                   answer);
  // Enter takes the default that the prompt shows in angle brackets, the top left.
  if (status == RTNONE) text_->setAttachment(1);
  for (int i = 0; status == RTNORM && i < static_cast<int>(std::size(kJustifications)); ++i)
    if (answer.compareNoCase(kJustifications[i]) == 0) text_->setAttachment(i + 1);
  return status == RTNORM || status == RTNONE;
}
