#pragma once

#include <string>

class InplaceSession;
class TextEditor;
class TextEditorCharAttributes;
class TextEditorFragment;
class TextEditorStack;

// As they stand in contents, but without a backslash before separators.
struct StackTexts {
  std::wstring upper;
  std::wstring lower;
  wchar_t separator = L'/';
  wchar_t decimal = L'.';
};
// In the size that the user prefers.
void makeStack(TextEditorFragment& fragment, const StackTexts& texts);
// At the caret, in the size and at the height on the line that the user prefers.
void insertStack(TextEditor& model, const TextEditorCharAttributes* attributes, const StackTexts& texts);

// Null unless one stack is selected, and nothing else.
TextEditorStack* selectedStack(const InplaceSession& session);

// Each makes a stack of the selected text, and text of selected stacks.
void toggleStack(InplaceSession& session);
void toggleSuperscript(InplaceSession& session);
void toggleSubscript(InplaceSession& session);
