#pragma once

#include <memory>

#include "kxdb/entity.h"

// Adds a new entity to the space in which the user works. Answers its id; a null one when it can't be added.
KxDbObjectId appendToCurrentSpace(std::unique_ptr<KxDbEntity> entity);
