#pragma once

#include "afx/wnd.h"

// How much room texts take in a window's font.
class TextMeasure {
 public:
  explicit TextMeasure(CWnd& window) : context_(&window) {
    if (CFont* font = window.GetFont()) former_ = context_.SelectObject(font);
  }
  ~TextMeasure() {
    if (former_) context_.SelectObject(former_);
  }
  TextMeasure(const TextMeasure&) = delete;
  TextMeasure& operator=(const TextMeasure&) = delete;

  SIZE sizeOf(const wchar_t* text) const { return context_.GetTextExtent(text); }
  int averageWidth() const {
    TEXTMETRICW metrics{};
    context_.GetTextMetrics(&metrics);
    return metrics.tmAveCharWidth;
  }

 private:
  CClientDC context_;
  CFont* former_ = nullptr;
};
