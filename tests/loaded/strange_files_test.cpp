/*
 * Feeds menu, macro, script, sheet set and spreadsheet files to the commands that read them, first
 * whole and then damaged at random. A whole file must make its expected text appear, which proves
 * that its lines reach the reader. After that, write damages a fresh copy and read runs the same
 * lines in a new drawing, which is closed again. Answers to damaged files aren't judged: the
 * program has to go on, its memory has to stay bounded and the first drawing has to keep its one
 * object.
 */
#include <sys/resource.h>
#include <zip.h>

#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "kxbase/string.h"
#include "platform/machine/faults.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/strings/file_names.h"
#include "platform/user/user.h"
#include "tests/support/command_test.h"
#include "tests/support/house_sheets.h"
#include "tests/support/module.h"
#include "tests/support/random_numbers.h"

namespace {

using Lines = std::vector<std::wstring>;

constexpr const char* kMenu = R"({"Group": "Office", "Toolbars": ["Draw", "Modify"]})";
constexpr const char* kMacros = "KSTX macros 1\nmodule Module1\nsub Draw\nsub Count\nend\n";
// The last command is the text that the test looks for, so a script that stops early fails while
// it is whole.
constexpr const char* kScript =
    "circle 0,0 5\nline 0,0 10,10\n\n-text 0,0 5 0 abc\nzoom extents\n-layer make X\ncolor 1 X\n\n"
    "select c -9,-9 9,9\n\nmove last\n\n0,0 1e9,5\nu\nredo\npline 0,0 5,5 6,7 close\n-hatch select last\n\n";

struct Kind {
  std::wstring path;
  std::string whole;
  Lines lines;           // that read it, and work with it
  const wchar_t* shows;  // when it is whole
};

// Files of all kinds but drawings, with changes that nobody has made by hand.
class StrangeFiles : public CommandTest {
 protected:
  StrangeFiles() { host.machine.user.typist = Typist::File; }

  // Gives 0 to limit - 1. The limit must not be zero, which is why change leaves an empty text
  // alone.
  std::size_t below(std::size_t limit) { return random_() % limit; }

  std::string anyWord() {
    // The lone zero byte needs the constructor with a count, since a literal would end before it
    // and give an empty string. 70,000 characters are more than a 16-bit length can count.
    const std::string words[] = {"",
                                 "0",
                                 "-1",
                                 "99999999999999999999",
                                 "2147483647",
                                 "1e308",
                                 "nan",
                                 "XFD1048576",
                                 "\xFF\xFE",
                                 std::string(1, '\0'),
                                 "\"",
                                 "<a>",
                                 "&#0;",
                                 "..\\..\\x",
                                 std::string(3000, '['),
                                 std::string(70'000, 'x')};
    return words[below(std::size(words))];
  }

  // A number or a name changes as often as anything else.
  void change(std::string& text) {
    if (text.empty()) return;
    std::size_t from = below(text.size()), to = std::min(text.size(), from + 1 + below(60));
    const char* const kinds[] = {"0123456789", "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ"};
    // 5 and 6 both fall to the default, so replacing a word is twice as likely as each other
    // change.
    switch (below(7)) {
      case 0:
        text[from] = static_cast<char>(below(256));
        return;
      case 1:
        text.erase(from, to - from);
        return;
      case 2:
        text.resize(from);
        return;
      case 3: {
        const std::string part = text.substr(from, to - from);
        // One copy or 2000: a part of 60 characters then adds 120,000.
        for (std::size_t i = below(2) ? 1 : 2000; i > 0; --i) text.insert(from, part);
        return;
      }
      case 4:
        text.insert(from, anyWord());
        return;
      default:
        const char* kind = kinds[below(2)];
        // Goes on to the next run of digits or letters: in "ab 12 c" from 1, digits give 3 to 5,
        // so 12 is replaced. If none follows, both ends become the size and the word is appended.
        from = std::min(text.find_first_of(kind, from), text.size());
        to = std::min(text.find_first_not_of(kind, from), text.size());
        text.replace(from, to - from, anyWord());
    }
  }
  std::string changed(std::string text) {
    // Starts at 0 to 3, so a text gets four changes to one, never none.
    for (std::size_t i = below(4); i < 4; ++i) change(text);
    return text;
  }

  // One of the files in it, unless it is none.
  void changePacked(const std::wstring& path) {
    zip* archive = zip_open(host.machine.files.real(path).c_str(), 0, nullptr);
    ASSERT_TRUE(archive);
    const auto which = below(static_cast<std::size_t>(zip_get_num_entries(archive, 0)));
    struct zip_stat about {};
    zip_stat_index(archive, which, 0, &about);
    std::string text(about.size, '\0');
    zip_file* file = zip_fopen_index(archive, which, 0);
    zip_fread(file, text.data(), text.size());
    zip_fclose(file);
    text = changed(text);
    // libzip doesn't copy this buffer and reads it in zip_close, so text must live and stay
    // unchanged until then.
    zip_file_replace(archive, which, zip_source_buffer(archive, text.data(), text.size(), 0), 0);
    ASSERT_EQ(zip_close(archive), 0);
  }

  void write(const Kind& kind) {
    // Seven times in eight a packed file stays a valid archive and one entry in it is damaged, so
    // that the damage gets past the unpacking. Otherwise the bytes of the archive itself are
    // changed.
    const bool isPacked = kind.whole.starts_with("PK") && below(8);
    host.machine.files.replace(kind.path, isPacked ? kind.whole : changed(kind.whole));
    if (isPacked) changePacked(kind.path);
  }
  void read(const Kind& kind) {
    host.machine.transcript.clear();
    // A drawing of its own takes the lines, so what they draw or undo stays out of the first one.
    host.documents.create();
    for (const std::wstring& line : kind.lines) {
      host.machine.user.does(line);
      if (line == L"!esc") host.commandLine.run();
    }
    host.commandLine.run();
    while (host.documents.documentCount() > 1) host.documents.close(*host.documents.current());
    forgiveWrongAnswers();
  }

  // The peak of the process, which Linux gives in kilobytes. It doesn't fall when memory is freed,
  // so a difference of two calls also shows a short burst between them.
  static long mostMegabytes() {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return usage.ru_maxrss / 1024;
  }

 private:
  RandomNumbers random_;
};

Lines linked(const std::wstring& path) {
  // The table has the five rows and three columns of A1:C5. The link is named by the path without
  // its first three characters: C:\merged-sheetjs.ods gives merged-sheetjs.ods.
  return {L"table 0,0 5 3",
          L"table link",
          L"last",
          L"A1:C5",
          path.substr(3),
          path,
          L"!esc",
          L"list all",
          L"",
          L"u",
          L"redo",
          L"!esc",
          L"datalinkupdate write all",
          L"!esc",
          L"datalinkupdate",
          L"",
          L"all",
          L"!esc"};
}

TEST_F(StrangeFiles, DoNoHarm) {
  type({L"circle 1,1 7"});
  std::vector<Kind> kinds = {
      {L"C:\\office.cuix",
       kMenu,
       {L"cuiload", L"!set 40056 C:\\office.cuix", L"!click 40053", L"!click cancel", L"!esc",
        L"-toolbar Draw Left 1,2", L"!esc", L"cuiunload", L"!click 40054", L"!click cancel", L"!esc"},
       L"Office"},
      {L"C:\\house.dst",
       std::string(kHouseSheets),
       {L"loadsheets C:\\house.dst", L"!esc", L"updatefield all", L"", L"!esc"},
       L"\"House\" is open"},
      {L"C:\\tools.vbi",
       kMacros,
       {L"-vbaload C:\\tools.vbi", L"!esc", L"vbarun", L"!click 62028", L"!esc", L"vbaunload tools.vbi",
        L"!esc"},
       L"Module1.Draw"},
      {L"C:\\do.scr", kScript, {L"script C:\\do.scr", L"!esc", L"!esc", L"resume", L"!esc"}, L"-hatch"}};
  for (const char* name : {"semicolons-ansi-libreoffice.csv", "tabs-libreoffice.csv", "parts-openpyxl.xlsx",
                           "parts-libreoffice.ods", "parts-libreoffice.xls", "dates-1904-xlsxwriter.xlsx",
                           "merged-sheetjs.ods"}) {
    const std::wstring path = L"C:\\" + text::fromFileName(name);
    kinds.push_back({path, keptFile((std::string("exchange/") + name).c_str()), linked(path), L": updated"});
  }
  const long before = mostMegabytes();
  for (const Kind& kind : kinds) {
    host.machine.files.replace(kind.path, kind.whole);
    read(kind);
    EXPECT_NE(shown().find(kind.shows), std::wstring::npos) << shown();
  }
  for (int i = 0; i < 8 && !HasFailure(); ++i)
    for (const Kind& kind : kinds) {
      SCOPED_TRACE(text::toUtf8(kind.path));
      write(kind);
      read(kind);
    }
  EXPECT_LT(mostMegabytes() - before, 1500);
  EXPECT_EQ(entityCount(), 1) << "of the drawing beside it";
}

}  // namespace
