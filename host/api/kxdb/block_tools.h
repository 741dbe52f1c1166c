#pragma once

#include "kxbase/array.h"
#include "kxdb/value.h"

// References of blocks that are more than a copy in its place. Either tools may be missing.

// Of a dynamic block, with which the user gives each reference a shape of its own.
struct KxDbDynamicProperty {
  KxString name;
  KxString displayName;
  int typeCode = 1;  // as in a drawing file, such as 1 and 40 for a real, 70 for an integer and 5 for a text
  bool isVisible = true;
  KxValue value;
};

class KxDbDynBlocksTools {
 public:
  virtual ~KxDbDynBlocksTools();
  virtual bool isDynamicBlockReference(const KxDbObjectId& reference) const = 0;
  virtual bool isDynamicBlock(const KxDbObjectId& definition) const = 0;
  // The dynamic block that the nameless one of a reference was made from; null for others.
  virtual KxDbObjectId dynamicBlockOf(const KxDbObjectId& nameless) const = 0;
  // Ties a copied reference to its dynamic block again.
  virtual void reassociate(const KxDbObjectId& reference, const KxDbObjectId& definition) = 0;
  virtual KxArray<KxDbDynamicProperty> properties(const KxDbObjectId& reference) const = 0;
  // The number by which field codes know it; -1 when there is none such.
  virtual int propertyIndex(const KxDbObjectId& reference, const KxString& name) const = 0;
};

class KxDbConstraintsTools {
 public:
  enum ArrayType { kRectangular = 0, kPath = 1, kPolar = 2 };

  virtual ~KxDbConstraintsTools();
  virtual bool isArray(const KxDbObjectId& reference) const = 0;
  virtual ArrayType arrayType(const KxDbObjectId& reference) const = 0;
};

KxDbDynBlocksTools* kxdbGetDynBlocksTools(bool load);
KxDbConstraintsTools* kxdbGetConstraintsTools(bool load);
