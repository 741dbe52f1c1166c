#pragma once

class KxDbDatabase;

// Formulas that show ####. They may only wait for their numbers while somebody works on the drawing, but who
// saves it relies on what it shows.

// To be called with a drawing as its file has it: who opens it knows of these.
void noteLostResults(const KxDbDatabase& drawing);
// Names the others, once.
void tellOfLostResults(const KxDbDatabase& drawing);
