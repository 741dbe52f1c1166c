/*
 * Takes the text form of a stored drawing with ten lines on a layer of their own, damages it, and
 * counts the lines that recovery still finds in model space. One test cuts the text off ever
 * later, the other drops a single text line at each place in turn. Both start from the same text,
 * which the fixture's constructor makes anew for each test.
 */
#include "host/kxdb/damaged_drawing.h"

#include "host/kxdb/drawing_file.h"
#include "tests/host/kxdb/drawing_test.h"

namespace {

class DamagedDrawingTest : public DrawingTest {
 protected:
  DamagedDrawingTest() {
    const KxDbObjectId walls = addLayer(L"Walls");
    for (int i = 1; i <= 10; ++i) addLine({static_cast<double>(i), 0, 0}, walls);
    text = toText(storedDrawing(drawing));
  }

  static int lineCount(const KxDbDatabase& recovered) {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(recovered.modelSpaceId());
    return space->entityIds().length();
  }

  std::string text;
};

TEST_F(DamagedDrawingTest, KeepsWhatLiesBeforeACut) {
  int least = 0;
  for (std::size_t size = text.find("KxDbLine"); size < text.size(); size += 20) {
    const auto recovered = recoverDrawing(text.substr(0, size));
    // A piece that is too short may give no drawing at all and doesn't count.
    if (!recovered) continue;
    EXPECT_GE(lineCount(*recovered), least) << size;
    least = lineCount(*recovered);
  }
  // The last piece lacks at most 20 characters of the text.
  EXPECT_EQ(least, 10);
}

TEST_F(DamagedDrawingTest, LosesOneObjectWithALostLine) {
  for (std::size_t start = 0; start < text.size(); start = text.find('\n', start) + 1) {
    const std::size_t end = text.find('\n', start) + 1;
    const auto recovered = recoverDrawing(text.substr(0, start) + text.substr(end));
    ASSERT_TRUE(recovered) << start;
    EXPECT_GE(lineCount(*recovered), 9) << text.substr(start, end - start);
    EXPECT_TRUE(recovered->layerZero().isValid());
  }
  EXPECT_FALSE(recoverDrawing("no drawing"));
  EXPECT_FALSE(recoverDrawing(""));
}

}  // namespace
