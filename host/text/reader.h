#pragma once

#include <optional>

#include "host/text/format.h"
#include "kxdb/text_editor.h"

struct StackTexts {
  // A part of one of the texts that a field gave.
  struct Value {
    bool isInLower;
    int begin;
    int end;
  };

  std::wstring upper;
  std::wstring lower;
  wchar_t separator = L'^';
  wchar_t decimal = L'.';  // the character that stands over its like, used with "~"
  double scale = 1;
  std::vector<Value> values;
};

// One fragment of a text, with its place on its line once that is known.
struct TextItem {
  int kind = KxDbTextEditorFragment::kCharacter;
  std::wstring text;
  wchar_t shown = 0;  // none for a break
  int format = 0;
  int stack = -1;
  double x = 0;
  double advance = 0;

  bool isBreak() const { return shown == 0 && stack < 0; }
};

struct TextParagraph {
  ParagraphFormat format;
  std::vector<TextItem> items;
  bool endsColumn = false;
};

// Contents taken apart.
struct ReadText {
  std::vector<CharacterFormat> formats;  // each only once
  std::vector<StackTexts> stacks;
  std::vector<TextParagraph> paragraphs;  // at least one
};

// What a text's contents start from. The fields stand in the order of their numbers.
struct ReadingStart {
  CharacterFormat characters;
  double textHeight = 0;
  double lineSpacingFactor = 1;
  std::vector<std::wstring> fields;
};

ReadText readContents(std::wstring_view contents, const ReadingStart& start);
