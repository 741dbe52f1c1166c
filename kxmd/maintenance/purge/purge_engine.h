#pragma once

#include <vector>

#include "kxbase/array.h"
#include "kxdb/object_id.h"
#include "maintenance/purge/purge_categories.h"

class KxDbDatabase;
class KxDbNamedObjects;

// What may be purged. A shape goes by its file, a visual style by the name that the user sees.
struct PurgeItem {
  std::uint32_t category = 0;
  KxString name;
  KxDbObjectId id;
  KxString entryName = {};  // where the drawing has another name than the user sees
};

// The names that were erased in one category.
struct PurgeReportEntry {
  std::uint32_t category = 0;
  KxArray<KxString> names;
};
using PurgeReport = std::vector<PurgeReportEntry>;

enum PurgeFlags : std::uint32_t {
  kPurgeNamed = 1,  // all but the registered applications
  kPurgeRegisteredApplications = 2,
  kPurgeZeroLengthGeometry = 4,
  kPurgeEmptyTextObjects = 8,
  kPurgeOrphanedDgnData = 16
};

// Finds what a drawing doesn't need, and erases it. What only an erased object used is found by the next
// collecting.
class PurgeEngine {
 public:
  PurgeEngine(KxDbDatabase* purged, const KxString& keyword, const KxString& names);

  // Fills both lists anew; false when the host can't tell what is in use.
  bool collect(std::uint32_t flags);
  // The same for what isn't among the skipped objects.
  bool collectOthers(const KxArray<KxDbObjectId>& skippedIds);

  // Erases what both match. False when the user has cancelled; he may also switch the questions off. What he
  // skips, and what can't be erased, joins the skipped objects. Names are patterns unless they are exact.
  bool purge(const KxString& keyword, const KxString& names, bool& confirm, bool commandLine,
             bool includeEntityCategories, KxArray<KxDbObjectId>& skippedIds, PurgeReport* report,
             std::uint32_t flags, bool exactName = false);
  bool deleteCategory(std::uint32_t index, const KxString* names, bool& confirm, bool commandLine,
                      KxArray<KxDbObjectId>& skippedIds, PurgeReport* report, bool exactName = false);

  KxDbDatabase* database;
  bool hasWildcards;
  bool hasZeroLength = false;
  bool hasEmptyText = false;
  bool quiet = false;
  KxString category;    // a keyword
  KxString nameFilter;  // a name or a pattern
  std::vector<PurgeItem> purgeable;
  std::vector<PurgeItem> kept;   // in use
  int erasedCount = 0;           // since the engine was made
  KxArray<KxString> foundNames;  // all that was to be erased, erased or not

 private:
  bool wants(std::uint32_t index, std::uint32_t flags) const;
  bool isWanted(const KxString& name) const;
  void addItem(std::uint32_t index, const KxString& name, KxDbObjectId id);
  void collectCategory(std::uint32_t index, const KxDbNamedObjects& named);
  int collectZeroLength(KxDbObjectId block);
  int collectEmptyText(KxDbObjectId block);
  void collectSymbolTable(std::uint32_t index, KxDbObjectId table, bool skipsUnresolved);
  void collectTextStyles(bool shapes);
  void collectDictionary(std::uint32_t index, KxDbObjectId dictionary);
  void collectVisualStyles(KxDbObjectId dictionary);
  void moveUnused(const KxArray<KxDbObjectId>& unused);
  bool erase(const PurgeItem& item, KxArray<KxDbObjectId>& skippedIds);
};

bool hasPatternCharacters(const KxString& names);
