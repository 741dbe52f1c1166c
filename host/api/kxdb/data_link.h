#pragma once

#include <memory>

#include "kxbase/array.h"
#include "kxdb/file_way.h"
#include "kxdb/object.h"

// What a link's last exchange of data did.
struct KxDbDataLinkUpdate {
  int direction = 0;      // 1 from the file, 2 to it; 0 when there was none yet
  std::int64_t time = 0;  // in seconds since 1970, universal time
  int status = 0;         // 0 when it succeeded
  KxString error;
};

// What a link's last exchange found.
struct KxDbLinkedFile {
  KxString namesake;          // the file that was read in place of the one that the link names; mostly none
  int separator = 0;          // between the cells; 0 for none
  KxString codePage;          // of a text without a mark that isn't UTF-8
  std::int64_t contents = 0;  // stand for those of the file
  int decimal = 0;            // the sign before the decimals of its numbers; 0 where nobody knows
  KxString sheet;             // that the cells show; empty in earlier drawings
  // Whether more followed the range that the link names when it was first read: it is a part of a list then.
  bool goesOnBelow = false;
  bool goesOnRight = false;
  // Whether no number such as 1.250 has been read with the sign yet. Another one may still be found.
  bool isDecimalOpen = false;
  int columns = 0;  // that the file had, with empty ones between separators; 0 in earlier drawings

  friend bool operator==(const KxDbLinkedFile&, const KxDbLinkedFile&) = default;
};

class ExchangedTexts;

// What has been written into the file while a table showed it, by the rows and columns of the sheet.
struct KxDbWrittenTexts {
  KxDbSoftPointerId table;
  std::shared_ptr<const ExchangedTexts> texts;

  friend bool operator==(const KxDbWrittenTexts&, const KxDbWrittenTexts&) = default;
};
// No undo takes this back, since it changes no file.
struct KxDbFileChanges {
  KxArray<KxDbWrittenTexts> ofTables = KxArray<KxDbWrittenTexts>();

  friend bool operator==(const KxDbFileChanges&, const KxDbFileChanges&) = default;
};

// The connection string is the file, then an exclamation mark before each part of it. In earlier drawings the
// known contents stand for what the file held after the last exchange; today each table knows its own.
#define KXDB_DATA_LINK_MEMBERS(F, OWN)                                  \
  F(KxString, name, setName, {})                                        \
  F(KxString, dataAdapterId, setDataAdapterId, {})                      \
  F(KxString, connectionString, setConnectionString, {})                \
  F(KxString, getToolTip, setToolTip, {})                               \
  OWN(KxDbDataLinkUpdate, update, {})                                   \
  OWN(KxArray<KxDbSoftPointerId>, tables, KxArray<KxDbSoftPointerId>()) \
  F(int, updateOption, setUpdateOption, 0)                              \
  F(std::int64_t, knownContents, setKnownContents, 0)                   \
  F(KxDbLinkedFile, lastFile, setLastFile, {})                          \
  F(KxDbFileWay, fileWay, setFileWay, {})                               \
  F(KxDbFileChanges, fileChanges, setFileChanges, {})

// Connects cells of tables with a part of another file.
class KxDbDataLink : public KxDbObject {
  KXRX_DECLARE(KxDbDataLink)
  KXDB_MEMBERS(KXDB_DATA_LINK_MEMBERS)

 public:
  void getUpdateStatus(int* direction, std::int64_t* time, KxString* error) const;
  Kstx::ErrorStatus setUpdateStatus(const KxDbDataLinkUpdate& update) { return change(update_, update); }

  // The tables that the link feeds; they tell it themselves.
  KxArray<KxDbObjectId> tableIds() const;
  Kstx::ErrorStatus addTable(KxDbObjectId table);
  Kstx::ErrorStatus removeTable(KxDbObjectId table);

 private:
  friend int kxdbGetDatalinkUpdateStatus(const KxDbDataLink* link);
};

// 0 when the last update succeeded.
int kxdbGetDatalinkUpdateStatus(const KxDbDataLink* link);

// The named object that holds a drawing's links.
constexpr const wchar_t* kKxDbDataLinks = L"ACAD_DATALINK";

// Says whether links update their tables by themselves.
class KxDbDataLinkUpdatePE : public KxRxObject {
  KXRX_DECLARE(KxDbDataLinkUpdatePE)

 public:
  virtual void enableUpdates(bool on) = 0;
};
