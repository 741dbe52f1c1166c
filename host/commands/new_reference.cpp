/*
 * Asks where a block is to stand and what its attributes say there, and draws the reference.
 * Values are matched to attribute definitions by position, not by tag, so askReferencePlace and
 * drawReference both walk the list that definitionsIn gives.
 */
#include "host/commands/new_reference.h"

#include "host/commands/new_entity.h"
#include "host/commands/point_input.h"
#include "host/host.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/entities/facing.h"
#include "host/text/metrics.h"
#include "kxdb/attribute.h"
#include "kxdb/reference_attributes.h"

namespace {

// In the order of the block's entities; empty when the block can't be opened.
std::vector<KxDbObjectId> definitionsIn(KxDbObjectId blockId) {
  std::vector<KxDbObjectId> definitions;
  if (const KxDbObjectPointer<KxDbBlockTableRecord> block(blockId); block)
    for (const KxDbObjectId& id : block->entityIds())
      if (KxDbObjectPointer<KxDbAttributeDefinition>(id)) definitions.push_back(id);
  return definitions;
}

// Without a value for Enter. False when the user gives up.
bool askValue(const KxDbAttributeDefinition& definition, std::optional<KxString>& value) {
  const KxString question = definition.prompt().isEmpty() ? definition.tag() : definition.prompt();
  KxString typed;
  if (kxedGetString(1,
                    text::format(L"%s <%s>: ", question, lettersOf(definition.textString().view())).c_str(),
                    typed) != RTNORM)
    return false;
  if (!typed.isEmpty()) value = typed;
  return true;
}

}  // namespace

std::optional<ReferencePlace> askReferencePlace(KxDbObjectId block) {
  ReferencePlace place;
  if (!askUserPoint(L"Specify insertion point: ", place.position)) return std::nullopt;
  // With ATTREQ at 0 no values are asked for, and the definitions' own texts serve.
  if (!Host::current().variables.integer(L"ATTREQ")) return place;
  // emplace_back adds a slot before the question, so a definition answered with Enter still takes
  // its place and later values don't slip forward.
  for (const KxDbObjectId id : definitionsIn(block))
    if (!askValue(*KxDbObjectPointer<KxDbAttributeDefinition>(id), place.values.emplace_back()))
      return std::nullopt;
  return place;
}

KxDbObjectPointer<KxDbBlockReference> drawReference(KxDbObjectId block, const ReferencePlace& place) {
  auto reference = draw<KxDbBlockReference>();
  if (!reference) return reference;
  reference->setBlockTableRecord(block);
  reference->setPosition(kxdbUcs2Wcs(place.position));
  reference->setNormal(planeNormal());
  reference->setRotation(angleInPlane(kxdbUcs2Wcs(KxGeVector3d::kXAxis), planeNormal()));
  std::size_t next = 0;
  for (const KxDbObjectId id : definitionsIn(block)) {
    const KxDbObjectPointer<KxDbAttributeDefinition> definition(id);
    // With the values x and none for three definitions, the first gets x, the second and the third
    // their own texts.
    const auto value = next < place.values.size() ? place.values[next++] : std::nullopt;
    kxdbAddAttribute(*reference, *definition, value.value_or(definition->textString()));
  }
  return reference;
}
