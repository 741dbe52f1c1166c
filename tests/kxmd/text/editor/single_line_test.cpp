#include "host/kxgi/picture.h"
#include "kxdb/text.h"
#include "tests/kxmd/text/editor/inplace_test.h"
#include "text/model/annotation.h"
#include "text/view/inplace_transient.h"

namespace {

class SingleLine : public InplaceTest {
 protected:
  KxDbObjectId addText(const wchar_t* shown, const std::function<void(KxDbText&)>& change = {}) {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbText> made(newText(shown));
    if (change) change(*made);
    space->appendKxDbEntity(made.get());
    return made->objectId();
  }

  KxDbText* newText(const wchar_t* shown) {
    auto* text = new KxDbText;
    text->setTextStyle(drawing.database->textstyle());
    text->setHeight(10);
    text->setPosition({100, 100, 0});
    text->setAlignmentPoint({160, 100, 0});
    text->setTextString(shown);
    return text;
  }

  int editLine(KxDbObjectId id, const std::vector<EditStep>& steps) {
    const KxDbObjectPointer<KxDbText> text(id, KxDb::kForWrite);
    return during(steps, [&] { return editor.editText(text.get(), nullptr, false, 0); });
  }
  std::wstring textOf(KxDbObjectId id) const {
    return std::wstring(KxDbObjectPointer<KxDbText>(id)->textString().view());
  }

  // What the user types from line to line.
  std::vector<std::unique_ptr<KxDbText>> typeLines(KxDbText* first, const std::vector<EditStep>& steps) {
    KxArray<KxDbText*> set;
    during(steps, [&] { return editor.editText(first, &set, false, 0); });
    std::vector<std::unique_ptr<KxDbText>> texts;
    for (KxDbText* text : set) texts.emplace_back(text);
    return texts;
  }

  std::vector<Picture::Element> pictureOf(KxGiDrawable& drawable) {
    Picture picture(drawing.view.surface.views.current());
    picture.draw(drawable);
    return picture.elements();
  }
};

TEST_F(SingleLine, TakesWhatIsTypedOverIt) {
  const KxDbObjectId id = addText(L"old");
  EXPECT_EQ(editLine(id, {L"C:\\Temp {50%}", L"!key enter"}), kTextEdited);
  EXPECT_EQ(textOf(id), L"C:\\Temp {50%%%}");
  EXPECT_EQ(editLine(id, {L"!key end", L"x", L"!key enter"}), kTextEdited);
  EXPECT_EQ(textOf(id), L"C:\\Temp {50%%%}x");
  EXPECT_EQ(editLine(id, {L"new", L"!key esc"}), kTextNotEdited);
  EXPECT_EQ(editLine(id, {L"!key delete", L"!key enter"}), kTextNotEdited);
  EXPECT_EQ(textOf(id), L"C:\\Temp {50%%%}x");
}

TEST_F(SingleLine, HidesWhatIsBehindItWhereItLiesAlongThePaper) {
  host.variables.set(L"MTEXTFIXED", short{2});
  const auto expectBackground = [&](bool isThere) {
    return [this, isThere](InplaceSession& session) {
      EXPECT_EQ(pictureOf(*session.transient->drawable(InplaceSlot::Background)).empty(), !isThere);
    };
  };
  const KxDbObjectId id = addText(L"line");
  editLine(id, {expectBackground(false)});
  setPaperOriented(KxDbObjectPointer<KxDbObject>(drawing.database->textstyle(), KxDb::kForWrite).get());
  editLine(id, {expectBackground(true)});
}

TEST_F(SingleLine, KeepsItsCodes) {
  for (const wchar_t* text : {L"%%Uunder%%U %%d %%Oover", L"100%", L"a\\b{c}", L"%%%"}) {
    const KxDbObjectId id = addText(text);
    editLine(id, {L"!key end", L"?", L"!key backspace", L"!key enter"});
    EXPECT_EQ(textOf(id), text);
  }
}

TEST_F(SingleLine, MakesCharactersAndLinesOfTypedCodes) {
  const struct {
    const wchar_t* typed;
    const wchar_t* text;
  } cases[] = {
      {L"%%176", L"\u00B0"},    {L"%%065b", L"Ab"},   {L"%%65 ", L"A "},
      {L"%%15 ", L"%%%%%%15 "}, {L"%%127", L"%%127"}, {L"%%%", L"%%%"},
      {L"%%037", L"%%%"},       {L"%%92a", L"\\a"},   {L"5%%d", L"5%%d"},
  };
  for (const auto& c : cases) {
    const KxDbObjectId id = addText(L"x");
    editLine(id, {c.typed, L"!key enter"});
    EXPECT_EQ(textOf(id), c.text) << c.typed;
  }
  const KxDbObjectId id = addText(L"ab");
  editLine(id, {L"!key home", L"!key right", L"%%u", L"x", L"%%U", L"!key enter"});
  EXPECT_EQ(textOf(id), L"a%%Ux%%Ub");
  editLine(id, {L"!key end", L"%%1a23", L"!key left", L"!key left", L"!key backspace", L"!key enter"});
  EXPECT_EQ(textOf(id), L"a%%Ux%%Ub%%%%%%123");
}

TEST_F(SingleLine, LinesBecomeTextsBelowEachOther) {
  const auto texts = typeLines(newText(L""), {L"one", L"!key enter", L"\\two", L"!key enter", L"!key enter"});
  ASSERT_EQ(texts.size(), 2u);
  EXPECT_EQ(texts[0]->textString(), L"one");
  EXPECT_EQ(texts[1]->textString(), L"\\two");
  EXPECT_EQ(texts[0]->position(), (KxGePoint3d{100, 100, 0}));
  EXPECT_NEAR(texts[1]->position().x, 100, 1e-9);
  EXPECT_NEAR(texts[1]->position().y, 100 - 10 * 5.0 / 3, 1e-9);

  EXPECT_EQ(typeLines(newText(L""), {L"one", L"!key enter", L"tw", L"!key esc"}).size(), 1u);
  EXPECT_EQ(typeLines(newText(L""), {L"!key enter"}).size(), 0u);
}

TEST_F(SingleLine, AClickElsewhereBeginsAnotherText) {
  drawing.view.surface.views.ofModel().setView({300, 200, 1}, {300, 200, 0}, KxGeVector3d::kYAxis, 600, 400);
  const std::vector<EditStep> steps{L"one",
                                    L"!press 600 400",
                                    L"!release 600 400",
                                    L"two",
                                    L"!key ctrl+z",
                                    L"three",
                                    L"!key home",
                                    L"!key left",
                                    L"1",
                                    L"!keydown alt",
                                    L"!press 605 395",
                                    L"!release 605 395",
                                    L"!keyup alt",
                                    L"2",
                                    L"!key end",
                                    L"!key enter",
                                    L"!key enter"};
  const auto texts = typeLines(newText(L""), steps);
  ASSERT_EQ(texts.size(), 2u);
  EXPECT_EQ(texts[0]->textString(), L"one1");
  EXPECT_EQ(texts[0]->position(), (KxGePoint3d{100, 100, 0}));
  EXPECT_EQ(texts[1]->textString(), L"2three");
  EXPECT_LT(texts[1]->position().distanceTo({300, 200, 0}), 1e-9);
}

// In every alignment, and under edit as well as in the drawing.
TEST_F(SingleLine, StandsWhereTheFinishedTextStands) {
  for (int across = KxDbText::kLeft; across <= KxDbText::kFit; ++across)
    for (int up = KxDbText::kBaseline; up <= KxDbText::kTop; ++up) {
      const bool spans = across == KxDbText::kAligned || across == KxDbText::kFit;
      if (up != KxDbText::kBaseline && (spans || across == KxDbText::kMiddle)) continue;
      SCOPED_TRACE(testing::Message() << across << " " << up);
      const KxDbObjectId id = addText(L"Edges", [&](KxDbText& text) {
        text.setHorizontalMode(across);
        text.setVerticalMode(up);
        text.setNormal({0, -1, 0});
        text.setAlignmentPoint({100 + 60 * std::cos(0.5), 100, 60 * std::sin(0.5)});
        text.setRotation(0.5);
      });
      std::vector<Picture::Element> edited;
      editLine(id, {L"just typed",
                    [&](InplaceSession& session) {
                      edited = pictureOf(*session.transient->drawable(InplaceSlot::Text));
                    },
                    L"!key enter"});
      const KxDbObjectPointer<KxDbText> text(id);
      const std::vector<Picture::Element> finished = pictureOf(*text);
      ASSERT_EQ(edited.size(), finished.size());
      for (std::size_t i = 0; i < edited.size(); ++i)
        for (std::size_t j = 0; j < edited[i].points.size(); ++j)
          EXPECT_LT(edited[i].points[j].distanceTo(finished[i].points[j]), 1e-4);
    }
}

TEST_F(SingleLine, IsReadableWhereTheDrawingShowsBoxes) {
  drawing.database->setQtextmode(true);
  const KxDbObjectId id = addText(L"typed");
  EXPECT_EQ(pictureOf(*KxDbObjectPointer<KxDbText>(id)).size(), 1u);
  editLine(id, {[&](InplaceSession& session) {
             EXPECT_EQ(pictureOf(*session.transient->drawable(InplaceSlot::Text)).size(), 5u);
           }});
  EXPECT_TRUE(drawing.database->qtextmode());
}

}  // namespace
