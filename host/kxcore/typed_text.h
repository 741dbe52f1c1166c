#pragma once

class KxDbDatabase;

// Whether the user is typing a text of the drawing in its place, and has changed it.
bool hasTypedText(const KxDbDatabase& drawing);
// Writes that text into the drawing as it is so far. Belongs inside a change that is taken back.
void writeTypedText(KxDbDatabase& drawing);
