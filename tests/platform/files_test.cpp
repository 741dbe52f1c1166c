/*
 * Checks how Windows names are matched to files on the real disk, and what reading, replacing,
 * moving and removing do to those files. files.real() gives the place on disk, so a test can write
 * through Files and look behind it, or put something on the disk and read it through Files. C: is
 * a folder of the host and Z: its root. Several tests count the entries afterwards, which shows
 * that a replacement leaves no half-written file behind.
 */
#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "platform/machine/file_turn.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/owned_file.h"
#include "platform/strings/file_names.h"
#include "platform/user/file_names.h"
#include "tests/support/host_test.h"

namespace {

class FilesTest : public HostTest {
 protected:
  std::string read(const wchar_t* path) {
    std::string contents;
    // A failure is reported with the path but doesn't end the test, so a loop goes on to its other
    // names.
    EXPECT_EQ(files.read(path, contents), FileStatus::Ok) << path;
    return contents;
  }

  Files& files = host.machine.files;
};

TEST_F(FilesTest, FindsAFileUnderEverySpellingOfItsName) {
  ASSERT_EQ(files.makeFolder(L"C:\\Drawings\\Größe"), FileStatus::Ok);
  ASSERT_EQ(files.replace(L"c:/drawings/größe/Plan.dwg", "one"), FileStatus::Ok);
  // The host's own name for the file has to work too, both bare and behind Z:.
  const std::wstring own = text::fromUtf8(files.real(L"C:\\Drawings\\Größe\\Plan.dwg"));
  files.currentFolder = L"C:\\drawings";
  // The folder GRÖSSE doesn't exist; the ".." behind it takes it away again before anything is
  // looked up. The last name is relative and starts from currentFolder.
  for (const std::wstring& name : {std::wstring(L"C:\\DRAWINGS\\GRÖSSE\\..\\GRÖßE\\.\\PLAN.DWG"), own,
                                   L"Z:" + own, std::wstring(L"größe\\plan.DWG")})
    EXPECT_EQ(read(name.c_str()), "one") << name;
  // A host path inside the drive comes back as a C: name. The next line shows that the case of a
  // given name is kept, not taken from the disk, and the last that ".." can't climb above the
  // root.
  EXPECT_EQ(files.fullName(own), L"C:\\Drawings\\Größe\\Plan.dwg");
  EXPECT_EQ(files.fullName(L"größe/plan.dwg"), L"C:\\drawings\\größe\\plan.dwg");
  EXPECT_EQ(files.fullName(L"/tmp/x"), L"Z:\\tmp\\x");
  EXPECT_EQ(files.fullName(L"c:/a/../.."), L"C:\\");
  for (const wchar_t* nowhere : {L"", L"D:\\Plan.dwg", L"\\\\server\\tmp"})
    EXPECT_FALSE(files.exists(nowhere)) << nowhere;
}

// Some computers write "ö" as two characters.
TEST_F(FilesTest, FindsAFileHoweverItsLettersAreWritten) {
  const std::string place = files.real(L"C:\\");
  // The name holds "o" followed by U+0308. The literal is split because the "e" would otherwise be
  // read as one more hex digit of \x9F.
  std::ofstream(place +
                "/Gro\xCC\x88\xC3\x9F"
                "e.dwg")
      << "two";
  EXPECT_EQ(read(L"C:\\gr\xF6\xDF"
                 L"e.dwg"),
            "two");
  // The replacement has to land on the file with the two-character "ö"; a second file beside it
  // would make the count 2.
  ASSERT_EQ(files.replace(L"C:\\Gr\xF6\xDF"
                          L"e.dwg",
                          "new"),
            FileStatus::Ok);
  EXPECT_EQ(files.list(L"C:\\").size(), 1u);
  std::ofstream(place +
                "/Gr\xC3\xB6\xC3\x9F"
                "e.dwg")
      << "one";
  // Now both spellings exist, and each finds the file that is written exactly so.
  EXPECT_EQ(read(L"C:\\Gr\xF6\xDF"
                 L"e.dwg"),
            "one");
  EXPECT_EQ(read(L"C:\\Gro\x308\xDF"
                 L"e.dwg"),
            "new");
}

TEST_F(FilesTest, LetsTheDiskSayWhetherTwoNamesMeanOneFile) {
  const std::filesystem::path place = files.real(L"C:\\");
  for (const char* name : {"Plan.dwg", "plan.dwg", "roof.dwg"}) std::ofstream(place / name) << "one";
  std::filesystem::create_symlink(place / "roof.dwg", place / "link.dwg");
  std::filesystem::create_hard_link(place / "roof.dwg", place / "kept.dwg");
  // Case matters only while both spellings exist: Plan.dwg and plan.dwg are two files, roof.dwg
  // and ROOF.dwg one. A symbolic link is the same file as its target, a hard link is not. Names
  // without a file are compared by spelling alone, ignoring case.
  const struct {
    const wchar_t *a, *b;
    bool areSame;
  } cases[] = {{L"C:\\Plan.dwg", L"C:\\plan.dwg", false}, {L"C:\\Plan.dwg", L"c:/Plan.dwg", true},
               {L"C:\\roof.dwg", L"C:\\ROOF.dwg", true},  {L"C:\\roof.dwg", L"C:\\link.dwg", true},
               {L"C:\\roof.dwg", L"C:\\kept.dwg", false}, {L"C:\\gone.dwg", L"C:\\Gone.DWG", true},
               {L"C:\\gone.dwg", L"C:\\roof.dwg", false}, {L"", L"C:\\roof.dwg", false},
               {L"D:\\away.dwg", L"d:\\Away.dwg", true},  {L"", L"", true}};
  for (const auto& c : cases) {
    EXPECT_EQ(files.isSame(c.a, c.b), c.areSame) << c.a << c.b;
    EXPECT_EQ(files.isSame(c.b, c.a), c.areSame) << c.a << c.b;
  }
}

TEST_F(FilesTest, OffersNamesFromWhereTheUserIs) {
  for (const wchar_t* file : {L"C:\\plate.dwg", L"C:\\start\\plan.dwg", L"C:\\start\\Pläne\\a.dwg"}) {
    // The result isn't checked, since a folder may be there already: C: is, and C:\start is made
    // before C:\start\Pläne.
    files.makeFolder(std::wstring(file).substr(0, std::wstring(file).rfind(L'\\')));
    ASSERT_EQ(files.replace(file, "x"), FileStatus::Ok);
  }
  files.startFolder = L"C:\\start";
  using Names = std::vector<std::wstring>;
  // A bare beginning also finds plate.dwg, which lies outside the start folder. With "./" only the
  // start folder counts, and what was typed stays in front; a folder is offered with a backslash
  // at its end.
  EXPECT_EQ(filesBeginning(files, L"pla"), (Names{L"plan.dwg", L"plate.dwg"}));
  EXPECT_EQ(filesBeginning(files, L"./pl"), (Names{L"./plan.dwg", L"./Pläne\\"}));
  EXPECT_EQ(filesBeginning(files, L"pläne/"), Names{L"pläne/a.dwg"});
  EXPECT_EQ(filesBeginning(files, L"C:\\pl"), Names{L"C:\\plate.dwg"});
}

TEST_F(FilesTest, KeepsNamesThatAreNoText) {
  // These are bytes that are no UTF-8, a backslash within a name, and characters from the private
  // range U+EFxx. The name shown must lead back to the very same bytes.
  for (const std::string name : {"Gr\xFCn.dwg", "\xE4\xBD.dwg", "a\\b.dwg", "\xEE\xBE\x80.dwg",
                                 "\xEE\xBC\xAF.dwg", "Entw\xC3\xBCrfe \xF0\x9F\x98\x80.dwg"}) {
    std::ofstream(std::filesystem::path(files.real(L"C:\\")) / name) << name;
    const std::wstring shown = files.list(L"C:\\").at(0).name;
    EXPECT_EQ(text::toFileName(shown), name);
    EXPECT_EQ(text::fromFileName(text::toFileName(shown)), shown);
    EXPECT_EQ(read((L"C:\\" + shown).c_str()), name);
    EXPECT_EQ(read((L"C:\\" + text::fromUtf8(text::toUtf8(shown))).c_str()), name) << "kept in a drawing";
    // The file has to go before the next round, which takes the first entry of the list as its
    // own.
    EXPECT_EQ(files.remove(L"C:\\" + shown), FileStatus::Ok);
  }
  // U+EF2F and U+EF00 come out as their own UTF-8 bytes, not as the slash and the zero byte that
  // their low halves would give.
  EXPECT_EQ(text::toFileName(L"..\xEF2F..\xEF00"), text::toUtf8(L"..\xEF2F..\xEF00"));
}

TEST_F(FilesTest, KeepsTheOldFileWholeWhenANewOneCannotBeWritten) {
  ASSERT_EQ(files.replace(L"C:\\a.dwg", "old"), FileStatus::Ok);
  for (const auto operation : {Files::Operation::Write, Files::Operation::Rename}) {
    // The second operation from here on fails, so b.dwg is still written and A.dwg is not. The
    // count of 2 shows that the failed attempt left nothing beside a.dwg and b.dwg.
    files.failNth(operation, 2);
    EXPECT_EQ(files.replace(L"C:\\b.dwg", "b"), FileStatus::Ok);
    EXPECT_EQ(files.replace(L"C:\\A.dwg", "new"), FileStatus::Failed);
    EXPECT_EQ(read(L"C:\\a.dwg"), "old");
    EXPECT_EQ(files.list(L"C:").size(), 2u);
  }
  EXPECT_EQ(files.replace(L"C:\\A.dwg", "new"), FileStatus::Ok);
  EXPECT_EQ(read(L"C:\\a.dwg"), "new");
  EXPECT_EQ(files.list(L"C:").size(), 2u);
}

TEST_F(FilesTest, GivesNoRightsThatNobodyHad) {
  // The third argument names a file that doesn't exist, so there are no rights to take over. The
  // new file may then have no bits beyond 0666, such as the right to execute.
  ASSERT_EQ(files.replace(L"C:\\a.bak", "old", L"C:\\gone.dwg"), FileStatus::Ok);
  const auto rights = std::filesystem::status(files.real(L"C:\\a.bak")).permissions();
  EXPECT_EQ(rights & ~std::filesystem::perms(0666), std::filesystem::perms::none);
}

TEST_F(FilesTest, KeepsTheRightsOfColleagues) {
  ASSERT_EQ(files.replace(L"C:\\a.dwg", "old"), FileStatus::Ok);
  const std::string path = files.real(L"C:\\a.dwg");
  // A group other than the session's own shows that replacing carries the group over, since a
  // newly made file would normally get the session's. Giving a file to that group takes special
  // rights, hence the skip.
  const gid_t theirs = getegid() + 1;
  if (chown(path.c_str(), getuid(), theirs) != 0) GTEST_SKIP() << "this user can't give files to that group";
  ASSERT_EQ(chmod(path.c_str(), 0664), 0);
  ASSERT_EQ(files.replace(L"C:\\a.dwg", "new"), FileStatus::Ok);
  struct stat status {};
  ASSERT_EQ(stat(path.c_str(), &status), 0);
  EXPECT_EQ(status.st_gid, theirs);
  EXPECT_EQ(status.st_mode & 0777, 0664u);
}

TEST_F(FilesTest, RemovesWhatKilledSessionsLeft) {
  for (const wchar_t* left : {L"C:\\~kstx0.tmp", L"C:\\~kstx7.tmp", L"C:\\~mine.tmp"})
    std::ofstream(files.real(left)) << "half";
  // This one is held for the length of the test, so it counts as in use and stays. The unheld
  // ~kstx0.tmp and ~kstx7.tmp go during the replace, while ~mine.tmp doesn't fit the pattern and
  // stays too.
  const OwnedFile other(files.real(L"C:\\~kstx1.tmp"), 0600);
  ASSERT_EQ(files.replace(L"C:\\a.dwg", "new"), FileStatus::Ok);
  std::wstring names;
  for (const Files::Entry& entry : files.list(L"C:")) names += entry.name + L" ";
  EXPECT_EQ(names, L"a.dwg ~kstx1.tmp ~mine.tmp ");
}

// Another thread waits as another session does.
TEST_F(FilesTest, AreReplacedByOneSessionAtATime) {
  ASSERT_EQ(files.replace(L"C:\\Plan.dwg", "old"), FileStatus::Ok);
  const std::string there = files.real(L"C:\\Plan.dwg"), later = files.real(L"C:\\PLAN2.dwg");
  std::thread([&] {
    // Whoever holds the turn can replace the file; the inner thread is refused, even for
    // plan2.dwg, which doesn't exist and was claimed in another case. Both turns end with this
    // thread, so the replace after the join works again.
    const FileTurn turn(there), second(later);
    EXPECT_EQ(files.replace(L"C:\\plan.dwg", "mine"), FileStatus::Ok);
    std::thread([&] {
      EXPECT_EQ(files.replace(L"C:\\plan.dwg", "other"), FileStatus::NoAccess);
      EXPECT_EQ(files.replace(L"C:\\plan2.dwg", "other"), FileStatus::NoAccess);
    }).join();
  }).join();
  EXPECT_EQ(read(L"C:\\plan.dwg"), "mine");
  EXPECT_EQ(files.replace(L"C:\\plan.dwg", "new"), FileStatus::Ok);
  EXPECT_EQ(files.list(L"C:\\").size(), 1u);
}

TEST_F(FilesTest, TellsWhyAFileCannotBeWrittenOrRead) {
  std::string contents;
  ASSERT_EQ(files.replace(L"C:\\fixed.dwg", "old"), FileStatus::Ok);
  std::filesystem::permissions(files.real(L"C:\\fixed.dwg"), std::filesystem::perms::owner_read);
  EXPECT_EQ(files.replace(L"C:\\fixed.dwg", "new"), FileStatus::NoAccess);
  EXPECT_EQ(files.remove(L"C:\\fixed.dwg"), FileStatus::NoAccess);
  EXPECT_EQ(read(L"C:\\fixed.dwg"), "old");
  // A missing folder is NotFound, while a folder used as a file is NoAccess.
  EXPECT_EQ(files.replace(L"C:\\gone\\a.dwg", "new"), FileStatus::NotFound);
  EXPECT_EQ(files.read(L"C:\\gone\\a.dwg", contents), FileStatus::NotFound);
  EXPECT_EQ(files.remove(L"C:\\gone\\a.dwg"), FileStatus::NotFound);
  EXPECT_EQ(files.read(L"C:\\", contents), FileStatus::NoAccess);
  EXPECT_EQ(files.replace(L"C:\\", "new"), FileStatus::NoAccess);
}

TEST_F(FilesTest, LeavesDevicesAlone) {
  const std::string device = files.real(L"C:\\device");
  // Opening a pipe waits until somebody opens its other end, so a replace that simply opened a.dwg
  // could hang. The link must not be replaced either, neither by writing nor by moving a file onto
  // it.
  ASSERT_EQ(mkfifo(device.c_str(), 0600), 0);
  std::filesystem::create_symlink(device, files.real(L"C:\\a.dwg"));
  ASSERT_EQ(files.replace(L"C:\\b.dwg", "new"), FileStatus::Ok);
  EXPECT_EQ(files.replace(L"C:\\a.dwg", "new"), FileStatus::NoAccess);
  EXPECT_EQ(files.move(L"C:\\b.dwg", L"C:\\a.dwg"), FileStatus::NoAccess);
  EXPECT_TRUE(std::filesystem::is_fifo(device));
}

TEST(Files, RemovesOnlyTheDriveItMade) {
  const std::filesystem::path given = std::filesystem::path(testing::TempDir()) / "given-drive";
  std::filesystem::create_directories(given);
  std::filesystem::path made;
  {
    // Both objects end with this block: the folder that own made goes with it, while the one given
    // to other stays. The last remove succeeds only if that folder is still there.
    Files own, other;
    made = own.real(L"C:\\");
    ASSERT_TRUE(std::filesystem::is_directory(made));
    other.setDriveC(given);
  }
  EXPECT_FALSE(std::filesystem::exists(made));
  EXPECT_TRUE(std::filesystem::remove(given));
}

}  // namespace
