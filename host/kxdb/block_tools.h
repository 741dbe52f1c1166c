#pragma once

#include <map>

#include "kxdb/block_tools.h"

// Nothing in this host makes dynamic blocks or arrays: which references are some is set here.
class BlockTools : public KxDbDynBlocksTools, public KxDbConstraintsTools {
 public:
  bool isDynamicBlockReference(const KxDbObjectId& reference) const override {
    return dynamicBlocks.contains(reference);
  }
  bool isDynamicBlock(const KxDbObjectId& definition) const override;
  KxDbObjectId dynamicBlockOf(const KxDbObjectId& nameless) const override;
  void reassociate(const KxDbObjectId& reference, const KxDbObjectId& definition) override;
  KxArray<KxDbDynamicProperty> properties(const KxDbObjectId& reference) const override;
  int propertyIndex(const KxDbObjectId& reference, const KxString& name) const override;
  bool isArray(const KxDbObjectId& reference) const override { return arrays.contains(reference); }
  ArrayType arrayType(const KxDbObjectId& reference) const override;

  std::map<KxDbObjectId, KxArray<KxDbDynamicProperty>> dynamicBlocks;
  std::map<KxDbObjectId, KxDbObjectId> madeFrom;  // the dynamic blocks of nameless ones
  std::map<KxDbObjectId, ArrayType> arrays;
};
