#pragma once

#include "kxdb/field.h"

// Field codes name objects by the numbers of their ids, which are kept beside the code: there each stands as
// 0.
KxString takeReferences(const KxString& code, KxArray<KxDbFieldReference>& references);
KxString withReferences(const KxString& code, const KxArray<KxDbFieldReference>& references);
