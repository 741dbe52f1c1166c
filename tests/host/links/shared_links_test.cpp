/*
 * Links tables of a drawing to one comma-separated list and checks, after each round of commands,
 * both the bytes of the file and the texts of the cells. Changes come from three sides: `set()` or
 * a typed `table write` changes a table, `save()` plays somebody else who changes the file, and
 * `undo()` takes steps back. `datalinkupdate _u` then brings the file into the tables, and `_w`
 * the tables into the file. What was last exchanged decides whose change counts, so the order of
 * these calls is what each case is about.
 */
#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_state.h"
#include "kxdb/data_link.h"
#include "kxdb/table.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/strings/code_page.h"
#include "platform/user/user.h"
#include "tests/host/links/list_test.h"

namespace {

// Lists that several tables show, and that other people change too.
class SharedLinks : public ListTest {
 protected:
  // A table of so many rows that shows the first two columns.
  KxDbObjectId addTable(int rows) {
    // The distance grows with the number of entities, so that no table lies on another: the first
    // goes to 0,0 and the next, with one entity there, to 0,100.
    const std::wstring size = text::format(L"table 0,%d %d 2", entityCount() * 100, rows);
    const std::wstring cells = text::format(L"A1:B%d", rows);
    // Only the first table gives the path and so makes the link P. The later ones answer with its
    // name and share it, which the tests need. This counts on a drawing that is empty at the first
    // call.
    const bool isFirst = entityCount() == 0;
    if (isFirst)
      type({size.c_str(), L"table link", L"last", cells.c_str(), L"P", L"C:\\p.csv"});
    else
      type({size.c_str(), L"table link", L"last", cells.c_str(), L"P"});
    type({L"datalinkupdate _u", L"last"});
    return newest();
  }
  // Goes row by row and puts a bar after every cell, the last one too: two rows of two give
  // `Bolt|12|Nut|3|`.
  static std::wstring cells(KxDbObjectId id) {
    const KxDbObjectPointer<KxDbTable> table(id);
    std::wstring all;
    for (int row = 0; row < table->numRows(); ++row)
      for (int column = 0; column < table->numColumns(); ++column)
        all += std::wstring(table->textString(row, column).view()) + L"|";
    return all;
  }
  // Goes past the commands, so no `table write` shows up in the transcript. The pointer is a
  // temporary and gone at the end of the statement, so the table isn't held for writing when the
  // next command runs.
  static void set(KxDbObjectId table, int row, int column, const wchar_t* text) {
    KxDbObjectPointer<KxDbTable>(table, KxDb::kForWrite)->setValue(row, column, 0, text);
  }
  // Each command that changed something counts as a step here: a `table write` and the
  // `datalinkupdate` after it take `undo(2)`. The file on the disk stays as it is.
  void undo(int steps) {
    while (steps-- > 0) drawing.database->state().journal.undo();
  }
  // Types no answer, so it suits the cases in which nothing may be asked. Where a question is
  // expected, the tests type the command themselves, with a `!click` after it.
  void write() { type({L"datalinkupdate _w", L"all"}); }
};

TEST_F(SharedLinks, TheChangesOfOneTableGetIntoTheFileAndIntoTheOther) {
  save("Bolt,12\nNut,3\n");
  const KxDbObjectId first = addTable(2), second = addTable(2);
  set(first, 0, 1, L"100");
  write();
  EXPECT_EQ(saved(), "Bolt,100\nNut,3\n");
  EXPECT_EQ(cells(second), L"Bolt|100|Nut|3|");
  set(second, 1, 1, L"4");
  // The first table still shows 3 for the nuts when the second has 4. It hasn't been changed
  // there, so the 3 is no rival and no question comes.
  write();
  EXPECT_EQ(saved(), "Bolt,100\nNut,4\n");
  EXPECT_EQ(cells(first), L"Bolt|100|Nut|4|");

  // What only others have changed isn't asked for.
  save("Bolt,100\nNut,5\n");
  set(first, 0, 1, L"7");
  // The tables have 7 for the bolts, the file has 5 for the nuts, and each side is behind in the
  // other cell. Both changes survive, and the message counts the one that came from the file.
  write();
  EXPECT_EQ(saved(), "Bolt,7\nNut,5\n");
  EXPECT_EQ(cells(first), L"Bolt|7|Nut|5|");
  EXPECT_NE(shown().find(L"others have changed in the file, and that the tables show now: 1"),
            std::wstring::npos);

  // Nobody but the user knows which of two is right.
  set(first, 0, 0, L"Screw");
  set(second, 0, 0, L"Rivet");
  // A1 is Screw in one table and Rivet in the other. No leaves the file and both tables alone, and
  // yes takes Screw, also into the table that had Rivet.
  type({L"datalinkupdate _w", L"all", L"!click no"});
  EXPECT_EQ(saved(), "Bolt,7\nNut,5\n");
  EXPECT_EQ(cells(second), L"Rivet|7|Nut|5|");
  type({L"datalinkupdate _w", L"all", L"!click yes"});
  EXPECT_EQ(saved(), "Screw,7\nNut,5\n");
  EXPECT_EQ(cells(second), L"Screw|7|Nut|5|");
}

TEST_F(SharedLinks, ReadingTheFileLeavesWhatTheUserHasChanged) {
  save("Bolt,12\nNut,3\n");
  const KxDbObjectId table = addTable(2);
  // Clears the transcript first, so that `shown()` has the messages of this one update and not
  // those of an earlier one.
  const auto update = [&](const wchar_t* answer = nullptr) {
    host.machine.transcript.clear();
    if (answer)
      type({L"datalinkupdate _u", L"all", answer});
    else
      type({L"datalinkupdate _u", L"all"});
    return cells(table);
  };
  type({L"table write last B1 99"});
  // The file differs from the last exchange in B2 alone and the table in B1 alone, so nothing has
  // to be asked.
  save("Bolt,12\nNut,4\n");
  EXPECT_EQ(update(), L"Bolt|99|Nut|4|");
  EXPECT_NE(shown().find(L"changed in the tables, and stay so: B1 of the file"), std::wstring::npos)
      << shown();
  // The first update mustn't note the 99 as exchanged. If it did, the 12 of the file would look
  // like a newer change and overwrite it here.
  EXPECT_EQ(update(), L"Bolt|99|Nut|4|") << "again and again";

  // Now B1 has changed on both sides, from 12 to 15 in the file and to 99 in the table. The answer
  // concerns that cell only: B2 gets its 5 even after a no.
  save("Bolt,15\nNut,5\n");
  EXPECT_EQ(update(L"!click no"), L"Bolt|99|Nut|5|") << "the others come";
  EXPECT_NE(shown().find(L"concerns B1 of the file"), std::wstring::npos) << shown();
  // A new first line moves the bolts to the second row. The 99 has to move along from B1 to B2, or
  // it would become the number of the pins.
  save("Pin,1\nBolt,15\n");
  EXPECT_EQ(update(L"!click no"), L"Pin|1|Bolt|99|") << "his number stays beside its part";
  // Takes back the update with the pins in the table only, so the file has to be put back by hand.
  undo(1);
  save("Bolt,15\nNut,5\n");
  EXPECT_EQ(update(L"!click yes"), L"Bolt|15|Nut|5|");
  undo(1);
  EXPECT_EQ(cells(table), L"Bolt|99|Nut|5|");

  // A formula shows what it did when it was written.
  type({L"table write last B2 =B1*2", L"datalinkupdate _w", L"all", L"!click yes"});
  // The formula was written as its result, 2 * 99 = 198.
  EXPECT_EQ(saved(), "Bolt,99\nNut,198\n");
  save("Bolt,10\nNut,198\n");
  // The file still has the 198 that was written, so B2 counts as unchanged there and keeps its
  // formula, which makes 2 * 10 = 20 of the new B1.
  EXPECT_EQ(update(), L"Bolt|10|Nut|20|");

  // Whoever links the cells again wants the file.
  set(table, 0, 1, L"7");
  // Linking asks nothing and keeps neither the 7 nor the formula: both cells get what the file
  // has, 10 and 198.
  type({L"table link last A1:B2 P"});
  EXPECT_EQ(cells(table), L"Bolt|10|Nut|198|");
}

// The file can't know of an undo. A drawing that is saved after it does.
TEST_F(SharedLinks, AChangeThatIsTakenBackIsTakenBackInTheFileToo) {
  save("Bolt,12\n");
  addTable(1);
  type({L"table write", L"last", L"B1", L"100", L"datalinkupdate _w", L"all"});
  // Two steps, the update and the `table write`. The table is back at 12 while the file has 100,
  // and the next write must see that this 100 came from here.
  undo(2);
  write();
  EXPECT_EQ(saved(), "Bolt,12\n");
  type({L"table write", L"last", L"B1", L"100", L"datalinkupdate _w", L"all"});
  undo(2);
  // This time somebody has changed the file after the undo. The 12 of the table is no change of
  // the user's, so it mustn't replace the 30.
  save("Bolt,30\n");
  write();
  EXPECT_EQ(saved(), "Bolt,30\n") << "the old price stays away";
  type({L"table write", L"last", L"B1", L"100", L"datalinkupdate _w", L"all"});
  undo(2);
  // At this point the file has 100 and the drawing 30 again. After closing there are no steps left
  // to look at, so what is needed to put the 30 back must come out of the saved drawing. Nothing
  // below may go through `drawing`, as `undo()` does, since its document is closed.
  ASSERT_EQ(drawing.database->saveAs(L"C:\\shared.dwg"), Kstx::eOk);
  ASSERT_EQ(host.documents.closeDocument(&drawing), Kstx::eOk);
  ASSERT_EQ(host.documents.openDocumentFile(L"C:\\shared.dwg"), Kstx::eOk);
  write();
  EXPECT_EQ(saved(), "Bolt,30\n") << "after opening again, too";
}

TEST_F(SharedLinks, ATableThatIsGoneIsNoReasonToAsk) {
  save("Bolt,12\nNut,3\nRivet,4\n");
  const KxDbObjectId small = addTable(1);
  addTable(3);
  type({L"erase last", L""});
  set(small, 0, 1, L"13");
  // The erased table had 12 in B1 against the 13 of the small one. No table shows the second and
  // third line any longer, and they must stay in the file all the same.
  write();
  EXPECT_EQ(saved(), "Bolt,13\nNut,3\nRivet,4\n");
}

TEST_F(SharedLinks, WhatWasExchangedIsSavedWithTheDrawing) {
  save("Bolt,12\nNut,3\n");
  addTable(2);
  // The 13 isn't written before the drawing is saved. Only if the 12 and the 3 of the last
  // exchange come back with it can the write tell that 13 is the user's and 30 somebody else's.
  type({L"table write", L"last", L"B1", L"13"});
  ASSERT_EQ(drawing.database->saveAs(L"C:\\shared.dwg"), Kstx::eOk);
  ASSERT_EQ(host.documents.closeDocument(&drawing), Kstx::eOk);
  ASSERT_EQ(host.documents.openDocumentFile(L"C:\\shared.dwg"), Kstx::eOk);
  save("Bolt,12\nNut,30\n");
  write();
  EXPECT_EQ(saved(), "Bolt,13\nNut,30\n");
}

// Such links know one sum of all their cells.
TEST_F(SharedLinks, OfEarlierDrawingsAskAsBefore) {
  save("Bolt,12\n");
  const KxDbObjectId id = addTable(1);
  // Puts the table and its link into the state of such a drawing: no exchanged texts for the first
  // row, no last file, and one number over row, column and text of both cells.
  const auto forget = [&] {
    const KxDbObjectPointer<KxDbTable> table(id, KxDb::kForWrite);
    table->setExchanged({0, 0, 0, 1}, nullptr);
    const KxDbObjectPointer<KxDbDataLink> link(table->getDataLink(0, 0), KxDb::kForWrite);
    // The literal is split after `\x1F` because the 0 that follows would otherwise be read as a
    // further hex digit. The `| 1` keeps the number from being 0.
    link->setKnownContents(static_cast<std::int64_t>(std::hash<std::wstring>()(L"0 0 Bolt\x1F"
                                                                               L"0 1 12\x1F") |
                                                     1));
    link->setLastFile({});
  };
  forget();
  set(id, 0, 1, L"13");
  // The sum fits the 12 that the file still has, so nobody else has changed it and the 13 goes in
  // without a question.
  write();
  EXPECT_EQ(saved(), "Bolt,13\n");
  // The sum stands for 12 again, which neither the file with 15 nor the table with 14 has. It
  // can't tell which cell has changed, so the user is asked.
  forget();
  save("Bolt,15\n");
  set(id, 0, 1, L"14");
  type({L"datalinkupdate _w", L"all", L"!click no"});
  EXPECT_EQ(saved(), "Bolt,15\n");
}

TEST_F(SharedLinks, TheSeparatorStaysThatOfTheFile) {
  save("Bolt,steel\nNut,steel,DIN 934\n");
  const KxDbObjectId table = addTable(2);
  set(table, 0, 1, L"steel;zinc");
  set(table, 1, 1, L"steel;zinc");
  // The table shows two columns of the file. The third, with the DIN number, has to come through
  // each write unchanged.
  write();
  EXPECT_EQ(saved(), "Bolt,\"steel;zinc\"\nNut,\"steel;zinc\",DIN 934\n");
  set(table, 0, 0, L"Screw");
  // Each line now has a semicolon within quotes. Were those counted, the file could pass for one
  // with semicolons between its cells, and the next write would mix up the columns.
  write();
  EXPECT_EQ(saved(), "Screw,\"steel;zinc\"\nNut,\"steel;zinc\",DIN 934\n");
  // Somebody else's changes leave no doubt either.
  save("Screw,\"steel;zinc\"\nNut,\"steel;zinc\",DIN 985\n");
  set(table, 0, 0, L"Bolt");
  write();
  EXPECT_EQ(saved(), "Bolt,\"steel;zinc\"\nNut,\"steel;zinc\",DIN 985\n");
  // An inch mark quotes nothing.
  save("2\";steel\n3\";zinc\n");
  // Here the semicolon does separate. The quote stands after the 2 and not at the start of the
  // cell, so it's a letter like others and opens nothing.
  type({L"datalinkupdate _u", L"all"});
  EXPECT_EQ(cells(table), L"2\"|steel|3\"|zinc|");
}

TEST_F(SharedLinks, AListKeepsItsEncodingInEverySession) {
  struct Session {
    const char* codePage;
    std::wstring language;
  };
  const Session chinese{"windows-936", L"zh-CN"}, german{"windows-1252", L"de-DE"};
  const auto sit = [&](const Session& session) { host.machine.ansiCodePage = session.codePage; };
  const auto gb = [](std::wstring_view text) { return *text::toCodePage(text, "GB18030"); };
  sit(chinese);
  // The euro has one byte, as older programs write it.
  save(gb(L"编号,Ø25\n重量,5 ") + "\x80\n");
  const KxDbObjectId table = addTable(2);
  EXPECT_EQ(cells(table), L"编号|Ø25|重量|5 €|");
  // Same bytes, but a machine whose code page would make other letters of them. The link has to
  // remember how the list was read the first time.
  sit(german);
  type({L"datalinkupdate _u", L"all"});
  EXPECT_EQ(cells(table), L"编号|Ø25|重量|5 €|");
  set(table, 0, 1, L"≤ 600 m²");
  write();
  // The euro is added by hand since GB18030 itself has two bytes for it. A cell that nobody
  // changed keeps the bytes it had.
  EXPECT_EQ(saved(), gb(L"编号,≤ 600 m²\n重量,5 ") + "\x80\n");

  // The literals are split after `\xDF` because the e is a hex digit too and would become part of
  // the escape.
  save(
      "Gr\xF6\xDF"
      "e,1\nL\xE4nge,2\n");
  type({L"table 0,900 2 2", L"table link", L"last", L"A1:B2", L"German", L"C:\\p.csv"});
  const KxDbObjectId other = newest();
  sit(chinese);
  set(other, 0, 1, L"≤ 600");
  // Reset, so that the failure seen below is that of this command.
  host.machine.user.hasFailed = false;
  type({L"datalinkupdate _w", L"_l"});
  EXPECT_TRUE(host.machine.user.hasFailed);
  EXPECT_NE(shown().find(L"Save the list as UTF-8"), std::wstring::npos);
  EXPECT_EQ(saved(),
            "Gr\xF6\xDF"
            "e,1\nL\xE4nge,2\n");
  set(other, 0, 1, L"600 µm");
  // The micro sign is the byte B5 in windows-1252, so this text can be written, even on the
  // Chinese machine. The ≤ before had no byte there, and the file stayed as it was.
  type({L"datalinkupdate _w", L"_l"});
  EXPECT_EQ(saved(),
            "Gr\xF6\xDF"
            "e,600 \xB5m\nL\xE4nge,2\n");
}

TEST_F(SharedLinks, AChineseListGetsNoLettersThatItsReadersDoNotKnow) {
  host.machine.ansiCodePage = "windows-936";
  // All letters of this list are in windows-936, unlike the list with the Ø above, which already
  // needed GB18030. So ö and ß, which windows-936 lacks, are refused instead of being written in a
  // form that is new to the file.
  const std::string list = *text::toCodePage(L"编号,枫木\n重量,5\n", "windows-936");
  save(list);
  const KxDbObjectId table = addTable(2);
  set(table, 0, 1, L"Gr\u00F6\u00DFe");
  write();
  EXPECT_NE(shown().find(L"lacks the letter \u00F6"), std::wstring::npos) << shown();
  EXPECT_EQ(saved(), list);
  set(table, 0, 1, L"Gru\u0308n 5 €");
  // The u and its combining dots are two characters in the cell. windows-936 has the ü only as
  // one, so they must be joined before they are written.
  write();
  EXPECT_EQ(saved(), *text::toCodePage(L"编号,Gr\u00FCn 5 €\n重量,5\n", "windows-936"));
}

// Who links a list from abroad can only guess. That isn't kept where it doesn't fit.
TEST_F(SharedLinks, AListFromAbroadIsReadInItsOwnOfficeAsItIs) {
  // `abroad` is the code page of the machine that links the list, `home` that of the office it
  // comes from, and `codePage` that of its bytes.
  const struct {
    const char *abroad, *home, *codePage;
    std::wstring text;
  } cases[] = {{"windows-1252", "windows-932", "windows-932", L"部材,数量\n桧柱,4\n"},
               {"windows-1252", "windows-936", "GB18030", L"编号,螺栓\n重量,5\n"},
               {"windows-936", "windows-1252", "windows-1252", L"Länge,Größe\nTür,5\n"},
               {"windows-932", "windows-936", "GB18030", L"名称,价格\n车门,5\n"},
               {"windows-936", "windows-932", "windows-932", L"名称,価格\n座席,5\n"}};
  for (const auto& [abroad, home, codePage, text] : cases) {
    host.machine.transcript.clear();
    host.machine.ansiCodePage = abroad;
    save(*text::toCodePage(text, codePage));
    const KxDbObjectId table = addTable(2);
    EXPECT_NE(shown().find(L"Save it as UTF-8"), std::wstring::npos) << shown();
    const std::string before = saved();
    host.machine.user.hasFailed = false;
    set(table, 1, 1, L"7");
    // Letters that are only guessed mustn't get into the file: the write fails and leaves every
    // byte.
    write();
    EXPECT_TRUE(host.machine.user.hasFailed);
    EXPECT_EQ(saved(), before);
    host.machine.ansiCodePage = home;
    // The 7 is still in the table as the user's change, so there is a question, and yes takes the
    // file's text.
    type({L"datalinkupdate _u", L"all", L"!click yes"});
    std::wstring expected = text;
    // Brings the list into the form of `cells()`: a bar for each comma and each line end, so
    // `Tür,5` and its line end become `Tür|5|`.
    std::replace_if(
        expected.begin(), expected.end(), [](wchar_t c) { return c == L',' || c == L'\n'; }, L'|');
    EXPECT_EQ(cells(table), expected);
    const KxDbObjectId link = KxDbObjectPointer<KxDbTable>(table)->getDataLink(0, 0);
    // All cases share the link P. Without this the next list would be compared with the last file
    // of this one.
    KxDbObjectPointer<KxDbDataLink>(link, KxDb::kForWrite)->setLastFile({});
  }
}

TEST_F(SharedLinks, AQuoteThatIsNeverClosedMakesNoCellOfTheRest) {
  std::string list = "Bolt,1\nNut,\"2\n";
  // 200,000 lines of 8 bytes, 1.6 million in all, follow the open quote and would end up in the
  // one cell B2.
  for (int i = 0; i < 200'000; ++i) list += "Rivet,3\n";
  save(list);
  addTable(2);
  EXPECT_NE(shown().find(L"P failed, the file is damaged"), std::wstring::npos) << shown();
}

TEST_F(SharedLinks, TellWhichFileWasReadInPlaceOfAnother) {
  host.machine.files.makeFolder(L"C:\\plans");
  drawing.database->saveAs(L"C:\\plans\\house.dwg");
  host.machine.files.replace(L"C:\\plans\\p.csv", "Bolt,12\n");
  save("Bolt,1\n");
  const KxDbObjectId table = addTable(1);
  // The link names `C:\p.csv`, which is gone now. The list of the same name beside the drawing,
  // with 12 and not 1, steps in.
  host.machine.files.remove(L"C:\\p.csv");
  host.machine.transcript.clear();
  type({L"datalinkupdate _u", L"all", L"list", L"last", L"", L"datalink"});
  EXPECT_EQ(cells(table), L"Bolt|12|");
  const std::wstring all = shown();
  std::size_t told = 0;
  // Moves on by one character after each find, or it would find the same place forever. Three
  // commands were typed, and the path is expected three times in all.
  for (std::size_t at = 0; (at = all.find(L"C:\\plans\\p.csv", at)) != all.npos; ++at) ++told;
  EXPECT_EQ(told, 3u) << text::toUtf8(all);
}

}  // namespace
