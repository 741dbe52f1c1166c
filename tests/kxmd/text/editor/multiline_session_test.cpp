#include "tests/kxmd/text/editor/inplace_test.h"

namespace {

class MultilineSession : public InplaceTest {
 protected:
  // The drawing's text after an edit.
  std::wstring after(const wchar_t* contents, std::initializer_list<EditStep> steps) {
    const KxDbObjectId id = addMText(contents);
    edit(id, steps);
    return contentsOf(id);
  }
};

TEST_F(MultilineSession, TheDrawingHasWhatWasTyped) {
  const KxDbObjectId id = addMText(L"old");
  EXPECT_EQ(edit(id, {L"new ", L"!key end", L"!key backspace", L"!key enter", L"\\50%", L"!key ctrl+enter"}),
            kTextEdited);
  EXPECT_EQ(contentsOf(id), L"new ol\\P\\\\50%");
  const KxDbObjectPointer<KxDbMText> text(id);
  EXPECT_EQ(text->visibility(), KxDb::kVisible);
}

TEST_F(MultilineSession, UndoAndRedoGoStepByStep) {
  EXPECT_EQ(after(L"ab", {L"xy", L"!key delete", L"!key ctrl+z"}), L"xyab");
  EXPECT_EQ(after(L"ab", {L"xy", L"!key delete", L"!key ctrl+z", L"!key ctrl+z"}), L"ab");
  EXPECT_EQ(after(L"ab", {L"xy", L"!key delete", L"!key ctrl+z", L"!key ctrl+z", L"!key ctrl+y"}), L"xyab");
  EXPECT_EQ(after(L"ab", {L"xy", L"!key ctrl+z", L"z", L"!key ctrl+y"}), L"zab");
}

}  // namespace
