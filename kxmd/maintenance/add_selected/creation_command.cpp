/*
 * Finds the command that draws a given kind of object, and adds the answers that the object itself
 * can give. creationCommandForEntity looks the class up in a table. creationCommandLine first lets
 * lineWithAnswers try the kinds with known answers, and falls back to the bare command when that
 * yields null. The strings in a line are fed to the command one by one, so their order must follow
 * its prompts.
 */
#include "maintenance/add_selected/creation_command.h"

#include <algorithm>

#include "access/user_plane.h"
#include "access/xref_file.h"
#include "kxdb/angular_dimensions.h"
#include "kxdb/arc.h"
#include "kxdb/attached_files.h"
#include "kxdb/attribute.h"
#include "kxdb/block_reference.h"
#include "kxdb/ellipse.h"
#include "kxdb/face.h"
#include "kxdb/hatch.h"
#include "kxdb/leader.h"
#include "kxdb/linear_dimensions.h"
#include "kxdb/mtext.h"
#include "kxdb/other_curves.h"
#include "kxdb/point.h"
#include "kxdb/polyline.h"
#include "kxdb/rare_entities.h"
#include "kxdb/round_dimensions.h"
#include "kxdb/table.h"
#include "kxdb/tolerance_frame.h"
#include "kxdb/vertex_polylines.h"
#include "kxdb/viewport.h"
#include "maintenance/references/reference_contents.h"
#include "strings/characters.h"

namespace {

// Each row holds the function that gives the class, so the class is asked for at lookup and not
// while the table is set up. The match is exact, so a derived class needs a row of its own. A new
// row also makes the class pass isSupported in add_selected.cpp. In the names, "_" takes the
// English command, "." the built-in one, and "-" the version that asks on the command line.
constexpr struct {
  KxRxClass* (*entityClass)();
  const wchar_t* command;
} kCommands[] = {
    {KxDbLine::desc, L"_.line"},
    {KxDbCircle::desc, L"_.circle"},
    {KxDbArc::desc, L"_.arc"},
    {KxDbEllipse::desc, L"_.ellipse"},
    {KxDbPolyline::desc, L"_.pline"},
    {KxDb2dPolyline::desc, L"_.pline"},
    {KxDbSpline::desc, L"_.spline"},
    {KxDbXline::desc, L"_.xline"},
    {KxDbRay::desc, L"_.ray"},
    {KxDbText::desc, L"_.text"},
    {KxDbAttributeDefinition::desc, L"_.attdef"},
    {KxDbMText::desc, L"_.mtext"},
    {KxDb3dPolyline::desc, L"_.3dpoly"},
    {KxDbFace::desc, L"_.3dface"},
    {KxDbPolygonMesh::desc, L"_.3dmesh"},
    {KxDbSolid::desc, L"_.solid"},
    {KxDbTrace::desc, L"_.trace"},
    {KxDbPoint::desc, L"_.point"},
    {KxDbBlockReference::desc, L"_.-insert"},
    {KxDbMInsertBlock::desc, L"_.minsert"},
    {KxDbHatch::desc, L"_.-hatch"},
    {KxDbRotatedDimension::desc, L"_.dimlinear"},
    {KxDbAlignedDimension::desc, L"_.dimaligned"},
    {KxDbArcDimension::desc, L"_.dimarc"},
    {KxDbOrdinateDimension::desc, L"_.dimordinate"},
    {KxDbRadialDimension::desc, L"_.dimradius"},
    {KxDbRadialDimensionLarge::desc, L"_.dimjogged"},
    {KxDbDiametricDimension::desc, L"_.dimdiameter"},
    {KxDb3PointAngularDimension::desc, L"_.dimangular"},
    {KxDb2LineAngularDimension::desc, L"_.dimangular"},
    {KxDbFcf::desc, L"_.tolerance"},
    {KxDbLeader::desc, L"_.leader"},
    {KxDbMLeader::desc, L"_.mleader"},
    {KxDbTable::desc, L"_.table"},
    {KxDbRasterImage::desc, L"_.imageattach"},
    {KxDbDwfReference::desc, L"_.-dwfattach"},
    {KxDbPdfReference::desc, L"_.-pdfattach"},
    {KxDbDgnReference::desc, L"_.-dgnattach"},
    {KxDbHelix::desc, L"_.helix"},
    {KxDbMline::desc, L"_.mline"},
    {KxDbWipeout::desc, L"_.wipeout"},
    {KxDbViewport::desc, L"_.mview"},
};

// Null where the block can't be opened.
ResultBuffers insertLine(const KxDbBlockReference& reference) {
  const KxDbObjectPointer<KxDbBlockTableRecord> block(definitionOf(reference));
  // Null isn't a failure for the user: the line then becomes the bare insert command, which asks
  // for the name.
  if (!block) return nullptr;
  // Tested before the name, because a reference to another drawing also has a block name but is
  // attached by its file.
  if (block->isFromExternalReference())
    return ResultBuffers(kxutBuildList(RTSTR, L"_.xattach", RTSTR, xrefFile(*block)));
  const KxString name = block->getName();
  // Blocks whose name starts with an asterisk are anonymous and can't be inserted by name. So
  // "*U12" gives only the command, while "DOOR" gives the command and "DOOR".
  if (name.isEmpty() || name.view().starts_with(L'*'))
    return ResultBuffers(kxutBuildList(RTSTR, L"_.-insert"));
  return ResultBuffers(kxutBuildList(RTSTR, L"_.-insert", RTSTR, name));
}

ResultBuffers gradientLine(const KxDbHatch& hatch) {
  // Prefix and name go to upper case together: a gradient "Linear" becomes "GR_LINEAR".
  const KxString name = text::upper(L"GR_" + std::wstring(hatch.gradientName().view()));
  // The answers choose the properties, then a gradient, then give its name, its angle and whether
  // it is centred. A shift of exactly 0 counts as centred.
  return ResultBuffers(kxutBuildList(RTSTR, L"_.-hatch", RTSTR, L"_P", RTSTR, L"_g", RTSTR, name, RTREAL,
                                     seenAngle(hatch.normal(), hatch.gradientAngle()), RTSTR,
                                     hatch.gradientShift() == 0 ? L"_yes" : L"_no"));
}

ResultBuffers imageLine(const KxDbRasterImage& image) {
  const KxDbObjectPointer<KxDbRasterImageDef> definition(image.imageDefId());
  if (!definition) return nullptr;
  // The active file name goes first, and the source name stands in when that is empty.
  const KxString active = definition->activeFileName();
  return ResultBuffers(kxutBuildList(RTSTR, creationCommandForEntity(image), RTSTR,
                                     active.isEmpty() ? definition->sourceFileName() : active));
}

ResultBuffers underlayLine(const KxDbUnderlayReference& underlay) {
  const KxDbObjectPointer<KxDbUnderlayDefinition> definition(underlay.definitionId());
  if (!definition) return nullptr;
  // The command comes from the table, so one function serves DWF, PDF and DGN underlays.
  const KxString command = creationCommandForEntity(underlay), file = definition->getSourceFileName(),
                 item = definition->getItemName();
  // An empty item name is left out and not sent as an empty answer. A file "plan.pdf" with the
  // item "2" gives three strings, and without an item two.
  return ResultBuffers(item.isEmpty() ? kxutBuildList(RTSTR, command, RTSTR, file)
                                      : kxutBuildList(RTSTR, command, RTSTR, file, RTSTR, item));
}

ResultBuffers lineWithAnswers(const KxDbEntity& entity) {
  const KxRxClass* kind = entity.isA();
  // The cast is right because the class is compared exactly. A KxDbMInsertBlock doesn't match and
  // gets its bare command.
  if (kind == KxDbBlockReference::desc()) return insertLine(static_cast<const KxDbBlockReference&>(entity));
  // A hatch without a gradient matches none of the later tests either, and ends as the bare
  // command.
  if (kind == KxDbHatch::desc() && static_cast<const KxDbHatch&>(entity).isGradient())
    return gradientLine(static_cast<const KxDbHatch&>(entity));
  if (kind == KxDbRasterImage::desc()) return imageLine(static_cast<const KxDbRasterImage&>(entity));
  // The only test that accepts derived classes, because the underlay kinds share the base that
  // underlayLine works with.
  if (kind->isDerivedFrom(KxDbUnderlayReference::desc()))
    return underlayLine(static_cast<const KxDbUnderlayReference&>(entity));
  return nullptr;
}

}  // namespace

KxString creationCommandForEntity(const KxDbEntity& entity) {
  const auto row = std::find_if(std::begin(kCommands), std::end(kCommands),
                                [&](const auto& one) { return one.entityClass() == entity.isA(); });
  // The empty result is what isSupported takes as "not supported".
  return row == std::end(kCommands) ? L"" : row->command;
}

ResultBuffers creationCommandLine(const KxDbEntity& entity) {
  ResultBuffers line = lineWithAnswers(entity);
  // A conditional expression doesn't move a local by itself, so the move is written out. For a
  // class without a row the line would hold an empty command, so check creationCommandForEntity
  // first, as pickSupportedObject does.
  return line ? std::move(line) : ResultBuffers(kxutBuildList(RTSTR, creationCommandForEntity(entity)));
}

// cmdAddSelected asks this before the command starts. The rows of these classes have no hyphen in
// kCommands, as that would call for the version without a dialog.
bool wantsCreationDialog(const KxDbEntity& entity) {
  const KxRxClass* kind = entity.isA();
  return kind == KxDbMText::desc() || kind == KxDbAttributeDefinition::desc() ||
         kind == KxDbMLeader::desc() || kind == KxDbTable::desc();
}
