#pragma once

#include <memory>

#include "clipboard/paste/new_data_link.h"
#include "kxcore/data_manager.h"
#include "kxdb/entity.h"

class CPasteClipboardCommand;

// What the user chooses of what the clipboard has, as a new entity in no drawing. Null when he gives up or
// there is nothing to place. A table may come with a link to its spreadsheet.
std::unique_ptr<KxDbEntity> pasteSpecial(CPasteClipboardCommand& paste, NewDataLink& link);

// Whether the host counts the clipboard's format among those of its kind.
bool dataManagerHasFormat(DataManager::Kind kind, UINT format);
