#pragma once

#include <string>
#include <vector>

#include "host/kxdb/file/object_record.h"
#include "kxbase/array.h"
#include "kxdb/header_variables.h"
#include "kxdb/open.h"

#define KXDB_HEADER_MEMBERS(F, OWN)                                \
  OWN(KxArray<KxDbHardOwnerId>, parts, KxArray<KxDbHardOwnerId>()) \
  KXDB_HEADER_VARIABLES(F, OWN)                                    \
  F(KxString, folder, setFolder, {})

// The root of a drawing: it owns the tables and the named objects, and holds the drawing's variables. In a
// file it also has the folder of that.
class KxDbHeader : public KxDbObject {
  KXRX_DECLARE(KxDbHeader)
  KXDB_MEMBERS(KXDB_HEADER_MEMBERS)

 public:
  // The table of a class, or the dictionary of the named objects; null when the drawing has none.
  KxDbObjectId part(const KxRxClass* partClass) const;
  void addPart(KxDbObjectId id);

  const KxArray<KxDbNamedVariable>& namedVariables() const { return namedVariables_; }
  Kstx::ErrorStatus setNamedVariable(const KxDbNamedVariable& variable);
  // Gives the drawing other variables, and leaves its parts.
  Kstx::ErrorStatus takeVariables(const ObjectRecord& members);

  void noteFolder(const KxString& folder) { folder_ = folder; }
  // Takes what is no change of the drawing, and so belongs to no step of its history.
  void takeUnnoticed(const KxDbHeader& now);
  // Takes those variables that changed between two states of a drawing.
  void takeChanges(const KxDbHeader& before, const KxDbHeader& now);

  // The system names of the variables that are not the same in both.
  std::vector<std::wstring> differences(const KxDbHeader& other) const;
};

KxDbHeader& headerOf(const KxDbDatabase& database);
// Writes the variable at once, whatever else is open, and tells of it.
Kstx::ErrorStatus setNamedVariable(const KxDbDatabase& database, const KxDbNamedVariable& variable);
// The part of a class for writing; the drawing gets it when it hasn't any.
KxDbObjectPointer<KxDbObject> openHeaderPart(KxDbDatabase& database, const KxRxClass* partClass);
