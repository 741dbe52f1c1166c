#pragma once

#include "text/editor/command_numbers.h"

class InplaceSession;

// What the commands of keys, menus and buttons do, by the files that do it. Commands of a row of ids are told
// theirs.
namespace InplaceCommands {

using Command = void(InplaceSession& session, unsigned id);

// --- clipboard_commands.cpp
Command selectAll, cut, copy, paste, pasteWithoutFormat;

// --- import_command.cpp
Command importText;

// --- host_commands.cpp
Command showCharacterMap, toggleToolbar;

// --- spelling.cpp
Command replaceWord, addWordToDictionary, ignoreWord, showSpellingOptions;

// --- character_commands.cpp
Command toggleBold, toggleItalic, toggleOverline, toggleUnderline, toUpperCase, toLowerCase;
Command removeCharacterFormatting, removeParagraphFormatting, removeAllFormatting;
Command setCharset, insertColumnBreak, insertHardSpace, insertSign, insertSymbol;

// --- paragraph_commands.cpp
Command setAlignment, setAttachment, setLineSpacing, clearLineSpacing, combineParagraphs;

// --- column_commands.cpp
Command setNoColumns, setDynamicColumns, setStaticColumns, editColumns;

// --- numbering_commands.cpp
Command setListType, restartNumbering, continueNumbering, toggleAutolist, toggleNumbering;
Command removeLabel, stopAutolists, restoreLabel, allowAutolists;

// --- stack_commands.cpp
Command toggleStack, setStackKind;

// --- field_commands.cpp
Command editField, updateField, fieldToText, measurementToText;

// --- option_commands.cpp
Command toggleRuler, toggleOptionsRow, toggleSpelling, toggleDisplayMode, toggleAutoCaps;
Command togglePromptSave, togglePromptTextStyle;

// --- dialog_commands.cpp
Command editParagraphs, editBackground, editWidth, editHeight, editStack;

// The character set that a command of such a row chooses.
constexpr int charsetOfCommand(unsigned id) {
  constexpr int kCharsets[] = {238, 204, 177, 178, 186, 161, 162, 163, 128, 129, 134, 136, 0, 222};
  return kCharsets[id - TextCommand::CharsetCentralEuropean];
}

// The number of static columns.
constexpr int columnsOfCommand(unsigned id) { return static_cast<int>(id - TextCommand::TwoColumns) + 2; }

// The lines' distance that one of the commands for it gives them, in heights of a line.
constexpr double spacingOfCommand(unsigned id) { return 1 + (id - TextCommand::SingleSpacing) * 0.5; }

}  // namespace InplaceCommands
