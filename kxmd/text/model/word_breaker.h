#pragma once

#include "kxdb/word_breaker.h"

// Breaks lines between words, between ideographs, and inside text that is written without blanks.
class KxMTextWordBreakerUniscript : public KxMTextWordBreaker {
 public:
  bool canBreakBetween(wchar_t before, wchar_t after) override;
  KxArray<int> getBreaks(const KxString& text) override;
};

// As the host's service 110.
void installWordBreaker();
void withdrawWordBreaker();
