/*
 * Lets three people work on one drawing and one list of parts at once, each as a process of its
 * own started from a thread. Whatever the program told them was saved must be in the files
 * afterwards. The threads collect the expected radii in saved, and once they have ended the test
 * reads the drawing itself and compares.
 */
#include <atomic>
#include <fstream>
#include <mutex>
#include <set>
#include <thread>

#include "host/host.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "kxdb/database.h"
#include "platform/strings/file_names.h"
#include "tests/support/module.h"

namespace {

// Several people with homes of their own, who work on the same files at the same time.
class SharedFiles : public testing::Test {
 protected:
  SharedFiles() : folder_(std::filesystem::path(testing::TempDir()) / ("shared" + std::to_string(getpid()))) {
    std::filesystem::create_directories(folder_);
  }
  ~SharedFiles() override { std::filesystem::remove_all(folder_); }

  std::string path(const std::string& name) const { return (folder_ / name).native(); }

  // What the program shows while it does the lines.
  std::string session(int person, const std::string& lines) const {
    // Script and home carry the person's number, so that the people share nothing but the drawing
    // and the list.
    const std::string script = path("lines" + std::to_string(person));
    std::ofstream(script) << lines;
    const std::string program = std::filesystem::path(kModulePath).parent_path() / "kstx";
    const std::string command = "KSTX_HOME='" + path("home" + std::to_string(person)) + "' '" + program +
                                "' '" + script + "' 2>&1 </dev/null";
    std::string shown;
    FILE* output = popen(command.c_str(), "r");
    // Reads until the program closes its output, so a session returns with all it has shown.
    for (int c; (c = std::fgetc(output)) != EOF;) shown += static_cast<char>(c);
    pclose(output);
    return shown;
  }

  std::string drawCircles(const std::vector<int>& radii) const {
    std::string lines;
    // Opens and closes the drawing for every circle, which gives the others a chance to come
    // between.
    for (const int radius : radii)
      lines += "open " + path("plan.dwg") + "\ncircle 0,0 " + std::to_string(radius) + "\nqsave\nclose\n";
    return lines;
  }
  std::string editInPlace(int radius) const {
    return "xattach\n" + path("plan.dwg") + "\n0,0\n-refedit 1,0\nok\n\n\ncircle 0,0 " +
           std::to_string(radius) + "\nrefclose save\n!click ok\n";
  }
  // Person 0 writes a1, person 1 a2 and person 2 a3, so a lost cell shows whose it was.
  std::string writeCell(int person, const std::string& text) const {
    return "table 0,0 3 1\ntable link\nlast\nA1:A3\nparts\n" + path("parts.csv") + "\ntable edit last a" +
           std::to_string(person + 1) + "\n!key ctrl+a\n" + text +
           "\n!key ctrl+enter\ndatalinkupdate write\nall\n";
  }

  const std::filesystem::path folder_;
};

int countOf(const std::string& text, const std::string& part) {
  int count = 0;
  for (std::size_t at = text.find(part); at != text.npos; at = text.find(part, at + 1)) ++count;
  return count;
}

bool isEdited(const std::string& shown) {
  // The first message alone isn't enough, since it may stand beside a refusal.
  return countOf(shown, "All changes to the reference will be saved") > 0 &&
         countOf(shown, "still being edited") == 0;
}

TEST_F(SharedFiles, HoldAllThatWasToldAsSaved) {
  constexpr int kPeople = 3, kEach = 8;
  session(0, "circle 0,0 1\nsaveas " + path("plan.dwg") + "\n");
  std::ofstream(path("parts.csv")) << "a\nb\nc\n";
  // The circle with which the drawing was made.
  std::set<int> saved{1};
  std::mutex mine;
  std::vector<std::jthread> people;
  for (int person = 0; person < kPeople; ++person)
    people.emplace_back([&, person] {
      std::vector<int> radii;
      // Nobody shares a radius: person 1 draws 200 to 207 and edits in 208, so a radius tells who
      // drew it.
      for (int i = 0; i < kEach; ++i) radii.push_back(100 * (person + 1) + i);
      const int told = countOf(session(person, drawCircles(radii)), "\nSaved ");
      const int edited = 100 * (person + 1) + kEach;
      // Who is refused begins anew, and who is asked something else, since others have just changed the file.
      while (!isEdited(session(person, editInPlace(edited)))) continue;
      while (session(person, writeCell(person, "cell" + std::to_string(person))).find("parts: written") ==
             std::string::npos)
        continue;
      // The sessions run without the lock, and just the shared set needs it.
      const std::lock_guard lock(mine);
      saved.insert(radii.begin(), radii.begin() + told);
      saved.insert(edited);
    });
  // Destroying a jthread joins it, so saved is complete and no longer written when it is read
  // below.
  people.clear();

  Host host;
  KxDbDatabase drawing(false);
  ASSERT_EQ(drawing.readDwgFile(text::fromFileName(path("plan.dwg"))), Kstx::eOk);
  std::set<int> there;
  const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.modelSpaceId());
  for (const KxDbObjectId id : space->entityIds())
    if (const KxDbObjectPointer<KxDbCircle> circle(id); circle)
      there.insert(static_cast<int>(circle->radius()));
  // Equal sets mean that no circle told as saved is lost, and that none is there which wasn't
  // told.
  EXPECT_EQ(there, saved);
  std::stringstream list;
  list << std::ifstream(path("parts.csv")).rdbuf();
  EXPECT_EQ(list.str(), "cell0\ncell1\ncell2\n");
}

}  // namespace
