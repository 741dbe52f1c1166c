/*
 * Builds the menus of one-line texts as two constant tables: a short one with the selection and
 * clipboard rows, and a full one that adds undo, settings, fields and case. Shared rows come from
 * menu_parts.h, and rows with a state function take their flags from an InplaceMenuState.
 */
#include "text/editor/commands/menu_parts.h"

// The menus of single-line texts.

using namespace InplaceMenuParts;

namespace {

constexpr InplaceMenuRow kShortRows[] = {kSelectAll, kCut, kCopy, kPaste};

// The two spelling dialogs have no state test here, whereas the settings of multiline texts pass
// them through spellingOptions.
constexpr InplaceMenuRow kSettings[] = {
    kDisplayMode,
    separator(),
    kCheckSpelling,
    {33010, L"Check Spelling Settings...", EditSpellingSettings},
    {33011, L"Dictionaries...", EditDictionaries},
};

constexpr InplaceMenuRow kRows[] = {
    {32982, L"放弃\tCtrl+Z", Undo,
     [](const State& s, unsigned) { return greyedIf(!s.session.undoStack->canUndo()); }},
    {32983, L"重做\tCtrl+Y", Redo,
     [](const State& s, unsigned) { return greyedIf(!s.session.undoStack->canRedo()); }},
    separator(),
    kCut,
    kCopy,
    kPaste,
    separator(),
    popup(32979, L"编辑器设置", kSettings),
    separator(),
    kInsertField,
    kEditField,
    kUpdateField,
    kFieldToText,
    separator(),
    kSelectAll,
    kCase,
    separator(),
    kFind,
    separator(),
    kHelp,
    separator(),
    kCancel,
};

}  // namespace

const InplaceMenu kShortLineMenu = kShortRows;
const InplaceMenu kLineMenu = kRows;
