#pragma once

#include <memory>

#include "afx/ole_item.h"
#include "clipboard/paste/paste_clipboard_command.h"
#include "kxdb/mtext.h"
#include "kxdb/ole_frame.h"

// An empty text in the style and size that new ones have, in no drawing.
std::unique_ptr<KxDbMText> makeMText(const KxDbDatabase& drawing);

// What the clipboard has, as a new entity in no drawing; null when it has none of that kind.
std::unique_ptr<KxDbMText> pasteClipboardText(const CPasteClipboardCommand& paste);
// Of the item, or else of what the clipboard has.
std::unique_ptr<KxDbOle2Frame> pasteOleObject(const CPasteClipboardCommand& paste,
                                              const COleClientItem* item);
