/*
 * Edits single-line texts in place with scripted steps, and checks what is stored of codes and
 * typed characters and where the letters stand. addText puts a finished text into model space,
 * editLine runs one whole edit on it, and textOf reads the outcome afterwards. typeLines starts
 * from a text outside the drawing instead, and collects the texts that come of several lines.
 * Where places matter, pictures of the drawn text are compared with one taken by a step within the
 * edit, while the session still exists.
 */
#include "access/annotation.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/fields/field_evaluators.h"
#include "host/view/drawing_view.h"
#include "kxdb/field.h"
#include "kxdb/text.h"
#include "tests/kxmd/text/editor/drawn_text.h"
#include "tests/support/random_numbers.h"

namespace {

class SingleLine : public DrawnText {
 protected:
  // The change is made before the text is appended, so it enters the drawing with its alignment
  // and look complete.
  KxDbObjectId addText(const wchar_t* shown, const std::function<void(KxDbText&)>& change = {}) {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbText> made(newText(shown));
    if (change) change(*made);
    space->appendKxDbEntity(made.get());
    return made->objectId();
  }

  // The text is in no drawing yet, and the caller has to pass it on, as addText does to an object
  // pointer. The second point lies 60 to the right of the first; the height of 10 is what the
  // distance of lines is reckoned from later.
  KxDbText* newText(const wchar_t* shown) {
    auto* text = new KxDbText;
    text->setTextStyle(drawing.database->textstyle());
    text->setHeight(10);
    text->setPosition({100, 100, 0});
    text->setAlignmentPoint({160, 100, 0});
    text->setTextString(shown);
    return text;
  }

  // The text is open for writing during the whole edit and closed on return, so its outcome is
  // read after this. In contrast to typeLines, no set for further texts is handed over.
  int editLine(KxDbObjectId id, const std::vector<EditStep>& steps) {
    const KxDbObjectPointer<KxDbText> text(id, KxDb::kForWrite);
    return during(steps, [&] { return editor.editText(text.get(), nullptr, false, 0); });
  }
  std::wstring textOf(KxDbObjectId id) const {
    return std::wstring(KxDbObjectPointer<KxDbText>(id)->textString().view());
  }

  // One of the given values.
  template <typename... Values>
  auto one(Values... values) {
    // A value named twice comes up twice as often: one(0, 0, 1) gives 1 one time in three.
    const std::common_type_t<Values...> all[] = {values...};
    return all[(numbers() >> 8) % std::size(all)];
  }

  static void forEachAlignment(const std::function<void(int across, int up)>& visit) {
    // Alignments past kRight go with the baseline alone, so they are visited once, and the others
    // once for each vertical mode.
    for (int across = KxDbText::kLeft; across <= KxDbText::kFit; ++across)
      for (int up = KxDbText::kBaseline; up <= KxDbText::kTop; ++up)
        if (up == KxDbText::kBaseline || across <= KxDbText::kRight) visit(across, up);
  }

  // In any plane and any direction. Mirrored text runs back from its first point to the second.
  void align(KxDbText& text, int across, int up) {
    text.setHorizontalMode(across);
    text.setVerticalMode(up);
    // The normal has to be set before the alignment point, which is worked out from it below.
    // Mirroring has to be set before the call, because it decides the direction.
    text.setNormal(one(KxGeVector3d::kZAxis, KxGeVector3d{0, -1, 0}, KxGeVector3d{0.6, 0, 0.8}));
    if (!text.isMirroredInX() && one(0, 0, 1)) text.setNormal(-KxGeVector3d::kZAxis);
    // In radians. With 4.0 the text runs to the left and down within its plane: cosine and sine
    // are about -0.65 and -0.76, so an unmirrored text has its second point about 39 to the left
    // of the first and 45 below it.
    const double turn = one(0.0, 0.5, 4.0);
    text.setRotation(turn);
    const KxGeVector3d way{std::cos(turn), std::sin(turn), 0};
    text.setAlignmentPoint(text.position() + KxGeMatrix3d::planeToWorld(text.normal()) * way *
                                                 (text.isMirroredInX() ? -60 : 60));
  }

  // Keeps the characters alone, so that whatever else the session draws doesn't take part in the
  // comparison.
  Elements lettersOf(const InplaceSession& session) {
    Elements all = pictureOf(session);
    std::erase_if(all, [](const Picture::Element& e) { return e.shape != Picture::Element::Character; });
    return all;
  }

  // What the user types from line to line.
  std::vector<std::unique_ptr<KxDbText>> typeLines(KxDbText* first, const std::vector<EditStep>& steps) {
    // The set holds bare pointers. Each one goes into a unique_ptr here, so the texts belong to
    // the caller and are freed with the vector.
    KxArray<KxDbText*> set;
    during(steps, [&] { return editor.editText(first, &set, false, 0); });
    std::vector<std::unique_ptr<KxDbText>> texts;
    for (KxDbText* text : set) texts.emplace_back(text);
    return texts;
  }

  RandomNumbers numbers;
};

TEST_F(SingleLine, TakesWhatIsTypedOverIt) {
  const KxDbObjectId id = addText(L"old");
  // The old text is selected when the edit opens, so what is typed replaces it. The lone percent
  // sign is stored as %%%, its code in a single-line text, while the backslash and the braces stay
  // as they are.
  EXPECT_EQ(editLine(id, {L"C:\\Temp {50%}", L"!key enter"}), kTextEdited);
  EXPECT_EQ(textOf(id), L"C:\\Temp {50%%%}");
  // End takes the selection off, so the x is added and replaces nothing.
  EXPECT_EQ(editLine(id, {L"!key end", L"x", L"!key enter"}), kTextEdited);
  EXPECT_EQ(textOf(id), L"C:\\Temp {50%%%}x");
  EXPECT_EQ(editLine(id, {L"new", L"!key esc"}), kTextNotEdited);
  // Delete empties the line, but an empty line isn't taken over: the edit counts as none and the
  // text stays.
  EXPECT_EQ(editLine(id, {L"!key delete", L"!key enter"}), kTextNotEdited);
  EXPECT_EQ(textOf(id), L"C:\\Temp {50%%%}x");
}

TEST_F(SingleLine, HidesWhatIsBehindItWhereItLiesAlongThePaper) {
  host.variables.set(L"MTEXTFIXED", short{2});
  // Makes a step that looks at the session during the edit, the only time its background can be
  // asked for.
  const auto expectBackground = [&](bool isThere) {
    return [this, isThere](InplaceSession& session) {
      EXPECT_EQ(pictureOf(session, InplaceSlot::Background).empty(), !isThere);
    };
  };
  const KxDbObjectId id = addText(L"line");
  editLine(id, {expectBackground(false)});
  // The style is opened and closed within this statement, before the second edit begins.
  setPaperOriented(KxDbObjectPointer<KxDbObject>(drawing.database->textstyle(), KxDb::kForWrite).get());
  editLine(id, {expectBackground(true)});
}

TEST_F(SingleLine, KeepsItsCodes) {
  for (const wchar_t* text : {L"%%Uunder%%U %%d %%Oover", L"100%", L"a\\b{c}", L"%%%"}) {
    const KxDbObjectId id = addText(text);
    // Typing a character and taking it back sends the line through a change, yet the codes have to
    // come out letter for letter. Even the single sign of "100%" stays single.
    editLine(id, {L"!key end", L"?", L"!key backspace", L"!key enter"});
    EXPECT_EQ(textOf(id), text);
  }
}

TEST_F(SingleLine, KeepsWhateverStandsInItWhenItIsOnlyOpened) {
  constexpr const wchar_t* kParts[] = {L"%", L"%%", L"%%%", L"\\", L"{", L"}", L"P", L"c", L"5", L"a"};
  for (int i = 0; i < 200; ++i) {
    // Behind the x come six parts drawn from the ten, so codes come up whole, broken and run
    // together: "%%", "%" and "c" make "%%%c".
    std::wstring text = L"x";
    for (int parts = 0; parts < 6; ++parts) text += kParts[(numbers() >> 8) % std::size(kParts)];
    const KxDbObjectId id = addText(text.c_str());
    editLine(id, {L"!key enter"});
    EXPECT_EQ(textOf(id), text);
  }
}

TEST_F(SingleLine, MakesCharactersAndLinesOfTypedCodes) {
  // Three digits, or fewer with something else behind them, turn into their character: 065 is A,
  // 176 the degree sign and 92 a backslash. 37 is the percent sign itself and is stored as %%%. 15
  // makes no character, so its digits stay and each of its two signs is stored as %%%.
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
  // If the code were written back as it was, the typed 5 would run into it and make %%655. The
  // character itself has to be stored.
  const KxDbObjectId code = addText(L"%%65");
  editLine(code, {L"!key end", L"5", L"!key enter"});
  EXPECT_EQ(textOf(code), L"A5");
  const KxDbObjectId id = addText(L"ab");
  // The typed codes are taken in either case and written back as %%U, on both sides of the x.
  editLine(id, {L"!key home", L"!key right", L"%%u", L"x", L"%%U", L"!key enter"});
  EXPECT_EQ(textOf(id), L"a%%Ux%%Ub");
  // The a keeps the two signs apart from 123. When it is taken out, they mustn't join to the code
  // of character 123, so each sign is stored as %%%.
  editLine(id, {L"!key end", L"%%1a23", L"!key left", L"!key left", L"!key backspace", L"!key enter"});
  EXPECT_EQ(textOf(id), L"a%%Ux%%Ub%%%%%%123");
}

TEST_F(SingleLine, LinesBecomeTextsBelowEachOther) {
  // The last Enter, on an empty third line, ends the typing and adds no text.
  const auto texts = typeLines(newText(L""), {L"one", L"!key enter", L"\\two", L"!key enter", L"!key enter"});
  ASSERT_EQ(texts.size(), 2u);
  EXPECT_EQ(texts[0]->textString(), L"one");
  EXPECT_EQ(texts[1]->textString(), L"\\two");
  EXPECT_EQ(texts[0]->position(), (KxGePoint3d{100, 100, 0}));
  EXPECT_NEAR(texts[1]->position().x, 100, 1e-9);
  // Lines stand 5/3 of the height apart, so the second is at 100 - 16.67, about 83.33.
  EXPECT_NEAR(texts[1]->position().y, 100 - 10 * 5.0 / 3, 1e-9);

  // Esc gives up the line being typed, while "one" was finished with Enter and stays. An Enter on
  // an empty first line gives no text at all.
  EXPECT_EQ(typeLines(newText(L""), {L"one", L"!key enter", L"tw", L"!key esc"}).size(), 1u);
  EXPECT_EQ(typeLines(newText(L""), {L"!key enter"}).size(), 0u);
}

TEST_F(SingleLine, AClickElsewhereBeginsAnotherText) {
  drawing.view.surface.views.ofModel().setView({300, 200, 1}, {300, 200, 0}, KxGeVector3d::kYAxis, 600, 400);
  // The click at the middle of the view starts the second text, where "three" takes the place of
  // the undone "two". Left from its start leads to the end of the first text; there the 4 is
  // undone and the 1 stays. The click with Alt goes back to the start of the second text, so the 2
  // comes before "three".
  const std::vector<EditStep> steps{L"one",
                                    L"!press 600 400",
                                    L"!release 600 400",
                                    L"two",
                                    L"!key ctrl+z",
                                    L"three",
                                    L"!key home",
                                    L"!key left",
                                    L"4",  // which Ctrl+Z takes back alone
                                    L"!key ctrl+z",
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

// In every alignment and every plane, slanted or stretched, with codes and fields, a text under edit stands
// where the drawing shows it, and nothing has changed when it is left.
TEST_F(SingleLine, StandsWhereTheFinishedTextStands) {
  host.variables.set(L"MTEXTFIXED", short{0});
  // Answers with its own request, so the field's value is known beforehand.
  host.fieldEvaluators.byName[L"Say"] = [](std::wstring_view request, const KxDbField&) {
    return std::wstring(request);
  };
  for (int round = 0; round < 8; ++round)
    forEachAlignment([&](int across, int up) {
      const wchar_t* shown = one(L"Edges", L"%%Uj1%%U %%d", L" a b ", L"C:\\{j} 100%", L"%%c5", L"");
      const KxDbObjectId id = addText(shown, [&](KxDbText& text) {
        align(text, across, up);
        text.setOblique(one(0.0, 0.3, -0.2));
        text.setWidthFactor(one(1.0, 0.7, 1.5));
      });
      // The empty choice stands for a text with a field between a and b, filled in once the text
      // is in the drawing. The 0 in its contents is the field's index in the array.
      if (*shown == L'\0') {
        const KxDbObjectPointer<KxDbText> text(id, KxDb::kForWrite);
        auto* field = new KxDbField;
        field->setFieldCode(L"\\Say value");
        field->evaluate();
        KxArray<KxDbField*> fields;
        fields.append(field);
        kxdbSetContentsWithFields(text.get(), L"a%<\\_FldIdx 0>%b", fields);
      }
      const std::wstring before = textOf(id);
      SCOPED_TRACE(testing::Message() << across << " " << up << " " << text::toUtf8(before));
      // Taken before the edit, as the measure for the letters under edit and for the text after
      // it.
      const Elements drawn = pictureOf(*KxDbObjectPointer<KxDbText>(id));
      Elements edited;
      const EditStep look = [&](InplaceSession& session) { edited = lettersOf(session); };
      editLine(id, {look, L"!key enter"});
      expectSamePlaces(edited, drawn);
      expectSamePlaces(pictureOf(*KxDbObjectPointer<KxDbText>(id)), drawn);
      EXPECT_EQ(textOf(id), before);
      // Here the finished text exists only after the edit, so its picture is taken last and
      // compared with the one kept by look.
      editLine(id, {L"just typed", look, L"!key enter"});
      expectSamePlaces(edited, pictureOf(*KxDbObjectPointer<KxDbText>(id)));
    });
}

TEST_F(SingleLine, IsCopiedWithoutItsEnd) {
  const KxDbObjectId from = addText(L"Sheet 12"), to = addText(L"See");
  editLine(from, {L"!key ctrl+a", L"!key ctrl+c"});
  // A line end brought along by the copy would come between the 12 and the full stop. There is no
  // Enter in these steps, and what was typed is expected to be kept all the same when they run
  // out.
  editLine(to, {L"!key end", L" ", L"!key ctrl+v", L"."});
  EXPECT_EQ(textOf(to), L"See Sheet 12.");
}

// Nobody can write backwards, so a mirrored text is turned for its edit. It takes the same room.
TEST_F(SingleLine, AMirroredTextCanBeReadInItsPlace) {
  host.variables.set(L"MTEXTFIXED", short{0});
  // The first bit mirrors in X and the second in Y, so 3 does both.
  for (const int mirrored : {1, 2, 3})
    forEachAlignment([&](int across, int up) {
      SCOPED_TRACE(testing::Message() << across << " " << up << " mirrored " << mirrored);
      // An H looks the same mirrored either way, so the room of its corners can be compared
      // although the letters are turned.
      const KxDbObjectId id = addText(L"HH", [&](KxDbText& text) {
        text.setMirroredInX(mirrored & 1);
        text.setMirroredInY(mirrored & 2);
        align(text, across, up);
      });
      const auto expectSameRoom = [&](InplaceSession& session) {
        const Elements edited = lettersOf(session), drawn = pictureOf(*KxDbObjectPointer<KxDbText>(id));
        ASSERT_EQ(edited.size(), 2u);
        for (const Picture::Element& letter : edited)
          for (const KxGePoint3d& corner : letter.points) {
            // The turned letters may have their corners in another order, so each corner is
            // measured against the nearest of all the drawn ones. With a side of 10, it has to be
            // less than 0.51 away.
            double away = 1e9;
            for (const Picture::Element& other : drawn)
              for (const KxGePoint3d& place : other.points) away = std::min(away, place.distanceTo(corner));
            // Letters have some room on one side.
            EXPECT_LT(away, 0.051 * letter.points[0].distanceTo(letter.points[3]));
          }
      };
      editLine(id, {expectSameRoom, L"!key enter"});
      EXPECT_EQ(textOf(id), L"HH");
    });
}

TEST_F(SingleLine, IsReadableWhereTheDrawingShowsBoxes) {
  drawing.database->setQtextmode(true);
  const KxDbObjectId id = addText(L"typed");
  // As a box the whole text is one element, while under edit there is one for each of its five
  // letters.
  EXPECT_EQ(pictureOf(*KxDbObjectPointer<KxDbText>(id)).size(), 1u);
  editLine(id, {[&](InplaceSession& session) { EXPECT_EQ(pictureOf(session).size(), 5u); }});
  // The letters mustn't become readable at the price of the drawing's own setting, which has to be
  // on after the edit.
  EXPECT_TRUE(drawing.database->qtextmode());
}

}  // namespace
