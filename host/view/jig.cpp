#include "kxcore/jig.h"

#include "host/host.h"
#include "host/kxgi/picture.h"
#include "kxcore/coordinates.h"
#include "kxcore/print.h"
#include "kxdb/entity.h"

KXRX_DEFINE(KxEdJig, KxRxObject, nullptr)

KxEdJig::DragStatus KxEdJig::acquirePoint(KxGePoint3d& point) {
  if (status_ == kNormal) point = point_;
  return status_;
}

KxEdJig::DragStatus KxEdJig::sample(DragStatus status, const KxGePoint3d& point) {
  status_ = status;
  point_ = point;
  const DragStatus answer = sampler();
  Document* document = Host::current().documents.current();
  if (answer == kNormal && update() && entity() && document) document->view.showDragged(*entity());
  return answer;
}

KxEdJig::DragStatus KxEdJig::drag() {
  Host& host = Host::current();
  Document* document = host.documents.current();
  if (!document) return kCancel;
  std::optional<DragStatus> result;
  const PointInput points(host.system.input, [&](const KxGePoint3d& point, bool isPicked) {
    const DragStatus status = sample(kNormal, point);
    if (isPicked || (status != kNormal && status != kNoChange))
      result = status == kNoChange ? kNormal : status;
  });
  // The sampler tells what it takes before the user does anything.
  if (const DragStatus status = sample(kNoChange, {}); status != kNormal && status != kNoChange)
    return status;
  host.machine.transcript.show(Channel::Prompt, prompt_);
  while (!result) {
    const auto step = host.machine.pump.next({
        .name = L"the drag \"" + prompt_ + L"\"",
        .accepts = [](const Step& given) { return given.isTyped() || given.verb == L"pick"; },
        .over = [&] { return result || host.commandLine.isCancelling(); },
    });
    if (step && step->verb == L"pick") pickPoint(step->argument);
    if (result) break;
    if (!step || step->verb == L"esc")
      result = sample(kCancel, {});
    else if (step->verb == L"enter")
      result = sample(kNull, {});
    else
      result = answer(step->argument);
  }
  return *result;
}

std::optional<KxEdJig::DragStatus> KxEdJig::answer(const std::wstring& typed) {
  if (const auto point = parsePoint(typed)) {
    const DragStatus status = sample(kNormal, kxdbUcs2Wcs(*point));
    return status == kNoChange ? kNormal : status;
  }
  if (const auto place = Keywords(keywords_).find(typed))
    return sample(static_cast<DragStatus>(*place + 1), {});
  if (controls_ & kTakesOtherText) return sample(kOther, {});
  kxutPrintf(L"Invalid point.\n");
  return std::nullopt;
}
