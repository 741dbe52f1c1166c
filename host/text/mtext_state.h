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
    hasLayout_ = false;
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
  void layOut(const KxDbMText& text, std::optional<Source> source);

  KxDbTextEditorServices* services_ = nullptr;
  bool staysOnOneLine_ = false;
  TextLayout layout_;
  KnownBreaks breaks_;            // of a text under edit
  std::optional<Source> source_;  // none when nothing is known of the lines, or nobody compares them
  bool hasLayout_ = false;
  bool isLayingOut_ = false;
};

// While it lives, nothing changes a text, so that its lines needn't be compared with it each time.
class UnchangedText {
 public:
  explicit UnchangedText(const KxDbMText& text) : text_(&text), outer_(std::exchange(current_, this)) {}
  ~UnchangedText() { current_ = outer_; }
  UnchangedText(const UnchangedText&) = delete;
  UnchangedText& operator=(const UnchangedText&) = delete;

  static bool is(const KxDbMText& text) { return current_ && current_->text_ == &text; }
  // Whether the lines were asked for already while it stays as it is.
  static bool isKnown(const KxDbMText& text) { return is(text) && std::exchange(current_->isKnown_, true); }

 private:
  static inline UnchangedText* current_ = nullptr;

  const KxDbMText* const text_;
  UnchangedText* const outer_;
  bool isKnown_ = false;
};
