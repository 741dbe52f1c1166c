/*
 * Carries data between links and their files, one link at a time, and gathers the links to do that
 * for. An exchange resolves the link's source, finds the kind of its file, lets LinkExchange do
 * the work, then stores the outcome in the link before it tells the user. Reading is a single pass
 * over the list. Writing is followed by further passes, since a file written for one link can
 * change what formulas give for another.
 */
#include "host/links/link_updates.h"

#include <algorithm>
#include <memory>
#include <stdexcept>

#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/scripts.h"
#include "host/kxdb/entities/table_soundness.h"
#include "host/kxdb/fields/field_results.h"
#include "host/kxdb/used_objects.h"
#include "host/links/link_exchange.h"
#include "kxcore/print.h"
#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "kxdb/field.h"
#include "platform/machine/clock.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "strings/characters.h"

namespace {

// The time stays that of the last success, from which others see that the file has changed since. Where there
// was none, it has to change after the first failure.
KxDbDataLinkUpdate outcome(const KxDbDataLink& link, LinkDirection direction, const std::wstring& error,
                           bool hasFile) {
  KxDbDataLinkUpdate update;
  // The stored time is fetched first, so that a failure below hands the same time back to the
  // link.
  link.getUpdateStatus(nullptr, &update.time, nullptr);
  // With a stored time of 0, a failure sets the present time if the file exists, and leaves 0 if
  // it doesn't.
  if (error.empty() || (update.time == 0 && hasFile)) update.time = Machine::current().clock.universalDate();
  update.direction = static_cast<int>(direction);
  update.status = error.empty() ? 0 : 1;
  update.error = error;
  return update;
}

bool keepOutcome(KxDbDataLink& link, const std::optional<LinkSource>& source, LinkDirection direction,
                 const std::wstring& error) {
  // The link was opened through a plain pointer, so it has to be upgraded before its status can be
  // set. If that fails, the exchange counts as not done, even when the data went through.
  if (!link.isWriteEnabled() && link.upgradeOpen() != Kstx::eOk) return false;
  link.setUpdateStatus(
      outcome(link, direction, error, source && Machine::current().files.isFile(source->file)));
  return true;
}

struct Exchanged {
  bool isDone = false;  // all went well
  bool hasChangedFile = false;
  bool isRefused = false;  // by the user
};

// Only the first time tells of the success.
Exchanged exchange(KxDbObjectId id, LinkDirection direction, bool isAgain = false) {
  const bool isFromFile = direction == LinkDirection::FromFile;
  const KxDbObjectPointer<KxDbDataLink> link(id);
  if (!link) return {};
  const auto source = LinkSource::of(*link);
  const LinkedFileKind* kind = source ? Host::current().part<LinkedFileKinds>().find(source->file) : nullptr;
  // Without a source there is no kind either, so a range that can't be parsed ends here too. Only
  // a failed reading is kept in the link; a refusal to write leaves its earlier status alone.
  if (!kind || (!isFromFile && !kind->canBeWritten())) {
    kxutComplain(L"Data link %s: this can't be %s here: %s\n", link->name(),
                 isFromFile ? L"read" : L"written", link->connectionString());
    if (isFromFile) keepOutcome(*link, source, direction, L"this can't be read here");
    return {};
  }
  // A namesake may be read, but writing to it could overwrite a file that has nothing to do with
  // the link.
  if (!isFromFile && source->isNamesake) {
    kxutComplain(L"Data link %s isn't written: its file is gone, and %s only has the same name.\n",
                 link->name(), source->file);
    return {};
  }
  std::wstring error;
  LinkExchange exchange(*link, *source, *kind);
  try {
    if (!exchange.run(direction)) {
      kxutPrintf(L"Data link %s: not %s.\n", link->name(), isFromFile ? L"updated" : L"written");
      // A refusal isn't kept as an outcome: the link's status stays what it was, and isDone stays
      // false.
      return {.isRefused = true};
    }
  } catch (const std::runtime_error& reason) {
    // The reason is kept rather than returned at once, so that the failure still reaches the
    // link's status and the message below. Exceptions of other types pass through.
    error = text::fromUtf8(reason.what());
  }
  if (!keepOutcome(*link, source, direction, error)) return {};
  // A repeated writing is silent only when it succeeds; its failures are told like those of the
  // first.
  if (error.empty() && isAgain) return {true, exchange.hasChangedFile()};
  if (!error.empty())
    kxutComplain(L"Data link %s failed, %s: %s\n", link->name(), error.c_str(), source->file.c_str());
  else if (source->isNamesake)
    kxutPrintf(L"Data link %s: updated from %s, as its file is gone.\n", link->name(), source->file);
  else
    kxutPrintf(L"Data link %s: %s\n", link->name(), isFromFile ? L"updated." : L"written.");
  for (const std::wstring& told : exchange.told()) kxutPrintf(L"%s\n", told);
  for (const std::wstring& lacking : exchange.lacking()) kxutComplain(L"%s\n", lacking);
  return {error.empty(), exchange.hasChangedFile()};
}

// Formulas may have other results when the tables show what others have written, in the same list or in
// another one, and these are to be written too. That goes on from list to list, but not in circles.
bool writeResults(const std::vector<KxDbObjectId>& links) {
  // Formulas that depend on each other could change the files forever, so the passes are bounded:
  // three links get at most four. A pass that changes no file ends the loop earlier.
  for (std::size_t round = 0; round <= links.size(); ++round) {
    bool isWritten = false;
    for (const KxDbObjectId& link : links) {
      // Done before each link and not once per pass, because the link just written may have
      // changed the results that the next one is to write.
      bringFieldsUpToDate(*link.database());
      const Exchanged exchanged = exchange(link, LinkDirection::ToFile, true);
      if (!exchanged.isDone) return false;
      isWritten = isWritten || exchanged.hasChangedFile;
    }
    if (!isWritten) break;
  }
  return true;
}

}  // namespace

bool exchangeData(const std::vector<KxDbObjectId>& links, LinkDirection direction) {
  std::vector<KxDbObjectId> done;
  bool isRefused = false;
  for (const KxDbObjectId& link : links) {
    const Exchanged exchanged = exchange(link, direction);
    if (exchanged.isDone) done.push_back(link);
    isRefused = isRefused || exchanged.isRefused;
  }
  // The further passes start only when every link of the first one succeeded. Otherwise they would
  // write results that rest on a list that failed.
  const bool isDone =
      done.size() == links.size() && (direction == LinkDirection::FromFile || writeResults(done));
  if (!isDone) Machine::current().user.hasFailed = true;
  // What follows relies on the files as they are written now.
  if (!isDone && direction != LinkDirection::FromFile) stopTyping(GoesOn::WithTheCommand);
  // Failures alone still give true; they show in hasFailed and in the messages.
  return !isRefused;
}

// A default range equals KxCellRange() and lets all links through. A link that feeds several
// ranges of the table is listed once, at its first appearance.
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
  // Finding the shown objects concerns the whole drawing, so it is left out when there is no
  // dictionary to filter. Links that nothing shown uses are passed over below.
  const IdSet used = dictionary ? shownObjects(drawing) : IdSet();
  if (dictionary)
    for (const KxDbDictionaryEntry& entry : dictionary->entries())
      if (entry.id.objectClass() == KxDbDataLink::desc() && used.contains(entry.id))
        links.push_back(entry.id);
  return links;
}
