/*
 * Gives a multiline text contents full of formatting codes and compares what reaches the recorder:
 * the split into fragments, lines and paragraphs, the look of characters, the format of paragraphs
 * and the plain text. setContents lays the text out before it returns, so the recorder can be read
 * right after it. The last test joins random pieces and checks only rules that hold for whatever
 * contents, among them that kxdbLeadingMTextPart counts as many fragments as the layout delivers.
 */
#include "kxdb/mtext_codes.h"
#include "tests/host/text/mtext_test.h"
#include "tests/support/random_numbers.h"

namespace {

TEST_F(MTextTest, TakesContentsApart) {
  const std::wstring longCode = L"\\H" + std::wstring(100000, L'1');
  // Expected values are in the form of shape(). A \P at the very end opens no further paragraph,
  // so ab\P gives one, while a \N at the end leaves an empty one behind it: a\Nb\N gives three. \X
  // ends a line but not its paragraph, hence the single bar in a\X|b||. Codes that are unfinished
  // or have no valid value, such as \Hello or \U+12, stay as text.
  const std::pair<const wchar_t*, const wchar_t*> cases[] = {
      {L"", L"||"},
      {L"ab", L"ab||"},
      {L"ab\\P", L"ab\\P||"},
      {L"\\P", L"\\P||"},
      {L"ab\\P\\P", L"ab\\P||\\P||"},
      {L"{\\Lab\\P}", L"ab\\P||"},
      {L"a\r\nb\rc\nd", L"a\\P||b\\P||c\\P||d||"},
      {L"a\\Nb\\N", L"a\\N||b\\N||||"},
      {L"a\\Xb", L"a\\X|b||"},
      {L"\\\\P\\{\\}", L"\\P{}||"},
      {L"a\\~b\\tc\td", L"a\\~b\tc\td||"},
      {L"%%d%%%%%065%%32%%1x%", L"%%d%%%%%065%%32%%1x%||"},
      {L"\\U+00e9\\U+005c\\U+0000\\U+12", L"é\\\\U+0000\\U+12||"},
      {L"\\S1/2;\\S1^;\\S1#2;\\S1~,25;", L"[1/2][1^][1#2][1~25]||"},
      {L"\\Sa\\/b\\;c\\\\/\\^;", L"[a/b;c\\/^]||"},
      {L"\\S12;", L"[12^]||"},
      {L"%<\\_FldIdx 0>%", L"%<\\_FldIdx 0>%||"},
      {L"\\Hello \\C1", L"\\Hello \\C1||"},
      {L"C:\\Users; \\", L"C:\\Users; \\||"},
      {L"}}a{{b", L"ab||"},
  };
  for (const auto& [contents, expected] : cases) {
    text.setContents(contents);
    EXPECT_EQ(shape(), expected) << text::toUtf8(contents);
  }
  // A height without its semicolon is no code, so all 100002 characters show as text; the 2 added
  // below are the closing bars.
  text.setContents(longCode);
  EXPECT_EQ(shape().size(), longCode.size() + 2);
  std::wstring openStacks;
  // None of these stacks is ever closed. If each searched the whole rest for its semicolon, the
  // time would grow with the square of their number.
  for (int i = 0; i < 50000; ++i) openStacks += L"\\S";
  text.setContents(openStacks);
  EXPECT_EQ(shape().size(), openStacks.size() + 2);
}

TEST_F(MTextTest, FollowsCharacterCodes) {
  using Look = RecordedAttributes;
  // Heights start from the fixture's 2: \H1.5x; makes 3 and \H2x; then 6, whereas zero, negative,
  // nan and huge heights are ignored and leave 2. The number after \c has red in its lowest byte,
  // so 255 comes out as 0xFF0000.
  const std::pair<const wchar_t*, bool (*)(const Look&)> cases[] = {
      {L"\\L", [](const Look& look) { return look.isUnderline(); }},
      {L"\\L\\l", [](const Look& look) { return !look.isUnderline(); }},
      {L"\\O", [](const Look& look) { return look.isOverline(); }},
      {L"\\K", [](const Look& look) { return look.isStrikethrough(); }},
      {L"\\Q15;", [](const Look& look) { return look.oblique() == 15; }},
      {L"\\T1.5;", [](const Look& look) { return look.tracking() == 1.5; }},
      {L"\\W.5;", [](const Look& look) { return look.widthFactor() == 0.5; }},
      {L"\\H3;", [](const Look& look) { return look.height() == 3; }},
      {L"\\H1.5x;\\H2x;", [](const Look& look) { return look.height() == 6; }},
      {L"\\H0;\\H-1;\\Hnan;\\H1e300;", [](const Look& look) { return look.height() == 2; }},
      {L"\\C1;",
       [](const Look& look) { return look.color() == KxCmEntityColor(KxCmEntityColor::kByACI, 1); }},
      {L"\\C256;", [](const Look& look) { return look.color().isByLayer(); }},
      {L"\\C1;\\c255;",
       [](const Look& look) { return look.color() == KxCmEntityColor(KxCmEntityColor::kByColor, 0xFF0000); }},
      {L"\\fArial|b1|i0|c134|p34;",
       [](const Look& look) {
         // The parts after the bars are bold, italic, charset, and pitch and family. A small \f
         // names a font that is no shx font.
         return look.font() == L"Arial" && !look.isShxFont() && look.isBold() && !look.isItalic() &&
                look.charset() == 134 && look.pitchAndFamily() == 34;
       }},
      {L"\\Fsimplex,hztxt|c134;",
       [](const Look& look) {
         // A capital \F names a shx font, and the name after the comma is its big font.
         return look.font() == L"simplex" && look.isShxFont() && look.bigFont() == L"hztxt" &&
                look.charset() == 134;
       }},
      {L"\\A2;", [](const Look& look) { return look.verticalAlignment() == 2; }},
      {L"{\\L{\\O}", [](const Look& look) { return look.isUnderline() && !look.isOverline(); }},
      {L"{\\L}", [](const Look& look) { return !look.isUnderline(); }},
  };
  for (const auto& [codes, holds] : cases) {
    // Codes alone deliver no fragment, so the a behind them is the only one and carries the look
    // they leave. After {\L} it is no longer underlined, since the brace gave the old look back.
    text.setContents(codes + std::wstring(L"a"));
    ASSERT_EQ(recorded.fragments().size(), 1);
    EXPECT_TRUE(holds(*recorded.fragments()[0]->attributes)) << text::toUtf8(codes);
  }
}

TEST_F(MTextTest, AStackKeepsTheHeightAroundIt) {
  text.setContents(L"{\\H0.7x;\\S1/2;}\\H3;\\S1/2;");
  const auto fragments = recorded.fragments();
  ASSERT_EQ(fragments.size(), 2);
  // The relative height in the braces goes to the stack: the fragment keeps 2 instead of 1.4, and
  // the stack is scaled by 0.7.
  EXPECT_DOUBLE_EQ(fragments[0]->stack->scale(), 0.7);
  EXPECT_EQ(fragments[0]->attributes->height(), 2);
  // An absolute height is no scale; it changes the look itself, and the stack stays at 1.
  EXPECT_EQ(fragments[1]->stack->scale(), 1);
  EXPECT_EQ(fragments[1]->attributes->height(), 3);
}

TEST_F(MTextTest, FollowsParagraphCodes) {
  // Lengths count in text heights, here 2: l2 gives 4, r3 gives 6 and b.5 gives 1. The first
  // indent is relative to the left one, so i-1 with l2 gives (2 - 1) * 2 = 2.
  text.setContents(L"\\pxi-1,l2,r3,b.5,a1,sm1.5,qc,t4,D.8,c3,D,9;a\\Pb\\P\\ps*,q*,tz;{c\\P\\pi0,l0;}d");
  const auto& paragraphs = recorded.paragraphs;
  ASSERT_EQ(paragraphs.size(), 4);
  // The second paragraph has no codes of its own and takes over the format of the first.
  for (const int i : {0, 1}) {
    const RecordedParagraph& paragraph = *paragraphs[static_cast<std::size_t>(i)];
    EXPECT_EQ(paragraph.firstIndent, 2);
    EXPECT_EQ(paragraph.leftIndent, 4);
    EXPECT_EQ(paragraph.rightIndent, 6);
    EXPECT_EQ(paragraph.spaceBefore, 1);
    EXPECT_EQ(paragraph.spaceAfter, 2);
    EXPECT_EQ(paragraph.lineSpacingStyle, 3);
    EXPECT_EQ(paragraph.lineSpacingFactor, 1.5);
    EXPECT_EQ(paragraph.alignment, 2);
    // The stops come sorted by position, not as written: c3 at 6, t4 at 8, D.8 at 16 and D,9 at
    // 18. The sign after D is the decimal character, a point for type 3 and a comma for type 4.
    EXPECT_EQ(paragraph.tabStops,
              (std::vector<std::pair<double, unsigned>>{{6, 1}, {8, 0}, {16, 3}, {18, 4}}));
  }
  EXPECT_EQ(paragraphs[2]->lineSpacingStyle, 0);
  EXPECT_EQ(paragraphs[2]->lineSpacingFactor, 1);
  EXPECT_EQ(paragraphs[2]->alignment, 0);
  EXPECT_TRUE(paragraphs[2]->tabStops.empty());
  // The stars and tz reset only spacing, alignment and tab stops; the indents carry on from
  // before.
  EXPECT_EQ(paragraphs[2]->firstIndent, 2);
  EXPECT_EQ(paragraphs[3]->leftIndent, 0) << "a brace closes no paragraph's format";
}

TEST_F(MTextTest, GivesItsPlainText) {
  // A \P becomes a line feed except at the very end, where it gives nothing; a stack is written
  // with its separator.
  const std::pair<const wchar_t*, const wchar_t*> cases[] = {
      {L"{\\La}b\\Pc%%d\\P", L"ab\nc°"}, {L"\\P", L""}, {L"\\S1/2;\\\\", L"1/2\\"}};
  for (const auto& [contents, expected] : cases) {
    KxString plain;
    text.setContents(contents);
    EXPECT_EQ(text.text(plain), Kstx::eOk);
    EXPECT_EQ(plain, expected);
  }
}

// Any text at all, made from pieces that codes are made of.
TEST_F(MTextTest, TakesWhateverItIsGiven) {
  const wchar_t* const pieces[] = {
      L"\\",         L"{",   L"}",   L";",        L"%",    L"%%",   L"%<\\_FldIdx 0>%",
      L"\\P",        L"\\N", L"\\X", L"\\S",      L"\\H",  L"\\px", L"\\A1;",
      L"/",          L"^",   L"~",   L"|b1",      L",",    L"t",    L"D",
      L"i-9999999,", L"0",   L"2x;", L"99999999", L" ",    L"\t",   L"word",
      L"墙",         L"\r",  L"\n",  L"\\U+",     L"005C", L"\\f",  L"\\C",
      L"qd,",        L"sm0;"};
  RandomNumbers random;
  // Gives 0 to below - 1, so below must not be 0.
  const auto next = [&](std::size_t below) { return random() % below; };
  for (int round = 0; round < 3000; ++round) {
    std::wstring contents;
    for (std::size_t i = next(60); i > 0; --i) contents += pieces[next(std::size(pieces))];
    text.setAttachment(1 + static_cast<int>(next(9)));
    text.setWidth(next(3) * 7);
    text.setColumnType(static_cast<KxDbMText::ColumnType>(next(3)));
    text.setColumnWidth(next(3) * 5);
    text.setHeight(next(3) * 4);
    text.setContents(contents);
    std::size_t inColumns = 0;
    // Lines are counted by column and by paragraph; the two sums differ if one was left out of the
    // columns or put into two.
    for (const auto& column : recorded.columns) inColumns += column->lines.size();
    ASSERT_TRUE(recorded.isOver && inColumns == recorded.lines().size()) << text::toUtf8(contents);
    for (const RecordedFragment* fragment : recorded.fragments())
      ASSERT_TRUE(std::isfinite(fragment->x()) && fragment->advance() >= 0) << text::toUtf8(contents);
    std::size_t read = 0;
    // Each part tells which source it covers, and cutting that off leads to the next. A part with
    // an empty source would keep this loop from ending.
    for (std::wstring_view rest = contents; !rest.empty();) {
      const KxDbMTextPart part = kxdbLeadingMTextPart(rest, 0);
      read += part.isFragment();
      rest.remove_prefix(part.source.size());
    }
    ASSERT_EQ(read, recorded.fragments().size()) << text::toUtf8(contents);
  }
}

}  // namespace
