/*
 * Carries a drawing's descriptive texts as one value, which one function fills for the caller and
 * the other takes back whole. To change a single text, start from what was read.
 */
#pragma once

#include "kxbase/array.h"
#include "kxbase/status.h"
#include "kxbase/string.h"

class KxDbDatabase;

struct KxDbCustomProperty {
  KxString name;
  KxString value;

  friend bool operator==(const KxDbCustomProperty&, const KxDbCustomProperty&) = default;
};

// What the users of a drawing say about it.
struct KxDbSummaryInfo {
  KxString title;
  KxString subject;
  KxString author;
  KxString keywords;
  KxString comments;
  KxString hyperlinkBase;
  KxString lastSavedBy;  // nobody can set this
  KxArray<KxDbCustomProperty> custom = KxArray<KxDbCustomProperty>();

  // Compares lastSavedBy too, so two values that differ only there are unequal.
  friend bool operator==(const KxDbSummaryInfo&, const KxDbSummaryInfo&) = default;
};

Kstx::ErrorStatus kxdbGetSummaryInfo(const KxDbDatabase* database, KxDbSummaryInfo& info);
Kstx::ErrorStatus kxdbPutSummaryInfo(KxDbDatabase* database, const KxDbSummaryInfo& info);
