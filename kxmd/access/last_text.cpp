#include "access/last_text.h"

#include "access/annotation.h"
#include "access/complain.h"
#include "access/current_space.h"
#include "access/host_access.h"
#include "access/local_message.h"
#include "access/working_drawing.h"
#include "kxbase/registry.h"
#include "kxcore/documents.h"
#include "kxcore/placing_texts.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/open.h"

namespace {

constexpr const wchar_t* kLastText = L"last text object";

CVrNamedData* namedData() {
  CVrDocContext* context = documentViewContext();
  return context ? context->namedData() : nullptr;
}

}  // namespace

void rememberTextHeight(double height) {
  CVrNamedData* data = namedData();
  if (data && height > 1e-10) data->setReal(L"LastTextHeight", height);
}

void rememberLastText(KxDbObjectId id) {
  if (CVrNamedData* data = namedData()) data->setObjectId(kLastText, id);
}

KxDbObjectId lastText() {
  const CVrNamedData* data = namedData();
  KxDbObjectId id;
  return data && data->getObjectId(kLastText, id) ? id : KxDbObjectId();
}

void tellOfTextStyle() {
  const KxDbDatabase* drawing = workingDrawing();
  auto* service = KxEdTextStyleUse::cast(kxrxGetService(KxEdTextStyleUse::kNumber));
  if (service && drawing) service->onPlacing(drawing->textstyle());
}

KxDbObjectId addText(std::unique_ptr<KxDbEntity> text, KxDbObjectId textStyle) {
  const KxDbObjectId id = appendToCurrentSpace(std::move(text));
  if (id.isNull()) {
    complain(messageText(35116, L"\nThe text can't be added to the drawing.\n"));
    return {};
  }
  const KxDbObjectPointer<KxDbEntity> added(id, KxDb::kForWrite);
  if (isAnnotative(added.get()) && isPaperOriented(textStyle)) setPaperOriented(added.get());
  return id;
}
