#pragma once

#include <optional>

#include "kxdb/object_id.h"

class KxDbObject;

// Objects whose size is given for the paper. One that can't be annotative isn't, and stays so.
bool isAnnotative(const KxDbObject* object);
bool isAnnotativeById(KxDbObjectId id);
void setAnnotative(KxDbObject* object, bool annotative);
bool isPaperOriented(KxDbObjectId id);
void setPaperOriented(KxDbObject* object);

// Sizes on paper divided by these are sizes in the drawing. An object in no drawing has no scale.
double currentAnnotationScale();
std::optional<double> getObjectAnnotationScale(const KxDbObject* object);
