/*
 * Tests the commands that edit existing texts: lines, attributes and their definitions, notes of
 * leaders, and texts that another part of the host supplies. Steps are fed to the commands through
 * type(), where those that begin with "!" act on the editor or a dialog and the others answer
 * prompts. Results are read from the newest object of a type in the database, or looked for in
 * what was shown.
 */
#include <cmath>

#include "host/kxcore/documents.h"
#include "host/view/drawing_view.h"
#include "kxbase/registry.h"
#include "kxcore/system.h"
#include "kxcore/text_editor.h"
#include "kxdb/associative_network.h"
#include "kxdb/attribute.h"
#include "kxdb/block_reference.h"
#include "kxdb/curves.h"
#include "kxdb/hosted_texts.h"
#include "kxdb/layer.h"
#include "kxdb/text_style.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/support/command_test.h"

namespace {

class AnnotationEdit : public CommandTest {
 protected:
  // Gives an empty string when the drawing has no line of text, so a comparison fails instead of
  // reading a null object.
  std::wstring newestLine() const {
    const auto line = newest<KxDbText>();
    return line ? std::wstring(line->textString().view()) : L"";
  }

  bool says(std::wstring_view text) const { return shown().find(text) != std::wstring::npos; }
};

TEST_F(AnnotationEdit, TakesBackOneEditAtATime) {
  type({L"-text", L"10,10", L"2", L"0", L"one"});
  // The first edit gives "one, two", the second is dropped with Esc, and the third adds to what
  // the first left. The empty answer ends the command.
  type({L"ddedit", L"last", L"!key end", L"!type , two", L"!key enter",  // kept
        L"last", L"!esc",                                                // given up
        L"last", L"!key end", L"!type , three", L"!key enter", L""});
  EXPECT_EQ(newestLine(), L"one, two, three");
  type({L"u"});
  EXPECT_EQ(newestLine(), L"one") << "all edits of the command are one step";
  type({L"redo"});
  EXPECT_EQ(newestLine(), L"one, two, three");
  // The first undo takes back the "!", the second finds no edit of this command left and brings
  // the message. It must not reach back to the edits of the command before.
  type({L"ddedit", L"last", L"!key end", L"!type !", L"!key enter", L"undo", L"undo", L""});
  EXPECT_EQ(newestLine(), L"one, two, three");
  EXPECT_TRUE(says(L"命令已完全放弃。"));
}

TEST_F(AnnotationEdit, LeavesObjectsOnLockedLayersAlone) {
  type({L"-text", L"10,10", L"2", L"0", L"locked"});
  {
    // The block ends the life of the pointer, so the layer isn't held for writing while DDEDIT
    // runs.
    const KxDbObjectPointer<KxDbLayerTableRecord> layer(drawing.database->layerZero(), KxDb::kForWrite);
    layer->setIsLocked(true);
  }
  type({L"ddedit", L"last", L""});
  EXPECT_TRUE(says(L"该对象在锁定的图层上。"));
}

TEST_F(AnnotationEdit, SaysWhichObjectsHaveNoText) {
  for (const wchar_t* command : {L"ddedit", L"textedit"}) {
    // Without this the second command would pass on the message of the first.
    host.machine.transcript.clear();
    type({L"line 0,0 9,9", L"", command, L"last", L""});
    EXPECT_TRUE(says(L"该对象没有可编辑的文字。")) << command;
  }
  // The line becomes a block without attributes, and "last" then means its reference.
  type({L"block", L"plain", L"0,0", L"all", L"", L"ddedit", L"last", L""});
  EXPECT_TRUE(says(L"The block has no attributes to edit."));
  type({L"table 10,90 2 2", L"ddedit", L"last", L""});
  EXPECT_TRUE(says(L"TABLE changes the texts of cells, with Edit."));
}

TEST_F(AnnotationEdit, ChangesWhatABlockAsksFor) {
  type({L"attdef", L"name", L"Whose?", L"nobody", L"", L"5,5", L"2"});
  // The tag with a space is refused and the dialog stays open, so the next steps correct it.
  // Spaces around the new tag are dropped and its letters made capitals: "  owner " becomes OWNER.
  type({L"textedit", L"!pick 5.5,6", L"!set 40381 my tag", L"", L"!click ok", L"!set 40381  owner ",
        L"!set 40383 somebody", L"!click ok"});
  EXPECT_TRUE(says(L"标记不能为空或包含空格。"));
  // Looks the definition up again at each use, so that the state after the latest command is read.
  const auto definition = [] { return newest<KxDbAttributeDefinition>(); };
  EXPECT_EQ(definition()->tag(), L"OWNER");
  EXPECT_EQ(definition()->textString(), L"somebody");
  // Esc leaves the dialog without taking the new value.
  type({L"textedit", L"!pick 5.5,6", L"!set 40383 me", L"!esc"});
  EXPECT_EQ(definition()->textString(), L"somebody");
}

TEST_F(AnnotationEdit, ChangesTheTextOfABlockReference) {
  type(
      {L"attdef", L"name", L"Whose?", L"nobody", L"", L"5,5", L"2", L"qsave", L"part", L"!click ok", L"new"});
  type({L"insert", L"part.dwg", L"20,20", L"me"});
  // The definition stands at 5,5 in the part and the insertion point is 20,20, so the attribute is
  // at 25,25 and the pick just beside that hits it.
  type({L"attipedit", L"!pick 25.5,26", L"!key end", L"!type , too", L"!key enter", L"qsave", L"plan",
        L"!click ok"});
  const auto reference = newest<KxDbBlockReference>();
  ASSERT_TRUE(reference) << text::toUtf8(shown());
  // Stops the test here, since first() below needs an entry.
  ASSERT_EQ(reference->attributeIds().length(), 1);
  EXPECT_EQ(KxDbObjectPointer<KxDbAttribute>(reference->attributeIds().first())->textString(), L"me, too");
}

// A line of text that can't be read, or be seen as a whole, is shown so that it can while it is edited.
TEST_F(AnnotationEdit, ShowsLinesSoThatTheyCanBeRead) {
  const auto target = [&] { return drawing.view.surface.gsView()->target(); };
  // What is seen while the line is edited.
  const auto during = [&](const std::function<void()>& look) {
    // Taken from the back: first "!" is typed, then look() runs with two steps left, while the
    // editor is still open. After that come Enter and the empty answer that ends the command.
    std::vector<std::wstring> steps{L"", L"!key enter", L"!type !"};
    host.machine.user.more = [&]() -> std::optional<std::wstring> {
      if (steps.empty()) return std::nullopt;
      if (steps.size() == 2) look();
      const std::wstring step = steps.back();
      steps.pop_back();
      return step;
    };
    type({L"ddedit", L"last"});
    // The function refers to locals of this lambda and must not outlive them.
    host.machine.user.more = nullptr;
  };

  type({L"-text", L"100,100", L"4", L"180", L"on its head"});
  // Half a turn is taken out while the line is edited, so the angle is a multiple of a full turn.
  // Afterwards it has to be back at pi.
  during([&] { EXPECT_NEAR(std::fmod(newest<KxDbText>()->rotation(), 2 * M_PI), 0, 1e-9); });
  EXPECT_NEAR(newest<KxDbText>()->rotation(), M_PI, 1e-12);

  // Changes the current text style, so the lines made from here on run downwards.
  KxDbObjectPointer<KxDbTextStyleTableRecord>(drawing.database->textstyle(), KxDb::kForWrite)
      ->setIsVertical(true);
  const KxGePoint3d before = target();
  // The line at 200,100 can be seen as a whole and the view stays where it is. The other starts at
  // y = 2 and runs below the view, which has to move while it is edited. In both cases the view is
  // back afterwards.
  for (const bool isInside : {true, false}) {
    type({L"-text", isInside ? L"200,100" : L"418,2", L"4", L"0", L"downwards"});
    during([&] { EXPECT_EQ(target().distanceTo(before) < 1, isInside); });
    EXPECT_LT(target().distanceTo(before), 1);
  }
}

// A part of the host whose circles carry texts.
class TextsOfCircles : public KxDbConstraintEvaluator, public KxDbTextRecords, public TextEditHandler {
 public:
  struct Circles : KxDbHostedTexts {
    bool accepts(const KxDbEntity& entity) const override { return entity.isKindOf(KxDbCircle::desc()); }
  };

  // Registers this object and its member by plain pointers, so the destructor has to withdraw all
  // three before they are gone.
  TextsOfCircles() {
    kxrxSetService(KxDbHostedTexts::kNumber, &circles_);
    kxrxSetService(KxDbConstraintEvaluator::kNumber, this);
    CVrSystem::instance()->textEditor()->addEditHandler(this);
  }
  ~TextsOfCircles() {
    CVrSystem::instance()->textEditor()->removeEditHandler(this);
    kxrxSetService(KxDbConstraintEvaluator::kNumber, nullptr);
    kxrxSetService(KxDbHostedTexts::kNumber, nullptr);
  }

  void evaluate(const KxDbAssoc2dConstraintGroup&) override {}
  KxDbTextRecords* textRecords() override { return this; }
  // Describes the text of a circle by a new line of text, which the caller then owns.
  std::unique_ptr<KxDbEntity> record(const KxDbEntity&) override { return std::make_unique<KxDbText>(); }
  void onEdited(KxDbObjectId) override { log += L"taken "; }

  // Opens no editor: it notes the call and answers with the result the test has set.
  int editObject(CVrTextEditor&, KxDbObjectId, KxDbEntity&, bool) override {
    log += L"edited ";
    return result;
  }
  int editDimension(CVrTextEditor&, KxDbDimension&, bool) override { return kNotTaken; }
  bool clickedOutside(CVrTextEditor&, const KxGePoint3d&) override { return false; }
  void mouseMoved(CVrTextEditor&, const KxGePoint3d&) override {}

  int result = kTextEdited;
  std::wstring log;

 private:
  Circles circles_;
};

TEST_F(AnnotationEdit, GivesTextsOfOtherPartsToTheirEditors) {
  type({L"mtext", L"0,0", L"9,9", L"!esc", L"circle 50,50 10"});
  TextsOfCircles others;
  type({L"ddedit", L"last", L""});
  // "taken" follows only when the editor reports an edit. The log is never emptied, so the second
  // run with kTextNotEdited adds just "edited".
  EXPECT_EQ(others.log, L"edited taken ");
  others.result = kTextNotEdited;
  type({L"ddedit", L"last", L""});
  EXPECT_EQ(others.log, L"edited taken edited ");
}

TEST_F(AnnotationEdit, AsksForTheAttributesOfAReference) {
  type({L"attdef NR", L"Number", L"7", L"", L"0,0 2", L"block part", L"0,0 last", L"", L"insert part",
        L"50,0", L"8"});
  type({L"ddedit last", L"9", L"", L"list last", L""});
  // The command asks with the tag and the present value, 8, and the answer follows it.
  EXPECT_TRUE(says(L"NR <8>: 9")) << shown();
  const KxDbObjectPointer<KxDbAttribute> text(newest<KxDbBlockReference>()->attributeIds()[0]);
  EXPECT_EQ(text->textString(), L"9");
}

TEST_F(AnnotationEdit, ShowsTextsAsTheyLook) {
  type({L"attdef NR", L"Number", L"50%%%", L"", L"0,0 2", L"block part", L"0,0 last", L"", L"insert part",
        L"50,0", L"", L"ddedit last", L"20%%d", L"", L"list last", L""});
  EXPECT_TRUE(says(L"Number <50%>: ")) << shown();
  EXPECT_TRUE(says(L"NR <50%>: 20%%d")) << shown();
  EXPECT_TRUE(says(L"NR: 20\u00B0\n")) << shown();
  // Enter keeps the present text. Had the shown "50%" been taken as the answer, the codes would
  // have been lost on the way.
  type({L"mleader 0,0", L"", L"20,20 50%%%", L"ddedit last", L"", L"", L"list last", L""});
  EXPECT_TRUE(says(L"<50%>: ")) << shown();
  EXPECT_TRUE(says(L"text: 50%\n")) << shown();
}

TEST_F(AnnotationEdit, GoesOnWithTheNoteOfALeaderAsItWasTyped) {
  // Backslashes and braces have a meaning in the contents of an mtext, so typed ones are stored
  // with a backslash before them. Editing the note must not add a second set: only the "!" is new.
  type({L"leader 0,0 50,50", L"", L"see C:\\Parts {A}", L"ddedit", L"!pick 50.5,49.5", L"!key end",
        L"!type !", L"!key ctrl+enter", L"", L"list all", L""});
  EXPECT_TRUE(says(L"contents: see C:\\\\Parts \\{A\\}!\n")) << shown();
}

TEST_F(AnnotationEdit, ChangesTheTextOfABalloon) {
  for (const wchar_t* command : {L"ddedit", L"textedit"}) {
    type({L"mleader 0,0", L"", L"20,20 old words", command, L"last", L"new words", L"", L"list last", L""});
    EXPECT_NE(shown().find(L"text: new words"), std::wstring::npos) << shown();
    // Takes the round back before the other command is tried.
    type({L"u", L"u", L"u"});
  }
}

}  // namespace
