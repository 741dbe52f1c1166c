/*
 * Edits block references, tolerance frames, leader texts and hyperlinks by asking at the command
 * line, and opens a hyperlink's target through the shell. A hyperlink is a record in the extension
 * dictionary of its object. Setting, reading and removing it share one entry name and the same
 * item codes, so these must change together.
 */
#include "host/kxcore/edit_services.h"

#include "host/commands/attribute_commands.h"
#include "host/kxcore/complain.h"
#include "host/kxdb/drawings.h"
#include "host/text/metrics.h"
#include "kxbase/status.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxdb/block_reference.h"
#include "kxdb/dictionary.h"
#include "kxdb/leader.h"
#include "kxdb/table.h"
#include "kxdb/tolerance_frame.h"
#include "kxdb/xrecord.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"
#include "win/shell.h"

namespace {
constexpr const wchar_t* kEntry = L"HYPERLINK";
enum Code { kText = 1, kUrl = 4 };
}  // namespace

std::optional<Hyperlink> hyperlinkOf(const KxDbObject& object) {
  // An object without an extension dictionary, without the entry, or with an entry that is no live
  // record has no hyperlink.
  const auto* dictionary = liveObject<KxDbDictionary>(object.extensionDictionary());
  KxDbObjectId id;
  const auto* record =
      dictionary && dictionary->getAt(kEntry, id) == Kstx::eOk ? liveObject<KxDbXrecord>(id) : nullptr;
  if (!record) return std::nullopt;
  Hyperlink link;
  // Every item that isn't the address is taken as text, and a later item of the same kind replaces
  // an earlier one.
  for (const KxDbXrecordItem& item : record->items())
    (item.code == kUrl ? link.url : link.text) = item.value.format();
  return link;
}

bool askForLink(const wchar_t* what, KxString& value) {
  KxString typed;
  // The present value is offered in brackets. An empty answer keeps it and still counts as an
  // answer, while a cancelled question gives false and leaves it alone.
  if (kxedGetString(1, text::format(L"%s <%s>: ", what, value).c_str(), typed) != RTNORM) return false;
  if (!typed.isEmpty()) value = typed;
  return true;
}

void EditInteractive::editBlockReference(KxDbBlockReference& reference) {
  Machine::current().calls.add(L"edit block reference", L"%x", reference.objectId().handle());
  // Tables have to be caught first, since they arrive here as block references too and would
  // otherwise be treated by their attributes.
  if (reference.isKindOf(KxDbTable::desc()))
    kxutPrintf(L"TABLE changes the texts of cells, with Edit.\n");
  else if (reference.attributeIds().isEmpty())
    kxutPrintf(L"The block has no attributes to edit.\n");
  else
    askAttributesAnew(reference);
}

void EditInteractive::editToleranceFrame(KxDbFcf& frame) {
  Machine::current().calls.add(L"edit tolerance frame", L"%x", frame.objectId().handle());
  kxutComplain(L"The text of a tolerance frame can't be edited here.\n");
}

bool ContentEditInteractive::editContent(KxDbMLeader& leader) {
  KxString text;
  const std::wstring prompt = text::format(L"Enter new text <%s>: ", lettersOf(leader.textContents().view()));
  if (kxedGetString(1, prompt.c_str(), text) != RTNORM) return false;
  // An empty answer keeps the old text and counts as success.
  return text.isEmpty() || leader.setTextContents(text) == Kstx::eOk;
}

bool EditInteractive::editHyperlink(KxString& url, KxString& text, CWnd*) {
  Machine::current().calls.add(L"edit hyperlink", L"%s, %s", url, text);
  // An address is required, so without one the text isn't asked for. If the second question is
  // cancelled, url already holds the new address, so callers must go by the result.
  return askForLink(L"Enter file or web address", url) && !url.isEmpty() &&
         askForLink(L"Enter text to show", text);
}

void EditInteractive::setHyperlink(const KxString& text, const KxString& url, const KxDbObjectId& id) {
  // Has to live until the end of the function, as the object and its dictionary are opened for
  // writing below.
  const LockedLayersOpen open;  // a field can be placed there
  const KxDbObjectPointer<KxDbObject> object(id, KxDb::kForWrite);
  if (!object || object->createExtensionDictionary() != Kstx::eOk) return;
  const KxDbObjectPointer<KxDbDictionary> dictionary(object->extensionDictionary(), KxDb::kForWrite);
  const KxDbObjectPointer<KxDbXrecord> record(new KxDbXrecord);
  record->setItems({{kText, text}, {kUrl, url}});
  // The record gets its items before it is entered, so the dictionary doesn't take in an empty
  // one.
  if (dictionary) dictionary->setAt(kEntry, record.get());
}

void EditInteractive::removeHyperlink(const KxDbObjectId& id) {
  const auto* object = liveObject<KxDbObject>(id);
  // A missing object gives a null id, so there is no dictionary to open and nothing is removed.
  const KxDbObjectPointer<KxDbDictionary> dictionary(object ? object->extensionDictionary() : KxDbObjectId(),
                                                     KxDb::kForWrite);
  if (dictionary) dictionary->remove(kEntry);
}

// A place inside the target stands behind "#".
bool kxedGetHyperlink(KxDbObjectId id, KxEdHyperlink& link) {
  const auto* object = liveObject<KxDbObject>(id);
  const auto found = object ? hyperlinkOf(*object) : std::nullopt;
  if (!found || found->url.isEmpty()) return false;
  const std::wstring_view url = found->url.view();
  // Without "#" find gives npos, which min cuts to the length, so all of it is the target.
  // "plan.dwg#Room" splits at 8 into "plan.dwg" and "Room". A "#" at the very end gives an empty
  // place.
  const std::size_t end = std::min(url.find(L'#'), url.size());
  link = {.target = url.substr(0, end),
          .friendlyName = found->text,
          .subLocation = end < url.size() ? url.substr(end + 1) : L"",
          .description = found->text.isEmpty() ? found->url : found->text,
          .isOwn = 1};
  return true;
}

bool kxedOpenHyperlink(const wchar_t* target, const wchar_t* subLocation) {
  constexpr std::intptr_t kLastError = 32;
  // Puts together again what kxedGetHyperlink took apart. The place may be null or empty, but the
  // target must not be null, since a string is made from it.
  const std::wstring whole =
      std::wstring(target) + (subLocation && *subLocation ? std::wstring(L"#") + subLocation : L"");
  // ShellExecuteW answers with a number in the form of a handle, and only one above 32 means
  // success.
  return reinterpret_cast<std::intptr_t>(
             ShellExecuteW(nullptr, L"open", whole.c_str(), nullptr, nullptr, SW_SHOWNORMAL)) > kLastError;
}
