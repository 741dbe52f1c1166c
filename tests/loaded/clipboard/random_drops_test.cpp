/*
 * Drags a file or the chosen objects over a drawing at random and checks that what is let go lies
 * where the preview last showed it. seen() has the view replay itself into a list of pixel lines,
 * and dropSomething() compares such lists from before, during and after the drag. turn() changes
 * the user coordinates and the view before each drag, so that the two have to agree under slanted
 * views too.
 */
#include "host/view/drawing_view.h"
#include "kxgs/slide_player.h"
#include "tests/loaded/clipboard/clipboard_test.h"
#include "tests/support/random_numbers.h"

namespace {

// The lines that a view shows, in pixels.
class SeenLines : public KxGsSlidePlayer {
 public:
  void setColor(const KxCmEntityColor&) override {}
  void addPolyline(int count, const POINT* points, bool) override {
    lines.push_back({points, points + count});
  }
  void addFilledPolygon(int, const POINT*, bool) override {}

  // Rounding may move an end by a pixel.
  bool has(const std::vector<POINT>& line) const {
    return std::any_of(lines.begin(), lines.end(), [&](const std::vector<POINT>& other) {
      // Both the number of points and their direction must agree. An end at 100,50 matches 101,49
      // but not 102,50.
      return std::equal(line.begin(), line.end(), other.begin(), other.end(),
                        [](const POINT& a, const POINT& b) {
                          return std::abs(a.x - b.x) <= 1 && std::abs(a.y - b.y) <= 1;
                        });
    });
  }

  std::vector<std::vector<POINT>> lines;
};

class RandomDropsTest : public ClipboardTest {
 protected:
  int below(int limit) { return static_cast<int>(random_() % static_cast<unsigned>(limit)); }
  std::wstring pixel() { return text::format(L"%d %d", 100 + below(900), 100 + below(600)); }
  void run(const std::wstring& step) {
    log_ += step + L"\n";
    type({step.c_str()});
  }

  SeenLines seen() {
    SeenLines all;
    host.documents.current()->view.surface.replay(&all, 0);
    return all;
  }

  void turn() {
    run(text::format(L"ucs %s %d", below(2) ? L"z" : L"y", below(60)));
    KxGsView& view = *host.documents.current()->view.surface.gsView();
    const KxGePoint3d target{200, 150, 0};
    // The eye is 100 above the target and at most 50 aside in x and y, so the drawing is seen
    // aslant but never edge-on to the world's plane.
    view.setView(target + KxGeVector3d{below(100) - 50.0, below(100) - 50.0, 100}, target,
                 {below(20) - 10.0, 10, 0}, 600, 400);
  }

  void dropSomething() {
    const std::size_t before = all<KxDbLine>().size();
    const int kind = below(3);  // a file, or chosen objects that are moved or copied
    if (kind > 0) type({L"select all", L""});
    const SeenLines drawn = seen();
    run(kind == 0 ? L"!carry file C:\\part.dwg" : L"!carry chosen " + pixel());
    // Up to two stops on the way, some of them left again; only the last place may count.
    for (int i = below(3); i > 0; --i) {
      run(L"!over " + pixel());
      if (below(3) == 0) run(L"!leave");
    }
    const std::wstring at = pixel();
    run((kind == 2 ? L"!over ctrl " : L"!over ") + at);
    // Must be taken before the button is let go, while the preview is still shown.
    const SeenLines previewed = seen();
    const bool givesUp = below(4) == 0;
    run(givesUp ? L"!giveup" : L"!letgo");
    if (givesUp) {
      EXPECT_EQ(all<KxDbLine>().size(), before);
      return;
    }
    // The file brings its one line, moving keeps the number and copying doubles it: three lines
    // become 4, 3 or 6.
    EXPECT_EQ(all<KxDbLine>().size(), kind == 0 ? before + 1 : before * static_cast<std::size_t>(kind));
    const SeenLines dropped = seen();
    // The drawing's own lines are replayed first, so those beyond their number are the preview's.
    for (std::size_t i = drawn.lines.size(); i < previewed.lines.size(); ++i)
      EXPECT_TRUE(dropped.has(previewed.lines[i]));
    // Without this, a preview that showed nothing would pass the loop above.
    EXPECT_GT(previewed.lines.size(), drawn.lines.size());
    if (below(2) == 0) return;
    // One u must take back the whole drop.
    run(L"u");
    EXPECT_EQ(all<KxDbLine>().size(), before);
    for (const auto& line : drawn.lines) EXPECT_TRUE(seen().has(line));
  }

  RandomNumbers random_;
  std::wstring log_;
};

TEST_F(RandomDropsTest, LieWhereThePreviewShowedThem) {
  type({L"line 10,10 70,30", L"", L"layout Layout1", L"saveas", L"C:\\part.dwg", L""});
  // Saved under another name, so that the open drawing isn't the file that is dragged into it.
  type({L"layout Model", L"saveas", L"C:\\other.dwg", L""});
  for (int i = 0; i < 12 && !HasFailure(); ++i) {
    turn();
    dropSomething();
    // Copying doubles the lines, and twelve rounds of it could make 4096 of one.
    if (all<KxDbLine>().size() > 30) type({L"erase", L"all", L"", L"line 10,10 70,30", L""});
  }
  if (HasFailure()) std::cerr << text::toUtf8(log_);
}

}  // namespace
