/*
 * Edits the text of a dimension in place and compares the contents afterwards with what the user's
 * steps should have made of them. A test sets what the dimension measures, writes contents built
 * from pieces into it, runs an edit on it and reads the contents back. The first test does this
 * with random pieces and one typed letter, the others with fixed cases for the value, the line
 * code \X and the width. One dimension serves a whole test, so each round overwrites what the
 * round before has left.
 */
#include "host/kxcore/documents.h"
#include "host/kxdb/fields/field_evaluators.h"
#include "kxdb/field.h"
#include "kxdb/linear_dimensions.h"
#include "tests/kxmd/text/editor/inplace_test.h"
#include "tests/support/random_numbers.h"
#include "text/editor/dimension_contents.h"
#include "text/editor/stacks.h"
#include "text/model/contents_text.h"

namespace {

// Measures whatever the test wants.
class FreelyMeasured : public KxDbAlignedDimension {
 public:
  // Read afresh whenever the measurement is asked for, so a test can change it between two edits
  // of the same dimension.
  KxString measured;
  KxString measurementText() const override { return measured; }
};

// What the user writes around a measured value, in pieces that a caret can stand between.
struct Piece {
  const wchar_t* text;
  // How many presses of the right arrow key lead past the piece, which may be far fewer than its
  // code has letters: a whole stack counts as 1.
  int characters;
  bool hasOwnLook = false;  // which is also that of a letter typed beside it
};

class DimensionOverride : public InplaceTest {
 protected:
  // The evaluator hands its request back, so a field with the code \Say value shows a text without
  // any outside data. The dimension is closed at the end because the helpers open it again for
  // writing by its object id.
  DimensionOverride() {
    host.fieldEvaluators.byName[L"Say"] = [](std::wstring_view request, const KxDbField&) {
      return std::wstring(request);
    };
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    dimension_->setXLine2Point({100, 0, 0});
    dimension_->setDimLinePoint({50, 20, 0});
    space->appendKxDbEntity(dimension_);
    dimension_->close();
  }

  // Joins the pieces and adds one new field for each piece that is the field marker. The marker
  // names index 0, so a text can hold one such piece at most.
  void give(const std::vector<Piece>& pieces) {
    TakenContents text;
    std::wstring contents;
    for (const Piece& piece : pieces) {
      contents += piece.text;
      if (std::wstring_view(piece.text) != kField) continue;
      text.fields.append(new KxDbField);
      text.fields.last()->setFieldCode(L"\\Say value");
    }
    text.contents = contents;
    const KxDbObjectPointer<KxDbDimension> opened(dimension_->objectId(), KxDb::kForWrite);
    setDimensionContents(*opened, text);
  }

  // The dimension stays open for writing during the whole edit, and its contents are read before
  // it closes. Without steps the edit ends at once, which shows whether opening and finishing
  // alone leave the contents as they were.
  std::wstring after(const std::vector<EditStep>& steps) {
    const KxDbObjectPointer<KxDbDimension> opened(dimension_->objectId(), KxDb::kForWrite);
    during(steps, [&] { return editor.editDimensionText(opened.get(), false); });
    return std::wstring(dimensionContents(*opened).view());
  }

  static constexpr std::wstring_view kField = L"%<\\_FldIdx 0>%";

  // Members are initialised before the constructor's body, which already sets the points of this
  // dimension.
  FreelyMeasured* const dimension_ = new FreelyMeasured;  // of the drawing
};

TEST_F(DimensionOverride, ReadsTheSameWhateverWasMeasured) {
  constexpr Piece kLine{L"\\X", 1};
  constexpr Piece kPieces[] = {
      {L"a", 1}, {L"2", 1},     {L"5% ", 3},     {L"\\\\", 1},
      {L" ", 1}, {L"\\P", 1},   {L"%%c", 1},     {L"{\\H0.7x;\\S1/2;}", 1, true},
      {L"<", 1}, {L"\\\\P", 2}, {L"\\{X\\}", 3},
  };
  // Below the line the value is text as well; without a value the user sees the two signs.
  constexpr Piece kMeasured[] = {
      {L"2", 1},
      {L"12.5", 1},
      {L"100\\X[25.4]", 8},
      {L"{\\H0.7x;\\S1/2;}", 1},
      {L"3{\\H0.7x;\\S1/2;}\\X[{\\H0.7x;\\S3#4;}]", 5},
      {L"{\\fArial|b0|i0|c0|p0;12}{\\fArial|b1|i0|c0|p0;5}", 1},
      {L"", 2},
  };
  RandomNumbers numbers;
  const auto random = [&](std::size_t end) { return (numbers() >> 8) % end; };
  for (int round = 0; round < 150; ++round) {
    // With 150 rounds and 7 measured values each value has its turn at least 21 times.
    const Piece& measured = kMeasured[round % std::size(kMeasured)];
    dimension_->measured = measured.text;
    std::vector<Piece> pieces{{L"x", 1}};
    // The loop below runs to 7. The value lies at 0 to 5 and so is there in each round, while a
    // line or a field drawn as 8 or 9 is left out.
    const std::size_t value = random(6), line = 4 + random(6), field = random(10);
    for (std::size_t i = 0; i < 8; ++i) {
      // A value is one step for the caret up to its own \X, and what follows is counted by
      // characters: 100\X[25.4] makes 1 + 1 + 6 = 8.
      if (i == value) pieces.push_back({L"<>", measured.characters, true});
      // A measured text that brings its own \X gets no second line from the pieces.
      if (i == line && dimension_->measured.find(L"\\X") < 0) pieces.push_back(kLine);
      if (i == field) pieces.push_back({kField.data(), 1});
      pieces.push_back(kPieces[random(std::size(kPieces))]);
    }
    pieces.push_back({L"y", 1});
    std::wstring whole;
    for (const Piece& piece : pieces) whole += piece.text;
    SCOPED_TRACE(text::toUtf8(whole + L" with " + dimension_->measured.kszPtr()));
    give(pieces);
    ASSERT_EQ(after({}), whole);

    // Z must not stand beside a piece with its own look, since it would take on that look and the
    // plain Z expected below would be wrong. Stepping back ends at 0 at the latest, before the x:
    // with x, <>, a and place 2 both 2 and 1 touch the value, so Z goes to 0.
    std::size_t place = random(pieces.size());
    while (place > 0 && (pieces[place - 1].hasOwnLook || pieces[place].hasOwnLook)) --place;
    std::vector<EditStep> steps{L"!key ctrl+home"};
    std::wstring typed;
    for (std::size_t i = 0; i < pieces.size(); ++i) {
      if (i == place) typed += L"Z";
      typed += pieces[i].text;
      // The caret starts at the very beginning and takes one step for each character of the pieces
      // before the place. For a place behind x and \\P, which is a backslash and a P, that makes 1
      // + 2 = 3 steps.
      for (int c = 0; i < place && c < pieces[i].characters; ++c) steps.push_back(L"!key right");
    }
    steps.push_back(L"!type Z");
    // The sign for the value has the font of its digits.
    KxString written = after(steps);
    replaceFirst(written, L"{\\fArial|b0|i0|c0|p0;<>}", L"<>");
    ASSERT_EQ(std::wstring(written.view()), typed);
  }
}

TEST_F(DimensionOverride, KeepsItsValueAndItsLineWhateverIsDoneToThem) {
  dimension_->measured = L"12.5";
  const EditStep raise = [](InplaceSession& s) { toggleSuperscript(s); };
  // Marks what stands above the line and drops it behind the last character below, so a\Xb turns
  // into \Xba: the line stays although nothing is left above it.
  const EditStep dropBelow = [](InplaceSession& s) {
    const TextEditorLocation below(*s.model, 1);
    s.model->setSelectionRange(s.model->startLocation(), below.previous(LineEnds::Skip));
    EXPECT_TRUE(s.mouse.dropSelection(s.model->lastParagraphEnd(), false));
  };
  // The character counts of these pieces are not read, because the steps are written out. A typed
  // \X becomes the line when there is none yet. Where one exists, the earlier of the two is the
  // code and the later one escaped text: \Xc typed behind <>\Xb gives <>\Xb\\Xc.
  const struct {
    std::vector<Piece> before;
    std::vector<EditStep> steps;
    const wchar_t* after;
  } cases[] = {
      {{{L"<>", 4}, {L" mm", 3}}, {L"!key ctrl+a", raise}, L"{\\H0.7x;\\S<> mm^;}"},
      {{{L"a", 1}, {L"\\X", 1}, {L"b", 1}}, {dropBelow}, L"\\Xba"},
      {{{L"<>", 4}}, {L"!key end", L"!type \\X[25]"}, L"<>\\X[25]"},
      {{{L"<>", 4}, {L"\\X", 1}, {L"b", 1}}, {L"!key ctrl+end", L"!type \\Xc"}, L"<>\\Xb\\\\Xc"},
      {{{L"<>", 4}, {L"\\X", 1}, {L"b", 1}}, {L"!key home", L"!type a\\X"}, L"a\\X<>\\\\Xb"},
      {{{L"b", 1}, {L"\\X", 1}, {L"a ", 2}, {L"<>", 4}},
       {L"!key right", L"!key shift+right", L"!key ctrl+c", L"!key ctrl+home", L"!key ctrl+v", L"!type x"},
       L"\\Xxb\\Xa <>"},
      {{{L"<>", 4}, {L" 1/2", 4}},
       {L"!key end", L"!key shift+left", L"!key shift+left", L"!key shift+left",
        [](InplaceSession& s) { toggleStack(s); }},
       L"<> {\\H0.7x;\\S1/2;}"},
      {{{L"\\\\", 1}, {L"<>", 4}, {L"#2", 2}},
       {L"!key ctrl+a", [](InplaceSession& s) { toggleStack(s); }},
       L"{\\H0.7x;\\S\\\\<>#2;}"},
  };
  for (const auto& c : cases) {
    give(c.before);
    KxString written = after(c.steps);
    replaceFirst(written, L"{\\fArial|b0|i0|c0|p0;<>}", L"<>");
    EXPECT_EQ(std::wstring(written.view()), c.after);
  }
}

TEST_F(DimensionOverride, KeepsTheWidthThatItsTextGets) {
  give({{L"a long text", 11}});
  // The width is set on the text inside the session and has to reach the dimension when the edit
  // ends. The second edit then shows the way back, from the dimension into the session.
  after({L"!key end", L"!type x", [](InplaceSession& s) { s.model->mtext()->setWidth(30); }});
  EXPECT_EQ(dimension_->textWidth(), 30);
  after({[](InplaceSession& s) { EXPECT_EQ(s.model->mtext()->width(), 30); }});
}

}  // namespace
