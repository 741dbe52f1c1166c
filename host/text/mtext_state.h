#pragma once

#include <optional>
#include <string>
#include <utility>

#include "host/text/layout.h"
#include "kxdb/text_editor.h"

class KxDbMText;

// What a text keeps beside its fields: its lines, and who is told of them.
class MTextState {
 public:
  // Up to date, except for a text that is just being laid out.
  const TextLayout& layoutOf(const KxDbMText& text);
  // Does nothing inside another layout of the same text.
  void layOut(const KxDbMText& text) {
    if (!isLayingOut_) layOut(text, Source(text));
  }
  // The lines take many times the room of their text, and are made again when they are wanted.
  void dropLayout() {
    layout_ = {};
    source_.reset();
  }

  KxDbTextEditorServices* services() const { return services_; }
  void setServices(KxDbTextEditorServices* services) {
    services_ = services;
    source_.reset();
  }
  void setStaysOnOneLine(bool stays) {
    staysOnOneLine_ = stays;
    source_.reset();
  }

 private:
  // All that the lines depend on.
  struct Source {
    explicit Source(const KxDbMText& text);

    std::string members;  // of the text and of its style
    KxString contents;

    friend bool operator==(const Source&, const Source&) = default;
  };
  void layOut(const KxDbMText& text, Source source);

  KxDbTextEditorServices* services_ = nullptr;
  bool staysOnOneLine_ = false;
  TextLayout layout_;
  KnownBreaks breaks_;  // of a text under edit
  std::optional<Source> source_;
  bool isLayingOut_ = false;
};

// While it lives, nothing changes a text: its lines are compared with it only once.
class UnchangedText {
 public:
  explicit UnchangedText(const KxDbMText& text) : text_(&text), outer_(std::exchange(current_, this)) {}
  ~UnchangedText() { current_ = outer_; }
  UnchangedText(const UnchangedText&) = delete;
  UnchangedText& operator=(const UnchangedText&) = delete;

  // Whether it was asked for the text before.
  static bool isKnown(const KxDbMText& text) {
    return current_ && current_->text_ == &text && std::exchange(current_->isKnown_, true);
  }

 private:
  static inline UnchangedText* current_ = nullptr;

  const KxDbMText* const text_;
  UnchangedText* const outer_;
  bool isKnown_ = false;
};
