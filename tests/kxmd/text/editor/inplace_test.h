#pragma once

#include <functional>
#include <variant>

#include "host/kxcore/documents.h"
#include "kxdb/mtext.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tests/support/host_test.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"

// Edits texts in place. The steps of an edit are what the user does, and looks at the session between them.
class InplaceTest : public DocumentTest {
 protected:
  using Look = std::function<void(InplaceSession&)>;
  using EditStep = std::variant<const wchar_t*, Look>;

  // Nobody is asked about colours each time that he copies.
  InplaceTest() {
    InplaceOptions options;
    options.promptCopy = false;
    options.savePromptOptions();
  }
  ~InplaceTest() override { KxEdInplaceTextEditor::withdraw(); }

  // As a menu or a button gives it.
  static EditStep command(unsigned id) {
    return [id](InplaceSession& session) { EXPECT_TRUE(session.onCommand(id)) << id; };
  }

  KxDbObjectId addMText(const KxString& contents) {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbMText> made(new KxDbMText);
    made->setTextStyle(drawing.database->textstyle());
    made->setTextHeight(10);
    made->setLocation({300, 200, 0});
    made->setContents(contents);
    space->appendKxDbEntity(made.get());
    return made->objectId();
  }

  std::wstring contentsOf(KxDbObjectId id) const {
    const KxDbObjectPointer<KxDbMText> read(id);
    return std::wstring(read->contents().view());
  }

  // What the steps make of the contents.
  std::wstring after(const wchar_t* contents, const std::vector<EditStep>& steps) {
    const KxDbObjectId id = addMText(contents);
    edit(id, steps);
    return contentsOf(id);
  }

  // Ends as if the user had finished the edit when the steps don't end it.
  int edit(KxDbObjectId id, const std::vector<EditStep>& steps) {
    const KxDbObjectPointer<KxDbMText> opened(id, KxDb::kForWrite);
    return during(steps, [&] { return editor.editMText(opened.get(), false, false, false); });
  }

  int during(const std::vector<EditStep>& steps, const std::function<int()>& edits) {
    auto next = steps.begin();
    host.machine.user.more = [&]() -> std::optional<std::wstring> {
      while (next != steps.end()) {
        const EditStep& step = *next++;  // a look may open a dialog, for which the next steps are
        if (const auto* line = std::get_if<const wchar_t*>(&step)) {
          // Letters alone, without the Enter that ends a line.
          const bool isTyped = **line && **line != L'!' && editor.session() && !editor.session()->openDialogs;
          return isTyped ? std::wstring(L"!type ") + *line : *line;
        }
        if (editor.session()) std::get<Look>(step)(*editor.session());
      }
      return std::nullopt;
    };
    const Ledger::Counts held = host.machine.ledger.counts();
    const int result = edits();
    EXPECT_EQ(host.machine.ledger.heldSince(held), L"");
    host.machine.user.more = nullptr;
    EXPECT_EQ(next, steps.end()) << "the edit ended before all steps were done";
    EXPECT_EQ(editor.session(), nullptr);
    return result;
  }

  KxEdInplaceTextEditor& editor = KxEdInplaceTextEditor::instance();
};
