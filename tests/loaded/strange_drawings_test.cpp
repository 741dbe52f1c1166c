/*
 * Changes stored drawings at random and has the program open, recover, insert and attach them, to
 * see that no content brings it down. The constructor draws one sheet with many kinds of objects
 * and reads it back as whole_. strangeText() alters a copy of that and turns it into text again,
 * which work() puts into a file and takes through a long row of commands. There is no expected
 * result for the commands, so what counts is that the run gets through them.
 */
#include <limits>

#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/file/drawing_text.h"
#include "kxbase/string.h"
#include "platform/machine/faults.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/loaded/sheet_of_everything.h"
#include "tests/support/command_test.h"
#include "tests/support/random_numbers.h"

namespace {

// Drawings that are whole by their seal, though nobody has drawn them like that.
class StrangeDrawings : public CommandTest {
 protected:
  StrangeDrawings() {
    host.machine.user.typist = Typist::File;
    host.drawings.mostPartsShown = 10'000;
    // Saved before the big drawing is begun, because xattach at the end of the lines below needs
    // this file.
    type({L"circle 0,0 3", L"saveas", L"C:\\part.dwg", L"new"});
    for (const std::wstring& line : kSheetOfEverything) host.machine.user.does(line);
    for (const wchar_t* line : {L"pline 0,100 20,100 20,120 close",
                                L"-hatch select last",
                                L"",
                                L"arc 50,100 60,110 70,100",
                                L"ellipse 100,100 120,100 5",
                                L"spline 0,130 10,140 20,130",
                                L"",
                                L"ray 0,0 1,1",
                                L"",
                                L"dimarc 60,110 60,115",
                                L"dimordinate 60,40 60,60",
                                L"leader 60,40 80,60",
                                L"",
                                L"note",
                                L"mleader 0,0",
                                L"",
                                L"-20,20 old words",
                                L"-text 0,150 3 0",
                                L"plain",
                                L"dimlinear 0,0 60,0 30,-20",
                                L"dimcontinue 60,40",
                                L"",
                                L"xattach",
                                L"C:\\part.dwg",
                                L"200,0"})
      host.machine.user.does(line);
    type({L"saveas", L"C:\\whole.dwg", L"close"});
    std::string text;
    // Takes the drawing from the file and not from the database, so the changes are made to just
    // what a reader gets.
    host.machine.files.read(L"C:\\whole.dwg", text);
    EXPECT_EQ(fromText(text, whole_), Kstx::eOk) << shown();
    // A list of the handles allows picking an object by number, which the map of objects doesn't.
    for (const auto& [handle, object] : whole_.objects) handles_.push_back(handle);
  }

  // The limit must not be zero, so lists that may be empty are checked before.
  std::size_t below(std::size_t limit) { return random_() % limit; }
  template <typename T, std::size_t N>
  T oneOf(const T (&all)[N]) {
    return all[below(N)];
  }
  double anyNumber() {
    // Besides infinity and NaN there are finite numbers at the edge: 1.7e308 still fits a double,
    // but twice that doesn't.
    constexpr double kNumbers[] = {0,
                                   -1,
                                   1e-300,
                                   1e15,
                                   -1e300,
                                   1.7e308,
                                   std::numeric_limits<double>::infinity(),
                                   std::numeric_limits<double>::quiet_NaN(),
                                   7};
    return oneOf(kNumbers);
  }
  int anyInteger() {
    // The ends of int are here for code that adds to a count or negates it: neither max + 1 nor
    // -min fits.
    constexpr int kNumbers[] = {
        0, -1, 1, 2, 9, 100, 70'000, std::numeric_limits<int>::max(), std::numeric_limits<int>::min()};
    return oneOf(kNumbers);
  }

  StoredDrawing::Object& anyObject(StoredDrawing& from) {
    // The handles come from whole_, and strangeText() never takes an object out of its copy, so
    // at() finds them there.
    return from.objects.at(handles_[below(handles_.size())]);
  }

  void change(StoredValue& value) {
    // The kind of the value stays and only its content changes, so a reader gets the type it
    // expects with something unexpected in it. At most one of these conditions holds, and a value
    // of another kind is left as it is.
    if (auto* flag = std::get_if<bool>(&value)) *flag = !*flag;
    if (auto* number = std::get_if<int>(&value)) *number = anyInteger();
    // One factor is 64 bits wide, so the product can't overflow: even min times min is 2 to the
    // 62nd.
    if (auto* number = std::get_if<std::int64_t>(&value)) *number = anyInteger() * std::int64_t{anyInteger()};
    if (auto* number = std::get_if<double>(&value)) *number = anyNumber();
    if (auto* point = std::get_if<KxGePoint3d>(&value)) *point = {anyNumber(), anyNumber(), anyNumber()};
    // About one id in four becomes null. The others point to some object of the drawing, whatever
    // its class, perhaps to the owner itself, so that circles can arise.
    if (auto* id = std::get_if<StoredId>(&value))
      id->id = KxDbObjectId(below(4) ? handles_[below(handles_.size())] : 0);
    if (auto* text = std::get_if<KxString>(&value)) {
      const wchar_t* const kTexts[] = {L"",
                                       L"*Model_Space",
                                       L"%<\\AcVar luprec>%",
                                       L"{\\H1e9x;\\A9;x}",
                                       L"=Sum(A1:ZZZ99999)",
                                       L"\x1\x2",
                                       L"A$C1|B",
                                       L"*D"};
      *text = below(8) ? KxString(oneOf(kTexts)) : KxString(std::wstring(100'000, L'x'));
    }
  }

  std::string strangeText() {
    // Works on a copy, so the changes of one drawing don't pile up in the next.
    StoredDrawing strange = whole_;
    // Starts at 0 to 5, which makes six changes down to one. There is always at least one.
    for (std::size_t i = below(6); i < 6; ++i) {
      StoredDrawing::Object& object = anyObject(strange);
      // Stays valid when the whole object is assigned below, since the object remains where it is
      // in the map.
      std::vector<StoredValue>& values = object.members.values;
      switch (below(12)) {
        case 0:
          // Gives the object another class while it keeps its members, so their number and kinds
          // may not fit the class.
          object.className = anyObject(strange).className;
          break;
        case 1:
          // The same contents then stand under two handles, with the same references to others.
          object = anyObject(strange);
          break;
        case 2:
          // Any object can become the header, also one of quite another class.
          strange.header = handles_[below(handles_.size())];
          break;
        default:
          // Nine of the twelve numbers lead here, so changes to single values are the most
          // frequent. An object without members is left alone.
          if (!values.empty()) change(values[below(values.size())]);
      }
    }
    return toText(strange);
  }

  void work(const wchar_t* command) {
    // Written anew for each command, so even the four commands of one round get different
    // drawings.
    host.machine.files.replace(L"C:\\strange.dwg", strangeText());
    host.machine.transcript.clear();
    // The circle gives the open drawing some content before the command. The point after the file
    // name is for insert and xattach, which ask where to put it, and Esc ends what may still be
    // asking.
    type({L"circle 1,1 1", command, L"C:\\strange.dwg", L"0,0", L"!esc"});
    for (const wchar_t* line : {L"zoom extents",
                                L"ai_selall",
                                L"!esc",
                                L"list all",
                                L"",
                                L"regen",
                                L"dimregen",
                                L"updatefield all",
                                L"",
                                L"select c",
                                L"-1e3,-1e3 1e3,1e3",
                                L"",
                                L"copy all",
                                L"",
                                L"0,0 5,0",
                                L"scale all",
                                L"",
                                L"0,0 2",
                                L"stretch 110,110 -10,-10",
                                L"",
                                L"0,0 3,0",
                                L"u",
                                L"redo",
                                L"table edit last a1",
                                L"!esc",
                                L"explodetext all",
                                L"",
                                L"-purge all",
                                L"",
                                L"no",
                                L"audit yes",
                                L"layout",
                                L"zoom all",
                                L"model",
                                L"!pick 30,10",
                                L"!esc",
                                L"mirror all",
                                L"",
                                L"0,0 0,1 no",
                                L"copyclip all",
                                L"",
                                L"pasteclip 9,9",
                                L"mslide C:\\s.sld",
                                L"undo 5",
                                L"saveas C:\\after.dwg",
                                L"yes"}) {
      host.machine.user.does(line);
      // Runs after each line, so that one is done before the next is given, even if a command has
      // ended early and the following line is taken for something else.
      host.commandLine.run();
    }
    while (host.documents.documentCount() > 1) host.documents.close(*host.documents.current());
  }

 private:
  // Stays as the constructor has read it, and every strange drawing starts from it.
  StoredDrawing whole_;
  std::vector<KxDbHandle> handles_;
  RandomNumbers random_;
};

TEST_F(StrangeDrawings, DoNoHarm) {
  // Twelve rounds with four commands make 48 drawings at most, as a failure ends the test after
  // its round.
  for (int i = 0; i < 12 && !HasFailure(); ++i)
    for (const wchar_t* command : {L"open", L"recover", L"insert", L"xattach"}) {
      work(command);
      forgiveWrongAnswers();
    }
}

}  // namespace
