#pragma once

#include "kxdb/object_id.h"

class KxDbDatabase;

constexpr const wchar_t* standardStr = L"Standard";

// Where a drawing keeps its named objects, and which of them it can't do without.
class KxDbNamedObjects {
 public:
  virtual ~KxDbNamedObjects();

  virtual KxDbObjectId mlineStyleDictionary(const KxDbDatabase& database) const = 0;
  virtual KxDbObjectId plotStyleNameDictionary(const KxDbDatabase& database) const = 0;
  virtual KxDbObjectId tableStyleDictionary(const KxDbDatabase& database) const = 0;
  virtual KxDbObjectId materialDictionary(const KxDbDatabase& database) const = 0;
  virtual KxDbObjectId visualStyleDictionary(const KxDbDatabase& database) const = 0;
  virtual KxDbObjectId mleaderStyleDictionary(const KxDbDatabase& database) const = 0;
  virtual KxDbObjectId groupDictionary(const KxDbDatabase& database) const = 0;

  virtual KxDbObjectId defaultDimensionStyle(const KxDbDatabase& database) const = 0;
  virtual KxDbObjectId byLayerMaterial(const KxDbDatabase& database) const = 0;
  virtual KxDbObjectId byBlockMaterial(const KxDbDatabase& database) const = 0;
};

namespace KxDbSymbolUtilities {
KxDbObjectId textStyleStandardId(const KxDbDatabase* database);
KxDbObjectId MLineStyleStandardId(const KxDbDatabase* database);
}  // namespace KxDbSymbolUtilities

// The layer of the points that dimensions are measured between; it isn't plotted.
KxDbObjectId KxDbDatabase_getLayerDefpointsId(const KxDbDatabase* database);
