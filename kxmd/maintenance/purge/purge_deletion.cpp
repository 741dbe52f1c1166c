/*
 * Erases what the engine has collected. purge picks the categories that the keyword or flags ask
 * for, and deleteCategory goes through the matching items, asks about them if confirm is set,
 * erases them and tells the user. Nameless categories come first and without questions. Items
 * dealt with leave purgeable, failures go into skippedIds, and a cancelled question stops the
 * whole run.
 */
#include <algorithm>

#include "access/keyword_prompt.h"
#include "access/local_message.h"
#include "afx/wnd.h"
#include "kstx/task_dialog.h"
#include "kxbase/status.h"
#include "kxbase/wildcards.h"
#include "kxcore/print.h"
#include "kxdb/open.h"
#include "maintenance/purge/purge_engine.h"
#include "maintenance/purge/purge_report.h"

namespace {

enum class Answer { Erase, Skip, Cancel };

// A name of 31 characters or more is cut to 30: the first 13, three dots and the last 14. Both
// ends stay, because similar names often differ only there.
KxString shortened(const KxString& name) {
  constexpr std::size_t kMost = 30, kHead = 13, kTail = 14;
  const std::wstring_view all = name.view();
  if (all.size() <= kMost) return name;
  return KxString(all.substr(0, kHead)) + L"..." + all.substr(all.size() - kTail);
}

// Choosing all clears the caller's confirm, which purge passes from category to category, so the
// later categories aren't asked about either. A result that is none of the three links, as when
// the dialog is closed, cancels.
Answer askInDialog(const KxString& category, const KxString& name, bool& confirm) {
  constexpr int kThis = 1, kAll = 4, kSkip = 11;
  CKxUiTaskDialog dialog(CWnd::FromHandle(GetActiveWindow()));
  dialog.SetWindowTitle(messageText(32428, L"Purge - Confirm Purge"));
  dialog.SetMainInstruction(
      KxString().format(messageText(32420, L"是否清理 %s %s ?"), category, shortened(name)));
  dialog.AddCommandLink(kThis, messageText(32429, L"Purge &this item"));
  dialog.AddCommandLink(kAll, messageText(32430, L"Purge &All Items"));
  dialog.AddCommandLink(kSkip, messageText(32431, L"&Skip This Item"));
  dialog.SetCommonButtons(kTaskCancel);
  dialog.SetOptions(kTaskMayCancel | kTaskUsesLinks);
  dialog.SetMainIcon(kTaskWarningIcon);
  switch (dialog.DoModal()) {
    case kAll:
      confirm = false;
      return Answer::Erase;
    case kThis:
      return Answer::Erase;
    case kSkip:
      return Answer::Skip;
    default:
      return Answer::Cancel;
  }
}

Answer askOnCommandLine(const KxString& category, const KxString& name) {
  const auto answer =
      askKeyword(keywordText(10001, L"Yes No _ Yes No"),
                 KxString().format(messageText(32417, L"清理%s \"%s\"? <N>"), category, name));
  if (!answer) return Answer::Cancel;
  // Whatever isn't Yes leaves the item alone, in line with the default of No.
  return isKeyword(*answer, L"Yes") ? Answer::Erase : Answer::Skip;
}

// Decides whether an item fits the names asked for. Nameless categories take everything, and so
// does "*", unless it was given as an exact name; then it fits just an item called "*".
class NameTest {
 public:
  NameTest(std::uint32_t index, const KxString* names, bool exact)
      : names_(names ? *names : KxString()),
        isPattern_(!exact && hasPatternCharacters(names_)),
        takesAll_(!isNamedCategory(index) || (!exact && names_ == L"*")) {}

  bool operator()(const PurgeItem& item) const {
    // An empty entry name has to be left out, as it would equal an empty filter and let the item
    // through.
    return takesAll_ || matches(item.name) || (!item.entryName.isEmpty() && matches(item.entryName));
  }

 private:
  bool matches(const KxString& name) const {
    // The plain comparison also runs for patterns, so an item is found by its own name even if
    // that name, read as a pattern, doesn't match itself.
    return (isPattern_ && kxutWcMatch(name, names_) == RTNORM) || name.compareNoCase(names_.view()) == 0;
  }

  // Must stay the first member, since the initializers of the two below read it.
  KxString names_;
  bool isPattern_;
  bool takesAll_;
};

}  // namespace

bool PurgeEngine::purge(const KxString& keyword, const KxString& names, bool& confirm, bool commandLine,
                        bool includeEntityCategories, KxArray<KxDbObjectId>& skippedIds, PurgeReport* report,
                        std::uint32_t flags, bool exactName) {
  const struct {
    std::uint32_t index;
    std::uint32_t flag;
    // Refers to the engine's own flag, so clearing it after the deletion keeps a further pass from
    // doing the category again.
    bool& found;
  } useless[] = {{kPurgeZeroLength, kPurgeZeroLengthGeometry, hasZeroLength},
                 {kPurgeEmptyTexts, kPurgeEmptyTextObjects, hasEmptyText}};
  for (const auto& [index, flag, found] : useless) {
    // The keyword "All" alone doesn't select these; the caller must set includeEntityCategories,
    // name the category or pass its flag.
    if (!found || !(includeEntityCategories || isPurgeKeyword(keyword, index) || (flags & flag))) continue;
    bool asks = false;
    deleteCategory(index, nullptr, asks, commandLine, skippedIds, report);
    found = false;
  }
  // A cancel leaves at once, so later categories stay untouched, but what was erased before stays
  // erased.
  for (std::uint32_t index = kPurgeBlocks; index < kPurgeCategoryCount; ++index)
    if ((isPurgeAll(keyword) || isPurgeKeyword(keyword, index)) &&
        !deleteCategory(index, &names, confirm, commandLine, skippedIds, report, exactName))
      return false;
  return true;
}

// One that can't be erased would be found again by every further pass.
bool PurgeEngine::erase(const PurgeItem& item, KxArray<KxDbObjectId>& skippedIds) {
  const KxDbObjectPointer<KxDbObject> object(item.id, KxDb::kForWrite);
  const bool erased = object && object->erase() == Kstx::eOk;
  // purgeNested compares this count before and after a pass to see whether to go on.
  if (erased)
    ++erasedCount;
  else
    skippedIds.append(item.id);
  return erased;
}

// Handles one category and returns false on a cancel or a number that stands for no category. A
// declined or failed item still gives true.
bool PurgeEngine::deleteCategory(std::uint32_t index, const KxString* names, bool& confirm, bool commandLine,
                                 KxArray<KxDbObjectId>& skippedIds, PurgeReport* report, bool exactName) {
  KxString shownCategory;
  if (!purgeCategoryName(index, shownCategory)) return false;
  const NameTest matches(index, names, exactName);
  KxArray<KxString> erased;
  bool hasDeclined = false, isCancelled = false;
  for (std::size_t i = purgeable.size(); i-- > 0 && !isCancelled;) {
    PurgeItem& item = purgeable[i];
    if (item.category != index || !matches(item)) continue;
    // Noted before the question, so an item that the user declines still counts as found and isn't
    // reported as missing.
    for (const KxString& name : {item.name, item.entryName}) foundNames.append(name);
    // confirm is read anew for each item, because the dialog may have cleared it at the one
    // before.
    const Answer answer = !confirm      ? Answer::Erase
                          : commandLine ? askOnCommandLine(shownCategory, item.name)
                                        : askInDialog(shownCategory, item.name, confirm);
    isCancelled = answer == Answer::Cancel;
    hasDeclined = hasDeclined || answer == Answer::Skip;
    // The dialog remembers declined items in skippedIds; the command line doesn't.
    if (answer == Answer::Skip && !commandLine) skippedIds.append(item.id);
    if (answer != Answer::Erase) continue;
    if (erase(item, skippedIds)) {
      erased.append(item.name);
      if (!commandLine && isNamedCategory(index)) kxutPrintf(messageText(32421, L"已清理 %s.\n"), item.name);
    }
    // Marks the item as done whether or not the erasing worked. Declined ones keep their id and so
    // stay in purgeable.
    item.id.setNull();
  }
  // Comes before the return for a cancel, so that items erased up to then don't linger in the
  // list.
  std::erase_if(purgeable, [](const PurgeItem& item) { return item.id.isNull(); });
  if (isCancelled) return false;

  if (!commandLine) {
    // Named items were told one by one in the loop, so just the nameless ones need their count
    // here.
    if (!isNamedCategory(index) && !erased.isEmpty())
      kxutPrintf(messageText(32427, L"已清理 %d 个%s。\n"), erased.length(), shownCategory);
    return true;
  }
  // Decides whether the command line still owes a message. A named category without a match gives
  // one, with an empty list, while a nameless one stays silent. If the user declined something, or
  // confirmed each named item, the outcome is already known.
  const bool wasTold =
      erased.isEmpty() ? !isNamedCategory(index) || hasDeclined : confirm && isNamedCategory(index);
  if (wasTold) return true;
  if (report)
    addToReport(*report, index, erased);
  else if (!quiet)
    printErased(index, erased);
  return true;
}
