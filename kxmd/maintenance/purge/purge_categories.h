#pragma once

#include <cstdint>

#include "kxbase/string.h"

// What can be purged, in the order in which it is. The first two have no names.
enum PurgeCategory : std::uint32_t {
  kPurgeZeroLength,
  kPurgeEmptyTexts,
  kPurgeBlocks,
  kPurgeDimensionStyles,
  kPurgeLayers,
  kPurgeLinetypes,
  kPurgeShapes,
  kPurgeTextStyles,
  kPurgeMultilineStyles,
  kPurgePlotStyles,
  kPurgeTableStyles,
  kPurgeApplications,
  kPurgeMaterials,
  kPurgeVisualStyles,
  kPurgeMultileaderStyles,
  kPurgeGroups,
  kPurgeCategoryCount
};

// Both answer false for a number that stands for none.
bool purgeCategoryName(std::uint32_t index, KxString& name);
bool purgeCategoryKeyword(std::uint32_t index, KxString& keyword);

// Whether the keyword is the category's, or stands for all.
bool isPurgeKeyword(const KxString& keyword, std::uint32_t index);
bool isPurgeAll(const KxString& keyword);

inline bool isNamedCategory(std::uint32_t index) { return index >= kPurgeBlocks; }
