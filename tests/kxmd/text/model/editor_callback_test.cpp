/*
 * Checks which calls a model makes to its editor, in what order, and how the editor's answers
 * change a commit. NotingEditor writes a word for the calls of interest into notes, and the tests
 * compare the whole string, so a call that is missing, extra or out of order fails. The flags
 * isSingleLine and isCell choose the kind of editor that the model sees.
 */
#include "tests/kxmd/text/model/loaded_model.h"
#include "text/model/inplace_text_editor.h"

namespace {

// An editor that notes what its model tells it.
class NotingEditor final : public InplaceTextEditor {
 public:
  bool isMultilineKind() override { return !isSingleLine; }
  bool isSingleLineKind() override { return isSingleLine; }
  bool isTableCellMode() override { return isCell; }
  bool isNumberingDisabled() override { return false; }
  void refreshAfterChange(bool syncAttributes) override { note(syncAttributes ? L"sync" : L"refresh"); }
  void layoutBeforeCommit() override { note(L"before"); }
  void expandDimensionText(KxString& contents, KxArray<KxDbField*>&, bool) override {
    note(L"contents " + std::wstring(contents.view()));
  }
  void snapshotListStates() override { note(L"begin"); }
  void afterLayoutPass() override { note(L"end"); }
  void updateBackground(KxGiWorldDraw*, KxGiContext*) override {}
  void redraw(bool) override { note(L"redraw"); }
  void finishEdit(unsigned, bool, bool) override { note(L"finish"); }
  bool consumePendingKey() override { return false; }
  void unlinkParagraphs(int, int) override {}
  unsigned exitCode() override { return 4; }

  bool isSingleLine = false;
  bool isCell = false;
  std::wstring notes;

 private:
  void note(const std::wstring& text) { notes += text + L"; "; }
};

class EditorCallback : public LoadedModel {
 protected:
  // The callback is attached just for the action, so loading leaves no notes. It is taken off
  // again because callback, a member of this class, is destroyed before the editor in the base
  // class.
  std::wstring notesOf(const std::function<void()>& action) {
    editor.editorCallback = &callback;
    callback.notes.clear();
    action();
    editor.editorCallback = nullptr;
    return callback.notes;
  }
  std::wstring committed() {
    return notesOf([&] { editor.commitContents(); });
  }

  NotingEditor callback;
};

TEST_F(EditorCallback, TakesPartInEveryCommit) {
  load(L"ab/");
  EXPECT_EQ(committed(), L"before; contents ab\\P; begin; end; redraw; ");
  callback.isCell = true;
  // In a table cell the contents come without the \P of the last paragraph.
  EXPECT_EQ(committed(), L"before; contents ab; begin; end; redraw; ");
}

TEST_F(EditorCallback, GetsCodesBackThatWereTypedAsOneLine) {
  load(L"%%%%%%127/");
  // Each %%% is read as one percent sign, which leaves %, %, 1, 2, 7 and the paragraph end: six
  // fragments. The commit as a single line reads the resulting %%127 as one code, so two fragments
  // remain.
  EXPECT_EQ(editor.paragraphAt(0)->lineAt(0)->fragmentCount(), 6);
  callback.isSingleLine = true;
  committed();
  EXPECT_EQ(textOf(editor), L"%%127/");
  EXPECT_EQ(editor.paragraphAt(0)->lineAt(0)->fragmentCount(), 2);
}

TEST_F(EditorCallback, HearsOfANewSelectionWhenItIsToBeTold) {
  load(L"ab/");
  const auto notes = [&](SelectionNotice notice) {
    return notesOf([&] { editor.setSelectionRange(editor.startLocation(), editor.startLocation(), notice); });
  };
  EXPECT_EQ(notes(SelectionNotice::None), L"");
  EXPECT_EQ(notes(SelectionNotice::Refresh), L"refresh; ");
  EXPECT_EQ(notes(SelectionNotice::RefreshAndSyncAttributes), L"sync; ");
}

}  // namespace
