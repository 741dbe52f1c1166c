/*
 * Pastes damaged data 400 times and checks that the drawing stays empty. Each round puts a random
 * choice of formats on the clipboard, changes or cuts their bytes, and runs the paste command in
 * one of three ways. The whole data would add nothing either, so an entity in the drawing is an
 * error whatever the damage was.
 */
#include "afx/ole_data.h"
#include "clipboard/clip_manager.h"
#include "clipboard/paste/paste_clipboard_command.h"
#include "host/kxcore/documents.h"
#include "kxcore/clipboard_drawing.h"
#include "platform/machine/drop_files.h"
#include "tests/support/host_test.h"
#include "tests/support/random_numbers.h"

namespace {

class DamagedPastes : public DocumentTest {
 protected:
  static std::vector<BYTE> bytesOf(const ClipboardDrawingRecord& record) {
    const auto* bytes = reinterpret_cast<const BYTE*>(&record);
    return {bytes, bytes + sizeof record};
  }
};

TEST_F(DamagedPastes, PastesNothing) {
  RandomNumbers random;
  const auto below = [&](std::size_t limit) { return random() % limit; };
  ClipboardDrawingRecord record;
  // Names a file that doesn't exist, so that even an undamaged record has no drawing to insert.
  std::u16string(u"C:\\no such file.dwg").copy(record.path, std::size(record.path));
  const struct {
    UINT format;
    std::vector<BYTE> bytes;
  } whole[] = {{RegisterClipboardFormatW(kClipboardDrawingFormats[0]), bytesOf(record)},
               {RegisterClipboardFormatW(kClipboardDrawingFormats[1]), bytesOf(record)},
               {RegisterClipboardFormatW(L"Embed Source"), std::vector<BYTE>(300, 'x')},
               {RegisterClipboardFormatW(L"ObjectLink"), std::vector<BYTE>(40, 'E')},
               {CF_HDROP, makeDropList({L"C:\\one.txt", L"C:\\two.txt"})}};
  for (int i = 0; i < 400; ++i) {
    COleDataSource data;
    for (const auto& [format, bytes] : whole) {
      // Leaves out about half of the formats, so the command meets changing mixtures and at times
      // an empty clipboard.
      if (below(2)) continue;
      std::vector<BYTE> damaged = bytes;
      for (std::size_t n = below(6); n > 0; --n) damaged[below(damaged.size())] = static_cast<BYTE>(random());
      // The new length is below the old one and may be zero.
      if (below(2)) damaged.resize(below(damaged.size()));
      data.CacheData(format, damaged);
    }
    data.SetClipboard();
    CPasteClipboardCommand(*drawing.database).run(static_cast<PasteAs>(below(3)));
    // Stops at the first entity, since it would still be there in the rounds that follow.
    ASSERT_EQ(entityCount(), 0);
  }
}

}  // namespace
