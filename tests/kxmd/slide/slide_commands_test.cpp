/*
 * Drives MSLIDE, MSNAPSHOT and VSLIDE as a user would and reads the resulting files back as
 * records. A small view with a round scale makes the expected pixels easy to work out by hand. The
 * other tests cover how a file name is completed, when an existing file may be replaced, what is
 * said on errors, and that a failed write leaves the old slide alone. FILEDIA is 0 from the start,
 * so names are typed unless a test asks for the dialog.
 */
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/view/drawing_surface.h"
#include "host/view/drawing_view.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "kxdb/solid.h"
#include "kxdb/text.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/kxmd/slide/slide_streams.h"
#include "tests/support/command_test.h"
#include "tests/support/full_disk.h"
#include "view/zoom.h"

namespace {

using enum SlideKind;

class SlideCommands : public CommandTest {
 protected:
  SlideCommands() {
    host.variables.set(L"FILEDIA", short{0});
    // 200 by 100 pixels show 20 by 10 units around (10, 5), so a unit is 10 pixels and the origin
    // falls on the slide's (0, 0).
    surface.views.ofModel().setViewport({{0, 100}, {200, 0}});
    surface.views.ofModel().setView({10, 5, 1}, {10, 5, 0}, KxGeVector3d::kYAxis, 20, 10);
  }

  // Both pointers close what they hold on return, so the entity is in model space and free to be
  // drawn by the next command.
  template <typename Entity, typename Fill>
  void add(Fill fill) {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<Entity> entity(new Entity);
    fill(*entity);
    EXPECT_EQ(space->appendKxDbEntity(entity.get()), Kstx::eOk);
  }
  void addLine(const KxGePoint3d& from, const KxGePoint3d& to) {
    add<KxDbLine>([&](KxDbLine& line) {
      line.setStartPoint(from);
      line.setEndPoint(to);
    });
  }

  // Fails the test when the file is missing or not whole, but still returns the records that could
  // be read.
  SlideRecordList slide(const wchar_t* path) {
    std::string bytes;
    EXPECT_EQ(host.machine.files.read(path, bytes), FileStatus::Ok) << path;
    const ReadSlide read = readSlide(bytes);
    EXPECT_TRUE(read.whole) << path;
    return read.records;
  }

  DrawingSurface& surface = drawing.view.surface;
};

TEST_F(SlideCommands, ASlideHoldsWhatTheViewShowed) {
  addLine({0, 0, 0}, {20, 10, 0});
  // Half of this line lies outside and is cut at pixel 200. The next one starts at x = 21, beyond
  // the edge, and leaves no record.
  addLine({10, 5, 0}, {30, 5, 0});
  addLine({21, 0, 0}, {30, 5, 0});
  add<KxDbSolid>([](KxDbSolid& area) {
    area.setPoints({{1, 1, 0}, {5, 1, 0}, {5, 5, 0}});
    area.setColor({KxCmEntityColor::kByACI, 3});
  });
  // The letter is drawn as a box of four strokes: height 2 from y = 1 gives pixels 10 to 30.
  add<KxDbText>([](KxDbText& text) {
    text.setPosition({10, 1, 0});
    text.setHeight(2);
    text.setTextString(L"I");
  });
  const SlideRecordList expected = {
      {Vector, 7, {{0, 0}, {200, 100}}},         {Vector, 7, {{100, 50}, {200, 50}}},
      {Fill, 3, {{10, 10}, {50, 10}, {50, 50}}}, {Vector, 7, {{101, 10}, {105, 10}}},
      {Vector, 7, {{105, 10}, {105, 30}}},       {Vector, 7, {{105, 30}, {101, 30}}},
      {Vector, 7, {{101, 30}, {101, 10}}}};
  type({L"MSLIDE", L"C:\\first"});
  EXPECT_EQ(slide(L"C:\\first.sld"), expected);

  // A slide of a shown slide has the same elements, smaller, on a background that hides the drawing.
  type({L"VSLIDE", L"C:\\first.sld", L"MSNAPSHOT", L"C:\\second"});
  // Seven records of the drawing, then the background, then the seven of the shown slide, 15 in
  // all. The shown slide takes 95 percent of the width, so 0 to 200 becomes 5 to 195.
  const SlideRecordList second = slide(L"C:\\second.sld");
  ASSERT_EQ(second.length(), 2 * expected.length() + 1);
  EXPECT_EQ(second[7], (SlideRecord{Fill, 0, {{200, 0}, {0, 0}, {0, 100}, {200, 100}}}));
  EXPECT_EQ(second[8].points[0].x, 5);
  EXPECT_EQ(second[8].points[1].x, 195);

  // A redraw takes the shown slide away; the drawing alone is left.
  surface.redraw(0);
  type({L"MSLIDE", L"C:\\third"});
  EXPECT_EQ(slide(L"C:\\third.sld"), expected);

  // At half the scale the line from x = 21 comes into view, hence one record more. A slide still
  // on show would have added its background and elements too.
  type({L"VSLIDE", L"C:\\first.sld", L"'ZOOM", L"0.5x", L"MSLIDE", L"C:\\third"});
  EXPECT_EQ(slide(L"C:\\third.sld").length(), expected.length() + 1) << "the slide has gone with its view";
}

TEST_F(SlideCommands, AskForAFile) {
  // The dot in the folder's name must not be taken for the start of an extension.
  host.machine.files.makeFolder(L"C:\\work.d");
  host.machine.files.currentFolder = L"C:\\work.d";
  // An empty answer takes the drawing's name: .DWG is dropped in either case, while .kxd stays and
  // gets .sld after it. Blanks and quotes around a typed name are removed, and an extension that
  // was typed is kept.
  const struct {
    const wchar_t *drawing, *typed, *file;
  } names[] = {{L"C:\\plan.2024.DWG", L"", L"C:\\plan.2024.sld"},
               {L"C:\\own.kxd", L"", L"C:\\own.kxd.sld"},
               {L"new", L"", L"C:\\work.d\\new.sld"},
               {L"new", L" \"C:\\work.d\\with blank\" ", L"C:\\work.d\\with blank.sld"},
               {L"new", L"picture.old", L"C:\\work.d\\picture.old"}};
  for (const auto& name : names) {
    drawing.name = name.drawing;
    type({L"MSLIDE", name.typed});
    EXPECT_TRUE(host.machine.files.exists(name.file)) << name.file;
    type({L"VSLIDE", name.typed});
  }
  // A tilde opens the dialog although FILEDIA is 0. Both escaped commands must leave no file,
  // which the count below checks.
  type({L"MSLIDE", L"~", L"!set 1152 C:\\chosen", L"!click 1", L"MSLIDE", L"!esc", L"MSLIDE", L"~", L"!esc"});
  host.variables.set(L"FILEDIA", short{1});
  type({L"VSLIDE", L"!set 1152 C:\\chosen", L"!click 1"});
  EXPECT_EQ(host.machine.files.list(L"C:\\").size(), 4u);
  EXPECT_NE(shown().find(L"输入要创建的幻灯文件的名称<C:\\work.d\\new>:"), std::wstring::npos) << shown();
}

TEST_F(SlideCommands, ReplaceOnlySlidesWithoutAQuestion) {
  const auto contents = [&](const wchar_t* file) {
    std::string text;
    host.machine.files.read(file, text);
    return text;
  };
  // The contents decide, not the name: text in a .sld file is guarded, and a slide in a .dwg file
  // is not.
  for (const wchar_t* file : {L"C:\\plan.dwg", L"C:\\notes.sld"}) {
    host.machine.files.replace(file, "work");
    // Enter, no and any other input, such as a circle command, must all leave the file as it is.
    type({L"MSLIDE", file, L"", L"MSNAPSHOT", file, L"no", L"MSLIDE", file, L"circle 5,5 3"});
    EXPECT_EQ(contents(file), "work");
    type({L"MSLIDE", file, L"yes"});
    const std::string slide = contents(file);
    EXPECT_NE(slide, "work");
    // The file now holds a slide, so the next MSLIDE replaces it unasked. The added line makes the
    // new contents differ.
    addLine({0, 0, 0}, {20, 10, 0});
    type({L"MSLIDE", file});
    EXPECT_NE(contents(file), slide);
  }
  // Not even a yes may replace the file of the open drawing; the click answers the message that
  // follows.
  type({L"saveas open", L"MSLIDE", L"C:\\open.dwg", L"yes", L"!click ok"});
  EXPECT_NE(contents(L"C:\\open.dwg").find("KxDb"), std::string::npos) << shown();
  // An empty file holds nothing to lose, so no question is asked.
  host.machine.files.replace(L"C:\\empty.sld", "");
  type({L"MSLIDE", L"C:\\empty"});
  EXPECT_NE(contents(L"C:\\empty.sld"), "");
}

TEST_F(SlideCommands, SayWhatWentWrong) {
  addLine({0, 0, 0}, {20, 10, 0});
  type({L"MSLIDE", L"C:\\whole"});
  std::string bytes;
  host.machine.files.read(L"C:\\whole.sld", bytes);
  // Takes away the two bytes of the end mark. The line before it is still complete and can be
  // drawn, but the slide counts as broken.
  host.machine.files.replace(L"C:\\cut.sld", bytes.substr(0, bytes.size() - 2));
  const struct {
    std::initializer_list<const wchar_t*> steps;
    const wchar_t* said;
  } mistakes[] = {{{L"MSLIDE", L"C:\\none\\a", L"!click 1"}, L"Error opening slide file: C:\\none\\a.sld"},
                  {{L"VSLIDE", L"C:\\none", L"!click 1"}, L"Error opening slide file: C:\\none"},
                  {{L"VSLIDE", L"C:\\who?"}, L"\n\"C:\\who?\": 文件名无效。"},
                  {{L"VSLIDE", L"C:\\cut"}, L"\nError reading slide file. *Invalid*"}};
  for (const auto& mistake : mistakes) {
    // Searching from here on finds only what this mistake printed.
    const std::size_t before = shown().size();
    type(mistake.steps);
    EXPECT_NE(shown().find(mistake.said, before), std::wstring::npos) << mistake.said << '\n' << shown();
  }
  type({L"MSLIDE", L"C:\\shown"});
  // The drawing's line, the background and the line from the cut slide make three.
  EXPECT_EQ(slide(L"C:\\shown.sld").length(), 3) << "what was read of the cut slide is shown";
}

TEST_F(SlideCommands, AFullDiskKeepsTheOldSlide) {
  addLine({0, 0, 0}, {20, 10, 0});
  type({L"MSLIDE", L"C:\\old"});
  const SlideRecordList before = slide(L"C:\\old.sld");
  // At eight bytes a line the new slide needs over 8000 bytes, so even the largest of the amounts
  // below is too small.
  for (int i = 0; i < 1000; ++i) addLine({0, 0, 0}, {20, 10, 0});
  for (const rlim_t free : {0, 100, 5000}) {
    const FullDisk full(free);
    type({L"MSLIDE", L"C:\\old"});
    EXPECT_NE(shown().find(L"\nError writing slide file: C:\\old.sld"), std::wstring::npos) << shown();
    // Emptied so that the next round must print the message itself.
    host.machine.transcript.clear();
    EXPECT_EQ(slide(L"C:\\old.sld"), before);
    // One entry means that the failed write has left no partial file beside the old slide.
    EXPECT_EQ(host.machine.files.list(L"C:\\").size(), 1u);
  }
}

}  // namespace
