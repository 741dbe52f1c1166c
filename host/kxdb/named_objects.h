#pragma once

#include "kxbase/string.h"
#include "kxdb/named_objects.h"

class KxDbObject;

// The dictionaries of every drawing, by their names among its named objects.
constexpr const wchar_t* kMlineStyles = L"MLINESTYLE";
constexpr const wchar_t* kPlotStyleNames = L"PLOTSTYLENAME";
constexpr const wchar_t* kTableStyles = L"TABLESTYLE";
constexpr const wchar_t* kMaterials = L"MATERIAL";
constexpr const wchar_t* kVisualStyles = L"VISUALSTYLES";
constexpr const wchar_t* kMLeaderStyles = L"MLEADERSTYLE";
constexpr const wchar_t* kGroups = L"GROUP";

// The record of a symbol table; null when there is none of the name. As in the tables themselves, it may have
// its accents in other letters.
KxDbObjectId recordNamed(const KxDbDatabase& database, const KxRxClass* table, const KxString& name);
KxDbObjectId recordOf(KxDbObjectId table, const KxString& name);

KxDbObjectId namedDictionary(const KxDbDatabase& database, const wchar_t* name);
// Null when the dictionary has no such entry.
KxDbObjectId entryOf(KxDbObjectId dictionary, const wchar_t* name);

// The name that an object has in its table or dictionary; empty when it stands in none.
KxString nameInDrawing(KxDbObjectId id);
// Null when the table or dictionary has no name that is spelt so.
KxDbObjectId namedIn(const KxDbObject& owner, const KxString& name);
// Also one whose name only reads the same.
KxDbObjectId readIn(KxDbObjectId owner, const KxString& name);
// The object of another name beside it; null when there is none.
KxDbObjectId namedBeside(KxDbObjectId id, const KxString& name);

class DrawingNames : public KxDbNamedObjects {
 public:
  KxDbObjectId mlineStyleDictionary(const KxDbDatabase& database) const override;
  KxDbObjectId plotStyleNameDictionary(const KxDbDatabase& database) const override;
  KxDbObjectId tableStyleDictionary(const KxDbDatabase& database) const override;
  KxDbObjectId materialDictionary(const KxDbDatabase& database) const override;
  KxDbObjectId visualStyleDictionary(const KxDbDatabase& database) const override;
  KxDbObjectId mleaderStyleDictionary(const KxDbDatabase& database) const override;
  KxDbObjectId groupDictionary(const KxDbDatabase& database) const override;
  KxDbObjectId defaultDimensionStyle(const KxDbDatabase& database) const override;
  KxDbObjectId byLayerMaterial(const KxDbDatabase& database) const override;
  KxDbObjectId byBlockMaterial(const KxDbDatabase& database) const override;
};
