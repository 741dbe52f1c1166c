/*
 * Runs a drag by calling the sampler again for each movement, click or typed answer, and shows the
 * entity when update agrees. The mouse comes in through a PointInput and typed steps through a
 * DragWait; both lead to sample, which stores the status and the point before it calls the
 * sampler. The acquire methods only hand out what is stored and don't wait. The drag goes on until
 * a result is set or the command line is cancelling.
 */
#include "kxcore/jig.h"

#include <utility>

#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/first_word.h"
#include "host/kxcore/lasting_prompt.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/system.h"
#include "host/kxgi/picture.h"
#include "host/view/drawing_view.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/units.h"
#include "kxdb/entity.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/machine/transcript.h"
#include "platform/user/wait.h"

KXRX_DEFINE(KxEdJig, KxRxObject, nullptr)

namespace {

// The mouse is the command's while it runs.
void runTransparently(std::wstring_view name) {
  Host& host = Host::current();
  const PointInput none(host.system.input, nullptr);
  host.commandLine.runTransparently(name);
}

// Either a distance or an angle will do; the number itself is dropped.
bool isValue(const std::wstring& typed) {
  double value = 0;
  return kxdbDisToF(typed.c_str(), -1, &value) == RTNORM || kxdbAngToF(typed.c_str(), -1, &value) == RTNORM;
}

class DragWait : public Wait {
 public:
  using Answer = std::function<void(const Step&)>;

  DragWait(const std::wstring& prompt, std::function<bool()> isOver, Answer answer)
      : prompt_(prompt), shown_(prompt), isOver_(std::move(isOver)), answer_(std::move(answer)) {}

  std::wstring name() const override { return L"the drag \"" + prompt_ + L"\""; }
  Wanted wanted() const override { return {.takes = Wanted::Takes::TypedForHim}; }
  bool isOver() const override { return isOver_(); }
  void show() override { shown_.show(); }
  Taken take(const Step& given) override {
    const Step step = asAnswer(given);
    if (step.verb == L"pick")
      pickPoint(step.argument);
    else if (step.isTyped())
      answer_(step);
    else
      return Taken::No;
    return Taken::Yes;
  }

 private:
  const std::wstring prompt_;
  LastingPrompt shown_;
  const std::function<bool()> isOver_;
  const Answer answer_;
};

}  // namespace

void KxEdJig::setSpecialCursorType(int type) {
  Machine::current().calls.add(L"setSpecialCursorType", L"%d", type);
}

KxEdJig::DragStatus KxEdJig::acquirePoint(KxGePoint3d& point) {
  base_.reset();
  // With any other status the caller's point stays unchanged.
  if (status_ == kNormal) point = point_;
  return status_;
}

KxEdJig::DragStatus KxEdJig::acquirePoint(KxGePoint3d& point, const KxGePoint3d& base) {
  const DragStatus status = acquirePoint(point);
  // Set after the other overload, which clears it. It is kept in user coordinates because typed
  // points are read in those, and answer turns them into world coordinates afterwards.
  base_ = kxdbWcs2Ucs(base);
  return status;
}

KxEdJig::DragStatus KxEdJig::acquireString(KxString& text) const {
  // Taking the text empties it, so a second call gets an empty string.
  text = std::exchange(Host::current().prompts.lastInput, {});
  return kNormal;
}

KxEdJig::DragStatus KxEdJig::sample(DragStatus status, const KxGePoint3d& point) {
  status_ = status;
  point_ = point;
  const DragStatus answer = sampler();
  Document* document = Host::current().documents.current();
  // The order matters: update isn't called unless the sampler answers kNormal, and the entity
  // isn't shown unless update returns true.
  if (answer == kNormal && update() && entity() && document) document->view.showDragged(*entity());
  return answer;
}

KxEdJig::DragStatus KxEdJig::drag() {
  Host& host = Host::current();
  Document* document = host.documents.current();
  if (!document) return kCancel;
  std::optional<DragStatus> result;
  const PointInput points(host.system.input, [&](const KxGePoint3d& point, bool isPicked) {
    if (isPicked) host.prompts.lastInput = kPickedPoint;
    const DragStatus status = sample(kNormal, point);
    // A click ends the drag whatever the sampler says, with kNoChange counted as kNormal. A
    // movement ends it only if the sampler answers something else than these two.
    if (isPicked || (status != kNormal && status != kNoChange))
      result = status == kNoChange ? kNormal : status;
  });
  // The sampler tells what it takes before the user does anything.
  if (const DragStatus status = sample(kNoChange, {}); status != kNormal && status != kNoChange)
    return status;
  DragWait wait(
      prompt_, [&] { return result || host.commandLine.isCancelling(); },
      [&](const Step& step) {
        result = step.verb == L"esc"     ? sample(kCancel, {})
                 : step.verb == L"enter" ? sample(kNull, {})
                                         : answer(firstWordOf(step.argument));
      });
  host.machine.pump.await(wait);
  // Without a result the command line is cancelling, and the sampler still gets to hear of it.
  return result ? *result : sample(kCancel, {});
}

// No value means that the drag goes on, as after a transparent command or a refusal. The text is
// tried as a point first, then as a keyword, then as a value.
std::optional<KxEdJig::DragStatus> KxEdJig::answer(const std::wstring& typed) {
  Host& host = Host::current();
  host.machine.transcript.show(Channel::Typed, typed + L"\n");
  if (typed.starts_with(L'\'')) {
    runTransparently(typed.substr(1));
    if (host.machine.user.typist != Typist::Person)
      host.machine.transcript.show(Channel::Prompt, spacedPrompt(prompt_));
    return std::nullopt;
  }
  const std::wstring plain = halfWidth(typed);
  host.prompts.lastInput = plain;
  if (const auto point = parseAnsweredPoint(plain, base_ ? &*base_ : nullptr)) {
    const DragStatus status = sample(kNormal, kxdbUcs2Wcs(*point));
    return status == kNoChange ? kNormal : status;
  }
  // Keywords count from 0 and their statuses from 1: the third one has place 2 and is sampled as
  // status 3.
  if (const auto place = Keywords(keywords_).find(letterOfOption(prompt_, plain)))
    return sample(static_cast<DragStatus>(*place + 1), {});
  if (controls_ & kTakesValues) {
    // Where values are taken, "12.5" ends the drag with kNormal and no further sample. With
    // kTellsOtherText, "abc" is sampled as kOther, and the sampler can fetch it just as it was
    // typed.
    const bool isOther = controls_ & kTellsOtherText && !isValue(plain);
    if (isOther) host.prompts.lastInput = typed;
    return isOther ? sample(kOther, {}) : kNormal;
  }
  Prompts::refuse(L"Invalid point.");
  return std::nullopt;
}
