#pragma once

class KxDbDatabase;
class KxDbIdMapping;

// Copies of all members of a group are a group too, which gets a name by itself.
void groupCopies(const KxDbDatabase& drawing, const KxDbIdMapping& copies);
