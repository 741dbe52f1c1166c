#pragma once

#include "kxdb/table.h"

// Gives a cell what a person typed: a number, a text with format codes, or a formula behind an equals sign.
Kstx::ErrorStatus writeTyped(KxDbTable& table, int row, int column, int content, const KxString& typed);

// Gives a cell the contents of a text together with its fields.
Kstx::ErrorStatus writeText(KxDbTable& table, int row, int column, int content, const KxDbObject& text,
                            const KxString& contents);
