/*
 * Makes a multiline text of the clipboard's plain text. It starts with the drawing's style and
 * size, then takes the height of the text made last or lying on top, if there is one. The width is
 * fitted at the end, because it depends on the height and the contents.
 */
#include "access/host_access.h"
#include "access/plain_contents.h"
#include "access/working_drawing.h"
#include "clipboard/clip_manager.h"
#include "clipboard/paste/text_and_objects.h"
#include "kxcore/documents.h"
#include "kxdb/block.h"
#include "kxdb/text.h"

namespace {

constexpr double kSmallestHeight = 1e-10;

// 0 for what isn't a text.
double textHeightOf(KxDbObjectId id) {
  // Opening an object as the wrong class gives null, so both kinds of text are tried in turn.
  if (const KxDbObjectPointer<KxDbText> line(id); line) return line->height();
  if (const KxDbObjectPointer<KxDbMText> text(id); text) return text->textHeight();
  return 0;
}

// That of the text which was made last, or which lies on top of all others; 0 when there is none.
double pasteTextHeight() {
  double height = 0;
  CVrDocContext* context = documentViewContext();
  const CVrNamedData* remembered = context ? context->namedData() : nullptr;
  if (remembered && remembered->getReal(L"LastTextHeight", height) && height > kSmallestHeight) return height;
  const KxDbDatabase* drawing = workingDrawing();
  const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing ? drawing->currentSpaceId() : KxDbObjectId());
  const KxArray<KxDbObjectId> ids = space ? space->entityIds() : KxArray<KxDbObjectId>();
  // Later entities lie above earlier ones, so the search runs from the end. Other entities give 0
  // and are passed over.
  for (int i = ids.length(); i-- > 0;)
    if (height = textHeightOf(ids[i]); height > kSmallestHeight) return height;
  // The variable may still hold a height that was too small, so 0 is answered outright.
  return 0;
}

}  // namespace

std::unique_ptr<KxDbMText> makeMText(const KxDbDatabase& drawing) {
  auto text = std::make_unique<KxDbMText>();
  text->setDatabaseDefaults(&drawing);
  text->setTextStyle(drawing.textstyle());
  text->setTextHeight(drawing.textsize());
  return text;
}

std::unique_ptr<KxDbMText> pasteClipboardText(const CPasteClipboardCommand& paste) {
  constexpr double kRoom = 1.05;  // so that no line breaks anew
  const ClipManager* clipboard = getClipManager();
  const std::optional<KxString> copied = clipboard ? clipboard->text() : std::nullopt;
  if (!copied || copied->isEmpty()) return nullptr;
  auto text = makeMText(paste.database);
  if (const double height = pasteTextHeight(); height > 0) text->setTextHeight(height);
  text->setContents(plainTextContents(copied->view(), PlainLineEnds::Paragraphs));
  // Measured once height and contents are set: an actual width of 10 gives 10.5.
  text->setWidth(kRoom * text->actualWidth());
  return text;
}
