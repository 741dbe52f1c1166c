#include "host/links/link_updates.h"

#include <algorithm>
#include <stdexcept>

#include "host/files/file_choice.h"
#include "host/host.h"
#include "host/kxdb/entities/table_soundness.h"
#include "host/links/linked_cells.h"
#include "kxcore/print.h"
#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "kxdb/field.h"
#include "platform/machine/clock.h"
#include "platform/machine/machine.h"
#include "strings/characters.h"

namespace {

using Tables = std::vector<KxDbObjectPointer<KxDbTable>>;

Tables tablesOf(const KxDbDataLink& link, KxDb::OpenMode mode) {
  Tables tables;
  for (const KxDbObjectId& id : link.tableIds()) {
    if (id.isErased()) continue;
    tables.emplace_back(id, mode);
    if (!tables.back())
      throw std::runtime_error(tables.back().status() == Kstx::eOnLockedLayer
                                   ? "a table is on a locked layer"
                                   : "a table can't be changed now");
  }
  return tables;
}

std::int64_t fingerprint(const SheetTexts& sheet) {
  std::wstring all;
  for (const auto& row : sheet) {
    for (const std::wstring& text : row) all += text + L'\x1F';
    all += L'\x1E';
  }
  return static_cast<std::int64_t>(std::hash<std::wstring>()(all) | 1);
}

// Cells that were filled earlier, or never, would replace what others have written since.
bool mayReplace(const KxDbDataLink& link, const LinkSource& source, const LinkedFileKind& kind) {
  try {
    if (fingerprint(kind.read(source.file, source.sheet)) == link.knownContents()) return true;
  } catch (const std::runtime_error&) {
    return true;  // the exchange says it
  }
  return confirm(
      text::format(L"The cells of data link %s were not updated since %s has changed. Do you want "
                   L"to replace what differs in the file?",
                   link.name(), source.file));
}

void exchange(KxDbDataLink& link, const LinkSource& source, const LinkedFileKind& kind,
              LinkDirection direction) {
  SheetTexts sheet = kind.read(source.file, source.sheet);
  const LinkedCells cells(source, link.objectId());
  const bool isFromFile = direction == LinkDirection::FromFile;
  for (const auto& table : tablesOf(link, isFromFile ? KxDb::kForWrite : KxDb::kForRead)) {
    if (isFromFile) {
      cells.fill(*table, sheet);
      table->recompute(true);
    } else {
      cells.putInto(sheet, *table);
    }
  }
  if (!isFromFile) kind.write(source.file, source.sheet, sheet);
  link.setKnownContents(fingerprint(isFromFile ? sheet : kind.read(source.file, source.sheet)));
}

// The time stays that of the last success, from which others see that the file has changed since.
KxDbDataLinkUpdate outcome(const KxDbDataLink& link, LinkDirection direction, const std::wstring& error) {
  KxDbDataLinkUpdate update;
  update.direction = static_cast<int>(direction);
  update.status = error.empty() ? 0 : 1;
  update.error = error;
  if (error.empty())
    update.time = Machine::current().clock.universalDate();
  else
    link.getUpdateStatus(nullptr, &update.time, nullptr);
  return update;
}

void exchange(KxDbObjectId id, LinkDirection direction) {
  const bool isFromFile = direction == LinkDirection::FromFile;
  const KxDbObjectPointer<KxDbDataLink> link(id);
  if (!link) return;
  const auto source = LinkSource::of(*link);
  const LinkedFileKind* kind = source ? Host::current().part<LinkedFileKinds>().find(source->file) : nullptr;
  if (!kind || (!isFromFile && !kind->canBeWritten())) {
    kxutPrintf(L"Data link %s: this can't be %s here: %s\n", link->name(), isFromFile ? L"read" : L"written",
               link->connectionString());
    return;
  }
  if (!isFromFile && source->isNamesake) {
    kxutPrintf(L"Data link %s isn't written: its file is gone, and %s only has the same name.\n",
               link->name(), source->file);
    return;
  }
  if (!isFromFile && !mayReplace(*link, *source, *kind)) return;
  if (link->upgradeOpen() != Kstx::eOk) return;
  std::wstring error;
  try {
    exchange(*link, *source, *kind, direction);
  } catch (const std::runtime_error& reason) {
    error = text::fromUtf8(reason.what());
  }
  link->setUpdateStatus(outcome(*link, direction, error));
  if (error.empty())
    kxutPrintf(L"Data link %s: %s\n", link->name(), isFromFile ? L"updated." : L"written.");
  else
    kxutPrintf(L"Data link %s failed, %s: %s\n", link->name(), error.c_str(), source->file.c_str());
}

}  // namespace

void exchangeData(const std::vector<KxDbObjectId>& links, LinkDirection direction) {
  for (const KxDbObjectId& link : links) exchange(link, direction);
  constexpr int kOnDemand = 32;
  if (!links.empty() && direction == LinkDirection::FromFile)
    vrdbEvaluateFields(links.front().database(), kOnDemand, true);
}

std::vector<KxDbObjectId> linksOf(KxDbObjectId id, const KxCellRange& range) {
  std::vector<KxDbObjectId> links;
  const KxDbObjectPointer<KxDbTable> table(id);
  if (!table) return links;
  for (const KxDbTableLink& linked : table->links())
    if ((range == KxCellRange() || doRangesMeet(linked.range, range)) &&
        std::find(links.begin(), links.end(), linked.link) == links.end())
      links.push_back(linked.link);
  return links;
}

std::vector<KxDbObjectId> linksOf(const KxDbDatabase& drawing) {
  const KxDbObjectPointer<KxDbDictionary> named(drawing.namedObjectsDictionaryId());
  KxDbObjectId id;
  if (!named || named->getAt(kKxDbDataLinks, id) != Kstx::eOk) return {};
  std::vector<KxDbObjectId> links;
  const KxDbObjectPointer<KxDbDictionary> dictionary(id);
  if (dictionary)
    for (const KxDbDictionaryEntry& entry : dictionary->entries())
      if (entry.id.objectClass() == KxDbDataLink::desc()) links.push_back(entry.id);
  return links;
}
