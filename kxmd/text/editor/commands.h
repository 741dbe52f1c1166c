#pragma once

class InplaceSession;

// What the commands of keys, menus and buttons do, by the files that do it. Commands of a row of ids are told
// theirs.
namespace InplaceCommands {

using Command = void(InplaceSession& session, unsigned id);

// --- clipboard_commands.cpp
Command selectAll, cut, copy, paste;

// --- character_commands.cpp
Command toggleBold, toggleItalic, toggleOverline, toggleUnderline, toUpperCase, toLowerCase;
Command removeCharacterFormatting, removeParagraphFormatting, removeAllFormatting;
Command insertColumnBreak, insertHardSpace, insertSign, insertSymbol;

// --- paragraph_commands.cpp
Command setAlignment, setAttachment, setLineSpacing, clearLineSpacing;

// --- numbering_commands.cpp
Command setListType, restartNumbering, continueNumbering, toggleAutolist;

// --- option_commands.cpp
Command toggleRuler, toggleAutoCaps;

}  // namespace InplaceCommands
