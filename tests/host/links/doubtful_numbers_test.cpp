/*
 * Checks how numbers such as 1.250, which count as 1.25 or 1250 depending on who reads them, get
 * from a list file into tables and back. The fixed cases set a language, link a table to a saved
 * list, change the file or the table, update, and look at cells, file and transcript. The random
 * test does this in long mixed runs and holds the table against a model of its own. What was told
 * or asked is found by searching the transcript, so it has to be cleared before the command that
 * is looked at.
 */
#include <cmath>

#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/value_format.h"
#include "kxdb/table.h"
#include "platform/machine/transcript.h"
#include "platform/machine/user_settings.h"
#include "platform/user/user.h"
#include "tests/host/links/list_test.h"
#include "tests/support/random_numbers.h"

namespace {

// 1.250 may be 1250 or 1.25. What it is in a list, it stays there.
class DoubtfulNumbers : public ListTest {
 protected:
  void sitIn(const char* language) { host.machine.settings.language = language; }
  // Rows and columns of the list, which begins in the table's first cell.
  void link(const char* list, int rows, int columns) {
    // The file has to be there before the link is typed, and the old tables are erased so that
    // "last" and newest mean the table made here.
    save(list);
    type({L"erase all", L""});
    // One letter names the last column, so columns must be 1 to 26: 2 rows and 3 columns give
    // A1:C2. Counting links_ up gives each link of a test a new name.
    const std::wstring size = text::format(L"table 0,0 %d %d", rows, columns),
                       cells = text::format(L"A1:%c%d", static_cast<wchar_t>(L'A' + columns - 1), rows),
                       name = text::format(L"List %d", ++links_);
    type({size.c_str(), L"table link last", cells.c_str(), name.c_str(), L"C:\\p.csv"});
  }
  // -1 stands for a cell that shows no number. No case expects a negative one, so it can't pass
  // for a right answer.
  static double numberAt(int row, int column) {
    return shownNumber(newest<KxDbTable>()->value(row, column)).value_or(-1);
  }
  bool isTold(std::wstring_view told) const { return shown().find(told) != std::wstring::npos; }
  // Answers whether something was asked.
  bool update(bool isWanted) {
    // Without this, a question or note from an earlier command would be taken for one of this
    // update.
    host.machine.transcript.clear();
    // The click is typed before it is known whether a question comes, so the same call serves
    // cases that expect one and cases that don't.
    type({L"datalinkupdate _u last", isWanted ? L"!click yes" : L"!click no"});
    forgiveWrongAnswers();
    return isTold(L"Do you want");
  }
  // The number in the newest link's name, with which a second table can be linked to the same
  // list.
  int links() const { return links_; }

 private:
  int links_ = 0;
};

TEST_F(DoubtfulNumbers, TellHowTheyWereReadFirst) {
  // Behind a semicolon 1,250 is expected to be 1.25 even in English, and in quotes between commas
  // 1250 even in German. In the sixth case 2,50 can only have decimals, so the point in 1.250
  // stands between thousands. The last case has both signs, and each gets its own sentence.
  const struct {
    const char *language, *list;
    int row, column;
    double number;
    const wchar_t* told;
  } cases[] = {
      {"en-GB", "Sill;1,250\n", 0, 1, 1.25, L"The comma stands before decimals in B1."},
      {"de-DE", "Sill,\"1,250\"\n", 0, 1, 1250, L"The comma stands between thousands in B1."},
      {"en-GB", "Preis\n1,250\n", 1, 0, 1250, L"The comma stands between thousands in A2."},
      {"de-DE", "1.1;Traeger;1.250\n", 0, 2, 1250, L"The point stands between thousands in C1."},
      {"de-DE", "1.100;Traeger;1.250\n1.2;Rohr;3\n", 0, 2, 1.25,
       L"The point stands before decimals in A1, C1."},
      {"en-GB", "1.1;Traeger;1.250\n1.2;Rohr;2,50\n", 0, 2, 1250,
       L"The point stands between thousands in C1."},
      {"zh-CN", "Sill\t1,250\nNut\t1.250\n", 1, 1, 1.25,
       L"The comma stands between thousands in B1. The point stands before decimals in B2."},
  };
  for (const auto& [language, list, row, column, number, told] : cases) {
    SCOPED_TRACE(list);
    sitIn(language);
    // Linking already reads the list and tells how, so the transcript must be empty before it and
    // no update is needed to see the sentence.
    host.machine.transcript.clear();
    host.machine.user.hasFailed = false;
    link(list, 2, 3);
    EXPECT_EQ(numberAt(row, column), number);
    EXPECT_TRUE(isTold(told)) << text::toUtf8(shown());
    EXPECT_FALSE(host.machine.user.hasFailed);
    // The file is the same as when it was linked, so nothing new is to be told.
    update(true);
    EXPECT_FALSE(isTold(L" stands ")) << "once is enough: " << text::toUtf8(shown());
  }
}

// Once read as 1250, 1.250 keeps that reading when a row with 2.50 comes, though the point stands
// before decimals there. The reading also holds for a later value in the same cell: 1.300 counts
// as 1300, in a German session and in an English one.
TEST_F(DoubtfulNumbers, StayAsTheyWereWhateverPointsCome) {
  sitIn("de-DE");
  link("Pos;Teil;Preis\n1;Traeger;1.250\n", 4, 3);
  for (const char* session : {"de-DE", "en-GB"}) {
    sitIn(session);
    save("Pos;Teil;Preis\n1;Traeger;1.250\n1.1;Rohr;2.50\n");
    EXPECT_FALSE(update(false));
    EXPECT_EQ(numberAt(1, 2), 1250);
    EXPECT_EQ(numberAt(2, 2), 2.5);
    save("Pos;Teil;Preis\n1;Traeger;1.300\n1.1;Rohr;2.50\n");
    EXPECT_FALSE(update(false));
    EXPECT_EQ(numberAt(1, 2), 1300);
  }
  save("Pos;Teil;Preis\n1;Traeger;1.250\n1.1;Rohr;2.50\n");
  update(false);
  sitIn("de-DE");
  // C3 held 2.50 with a point before decimals. What a German types there as 1.300 is 1300 all the
  // same, and stands in the file as typed.
  type({L"table write last C3 1.300", L"datalinkupdate _w last"});
  EXPECT_EQ(saved(), "Pos;Teil;Preis\n1;Traeger;1.250\n1.1;Rohr;1.300\n");
  EXPECT_EQ(numberAt(2, 2), 1300);
}

// The number that was there, and the one that tells what it would be now.
TEST_F(DoubtfulNumbers, ChangeOnlyForWhoWantsThat) {
  // The added row has a number that can be read in one way only and goes against the first
  // reading: 3,20 can't have thousands, so 1.250 beside it would become 1250. The question writes
  // its result as the session's language does, so the German one says 1,25.
  const struct {
    const char *language, *list, *added;
    double before, after;
    const wchar_t* asked;
  } cases[] = {{"en-GB", "Sill,1.250\n", "Nut,\"3,20\"\n", 1.25, 1250,
                L"Since 3,20 stands in B2, 1.250 in B1 would count as 1250."},
               {"de-DE", "Sill;1.250\n", "Nut;1,250.50\n", 1250, 1.25,
                L"Since 1,250.50 stands in B2, 1.250 in B1 would count as 1,25."}};
  for (const auto& [language, list, added, before, after, asked] : cases) {
    SCOPED_TRACE(list);
    sitIn(language);
    link(list, 3, 2);
    const std::string changed = list + std::string(added);
    save(changed);
    // No keeps the old number, and the question stays open: the update with Yes further down is
    // asked again.
    EXPECT_TRUE(update(false));
    EXPECT_TRUE(isTold(asked)) << text::toUtf8(shown());
    EXPECT_EQ(numberAt(0, 1), before);
    // Gives the table something to write, so the write meets the open question. It has to fail and
    // leave the file as the others saved it.
    type({L"table write last A1 Post"});
    host.machine.user.hasFailed = false;
    type({L"datalinkupdate _w last"});
    EXPECT_TRUE(std::exchange(host.machine.user.hasFailed, false)) << "nobody can be asked then";
    EXPECT_EQ(saved(), changed);
    EXPECT_TRUE(update(true));
    EXPECT_EQ(numberAt(0, 1), after);
    EXPECT_FALSE(update(false)) << "once is enough";
    // Where no such number is left, there is nothing to ask.
    link(list, 3, 2);
    save("Sill;1\n" + std::string(added));
    EXPECT_FALSE(update(false));
  }
}

// Another program has written all numbers in its own way.
TEST_F(DoubtfulNumbers, StayWhatTheyAreInAListThatIsSavedWithAnotherSeparator) {
  // Each pair is the same list, saved by a program with another separator and signs of its own:
  // 3,20 and 1.250 become 3.20 and 1,250. The values are equal, so no question may come; only the
  // new use of the sign is told.
  const struct {
    const char *language, *list, *after;
    const wchar_t* told;
  } cases[] = {
      {"de-DE", "Bolzen;3,20\nTraeger;1.250\n", "Bolzen,3.20\nTraeger,\"1,250\"\n",
       L"The comma stands between thousands in B2."},
      {"en-GB", "Bolzen;3,20\nTraeger;1.250\n", "Bolzen\t3.20\nTraeger\t1,250\n",
       L"The comma stands between thousands in B2."},
      {"en-GB", "Bolt,3.20\nSill,1250\n", "Bolt;3,2\nSill;1.250\n",
       L"The point stands between thousands in B2."},
      {"en-GB", "Nut,4\nSill,\"1,250\"\n", "Nut;4\nSill;1.250\n",
       L"The point stands between thousands in B2."},
      {"en-GB", "Nut,4\nSill,1.250\n", "Nut;4\nSill;1,250\n", L"The comma stands before decimals in B2."},
      {"de-DE", "Nut;4\nSill;1,250\n", "Nut,4\nSill,1.250\n", L"The point stands before decimals in B2."},
      {"de-DE", "Nut;4\nSill;1.250\n", "Nut\t4\nSill\t1.250\n", L"The point stands between thousands in B2."},
  };
  for (const auto& [language, list, after, told] : cases) {
    SCOPED_TRACE(list + std::string(after));
    sitIn(language);
    link(list, 4, 2);
    // One sum watches both numbers: 3.2 and 1250 give 1253.2, while 1.250 read the other way would
    // give 4.45.
    type({L"table write last A4 =Sum(A1:B3)"});
    const double sum = numberAt(3, 0);
    save(after);
    EXPECT_FALSE(update(false)) << text::toUtf8(shown());
    EXPECT_TRUE(isTold(told)) << text::toUtf8(shown());
    EXPECT_EQ(numberAt(3, 0), sum);
    EXPECT_FALSE(update(false));
    EXPECT_FALSE(isTold(L" stands ")) << "once is enough: " << text::toUtf8(shown());
    Journal& journal = host.documents.current()->database->state().journal;
    // Goes back behind the update. The sum has to be the same there too, as both ways of writing
    // mean the same numbers.
    journal.undo();
    EXPECT_EQ(numberAt(3, 0), sum);
    // The way back to the old separator is a change of notation as well, and must not ask either.
    save(list);
    EXPECT_FALSE(update(false)) << text::toUtf8(shown());
    EXPECT_EQ(numberAt(3, 0), sum);
  }
}

// Only the separator may be another one, and the program that has put it there knows nothing of numbers.
TEST_F(DoubtfulNumbers, AreAskedForWhereOnlyTheSeparatorIsAnother) {
  sitIn("de-DE");
  // 1.250 keeps its point while the semicolon turns into a comma, so the cell has 1250 and would
  // now get 1.25. The second case also sorts the rows: the question names B2, where the number
  // stands now, while before and now speak of the first row, 1250 and then 2. 6 and 6000 have no
  // sign, so there is no doubt about them.
  const struct {
    const char *list, *after;
    const wchar_t* asked;  // none where all is clear
    double before, now;    // in the first row
  } cases[] = {
      {"Sill;1.250\nNut;2\n", "Sill,1.250\nNut,2\n", L"1.250 in B1 would count as 1,25, not as 1250.", 1250,
       1.25},
      {"Sill;1.250\nNut;2\n", "Nut,2\nSill,1.250\n", L"1.250 in B2 would count as 1,25, not as 1250.", 1250,
       2},
      {"Beam;6000\nBolt;6\n", "Bolt,6\nBeam,6000\n", nullptr, 6000, 6},
      {"Beam;6\nBolt;2,5\n", "Beam,6000\nBolt,2.5\n", nullptr, 6, 6000},
  };
  for (const auto& [list, after, asked, before, now] : cases) {
    SCOPED_TRACE(list + std::string(after));
    link(list, 3, 2);
    save(after);
    if (asked) {
      EXPECT_TRUE(update(false));
      EXPECT_TRUE(isTold(L"The list has another separator now: " + std::wstring(asked)))
          << text::toUtf8(shown());
      EXPECT_EQ(numberAt(0, 1), before);
    }
    EXPECT_EQ(update(true), asked != nullptr) << text::toUtf8(shown());
    EXPECT_EQ(numberAt(0, 1), now);
    EXPECT_FALSE(update(true));
  }
}

// What was changed in the tables stays so, is nothing that others have changed too, and gets into the file as
// that is now.
TEST_F(DoubtfulNumbers, StayInTheTablesOfAListThatIsSavedWithAnotherSeparator) {
  sitIn("de-DE");
  // The second turn leaves the update out, so the write itself has to take in the file with its
  // new separator first.
  for (const bool isRead : {true, false}) {
    link("4,5;1.250\n5,5;3,20\n6,5;7\n", 4, 2);
    // The first write puts 1300 and 2600 into B2 and B3 of the file. After it, 2,75 in the first
    // table and 4,25 in the second stay unwritten. The second table uses the same link by its
    // name, without a path.
    type({L"table write last B2 1.300", L"table write last B3 =B2*2", L"datalinkupdate _w last",
          L"table write last B1 2,75", L"table 0,100 3 2",
          text::format(L"table link last A1:B3 List %d", links()).c_str(), L"table write last A1 4,25"});
    save("4.5,\"1,250\"\n5.5,1300\n6.5,\"2,600\"\n");
    if (isRead) {
      EXPECT_FALSE(update(false)) << text::toUtf8(shown());
    }
    EXPECT_EQ(numberAt(0, 0), 4.25);
    type({L"datalinkupdate _w last"});
    // The unwritten numbers of both tables meet in the file, and now with points before decimals,
    // as the others write them.
    EXPECT_EQ(saved(), "4.25,2.75\n5.5,1300\n6.5,2600\n");
    EXPECT_EQ(numberAt(0, 1), 2.75);
    EXPECT_EQ(numberAt(2, 1), 2600);
    // Erasing the second table makes the first one the last again. Its B3 must still have =B2*2
    // and not just 2600: 1.5 gives 3.
    type({L"erase last", L"", L"table write last B2 1,5"});
    EXPECT_EQ(numberAt(2, 1), 3) << "the formula is there";
  }
}

// Whatever its user has written himself.
TEST_F(DoubtfulNumbers, StayWhatTheyAreWhenTheTableIsWritten) {
  sitIn("en-GB");
  link("Sill,1.250\nNut,2\n", 2, 2);
  // The same 3,20 makes an update ask when others add it, as in ChangeOnlyForWhoWantsThat. Typed
  // by the user, it must not raise doubts about the 1.250 above it. It gets quotes in the file
  // because its comma is also the separator.
  type({L"table write last B2 3,20", L"datalinkupdate _w last"});
  EXPECT_EQ(saved(), "Sill,1.250\nNut,\"3,20\"\n");
  EXPECT_FALSE(update(false)) << "a text there";
  EXPECT_EQ(numberAt(0, 1), 1.25);
  // The first one of a list is what its writer meant, also to others, who take a comma beside semicolons for
  // that before decimals.
  link("Sill;Preis\nNut;2\n", 2, 2);
  type({L"table write last B2 $1,250", L"datalinkupdate _w last"});
  EXPECT_EQ(saved(), "Sill;Preis\nNut;$1250\n");
  EXPECT_EQ(numberAt(1, 1), 1250);
  sitIn("de-DE");
  EXPECT_FALSE(update(false));
  EXPECT_EQ(numberAt(1, 1), 1250);
}

TEST_F(DoubtfulNumbers, AreToldWhereTheyAreTypedBesideOthers) {
  // The typed text is read as the session's language has it, and the written one follows the file.
  // A German's 1.126 is 1126, which a file with points before decimals gets as 1,126; an English
  // 1,126 goes into a semicolon list as 1.126. Where session and file agree, or 1,5 leaves no
  // doubt, nothing is told.
  const struct {
    const char *language, *list;
    const wchar_t *typed, *told;
    const char* written;
  } cases[] = {
      {"de-DE", "Post,1.125\n", L"1.126", L"The point stands between thousands in B1.", "Post,\"1,126\"\n"},
      {"en-GB", "Post;1,5\n", L"1,126", L"The comma stands between thousands in B1.", "Post;1.126\n"},
      {"de-DE", "Post,\n", L"1.126", L"The point stands between thousands in B1.", "Post,\"1,126\"\n"},
      {"en-GB", "Post,1.125\n", L"1.126", nullptr, "Post,1.126\n"},
      {"de-DE", "Post,1.125\n", L"1,5", nullptr, "Post,1.5\n"},
  };
  for (const auto& [language, list, typed, told, written] : cases) {
    SCOPED_TRACE(list + text::toUtf8(typed));
    sitIn("en-GB");
    link(list, 1, 2);
    sitIn(language);
    host.machine.transcript.clear();
    type({L"table write last B1", typed});
    // Without a sentence to expect, the search for " stands " makes sure that no notation is told
    // at all.
    EXPECT_EQ(isTold(told ? told : L" stands "), told != nullptr) << text::toUtf8(shown());
    EXPECT_FALSE(host.machine.user.hasFailed);
    type({L"datalinkupdate _w last"});
    EXPECT_EQ(saved(), written);
  }
  // Without a list, too.
  type({L"table 0,0 1 1", L"table write last A1 1.125"});
  sitIn("en-GB");
  host.machine.transcript.clear();
  type({L"table write last A1 1.126"});
  EXPECT_TRUE(isTold(L"The point stands before decimals in A1."));
}

// Offices of three countries keep a list, each with its own programs. A plain model knows what each number
// was when somebody last wrote or read it.
class RandomNotations : public DoubtfulNumbers {
 protected:
  struct Notation {
    const char* language;
    char separator;
    bool hasCommas;  // before decimals
    const wchar_t* currency;
  };
  // The order matters: othersSaveAnew draws from the first two only, which leaves the tabs out.
  static constexpr Notation kNotations[] = {
      {"de-DE", ';', true, L""}, {"en-GB", ',', false, L"\u00A3"}, {"zh-CN", '\t', false, L"\u00A5"}};
  static constexpr int kRows = 3;

  // One price as the model knows it. Where inFile and known differ, others have changed the file
  // and the table hasn't read it yet; where isOwn is set, the table has a typed number that the
  // file hasn't.
  struct Price {
    std::wstring inFile, known;  // now, and when the table last had it
    double counts = 0;           // in the table
    bool isOwn = false;          // not written yet
  };
  using Prices = std::vector<Price>;

  int below(int count) { return static_cast<int>(engine_() % static_cast<unsigned>(count)); }
  const Notation& anyNotation() { return kNotations[below(3)]; }

  // In thousandths, most of them in doubt.
  int anyNumber() {
    // Three times in four the last digit stays; otherwise it is cut, so 1234 becomes 1230, written
    // 1.23. Numbers run from 1000 to 5000999, that is 5000.999, so the whole part is never 0.
    const int step = below(4) ? 1 : 10;
    return (1000 + below(below(8) ? 99'000 : 5'000'000)) / step * step;
  }
  std::wstring written(int number, const Notation& notation) {
    std::wstring whole = std::to_wstring(number / 1000), decimals = text::format(L"%03d", number % 1000);
    while (decimals.ends_with(L'0')) decimals.pop_back();
    // Two times in three a sign goes in before the last three digits, so 1250 becomes 1.250 or
    // 1,250. Wholes of up to three digits need none, and from seven on one wouldn't do.
    if (whole.size() > 3 && whole.size() < 7 && below(3))
      whole.insert(whole.size() - 3, 1, notation.hasCommas ? L'.' : L',');
    return whole + (decimals.empty() ? L"" : (notation.hasCommas ? L"," : L".") + decimals);
  }
  static bool isInDoubt(const std::wstring& text) {
    // In doubt means one to three digits, the first not 0, then one sign and exactly three digits
    // up to the end. 1,250 has its sign at 1 and a size of 5, so it is; 12.5, 0.125, 1,250.5 and
    // 1250.125 aren't. A currency sign in front doesn't matter.
    const std::size_t sign = text.find_first_of(L".,"), first = text.find_first_of(L"0123456789");
    return sign != text.npos && text.size() == sign + 4 && sign - first < 4 && text[first] != L'0' &&
           text.find_first_of(L".,", sign + 1) == text.npos;
  }

  void saveList() {
    // The bars hold the place of the separator until the end, so no field may have one. Positions
    // like 1.1 put points into the list that say nothing about the prices.
    std::wstring list = L"Pos|Part|Price\n";
    for (int i = 0; i < kRows; ++i) {
      const std::wstring& price = prices_[static_cast<std::size_t>(i)].inFile;
      const bool isQuoted = price.find(static_cast<wchar_t>(separator_)) != price.npos;
      list += text::format(isQuoted ? L"1.%d|Part %d|\"%s\"\n" : L"1.%d|Part %d|%s\n", i + 1, i + 1, price);
    }
    std::replace(list.begin(), list.end(), L'|', static_cast<wchar_t>(separator_));
    save(text::toUtf8(list));
  }
  std::vector<std::wstring> pricesInFile() {
    std::wistringstream lines(text::fromUtf8(saved()));
    std::vector<std::wstring> prices;
    for (std::wstring line; std::getline(lines, line);) {
      // Cuts off position and part, each up to its separator. What is left is the price, even if
      // it has commas of its own in a comma list.
      for (int i = 0; i < 2; ++i) line.erase(0, line.find(static_cast<wchar_t>(separator_)) + 1);
      std::erase(line, L'"');
      prices.push_back(line);
    }
    prices.erase(prices.begin());
    return prices;
  }
  static double countAt(std::size_t row) { return numberAt(static_cast<int>(row) + 1, 2); }
  void compare() const {
    for (std::size_t i = 0; i < kRows; ++i)
      EXPECT_NEAR(countAt(i), prices_[i].counts, 1e-6)
          << "row " << i << ": " << text::toUtf8(prices_[i].inFile);
  }

  // Only a number that others have changed may be another one now, unless the user wants more.
  void readTable(bool isAnyWanted) {
    for (std::size_t i = 0; i < kRows; ++i) {
      Price& price = prices_[i];
      // The model doesn't foretell how a number written by others is read: it takes over what the
      // table shows. The check lies in the other rows, which keep their old counts and have to
      // match in compare.
      if (!price.isOwn && (isAnyWanted || price.inFile != price.known)) price.counts = countAt(i);
      price.known = price.inFile;
    }
    compare();
  }

  void othersWrite() {
    Price& price = prices_[static_cast<std::size_t>(below(kRows))];
    // A row with an unwritten number of the user is left alone, so no cell is changed on both
    // sides.
    if (price.isOwn) return;
    const Notation& notation = below(2) ? *ofList_ : anyNotation();
    price.inFile = notation.currency + written(anyNumber(), notation);
    log_ += L"others write " + price.inFile + L"\n";
    saveList();
  }
  // With a program that writes all numbers in its own way. Tabs don't tell which.
  void othersSaveAnew() {
    const Notation& notation = kNotations[below(2)];
    const auto isOpen = [](const Price& price) { return price.isOwn || price.inFile != price.known; };
    // The list is written anew from counts, which is right only if the table has read the whole
    // file and has nothing unwritten.
    if (notation.separator == separator_ || std::any_of(prices_.begin(), prices_.end(), isOpen)) return;
    ofList_ = &notation;
    separator_ = notation.separator;
    // lround gets the thousandths back, since a number like 1.126 times 1000 may miss 1126 by a
    // trace. known is set at once because the update below has to leave each count as it is.
    for (Price& price : prices_)
      price.inFile = price.known = written(static_cast<int>(std::lround(price.counts * 1000)), notation);
    saveList();
    log_ += text::fromUtf8(saved());
    sitIn(anyNotation().language);
    EXPECT_FALSE(update(false)) << text::toUtf8(shown());
    compare();
  }
  void userTypes() {
    const int row = below(kRows);
    Price& price = prices_[static_cast<std::size_t>(row)];
    if (price.inFile != price.known) return;
    const Notation& notation = anyNotation();
    const int number = anyNumber();
    const std::wstring typed = written(number, notation);
    log_ += text::format(L"%S types %s into C%d\n", notation.language, typed, row + 2);
    sitIn(notation.language);
    type({text::format(L"table write last C%d", row + 2).c_str(), typed.c_str()});
    price.counts = number / 1000.0;
    price.isOwn = true;
    compare();
  }
  void userUpdates() {
    const bool isWanted = below(2);
    sitIn(anyNotation().language);
    const bool isAsked = update(isWanted);
    log_ += text::format(L"update in %S%s\n", host.machine.settings.language.c_str(),
                         !isAsked   ? L""
                         : isWanted ? L": yes"
                                    : L": no");
    // A question is allowed only if some price is the same as when it was last read and yet in
    // doubt. The opposite isn't demanded.
    const bool isAnyInDoubt = std::any_of(prices_.begin(), prices_.end(), [](const Price& price) {
      return price.inFile == price.known && isInDoubt(price.inFile);
    });
    EXPECT_TRUE(!isAsked || isAnyInDoubt) << text::toUtf8(shown());
    // After No nothing has been read, so known stays as it was and the next update meets the same
    // changes.
    if (isAsked && !isWanted) return compare();
    const Prices before = prices_;
    readTable(isAsked);
    const auto isSame = [](const Price& a, const Price& b) { return a.counts == b.counts; };
    // If no count has changed, the last step in the journal may be another one than this update,
    // so undo isn't tried.
    if (std::equal(prices_.begin(), prices_.end(), before.begin(), isSame)) return;
    Journal& journal = host.documents.current()->database->state().journal;
    const Prices now = std::exchange(prices_, before);
    journal.undo();
    compare();
    prices_ = now;
    journal.redo();
    compare();
  }
  void userWrites() {
    sitIn(anyNotation().language);
    host.machine.transcript.clear();
    type({L"datalinkupdate _w last"});
    const std::vector<std::wstring> now = pricesInFile();
    const bool isRefused = isTold(L"Update the table first");
    log_ += isRefused ? L"write: refused\n" : L"write\n";
    // Prices that the user hasn't touched must stand in the file just as others wrote them, and a
    // refused write may change none.
    for (std::size_t i = 0; i < kRows; ++i)
      EXPECT_TRUE(now[i] == prices_[i].inFile || (prices_[i].isOwn && !isRefused)) << text::toUtf8(now[i]);
    if (isRefused) return compare();
    // The model takes the text as it was written, but keeps counts: inFile and known are equal
    // then, so readTable skips the price, and compare checks that the cell still counts what was
    // typed.
    for (std::size_t i = 0; i < kRows; ++i)
      if (std::exchange(prices_[i].isOwn, false)) prices_[i].inFile = prices_[i].known = now[i];
    readTable(false);
  }
  void reopen(int number) {
    const std::wstring name = text::format(L"C:\\notations%d.dwg", number);
    ASSERT_EQ(host.documents.current()->database->saveAs(name), Kstx::eOk);
    ASSERT_EQ(host.documents.closeDocument(host.documents.current()), Kstx::eOk);
    ASSERT_EQ(host.documents.openDocumentFile(name.c_str()), Kstx::eOk);
    log_ += L"opened again\n";
    // How each number was read has to outlast saving and opening the drawing.
    compare();
  }

  RandomNumbers engine_;
  const Notation* ofList_ = nullptr;
  char separator_ = 0;
  Prices prices_;
  std::wstring log_;
};

TEST_F(RandomNotations, ChangeNoNumberThatOthersLeaveAlone) {
  for (int round = 0; round < 10 && !HasFailure(); ++round) {
    ofList_ = &anyNotation();
    separator_ = ofList_->separator;
    prices_.assign(kRows, {});
    // known is still empty, so the first readTable takes all counts from the table.
    for (Price& price : prices_) price.inFile = written(anyNumber(), *ofList_);
    saveList();
    const std::string list = saved();
    log_ = text::fromUtf8(list);
    sitIn(anyNotation().language);
    link(list.c_str(), kRows + 1, 3);
    readTable(false);
    for (int step = 0; step < 20 && !HasFailure(); ++step) {
      // 0 to 3 let others write, 4 types, 5 to 7 update, 8 writes, 9 opens the drawing again and
      // 10 saves the list anew.
      const int kind = below(11);
      if (kind < 4)
        othersWrite();
      else if (kind == 10)
        othersSaveAnew();
      else if (kind < 5)
        userTypes();
      else if (kind < 8)
        userUpdates();
      else if (kind < 9)
        userWrites();
      else
        reopen(step);
    }
  }
  if (HasFailure()) ADD_FAILURE() << text::toUtf8(log_) << text::toUtf8(shown());
}

}  // namespace
