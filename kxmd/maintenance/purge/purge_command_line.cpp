/*
 * Runs the purge by prompts. The user picks a category, then a name filter and whether to confirm
 * each item; the filter is adjusted to names that the drawing really has, and an engine collects
 * and erases. With confirmation there is a single pass, without it passes repeat until nothing
 * more goes. Zero-length geometry and empty texts have no names and skip those questions.
 */
#include <algorithm>
#include <optional>
#include <vector>

#include "access/keyword_prompt.h"
#include "access/local_message.h"
#include "access/prompt_buffers.h"
#include "access/variables.h"
#include "access/working_drawing.h"
#include "kxbase/status.h"
#include "kxbase/wildcards.h"
#include "kxcore/print.h"
#include "maintenance/purge/purge.h"
#include "maintenance/purge/purge_orphans.h"
#include "maintenance/purge/purge_report.h"
#include "strings/composed.h"
#include "strings/name_list.h"

namespace {

// The name as typed is kept for messages, the pattern for matching; they differ when the drawing's
// own name had to be escaped.
struct Listed {
  KxString typed;
  KxString pattern;
};

struct Names {
  KxString filter;
  std::vector<Listed> listed = {};  // in it, unless it is a whole name
  bool verifyEach = false;
  bool isWholeName = false;  // whatever signs of patterns are in it
};

// None when the user cancels.
std::optional<Names> askForNames() {
  constexpr int kScript = 4;
  // CMDACTIVE is a set of bits, and the one of value 4 is set while a script runs. If the variable
  // can't be read, no script is assumed.
  const bool isScript = integerVariable(L"CMDACTIVE").value_or(0) & kScript;
  wchar_t answer[132];
  if (getStringBuf132(!isScript, messageText(32425, L"输入要清理的名称 <*>: "), answer) != RTNORM)
    return std::nullopt;
  const std::wstring_view typed = text::trim(answer);
  // Plain Enter means the default shown in the prompt, every name.
  Names names{.filter = typed.empty() ? KxString(L"*") : KxString(typed)};
  const auto verify =
      askKeyword(keywordText(10001, L"Yes No _ Yes No"),
                 messageText(32426, L"是否确认每个要清理的名称？[是(Y)/否(N)] <Y>: "), L"Yes");
  if (!verify) return std::nullopt;
  names.verifyEach = isKeyword(*verify, L"Yes");
  return names;
}

PurgeEngine engineFor(KxDbDatabase* database, const KxString& category, const Names& names) {
  PurgeEngine engine(database, category, names.filter);
  // A whole name such as "A*" must be compared as it is; with wildcards left on it would also take
  // "AB".
  engine.hasWildcards = engine.hasWildcards && !names.isWholeName;
  return engine;
}

// The name of one as the drawing has it, or else one that reads the same.
std::optional<KxString> nameOfOne(KxDbDatabase* database, const KxString& category, const KxString& typed) {
  PurgeEngine engine = engineFor(database, category, {.filter = typed, .isWholeName = true});
  if (!engine.collect(0)) return std::nullopt;
  std::optional<KxString> alike;
  // Kept items are searched too, because a name that is in use is still the drawing's own and must
  // not be read as a pattern.
  for (const auto* items : {&engine.purgeable, &engine.kept})
    for (const PurgeItem& item : *items)
      for (const KxString& name : {item.name, item.entryName}) {
        // An equal name ends the search at once, while one that just reads the same is held back
        // until every item has been seen. So a later equal name wins over an earlier similar one.
        if (!name.isEmpty() && name.compareNoCase(typed.view()) == 0) return name;
        if (!alike && text::readSame(name.view(), typed.view())) alike = name;
      }
  return alike;
}

// Puts the escape character ` before each pattern sign: if # counts as one, "A#1" becomes "A`#1"
// and no longer matches "A21".
KxString literally(const KxString& name) {
  std::wstring pattern;
  for (const wchar_t c : name.view()) {
    if (hasPatternCharacters(std::wstring(1, c))) pattern += L'`';
    pattern += c;
  }
  return pattern;
}

// Names from elsewhere may have signs of patterns in them. One that the drawing has stands for itself, alone
// and in a list.
void takeNamesLiterally(KxDbDatabase* database, const KxString& category, Names& names) {
  // Collecting is costly and needless when the text has nothing that could be misread.
  if (!hasPatternCharacters(names.filter) && text::isPlain(names.filter.view())) return;
  // The whole text is tried before it is split, since a comma may belong to a single name.
  if (const auto whole = nameOfOne(database, category, names.filter)) {
    names.filter = *whole;
    names.isWholeName = true;
    return;
  }
  std::wstring patterns;
  for (const std::wstring& part : text::splitNames(names.filter.view())) {
    const KxString name(std::wstring(text::trim(part)));
    if (name.isEmpty()) continue;
    const auto own = nameOfOne(database, category, name);
    // Parts that the drawing doesn't have stay patterns. If it has a layer "A*" but none called
    // "B*", then "A*,B*" becomes "A`*,B*": the first stands for that layer, the second for
    // everything that starts with B.
    names.listed.push_back({.typed = name, .pattern = own ? literally(*own) : name});
    patterns += (patterns.empty() ? L"" : L",") + std::wstring(names.listed.back().pattern.view());
  }
  names.filter = patterns;
}

// A list that finds something hides that one of its names doesn't.
void tellOfUnfound(const PurgeEngine& engine, const Names& names) {
  // When nothing at all was found, or fewer than two names were listed, there is nothing hidden to
  // tell. A whole name leaves the list empty and also ends here.
  if (engine.foundNames.isEmpty() || names.listed.size() < 2) return;
  for (const Listed& listed : names.listed) {
    const bool isFound =
        std::any_of(engine.foundNames.begin(), engine.foundNames.end(),
                    [&](const KxString& found) { return kxutWcMatch(found, listed.pattern) == RTNORM; });
    if (!isFound)
      kxutPrintf(messageText(32418, L"\n找不到未参照的%s。\n"), text::format(L"\"%s\"", listed.typed.view()));
  }
}

// One pass, asking for each item if the user wanted that. A false result from purge means that the
// user cancelled, and then names not found aren't reported, as the search was not finished.
void purgeOnce(KxDbDatabase* database, const KxString& category, const Names& names) {
  PurgeEngine engine = engineFor(database, category, names);
  bool confirm = names.verifyEach;
  KxArray<KxDbObjectId> skipped;
  if (!engine.collect(0)) return;
  if (engine.purge(category, names.filter, confirm, true, false, skipped, nullptr, 0, names.isWholeName))
    tellOfUnfound(engine, names);
}

// Also what becomes unused by that.
void purgeNested(KxDbDatabase* database, const KxString& category, const Names& names) {
  constexpr int kMostPasses = 100;
  PurgeEngine engine = engineFor(database, category, names);
  if (!engine.collect(0)) return;
  KxArray<KxDbObjectId> skipped;
  PurgeReport report;
  // If block B is used just by the unused block A, the first pass erases A and the next can find
  // B. Items that couldn't be erased are in skipped, which collectOthers gets, and a pass that
  // erases nothing ends the loop.
  for (int pass = 0; pass < kMostPasses; ++pass) {
    bool confirm = false;
    const int before = engine.erasedCount;
    // The report gathers the names over the passes, so that the messages come once at the end and
    // not after each pass.
    engine.purge(category, names.filter, confirm, true, false, skipped, &report, 0, names.isWholeName);
    if (engine.erasedCount == before || !engine.collectOthers(skipped) || engine.purgeable.empty()) break;
  }
  for (const PurgeReportEntry& entry : report) printErased(entry.category, entry.names);
  tellOfUnfound(engine, names);
}

}  // namespace

void cmdPurgeCommandLine() {
  KxDbDatabase* database = workingDrawing();
  if (!database) return;
  // The answer is compared with the keywords in the category table, so the words here and there
  // must agree apart from case.
  const auto answer =
      askKeyword(keywordText(10200,
                             L"Blocks Dimstyles LAyers LTypes SHapes textSTyles Mlinestyles "
                             L"Plotstyles Tablestyles Regapps MAterials "
                             L"Visualstyles MUltileaderstyles Groups Zero Empty Orphaned "
                             L"All _ Blocks Dimstyles LAyers LTypes SHapes "
                             L"textSTyles Mlinestyles Plotstyles Tablestyles Regapps "
                             L"MAterials Visualstyles MUltileaderstyles Groups "
                             L"Zero Empty Orphaned All"),
                 messageText(32424,
                             L"Enter type of unused objects to purge "
                             L"[Block/Dimstyles/Group/LAyers/LTypes/MAterials/MUltileaderstyles/"
                             L"Plotstyles/SHapes/textSTyles/"
                             L"Mlinestyles/Tablestyles/Viualstyles/Regapps/Zero-length geometry/Empty "
                             L"text objects/Orphaned data/"
                             L"All]:"));
  if (!answer || answer->isEmpty()) return;
  const KxString& category = *answer;
  // Orphaned data is not in the category table, so it has to branch off before the code that looks
  // categories up.
  if (category == L"Orphaned") return purgeOrphanedDgnData(PurgeEngine(database, category, {}), true);
  if (isPurgeKeyword(category, kPurgeZeroLength) || isPurgeKeyword(category, kPurgeEmptyTexts))
    return purgeNested(database, category, {});
  // "All" doesn't make the engine take these two, so they are purged by their own keywords. They
  // have no names and need no filter.
  if (isPurgeAll(category))
    for (const wchar_t* useless : {L"Zero", L"Empty"}) purgeOnce(database, useless, {});
  auto names = askForNames();
  if (!names) return;
  takeNamesLiterally(database, category, *names);
  // Items declined on the command line aren't remembered as skipped, so repeated passes would ask
  // about them again. Confirmation therefore goes with the single pass.
  if (names->verifyEach)
    purgeOnce(database, category, *names);
  else
    purgeNested(database, category, *names);
}
