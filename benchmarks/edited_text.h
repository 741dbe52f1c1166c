#pragma once

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "text/model/text_editor.h"

inline std::wstring wordsInParagraphs(std::int64_t length) {
  std::wstring contents;
  for (int i = 0; i < length; ++i) contents += i % 500 == 499 ? L"\\P" : i % 6 == 5 ? L" " : L"a";
  return contents;
}

struct EditedText {
  explicit EditedText(const KxString& contents) {
    KxDbMText source;
    source.setTextHeight(2.5);
    source.setWidth(200);
    source.setTextStyle(document.database->textstyle());
    source.setContents(contents);
    editor.loadFromMText(source, PercentSigns::Keep);
  }
  ~EditedText() { editor.freeParagraphs(); }

  Host host;
  const Document& document = host.documents.create();
  TextEditor editor;
};
