#include "online/gif_file.h"
#include "online/picture_control.h"
#include "platform/machine/files.h"
#include "tests/kxmd/online/worker_test.h"
#include "tests/support/random_numbers.h"

namespace {

using namespace std::string_literals;

// Frames of one pixel each, with a table of two colours, of which the second is the background.
std::string gifOf(int frames, const std::string& control = "!\xF9\x04\x08\x0A\0\0\0"s) {
  std::string file = "GIF89a\x20\0\x10\0\x80\x01\0"s + "\0\0\0\x01\x02\x03"s;
  for (int i = 0; i < frames; ++i)
    file += control + ","s + static_cast<char>(i) + "\0\x02\0\x05\0\x06\0\0"s + "\x02\x02\x44\x01\0"s;
  return file + ";";
}

std::string jpegOf(int width, int height) {
  const auto word = [](int number) {
    return std::string{static_cast<char>(number >> 8), static_cast<char>(number)};
  };
  return "\xFF\xD8\xFF\xE0\0\x10JFIF\0\x01\x01\x01\0\x60\0\x60\0\0"s + "\xFF\xC0\0\x11\x08"s + word(height) +
         word(width) + std::string(20, 'x');
}

class Pictures : public WorkerTest {
 protected:
  Pictures() { control.Create(L"Static", L"", WS_CHILD, {}, CWnd::FromHandle(window), 1); }

  bool load(const std::string& file) {
    machine.files.makeFolder(L"C:\\files");
    machine.files.replace(L"C:\\files\\picture", file);
    return control.loadFile(L"C:\\files\\picture");
  }
  SIZE shown() const {
    RECT place;
    control.GetClientRect(&place);
    return {place.right, place.bottom};
  }

  CPictureEx control;
};

TEST_F(Pictures, AreAsLargeAsTheirFilesSay) {
  EXPECT_TRUE(load(jpegOf(200, 100)));
  EXPECT_EQ(shown().cx, 200);
  EXPECT_EQ(shown().cy, 100);
  EXPECT_TRUE(load(pngOf(30, 40)));
  EXPECT_EQ(shown().cy, 40);
  EXPECT_TRUE(load(gifOf(1)));
  EXPECT_EQ(shown().cx, 32);
  EXPECT_TRUE(control.frames().empty());
  EXPECT_FALSE(load("<html>a page instead</html>"));
  EXPECT_FALSE(load(""));
  EXPECT_FALSE(control.loadFile(L"C:\\files\\none"));
}

TEST_F(Pictures, ShowTheFirstFrameOfAnAnimatedOne) {
  ASSERT_TRUE(load(gifOf(3)));
  ASSERT_EQ(control.frames().size(), 3u);
  for (int i = 0; i < 3; ++i) {
    const auto& frame = control.frames()[static_cast<std::size_t>(i)];
    EXPECT_EQ(frame.delay, 10);
    EXPECT_EQ(frame.disposal, 2);
    EXPECT_EQ(frame.offset, (POINT{i, 2}));
    EXPECT_EQ(frame.size.cy, 6);
  }
  EXPECT_EQ(control.picture(), control.frames()[0].picture.get());
  EXPECT_FALSE(load(gifOf(0)));
}

TEST_F(Pictures, GifFilesAreNotReadPastTheirEnds) {
  GifFile gif;
  for (const std::size_t size : {3u, 12u, 13u, 18u}) {
    const std::string file = gifOf(2).substr(0, size);
    EXPECT_FALSE(readGif(std::string_view(std::vector<char>(file.begin(), file.end()).data(), size), gif))
        << size;
  }
  ASSERT_TRUE(readGif(gifOf(1), gif));
  EXPECT_EQ(gif.background, RGB(1, 2, 3));
  std::string beyond = gifOf(1);
  beyond[11] = 2;
  GifFile other;
  ASSERT_TRUE(readGif(beyond, other));
  EXPECT_EQ(other.background, RGB(255, 255, 255));
}

TEST_F(Pictures, DamagedOnesDoNoHarm) {
  RandomNumbers random;
  const std::string files[] = {gifOf(3), jpegOf(20, 30), pngOf(30, 20)};
  for (int i = 0; i < 1500; ++i) {
    std::string file = files[random() % 3];
    for (unsigned n = random() % 4; n > 0; --n) file[random() % file.size()] = static_cast<char>(random());
    file.resize(random() % 2 ? file.size() : random() % file.size());
    // In memory of its own length, so that a byte behind it would be noticed.
    const std::vector<char> exact(file.begin(), file.end());
    GifFile gif;
    readGif({exact.data(), exact.size()}, gif);
    if (i % 10 == 0) load(file);
  }
}

}  // namespace
