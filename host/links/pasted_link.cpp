#include "host/links/pasted_link.h"

#include <memory>
#include <stdexcept>

#include "host/host.h"
#include "host/kxdb/entities/exchanged_texts.h"
#include "host/links/comma_separated.h"
#include "host/links/link_exchange.h"
#include "host/links/linked_cells.h"
#include "host/links/sheet_growth.h"
#include "kxcore/print.h"

namespace {

// A number may show the text that the file has, and be another one: it was read as the session writes.
SheetTexts textsUnlike(const LinkedSheet& sheet, const LinkedCells& cells, const KxDbTable& table) {
  LinkedSheet shown = sheet;
  shown.writing = {};
  return cells.differencesFrom(shown, table);
}

}  // namespace

// The program may show more than it has saved: cells with other texts stay as they came.
KxDbLinkedFile completePastedLink(const KxDbDataLink& link, const KxDbTableLink& range, KxDbTable& table) {
  KxDbLinkedFile known;
  const auto source = LinkSource::of(link);
  const LinkedFileKind* kind = source ? Host::current().part<LinkedFileKinds>().find(source->file) : nullptr;
  if (!kind) return known;
  const LinkedCells cells(*source, range);
  try {
    ListForm form;
    form.numbers = numbersOfList(link, *source);
    LinkedSheet sheet = kind->read(source->file, source->sheet, withRoomToGrow(cells.needed()), form);
    known.sheet = sheet.name;
    known.columns = sheet.columns;
    setForm(known, form);
    noteWhatFollows(*source, sheet, known);
    cutTo(cells.needed(), *source, known, sheet);
    const SheetTexts different = textsUnlike(sheet, cells, table);
    SheetTexts same = sheet.texts;
    std::erase_if(same, [&](const auto& cell) { return different.contains(cell.first); });
    cells.fill(table, sheet, same);
    if (const std::wstring told = signsInDoubt(*source, range, sheet, different); !told.empty())
      kxutPrintf(L"%s\n", told);
    for (const auto& [place, text] : different) sheet.texts[place] = text;
    table.setExchanged(range.range, std::make_shared<const ExchangedTexts>(std::move(sheet.texts)));
  } catch (const std::runtime_error&) {
    // The next update says what is wrong.
  }
  return known;
}
