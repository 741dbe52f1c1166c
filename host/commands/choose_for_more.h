#pragma once

#include <optional>

#include "kxbase/array.h"
#include "kxdb/object_id.h"

// The objects that the user wants.
KxArray<KxDbObjectId> chooseObjects();
// The same for a command that asks for more behind them. None when it ends here. Who wrote his answers
// before anybody could read that nothing was found gives them all the same, and there are no objects then.
std::optional<KxArray<KxDbObjectId>> chooseForMore();
