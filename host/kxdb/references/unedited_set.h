#pragma once

class KxDbReferenceEdit;

// To be called when all objects of an edit have come.
void noteUnedited(const KxDbReferenceEdit& edit);
// Whether all that the edit would save is as it came, and the file holds it so.
bool isUnedited(const KxDbReferenceEdit& edit);
