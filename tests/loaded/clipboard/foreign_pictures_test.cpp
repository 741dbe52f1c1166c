/*
 * Puts data of other programs on the clipboard and checks what pasting makes of it. Bitmaps go
 * through put(), are pasted as frames and are read back by picture(), which draws the newest frame
 * and takes the pixels from the recorded drawing calls. The bitmap reader is also called directly,
 * with several formats and with thousands of damaged copies. The remaining tests paste what can't
 * be used and expect a message and an unchanged drawing. Those that look for a message which may
 * come more than once clear the transcript before each command.
 */
#include "afx/ole_item.h"
#include "afx/ole_paste_special.h"
#include "afx/pictures.h"
#include "host/clipboard/clip_manager.h"
#include "kxdb/ole_frame.h"
#include "platform/machine/device_context.h"
#include "platform/machine/dib.h"
#include "platform/machine/drop_files.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/loaded/clipboard/clipboard_test.h"
#include "tests/support/module.h"
#include "tests/support/random_numbers.h"
#include "win/clipboard_formats.h"

namespace {

class ForeignClipboard : public ClipboardTest {
 protected:
  static std::vector<BYTE> file(const char* name) {
    const std::string bytes = keptFile(name);
    return {bytes.begin(), bytes.end()};
  }
  // A bitmap on the clipboard starts with its info header, so the header that only files have is
  // cut off. The file must be at least that long.
  static std::vector<BYTE> copied(const std::vector<BYTE>& file) {
    return {file.begin() + sizeof(BITMAPFILEHEADER), file.end()};
  }

  static void put(UINT format, std::vector<BYTE> bytes) {
    COleDataSource source;
    source.CacheData(format, std::move(bytes));
    source.SetClipboard();
    // Leaves the data itself on the clipboard, as the source ends with this method and couldn't
    // supply it later.
    COleDataSource::FlushClipboard();
  }

  // What the newest object shows, and at what size.
  static Pixels picture() {
    const auto frame = newest<KxDbOle2Frame>();
    // Answers an empty picture where the newest object is no frame or draws none, so callers have
    // to check the size before they read a pixel.
    if (!frame) return {};
    CMemoryDC context;
    frame->getOleClientItem()->Draw(&context, {0, 0, 610, 400});
    for (const Drawn& drawn : context.m_hDC->drawn)
      if (drawn.shape == Drawn::Picture) return drawn.pixels;
    return {};
  }
};

TEST_F(ForeignClipboard, BitmapsArePasted) {
  for (const char* name :
       {"exchange/picture-24-bits-imagemagick.bmp", "exchange/picture-16-colours-imagemagick.bmp"})
    for (const UINT format : {CF_DIB, CF_BITMAP}) {
      put(format, format == CF_DIB ? copied(file(name)) : file(name));
      type({L"PASTECLIP", L"10,20"});
      const auto expectPicture = [&] {
        const Pixels shown = picture();
        // Stops before at() reads from an empty picture. It leaves only this lambda, so the test
        // itself goes on.
        ASSERT_EQ(shown.width, 61) << name;
        ASSERT_EQ(shown.height, 40);
        // Looks at opposite corners, since rows are stored from the bottom up and a picture turned
        // upside down would have the right size all the same.
        EXPECT_EQ(shown.at(0, 0), RGB(0xC0, 0, 0));
        EXPECT_EQ(shown.at(60, 39), RGB(0, 0, 0xC0));
        EXPECT_EQ(shown.at(30, 0), RGB(0xFF, 0xFF, 0xFF));
      };
      expectPicture();
      const auto frame = newest<KxDbOle2Frame>();
      // Allows for rounding: what counts is that the frame keeps the proportions of 61 to 40
      // pixels.
      EXPECT_NEAR(frame->wcsWidth() / frame->wcsHeight(), 61.0 / 40, 0.01);
      type({L"u", L"redo"});
      expectPicture();
    }
  // Copies a frame that was itself pasted, into another drawing, so the picture has to travel with
  // it.
  type({L"COPYCLIP", L"last", L"", L"NEW", L"PASTECLIP", L"0,0"});
  EXPECT_EQ(picture().width, 61);
}

TEST_F(ForeignClipboard, BitmapsOfEveryKindHaveTheirColors) {
  // Builds a bitmap of 2 by 2 pixels as the clipboard holds it: the header, then colours or masks,
  // then the pixels.
  const auto make = [](WORD bits, DWORD compression, std::vector<DWORD> table, std::vector<BYTE> pixels) {
    const BITMAPINFOHEADER header{.biSize = 40,
                                  .biWidth = 2,
                                  .biHeight = 2,
                                  .biPlanes = 1,
                                  .biBitCount = bits,
                                  .biCompression = compression};
    std::vector<BYTE> bytes(sizeof header + 4 * table.size());
    std::memcpy(bytes.data(), &header, sizeof header);
    // An empty table may have no address, which memcpy must not be given even for zero bytes.
    if (!table.empty()) std::memcpy(bytes.data() + sizeof header, table.data(), 4 * table.size());
    bytes.insert(bytes.end(), pixels.begin(), pixels.end());
    return bytes;
  };
  const std::vector<DWORD> colors{0xFF0000, 0xFF};  // red and blue
  // The five differ in depth and packing but describe the same picture, so one list of expected
  // colours serves them all.
  const std::vector<BYTE> kinds[] = {
      make(1, 0, colors, {0x40, 0, 0, 0, 0x80, 0, 0, 0}),
      make(8, 1,
           [&] {
             // The header names no number of colours, which stands for a full table: 256 entries
             // at 8 bits and 16 at 4. With a shorter one the pixels would be looked for in the
             // wrong place.
             auto all = colors;
             all.resize(256);
             return all;
           }(),
           {1, 0, 1, 1, 0, 0, 1, 1, 1, 0, 0, 1}),
      make(4, 2,
           [&] {
             auto all = colors;
             all.resize(16);
             return all;
           }(),
           {2, 0x01, 0, 0, 2, 0x10, 0, 1}),
      make(16, 3, {0xF800, 0x7E0, 0x1F}, {0, 0xF8, 0x1F, 0, 0x1F, 0, 0, 0xF8}),
      make(32, 0, {}, {0, 0, 255, 0, 255, 0, 0, 0, 255, 0, 0, 0, 0, 0, 255, 0}),
  };
  RandomNumbers random;
  for (const std::vector<BYTE>& bytes : kinds) {
    const auto pixels = readDib(bytes);
    ASSERT_TRUE(pixels);
    const std::vector<COLORREF> expected{RGB(0, 0, 255), RGB(255, 0, 0), RGB(255, 0, 0), RGB(0, 0, 255)};
    EXPECT_EQ(pixels->all, expected) << (&bytes - kinds);
    for (int i = 0; i < 3000; ++i) {
      std::vector<BYTE> damaged = bytes;
      // Sets about one in three changed bytes to 0xFF, as the largest values in sizes and counts
      // are hit too seldom by chance.
      for (int changes = 0; changes < 3; ++changes)
        damaged[random() % damaged.size()] = static_cast<BYTE>(random() % 3 ? random() : 0xFF);
      // Cuts off up to two bytes, so that data that ends too early is tried as well.
      damaged.resize(damaged.size() - random() % 3);
      const auto read = readDib(damaged);
      // The reader may refuse or answer anything, but its size must keep to that of the data. For
      // 56 bytes that is 1024 * 57 = 58368 pixels, however large the damaged header claims to be.
      EXPECT_LE(read ? read->all.size() : 0, 1024 * (damaged.size() + 1));
    }
  }
}

TEST_F(ForeignClipboard, WhatCantBePastedIsTold) {
  // Three bytes are too few even for the header.
  put(CF_DIB, {1, 2, 3});
  host.machine.transcript.clear();
  type({L"PASTECLIP"});
  EXPECT_EQ(entityCount(), 0);
  EXPECT_NE(shown().find(L"剪贴板上没有可以粘贴的内容"), std::wstring::npos);
}

// As where the session that copied them has ended, and its temporary files are gone.
TEST_F(ForeignClipboard, ObjectsWhoseDrawingIsGoneAreTold) {
  type({L"CIRCLE", L"5,5", L"2", L"COPYCLIP", L"last", L""});
  // Takes away only the file, so the clipboard still offers objects and each command finds out
  // when it tries to read them.
  host.machine.files.remove(host.part<HostClipManager>().drawing()->path.view());
  const std::initializer_list<const wchar_t*> commands[] = {
      {L"PASTECLIP"}, {L"PASTEBLOCK"}, {L"PASTESPEC", L"!set 503 KSTX 图元", L"!click ok"}};
  for (const auto& steps : commands) {
    host.machine.transcript.clear();
    type(steps);
    // The 1 is the circle that was copied; nothing may be added to it.
    EXPECT_EQ(entityCount(), 1);
    EXPECT_NE(shown().find(L"剪贴板上没有可以粘贴的内容"), std::wstring::npos) << shown();
  }
}

TEST_F(ForeignClipboard, ATextIsNoBlock) {
  // The text is the letter A in two bytes, followed by a closing zero. It could be pasted as text,
  // but these two commands take only objects.
  put(CF_UNICODETEXT, {'A', 0, 0, 0});
  for (const wchar_t* command : {L"PASTEBLOCK", L"PASTEORIG"}) {
    host.machine.transcript.clear();
    type({command});
    EXPECT_NE(shown().find(L"只粘贴复制的对象"), std::wstring::npos) << shown();
  }
}

TEST_F(ForeignClipboard, NamesOfFilesRunNoCommands) {
  type({L"CIRCLE", L"5,5", L"2"});
  // On the command line a line break acts as Enter. If the name were typed there as it is, its
  // middle would run as a command and erase the circle, which is counted below.
  put(CF_HDROP, makeDropList({L"C:\\x\nerase all\n\n.dwg"}));
  type({L"PASTECLIP", L""});
  EXPECT_EQ(entityCount(), 1);
  EXPECT_NE(shown().find(L"line break"), std::wstring::npos);
}

}  // namespace
