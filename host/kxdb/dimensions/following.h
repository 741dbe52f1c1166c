#pragma once

class KxDbDimAssoc;
class KxDbEntity;

// The association of a dimension or leader, or null.
const KxDbDimAssoc* associationOf(const KxDbEntity& entity);
// Shows which of its points follow other geometry.
void listFollowing(const KxDbEntity& entity);
