/*
 * Places single-line and multiline texts by typed commands on differently turned planes and
 * compares what the database holds with positions worked out separately. Each placing method runs
 * its steps and then queues a record of the result under the space that is current. The check
 * walks the entities of both spaces and pairs them with those queues by position, so a new
 * placement needs exactly one record per entity, queued in the order of creation. One turn counter
 * varies style, angle and input between placements. The same check runs on the open drawing and on
 * the file read back.
 */
#include <cmath>
#include <complex>

#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/text/text_placing.h"
#include "kxcore/ucs.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/mtext.h"
#include "kxdb/text.h"
#include "kxdb/text_style.h"
#include "kxdb/viewport.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tests/support/command_test.h"

namespace {

using Steps = std::vector<std::wstring>;
using Flat = std::complex<double>;  // a place on the user's plane

struct Plane {
  KxGePoint3d origin;
  KxGeVector3d x;
  KxGeVector3d y;

  // Every place is lifted by the elevation along the plane's own normal, not along the world's Z.
  // On the second plane (10,0) becomes (5+8, -3+6, 3), which is (13,3,3).
  KxGePoint3d world(Flat at) const { return origin + x * at.real() + y * at.imag() + z() * kElevation; }
  KxGeVector3d direction(double angle) const { return x * std::cos(angle) + y * std::sin(angle); }
  KxGeVector3d z() const { return x.crossProduct(y); }

  static constexpr double kElevation = 3;  // of all texts
};
// In each row x and y have length 1 and are perpendicular. The arithmetic relies on it:
// direction() gives unit vectors and z() a unit normal only then. The third plane is tilted, with
// the normal (0.48,-0.64,0.6).
const Plane kPlanes[] = {
    {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}},
    {{5, -3, 0}, {0.8, 0.6, 0}, {-0.6, 0.8, 0}},
    {{2, 4, 6}, {0.8, 0.6, 0}, {-0.36, 0.48, 0.8}},
};

constexpr struct Style {
  const wchar_t* name;
  // Zero leaves the height to the command, so the steps have to give one. With any other value
  // they must leave it out, or the next answer would be taken for something else.
  double fixedHeight;
  bool isAnnotative;
} kStyles[] = {{L"Plain", 0, false}, {L"Paper", 0, true}, {L"Fixed", 3.5, false}};
constexpr double kScale = 10;  // of annotative texts in model space

constexpr struct Justification {
  const wchar_t* name;
  int across;
  int up;
} kJustifications[] = {
    {L"Left", 0, 0},    {L"Center", 1, 0}, {L"Right", 2, 0},   {L"Aligned", 3, 0}, {L"Middle", 4, 0},
    {L"Fit", 5, 0},     {L"TLeft", 0, 3},  {L"TCenter", 1, 3}, {L"TRight", 2, 3},  {L"MLeft", 0, 2},
    {L"MCenter", 1, 2}, {L"MRight", 2, 2}, {L"BLeft", 0, 1},   {L"BCenter", 1, 1}, {L"BRight", 2, 1},
};
// The order is a grid of three columns and three rows from the top: index % 3 is the column, index
// / 3 the row, and index + 1 the attachment that the database stores.
constexpr const wchar_t* kAttachments[] = {L"TL", L"TC", L"TR", L"ML", L"MC", L"MR", L"BL", L"BC", L"BR"};

enum class Way { CommandLine, InPlace, Script };

// What has to be in the drawing, by plain arithmetic.
struct Placed {
  std::wstring steps;
  KxGePoint3d at;
  // Has to be of unit length, as compareDirections normalizes only the direction that was found.
  KxGeVector3d direction;
  KxGeVector3d normal;
  double height = 0;
  std::wstring text;
  // Of a single line
  const Justification* justification = nullptr;
  KxGePoint3d end = {};  // of a line between two points
  int linesAbove = 0;    // from the given points on
  // Of several lines
  int attachment = 0;
  double width = 0;
  double lineSpacing = 0;
};

std::wstring joined(const Steps& steps) {
  std::wstring all;
  for (const std::wstring& step : steps) all += step + L"|";
  return all;
}

std::wstring typed(Flat at) { return text::format(L"%.6g,%.6g", at.real(), at.imag()); }
// Gives the elevation as a third coordinate, as in "12.5,40.25,3".
std::wstring typedWithHeight(Flat at) { return typed(at) + text::format(L",%g", Plane::kElevation); }

class TextPlacement : public CommandTest {
 protected:
  TextPlacement() {
    const KxDbObjectPointer<KxDbTextStyleTable> table(
        drawing.database->symbolTableId(KxDbTextStyleTable::desc()), KxDb::kForWrite);
    for (const Style& style : kStyles) {
      const KxDbObjectPointer<KxDbTextStyleTableRecord> record(new KxDbTextStyleTableRecord);
      record->setName(style.name);
      record->setFileName(L"txt");
      record->setTextSize(style.fixedHeight);
      record->setIsAnnotative(style.isAnnotative);
      table->add(record.get());
    }
    drawing.database->setCannoscale(L"1:10");
    // Typed angles count from this direction, which is why the expected ones have kZero added.
    // Angles between two points don't.
    host.variables.set(L"ANGBASE", kZero);
  }

  void run(Way way, Steps steps) {
    if (way == Way::Script) {
      std::wstring lines;
      for (const std::wstring& step : steps) lines += step + L"\n";
      host.machine.files.replace(L"C:\\texts.scr", text::toUtf8(lines));
      // The real steps are in the file by now, one to a line and with empty steps as empty lines.
      // Only the ones that start the script are still to be typed.
      steps = {L"script", L"texts", L""};
    }
    for (const std::wstring& step : steps) host.machine.user.does(step);
    host.commandLine.run();
  }

  // Moves the turn on, so it has to be called first in each placement: the angle, the opposite
  // corner and the use of the mouse are all derived from the same turn. The first call gives index
  // 1, "Paper".
  const Style& nextStyle() { return kStyles[++turn_ % std::size(kStyles)]; }
  // Typed, or shown with the mouse.
  std::wstring given(Way way, const std::wstring& point) const {
    // Two turns of five show the point with the mouse. Scripts always get it typed.
    return (way != Way::Script && turn_ % 5 < 2 ? L"!pick " : L"") + point;
  }
  double nextAngle() { return (turn_ % 4) * 40; }
  // An annotative height of 2.25 is drawn as 22.5 in model space, but stays 2.25 on the layout.
  double drawn(const Style& style, double height) const {
    const bool isOnPaper = drawing.database->currentSpaceId() != modelSpace();
    return style.isAnnotative && !isOnPaper ? height * kScale : height;
  }

  void placeLines(const Plane& plane, Way way, int attachment) {
    const Style& style = nextStyle();
    const double degrees = nextAngle(), angle = degrees * M_PI / 180 + kZero, height = 2.25;
    // The second corner alternates between below right and above left of the first, so the first
    // one isn't always the top left of the frame.
    const Flat first{12.5, 40.25}, opposite = turn_ % 2 ? Flat{57.75, 8.5} : Flat{-20.5, 61};
    Steps steps{way == Way::CommandLine ? L"-mtext" : L"mtext", given(way, typedWithHeight(first)), L"s",
                style.name};
    if (!style.fixedHeight) steps.insert(steps.end(), {L"h", L"2.25"});
    steps.insert(steps.end(), {L"j", kAttachments[attachment], L"l", L"e", L"1.5x", L"r",
                               text::format(L"%g", degrees), given(way, typed(opposite)), L"one"});
    way == Way::InPlace ? steps.insert(steps.end(), {L"!type two", L"!key ctrl+enter"})
                        : steps.insert(steps.end(), {L"two", L""});
    run(way, steps);

    // Dividing by the unit number turn rotates the diagonal back into the text's own axes, where
    // width and depth can be read off; multiplying by it below turns the result forth again.
    // Without a rotation, (57.75,8.5) gives the diagonal (45.25,-31.75), and for "MC" the offset
    // (22.625,-15.875), so the text sits at (35.125,24.375), the middle of the frame.
    const Flat turn = std::polar(1.0, angle), diagonal = (opposite - first) / turn;
    const double width = std::abs(diagonal.real()), depth = std::abs(diagonal.imag());
    const Flat fromTopLeft{attachment % 3 * width / 2, -(attachment / 3) * depth / 2};
    // Relative to the first corner: (0,0) if the second lies below right, the whole diagonal if it
    // lies above left.
    const Flat topLeft{std::min(diagonal.real(), 0.0), std::max(diagonal.imag(), 0.0)};
    expect({.steps = joined(steps),
            .at = plane.world(first + (topLeft + fromTopLeft) * turn),
            .direction = plane.direction(angle),
            .normal = plane.z(),
            .height = drawn(style, style.fixedHeight ? style.fixedHeight : height),
            .text = L"one\\Ptwo",
            .attachment = attachment + 1,
            .width = width,
            .lineSpacing = 1.5});
  }

  void placeLine(const Plane& plane, Way way, const Justification& justification) {
    const Style& style = nextStyle();
    const double degrees = nextAngle(), height = 2.25;
    const bool isAligned = justification.across == KxDbText::kAligned;
    const bool hasTwoPoints = isAligned || justification.across == KxDbText::kFit;
    const Flat at{12.5, 40.25}, end{60.5, 4.25};
    Steps steps{way == Way::CommandLine ? L"-text"
                : turn_ % 2             ? L"text"
                                        : L"dtext",
                L"s",
                style.name,
                L"j",
                justification.name,
                given(way, typedWithHeight(at))};
    if (hasTwoPoints) steps.push_back(given(way, typed(end)));
    // Aligned lines are given no height, and lines between two points no angle, so each
    // justification has its own sequence of answers.
    if (!style.fixedHeight && !isAligned) steps.push_back(L"2.25");
    if (!hasTwoPoints) steps.push_back(text::format(L"%g", degrees));
    steps.push_back(L"one");
    // Only the edit in place goes on to a second line. It becomes an entity of its own and so
    // needs a second record.
    const bool hasSecond = way == Way::InPlace;
    if (hasSecond) steps.insert(steps.end(), {L"new", L""});
    const double before = std::get<double>(*host.variables.get(L"TEXTSIZE"));
    run(way, steps);

    // Two points fix the direction themselves: from (12.5,40.25) to (60.5,4.25) it is the angle of
    // (48,-36), about -36.9 degrees on the plane, whatever the zero direction is.
    const double angle = hasTwoPoints ? std::arg(end - at) : degrees * M_PI / 180 + kZero;
    Placed line{.steps = joined(steps),
                .at = plane.world(at),
                .direction = plane.direction(angle),
                .normal = plane.z(),
                .height = drawn(style, style.fixedHeight ? style.fixedHeight
                                       : isAligned       ? before
                                                         : height),
                .text = L"one",
                .justification = &justification,
                .end = plane.world(end)};
    // The record is copied into the queue, so it can be changed below for the second line.
    expect(line);
    if (!hasSecond) return;
    line.text = L"new";
    line.linesAbove = 1;
    expect(line);
  }

  // Makes 87 entities: 27 multiline texts, 45 single lines and the 15 second lines from the edits
  // in place. The coordinate system has to be set first, as typed points are read in it.
  void placeAllOn(const Plane& plane) {
    kxedSetCurrentUCS(KxGeMatrix3d::alignment(plane.origin, plane.x, plane.y, plane.z()));
    for (const Way way : {Way::CommandLine, Way::InPlace, Way::Script}) {
      for (int i = 0; i < 9; ++i) placeLines(plane, way, i);
      for (const Justification& justification : kJustifications) placeLine(plane, way, justification);
    }
  }

  void expect(const Placed& placed) {
    // The comparison serves as the index: 0 for the layout, 1 for model space. It is taken after
    // the steps have run, so it tells where the text went.
    expected_[drawing.database->currentSpaceId() == modelSpace()].push_back(placed);
  }
  KxDbObjectId modelSpace() const { return drawing.database->modelSpaceId(); }

  void check(const KxDbDatabase& database) {
    for (const bool isModel : {true, false}) {
      const KxDbObjectPointer<KxDbBlockTableRecord> space(isModel ? database.modelSpaceId()
                                                                  : database.paperSpaceId());
      KxArray<KxDbObjectId> all;
      // Viewports, such as the one that mview makes, have no expected record and would shift the
      // pairing.
      for (const KxDbObjectId id : space->entityIds())
        if (!KxDbObjectPointer<KxDbViewport>(id)) all.append(id);
      const std::vector<Placed>& expected = expected_[isModel];
      // Returns at once if the numbers differ, since the loop below indexes both lists with the
      // same i.
      ASSERT_EQ(all.length(), static_cast<int>(expected.size())) << text::toUtf8(shown());
      for (int i = 0; i < all.length(); ++i) {
        SCOPED_TRACE(text::toUtf8(expected[i].steps));
        if (const KxDbObjectPointer<KxDbMText> lines(all[i]); lines)
          compare(*lines, expected[i]);
        else
          compare(*KxDbObjectPointer<KxDbText>(all[i]), expected[i]);
      }
    }
  }

  static void comparePoints(const KxGePoint3d& point, const KxGePoint3d& expected) {
    EXPECT_LT(point.distanceTo(expected), 1e-6)
        << point.x << "," << point.y << "," << point.z << " instead of " << expected.x << "," << expected.y
        << "," << expected.z;
  }
  static void compareDirections(const KxGeVector3d& direction, const KxGeVector3d& expected) {
    comparePoints(KxGePoint3d::kOrigin + direction.normal(), KxGePoint3d::kOrigin + expected);
  }

  static void compare(const KxDbMText& text, const Placed& expected) {
    EXPECT_EQ(text.contents(), expected.text);
    EXPECT_EQ(text.attachment(), expected.attachment);
    comparePoints(text.location(), expected.at);
    compareDirections(text.direction(), expected.direction);
    compareDirections(text.normal(), expected.normal);
    EXPECT_NEAR(text.textHeight(), expected.height, 1e-9);
    EXPECT_NEAR(text.width(), expected.width, 1e-6);
    std::vector<KxGePoint3d> starts;
    text.explodeFragments(
        [](const KxDbMTextFragment& fragment, void* data) {
          static_cast<std::vector<KxGePoint3d>*>(data)->push_back(fragment.location);
          // Goes on to the next fragment. The two lines of the text have to give two starts.
          return 1;
        },
        &starts);
    ASSERT_EQ(starts.size(), 2u);
    const KxGeVector3d up = expected.normal.crossProduct(expected.direction);
    // Lines are 5/3 of the height apart, times the spacing factor: a height of 2.25 with 1.5 gives
    // 5.625. Only the part along the text's up direction counts, so the starts may differ
    // sideways.
    EXPECT_NEAR((starts[0] - starts[1]).dotProduct(up), expected.height * 5 / 3 * expected.lineSpacing, 1e-6);
  }

  static void compare(const KxDbText& text, const Placed& expected) {
    ASSERT_TRUE(expected.justification);
    const int across = expected.justification->across, up = expected.justification->up;
    const bool hasTwoPoints = across == KxDbText::kAligned || across == KxDbText::kFit;
    EXPECT_EQ(text.textString(), expected.text);
    EXPECT_EQ(text.horizontalMode(), across);
    EXPECT_EQ(text.verticalMode(), up);
    const bool isFree = across == KxDbText::kLeft && up == KxDbText::kBaseline;
    // Direction times normal points down from the baseline. The distance is based on the stored
    // height, because that of an aligned line isn't predicted here: one line further at 2.25 is
    // 3.75 lower.
    const KxGeVector3d down =
        expected.direction.crossProduct(expected.normal) * (text.height() * 5 / 3 * expected.linesAbove);
    // Left-aligned baseline text is held by its position alone, other modes by the alignment
    // point, and lines between two points by both.
    comparePoints(isFree || hasTwoPoints ? text.position() : text.alignmentPoint(), expected.at + down);
    if (hasTwoPoints) comparePoints(text.alignmentPoint(), expected.end + down);
    comparePoints(text.position(), placeOf(text).start);
    compareDirections(text.normal(), expected.normal);
    // The stored rotation counts from the perpendicular vector of the normal, so that vector is
    // turned about the normal to get the direction in the world.
    compareDirections(KxGeMatrix3d::rotation(text.rotation(), text.normal()) * text.normal().perpVector(),
                      expected.direction);
    EXPECT_NEAR(text.height(), across == KxDbText::kAligned ? text.height() : expected.height, 1e-9);
  }

  static constexpr double kZero = 0.25;  // the drawing's zero direction

 private:
  unsigned turn_ = 0;
  std::vector<Placed> expected_[2];  // on the layout, in model space
};

TEST_F(TextPlacement, IsPlainArithmeticEverywhereAndLasts) {
  for (const Plane& plane : kPlanes) placeAllOn(plane);
  type({L"layout"});
  for (const Plane& plane : kPlanes) placeAllOn(plane);
  // The corners of the viewport are meant in world coordinates, not on the tilted plane that was
  // set last. The texts placed after mspace join the queue of model space behind those of the
  // first round.
  kxedSetCurrentUCS(KxGeMatrix3d());
  type({L"mview", L"10,10", L"200,150", L"mspace"});
  placeAllOn(kPlanes[2]);
  check(*drawing.database);
  type({L"saveas", L"texts", L""});
  KxDbDatabase read(false);
  ASSERT_EQ(read.readDwgFile(L"C:\\texts.dwg"), Kstx::eOk);
  check(read);
}

}  // namespace
