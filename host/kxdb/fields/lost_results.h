#pragma once

class KxDbDatabase;
class KxDbField;

// Formulas that show ####. They may only wait for their numbers while somebody works on the drawing, but who
// saves it relies on what it shows.

// To be called with a drawing as its file has it: who opens it knows of these.
void noteLostResults(const KxDbDatabase& drawing);
// To be called for each result of a field in a drawing: somebody may have seen it.
void noteResult(const KxDbField& field);
// Names the others, once.
void tellOfLostResults(const KxDbDatabase& drawing);
