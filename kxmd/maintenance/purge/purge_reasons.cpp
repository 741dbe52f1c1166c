/*
 * Puts together the text that tells why something can't be purged. categoryReason() looks up a
 * fixed list of conditions for a whole category, while itemReason() checks one kept object against
 * the drawing and picks a narrower sentence. Categories with a default object go through
 * reasonOf() with a Standing that itemReason() fills; visual styles and groups open the object
 * instead, and blocks and shapes need no more than the item. An empty string means there is no
 * reason to give.
 */
#include "maintenance/purge/purge_reasons.h"

#include <algorithm>

#include "access/host_access.h"
#include "access/local_message.h"
#include "kxcore/general_services.h"
#include "kxcore/variables.h"
#include "kxdb/database.h"
#include "kxdb/group.h"
#include "kxdb/named_objects.h"
#include "kxdb/plot_style.h"
#include "kxdb/visual_style.h"
#include "strings/characters.h"

namespace {

// A message number with its English text, handed together to messageText().
struct Message {
  std::uint32_t id;
  const wchar_t* text;
};

// Registered applications, zero-length geometry and empty texts have no row, so categoryReason()
// gives an empty string for them.
constexpr struct {
  PurgeCategory category;
  Message message;
} kCategoryReasons[] = {
    {kPurgeBlocks,
     {32450,
      L"A block definition cannot be purged if:\r\n-- It is nested inside another block.\r\n-- It is "
      L"inserted "
      L"in the drawing.\r\n-- It is an attached xref drawing."}},
    {kPurgeDimensionStyles,
     {32444,
      L"A dimension style cannot be purged if:\r\n-- It is the default dimension style, STANDARD.\r\n-- It "
      L"is "
      L"the current dimension style.\r\n-- It is used in the drawing."}},
    {kPurgeLayers,
     {32452,
      L"A layer cannot be purged if:\r\n-- It is one of the default layers, Layer 0 or DEFPOINTS.\r\n-- It "
      L"is "
      L"the current layer.\r\n-- It contains objects."}},
    {kPurgeLinetypes,
     {32454,
      L"A linetype cannot be purged if:\r\n-- It is one of the default linetypes, BYLAYER, BYBLOCK, or "
      L"CONTINUOUS.\r\n-- It is the current linetype.\r\n-- It is assigned to a layer.\r\n-- It is used in "
      L"the drawing."}},
    {kPurgeShapes,
     {32455,
      L"A shape cannot be purged if:\r\n-- It is a component of a complex linetype.\r\n-- It is used in the "
      L"drawing."}},
    {kPurgeTextStyles,
     {32453,
      L"A text style cannot be purged if:\r\n-- It is the default text style, STANDARD.\r\n-- It is the "
      L"current text style.\r\n-- It is used by text in the drawing.\r\n-- It is used by a dimension "
      L"style."}},
    {kPurgeMultilineStyles,
     {32448,
      L"An mline style cannot be purged if:\r\n-- It is the default mline style, STANDARD.\r\n-- It is used "
      L"by an mline object in the drawing."}},
    {kPurgePlotStyles,
     {32447,
      L"A plot style cannot be purged if:\r\n-- It is the default plot style, NORMAL.\r\n-- It is the "
      L"current "
      L"plot style.\r\n-- It is assigned to objects and layouts in the drawing."}},
    {kPurgeTableStyles,
     {32445,
      L"The table style cannot be purged if:\r\n-- It is the default table style, STANDARD.\r\n-- It is the "
      L"current table style.\r\n-- It is used in the drawing."}},
    {kPurgeMaterials,
     {32446,
      L"A material cannot be purged if:\r\n-- It is one of the default materials, BYLAYER, BYBLOCK, or "
      L"GLOBAL.\r\n-- It is the current material.\r\n-- It is used in the drawing."}},
    {kPurgeVisualStyles,
     {32451,
      L"A visual style cannot be purged if:\r\n-- It is one of the default visual styles, 2D WIREFRAME, 3D "
      L"WIREFRAME, 3D HIDDEN, REALISTIC, or CONCEPTUAL. \r\n-- It is in use by INTERFEREOBJVS, "
      L"INTERFEREVPVS, "
      L"or DRAGVS. \r\n-- It is used in the drawing."}},
    {kPurgeMultileaderStyles,
     {32449,
      L"An mleader style cannot be purged if:\r\n-- It is the default mleader style, STANDARD.\r\n-- It is "
      L"used by an mleader object in the drawing."}},
    {kPurgeGroups,
     {32456,
      L"A group cannot be purged if:\r\n-- It is not empty.\r\n-- It is used by any object in the drawing."}},
};

// These speak of one object, unlike the table above. The %s in kUsed and kDefaultVisualStyle takes
// the category name; the others have no placeholder.
constexpr Message kUsed{32459, L"This %s cannot be purged if it is used in the drawing."},
    kUsedLinetype{
        32465,
        L"This linetype cannot be purged if:\r\n-- It is assigned to a layer.\r\n-- It is used in the "
        L"drawing."},
    kUsedTextStyle{
        32469,
        L"This text style cannot be purged if:\r\n-- It is used by text in the drawing.\r\n-- It is "
        L"used by a dimension style."},
    kUsedPlotStyle{
        32461, L"This plot style cannot be purged if it is assigned to objects and layouts in the drawing."},
    kDefaultLayers{32463, L"Layers 0 and DEFPOINTS cannot be purged."},
    kDefaultLinetypes{32464, L"The default linetypes, BYBLOCK, BYLAYER, and CONTINUOUS, cannot be purged."},
    kDefaultMaterials{32460, L"The default materials, BYBLOCK, BYLAYER, and GLOBAL, cannot be purged."},
    kLayout{32472, L"This block definition cannot be purged because it represents a layout."},
    kBlock{32470,
           L"This block definition cannot be purged if:\r\n-- It is nested inside another block.\r\n-- It is "
           L"inserted in the drawing.\r\n-- It is an attached xref drawing."},
    kShape{
        32468,
        L"This shape cannot be purged if:\r\n-- It is a component of a complex linetype.\r\n-- It is used in "
        L"the drawing."},
    kViewportStyle{32471, L"This visual style is in use by a viewport."},
    kDefaultVisualStyle{32462, L"The default %s cannot be purged."},
    kFilledGroup{32466, L"This group cannot be purged because it is not empty."},
    kUsedGroup{32467, L"This group cannot be purged because it is used by any object in the drawing."};

KxString textOf(const Message& message) { return messageText(message.id, message.text); }

// Lower case, since the name stands in the middle of a sentence.
KxString categoryInSentence(const PurgeItem& item) {
  KxString category;
  purgeCategoryName(item.category, category);
  return text::lower(category.view());
}

// One of the default objects of the category, the current one, or one that is used.
struct Standing {
  bool isDefault = false;
  // Stays null for a category that passes no current object, and then matches no item with a real
  // id.
  KxDbObjectId current = {};
  // A null text makes reasonOf() name the item itself as the default.
  Message whenDefault = {0, nullptr};  // for the categories that have several
  Message whenUsed = kUsed;
};

// Tests in the order default, current, used, and the first that holds decides. Layer 0 as the
// current layer therefore gets the message on default layers, which stays true when another layer
// is made current.
KxString reasonOf(const PurgeItem& item, const Standing& standing) {
  const KxString category = categoryInSentence(item);
  if (standing.isDefault && standing.whenDefault.text) return textOf(standing.whenDefault);
  // For an item called Standard the second %s becomes STANDARD.
  if (standing.isDefault)
    return KxString().format(messageText(32457, L"The default %s, %s, cannot be purged."), category,
                             text::upper(item.name.view()));
  if (item.id == standing.current)
    return KxString().format(messageText(32458, L"This %s cannot be purged because it is the current %s."),
                             category, category);
  // whenUsed may have no %s, as with kUsedLinetype; the category is then an argument that the
  // format doesn't use.
  return KxString().format(textOf(standing.whenUsed), category);
}

// Opens the style to read its type, and gives an empty string if that fails. A type of 10 or 31
// gets the viewport message; any other is described as a default.
KxString visualStyleReason(const PurgeItem& item) {
  constexpr int kOfViewports[] = {10, 31};
  const KxDbObjectPointer<KxDbVisualStyle> style(item.id);
  if (!style) return {};
  for (const int type : kOfViewports)
    if (style->type() == type) return textOf(kViewportStyle);
  return KxString().format(textOf(kDefaultVisualStyle), categoryInSentence(item));
}

// An empty group that was still kept is taken to be in use. One that can't be opened gives an
// empty string.
KxString groupReason(const PurgeItem& item) {
  const KxDbObjectPointer<KxDbGroup> group(item.id);
  return group ? textOf(group->numEntities() > 0 ? kFilledGroup : kUsedGroup) : KxString();
}

// Read through the system variable CEPSNID, where the other categories ask the database directly.
KxDbObjectId currentPlotStyle(const KxDbDatabase& database) {
  KxDbObjectId id;
  kxedGetVarObjectID(L"CEPSNID", id, &database);
  return id;
}

}  // namespace

KxString categoryReason(std::uint32_t category) {
  for (const auto& known : kCategoryReasons)
    if (known.category == category) return textOf(known.message);
  return {};
}

KxString reasonHint() { return messageText(32423, L"提示: 选择上面的项目，以显示其不能被清理的可能原因。"); }

// Chooses the reason by category. Expects an item from the engine's kept list and a host that
// offers its general services; collect() leaves that list empty when there are none.
KxString itemReason(const PurgeItem& item, const KxDbDatabase& database) {
  constexpr std::wstring_view kPaperSpace = L"*PAPER_SPACE";
  const KxDbNamedObjects& named = hostGeneralServices()->namedObjects();
  const KxDbObjectId id = item.id;
  const auto isOneOf = [&](std::initializer_list<KxDbObjectId> ids) {
    return std::find(ids.begin(), ids.end(), id) != ids.end();
  };
  // Table and multileader styles are recognised as the default by name, ignoring case; dimension,
  // text and multiline styles by their id.
  const bool isStandard = item.name.compareNoCase(standardStr) == 0;
  switch (item.category) {
    case kPurgeBlocks:
      // Compares only the first 12 characters, so *Paper_Space0 counts as a layout too. A shorter
      // name is compared whole and doesn't match.
      return textOf(text::equalNoCase(item.name.view().substr(0, kPaperSpace.size()), kPaperSpace) ? kLayout
                                                                                                   : kBlock);
    case kPurgeShapes:
      return textOf(kShape);
    case kPurgeVisualStyles:
      return visualStyleReason(item);
    case kPurgeGroups:
      return groupReason(item);
    case kPurgeDimensionStyles:
      // whenDefault is left out, so the sentence names the default style itself.
      return reasonOf(item, {id == named.defaultDimensionStyle(database), database.dimstyle()});
    case kPurgeLayers:
      // Layer 0 and DEFPOINTS share one message that names both. whenUsed is left at the general
      // kUsed.
      return reasonOf(item, {isOneOf({database.layerZero(), KxDbDatabase_getLayerDefpointsId(&database)}),
                             database.clayer(), kDefaultLayers});
    case kPurgeLinetypes:
      // Fills all four members, as linetypes have messages of their own for default and for use.
      return reasonOf(
          item,
          {isOneOf({database.byLayerLinetype(), database.byBlockLinetype(), database.continuousLinetype()}),
           database.celtype(), kDefaultLinetypes, kUsedLinetype});
    case kPurgeTextStyles:
      // Named members make it possible to skip whenDefault, which one default style doesn't need.
      return reasonOf(item, {.isDefault = id == KxDbSymbolUtilities::textStyleStandardId(&database),
                             .current = database.textstyle(),
                             .whenUsed = kUsedTextStyle});
    case kPurgeMultilineStyles:
      // Only isDefault is given, so a multiline style that isn't the default is reported as used.
      return reasonOf(item, {id == KxDbSymbolUtilities::MLineStyleStandardId(&database)});
    case kPurgePlotStyles:
      // The default plot style is recognised by its name, ignoring case, and not by an id.
      return reasonOf(item, {.isDefault = item.name.compareNoCase(plotStyleNormalNameStr) == 0,
                             .current = currentPlotStyle(database),
                             .whenUsed = kUsedPlotStyle});
    case kPurgeTableStyles:
      return reasonOf(item, {isStandard, database.tablestyle()});
    case kPurgeMultileaderStyles:
      return reasonOf(item, {isStandard, database.mleaderstyle()});
    case kPurgeMaterials:
      return reasonOf(item, {isOneOf({named.byLayerMaterial(database), named.byBlockMaterial(database),
                                      database.globalMaterial()}),
                             database.cmaterial(), kDefaultMaterials});
    // Registered applications, zero-length geometry and empty texts end here.
    default:
      return {};
  }
}
