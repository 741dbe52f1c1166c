#pragma once

class KxDbDatabase;
class KxDbIdMapping;

// An object that is cut and pasted is a new one. Fields that name the old one go on with that.

// Lets copies in another drawing remember their originals, where fields name these that stay behind.
void rememberNamedOriginals(const KxDbDatabase& source, const KxDbIdMapping& mapping);

// To be called with copies that stand in their place. Those of objects that are still there change nothing.
void takePlacesOfOriginals(const KxDbIdMapping& copies);
