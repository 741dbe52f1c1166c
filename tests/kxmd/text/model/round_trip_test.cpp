#include <random>

#include "kxdb/text_style.h"
#include "tests/support/host_test.h"
#include "text/model/text_editor.h"

namespace {

// Contents that the text engine lays out into the model, which then writes them.
class RoundTrip : public DocumentTest {
 protected:
  RoundTrip() {
    {
      const KxDbObjectPointer<KxDbTextStyleTableRecord> style(drawing.database->textstyle(), KxDb::kForWrite);
      style->setTypeface(L"Arial");
      style->setPitch(2);
      style->setFamily(2);
    }
    editor.mtext()->setTextStyle(drawing.database->textstyle());
    editor.mtext()->setTextHeight(2.5);
  }

  std::wstring written(std::wstring_view contents) {
    editor.mtext()->setContents(contents);
    KxArray<KxDbField*> fields;
    return std::wstring(editor.writeContents(fields, false).view());
  }

  std::wstring plainText() const {
    KxString plain;
    editor.mtext()->text(plain);
    return std::wstring(plain.view());
  }

  TextEditor editor;
};

TEST_F(RoundTrip, GivesTheSameContents) {
  for (const wchar_t* contents :
       {L"ab\\P", L"a{\\Lb}\\Pc\\P", L"a{\\fArial|b1|i0|c0|p34;b}\\P",
        L"\\pxi-1,l2,qc,t4,D.8;a\\Pb\\P\\pq*,tz;c\\P", L"{\\H0.7x;\\S1/2;}\\P", L"{\\H0.7x;\\S1~.2;}\\P",
        L"\\A1;a\\P", L"a{\\fArial|b1|i0|c0|p34;b\\Lc}d\\P", L"{\\fArial|b1|i0|c0|p34;a\\Pb}\\P", L"\\P",
        L"a\\P\\P", L"a\\Nb\\P", L"a\\Xb\\P", L"C:\\\\P", L"\\{\\}\\~%%d%%%\t\\tx\\P",
        L"{\\C3;a\\C1;\\c255;b\\Ftxt,hztxt|c134;c\\Q15;\\T1.5;\\W0.8;\\H2x;d}\\P"})
    EXPECT_EQ(written(contents), contents);
}

// Whatever contents say, once written they stay as they are.
TEST_F(RoundTrip, SettlesAfterOneWriting) {
  const wchar_t* const pieces[] = {L"a",
                                   L"b c",
                                   L" ",
                                   L"墙面",
                                   L"\\P",
                                   L"\\P",
                                   L"\\N",
                                   L"\\X",
                                   L"\\~",
                                   L"\\t",
                                   L"\t",
                                   L"\\\\",
                                   L"\\{",
                                   L"\\}",
                                   L"{",
                                   L"}",
                                   L"{",
                                   L"}",
                                   L"%%d",
                                   L"%%%",
                                   L"%%065",
                                   L"\n",
                                   L"\\U+00E9",
                                   L"\\L",
                                   L"\\l",
                                   L"\\O",
                                   L"\\o",
                                   L"\\K",
                                   L"\\k",
                                   L"\\Q15;",
                                   L"\\Q350;",
                                   L"\\T1.5;",
                                   L"\\W0.75;",
                                   L"\\H3;",
                                   L"\\H0.5x;",
                                   L"\\H2x;",
                                   L"\\H1.3333x;",
                                   L"\\C1;",
                                   L"\\C256;",
                                   L"\\C30;\\c99;",
                                   L"\\fArial|b1|i0|c0|p34;",
                                   L"\\Ftxt|c0;",
                                   L"\\Ftxt,hztxt|c134;",
                                   L"\\S1/2;",
                                   L"\\S+1^-2;",
                                   L"\\S1#2;",
                                   L"\\S1~,25;",
                                   L"\\Sa\\/b/c\\;d;",
                                   L"{\\H0.7x;\\S1/2;}",
                                   L"\\pqc;",
                                   L"\\pi1,l2;",
                                   L"\\pxi-1.5,l1.5,t3;",
                                   L"\\pr1,b0.5,a0.25;",
                                   L"\\psm1.5;",
                                   L"\\pse1;",
                                   L"\\ps*,q*,tz;",
                                   L"\\pt2,c4,r6,D.8,D,10,D 12;",
                                   L"\\Unknown"};
  std::mt19937 random(7);
  editor.mtext()->setWidth(20);
  for (int round = 0; round < 10000; ++round) {
    std::wstring contents = random() % 4 == 0 ? L"\\A1;" : L"";
    for (std::size_t i = random() % 20; i > 0; --i) contents += pieces[random() % std::size(pieces)];
    const std::wstring once = written(contents);
    const std::wstring shown = plainText();
    ASSERT_EQ(written(once), once) << text::toUtf8(contents);
    ASSERT_EQ(plainText(), shown) << text::toUtf8(contents);
  }
}

}  // namespace
