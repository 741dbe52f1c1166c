/*
 * Maps category numbers to their keywords and to the names shown to the user. The number is used
 * directly as an index into one table, so its rows must stand in the order of the PurgeCategory
 * enumeration. The lookups check the number first and leave the output untouched when it is out of
 * range.
 */
#include "maintenance/purge/purge_categories.h"

#include "access/local_message.h"

namespace {

constexpr struct {
  const wchar_t* keyword;
  std::uint32_t messageId;
  const wchar_t* name;
} kCategories[kPurgeCategoryCount] = {
    {L"ZERO", 32401, L"零长度几何对象"},
    {L"EMPTY", 32402, L"空文字对象"},
    {L"BLOCKS", 32403, L"块"},
    {L"DIMSTYLES", 32404, L"标注样式"},
    {L"LAYERS", 32405, L"图层"},
    {L"LTYPES", 32406, L"线型"},
    {L"SHAPES", 32407, L"形"},
    {L"TEXTSTYLES", 32408, L"文字样式"},
    {L"MLINESTYLES", 32409, L"多线样式"},
    {L"PLOTSTYLES", 32410, L"打印样式"},
    {L"TABLESTYLES", 32411, L"表格样式"},
    {L"REGAPPS", 32412, L"注册应用程序"},
    {L"MATERIALS", 32413, L"材质"},
    {L"VISUALSTYLES", 32414, L"视觉样式"},
    {L"MULTILEADERSTYLES", 32415, L"多重引线样式"},
    {L"GROUPS", 32416, L"组"},
};

}  // namespace

bool purgeCategoryName(std::uint32_t index, KxString& name) {
  if (index >= kPurgeCategoryCount) return false;
  name = messageText(kCategories[index].messageId, kCategories[index].name);
  return true;
}

bool purgeCategoryKeyword(std::uint32_t index, KxString& keyword) {
  if (index >= kPurgeCategoryCount) return false;
  keyword = kCategories[index].keyword;
  return true;
}

// Compares whole words without regard to case, so "Blocks" fits BLOCKS but "B" doesn't. "All" fits
// no category here; callers that accept it must ask isPurgeAll as well.
bool isPurgeKeyword(const KxString& keyword, std::uint32_t index) {
  return index < kPurgeCategoryCount && keyword.compareNoCase(kCategories[index].keyword) == 0;
}

bool isPurgeAll(const KxString& keyword) { return keyword.compareNoCase(L"ALL") == 0; }
