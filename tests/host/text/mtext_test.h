#pragma once

#include "kxdb/mtext.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "tests/host/text/recorded_text.h"
#include "tests/support/host_test.h"

// A text of height 2 at the origin, whose lines are recorded.
class MTextTest : public DocumentTest {
 protected:
  MTextTest() {
    recorded.defaults.font_ = L"txt";
    recorded.defaults.height_ = 2;
    recorded.defaults.tracking_ = recorded.defaults.widthFactor_ = 1;
    text.setTextHeight(2);
    text.setTextEditorServices(&recorded);
  }

  void TearDown() override {
    EXPECT_EQ(host.machine.ledger.count(L"open object"), 0);
    DocumentTest::TearDown();
  }

  // The texts of the fragments with a bar at each end of a line, and a second one at each end of a paragraph.
  std::wstring shape() const {
    std::wstring all;
    for (const auto& paragraph : recorded.paragraphs) {
      for (const auto& line : paragraph->lines) {
        for (const auto& fragment : line->fragments)
          all += fragment->stack
                     ? L"[" + std::wstring(fragment->stack->upper().view()) + fragment->stack->separator() +
                           std::wstring(fragment->stack->lower().view()) + L"]"
                     : std::wstring(fragment->text.view());
        all += L'|';
      }
      all += L'|';
    }
    return all;
  }

  RecordedText recorded;
  KxDbMText text;
};
