/*
 * Feeds damaged and random pictures to the conversion and to the display of embedded objects. The
 * fixture draws a few entities and renders them once, and its helpers then damage that picture or
 * make up records in the enhanced or the old format. After one check that the whole picture
 * converts, the loops expect no particular result; they show that the code gets through whatever
 * it is given.
 */
#include "clipboard/copy/copy_clipboard_command.h"
#include "clipboard/ole/font_scale.h"
#include "clipboard/paste/picture_conversion.h"
#include "host/kxcore/documents.h"
#include "kxdb/block.h"
#include "kxdb/ole_frame.h"
#include "platform/machine/metafiles.h"
#include "platform/ole/item_record.h"
#include "tests/support/added_text.h"
#include "tests/support/host_test.h"
#include "tests/support/random_numbers.h"

namespace {

using Bytes = std::vector<BYTE>;

class DamagedPictures : public DocumentTest {
 protected:
  DamagedPictures() {
    type({L"LINE", L"0,0", L"5,5", L"7,0", L"", L"CIRCLE", L"3,3", L"1"});
    addText(*drawing.database, L"Room 7", {1, 1, 0}, 1, 0.5);
    KxArray<KxDbObjectId> ids;
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId());
    for (const KxDbObjectId& id : space->entityIds()) ids.append(id);
    CCopyClipboardCommand copy(*drawing.database);
    SIZE size;
    picture = copy.renderEnhMetafile(ids, size);
  }

  // The limit must not be zero, as it is the divisor.
  int below(std::size_t limit) { return static_cast<int>(random_() % limit); }

  // Mostly single numbers, where a record has its type, its size, its counts and its places.
  Bytes damage(Bytes bytes) {
    constexpr DWORD kNumbers[] = {0,          1,          2,          7,       0x7FFFFFFF,
                                  0x80000000, 0xFFFFFFFF, 0xFFFFFFF8, 0x10000, 0x7F800000};
    // Needs at least 8 bytes, because the limit for the place would be 0 with fewer: 8 / 4 - 1 = 1
    // leaves place 0 alone. A cut in an earlier round can end the loop.
    for (int times = 1 + below(4); times-- > 0 && bytes.size() >= 8;) {
      const std::size_t at = static_cast<std::size_t>(below(bytes.size() / 4 - 1)) * 4;
      const DWORD number = below(3) ? kNumbers[below(std::size(kNumbers))] : static_cast<DWORD>(random_());
      // One time in ten the picture ends at this place instead, which may leave no bytes at all.
      if (below(10) == 0)
        bytes.resize(at);
      else
        std::memcpy(bytes.data() + at, &number, sizeof number);
    }
    return bytes;
  }

  // Records of all types, with a few numbers each.
  Bytes anyRecords() {
    RecordWriter writer;
    // Keeps the 108 bytes of a real header, so that the reader gets as far as the records.
    writer.bytes.assign(picture.begin(), picture.begin() + 108);
    for (int records = below(30); records-- > 0;) {
      const auto type = static_cast<DWORD>(2 + below(96)), numbers = static_cast<DWORD>(below(20));
      // The size counts the type and the size itself: 5 numbers make 8 + 20 = 28 bytes. It is
      // right here, so what is odd is the contents.
      writer.put(type, 8 + 4 * numbers);
      for (DWORD i = 0; i < numbers; ++i)
        writer.put(below(2) ? static_cast<DWORD>(below(9)) : static_cast<DWORD>(random_()));
    }
    writer.put(DWORD{EMR_EOF}, DWORD{20}, DWORD{0}, DWORD{16}, DWORD{20});
    return std::move(writer.bytes);
  }

  // The same for pictures of earlier programs.
  Bytes anyOldRecords() {
    constexpr WORD kFunctions[] = {0x0103, 0x01F0, 0x012D, 0x0209, 0x020B, 0x020C, 0x0213, 0x0214, 0x02FA,
                                   0x02FB, 0x02FC, 0x0324, 0x0325, 0x0521, 0x0538, 0x0626, 0x0A32};
    RecordWriter writer;
    writer.put(WORD{1}, WORD{9}, WORD{0x300}, DWORD{0}, WORD{0}, DWORD{0}, WORD{0});
    for (int records = below(30); records-- > 0;) {
      const auto words = static_cast<DWORD>(below(20));
      // Old records count in words of two bytes. Size and function take three of them, so 4
      // parameters give a size of 7.
      writer.put(3 + words, kFunctions[below(std::size(kFunctions))]);
      for (DWORD i = 0; i < words; ++i) writer.put(static_cast<WORD>(below(2) ? below(9) : below(65536)));
    }
    writer.put(DWORD{3}, WORD{0});
    return std::move(writer.bytes);
  }

  // As programs of today put it there.
  static Bytes inOldFormat(const Bytes& enhanced) {
    const OwnedPicture made(makePicture(enhanced));
    // Bytes too damaged to make a picture are passed on as they are, so the conversion gets to see
    // them too.
    if (!made) return enhanced;
    // The first call has no buffer and returns the size needed; the second one fills it.
    Bytes old(GdipEmfToWmfBits(made.get(), 0, nullptr, MM_ANISOTROPIC, 0));
    GdipEmfToWmfBits(made.get(), static_cast<UINT>(old.size()), old.data(), MM_ANISOTROPIC, 0);
    return old;
  }

  Bytes picture;

 private:
  RandomNumbers random_;
};

TEST_F(DamagedPictures, AreConvertedAsFarAsTheyGo) {
  // If the whole picture failed as well, the loop below would prove nothing.
  ASSERT_FALSE(convertPicture(*drawing.database, inOldFormat(picture)).isNull());
  for (int i = 0; i < 100; ++i) {
    convertPicture(*drawing.database, inOldFormat(damage(picture)));
    convertPicture(*drawing.database, inOldFormat(anyRecords()));
    // Here the damage comes after the change of format and hits the old records themselves.
    convertPicture(*drawing.database, damage(inOldFormat(picture)));
    convertPicture(*drawing.database, anyOldRecords());
  }
}

TEST_F(DamagedPictures, AndObjectsAreShownAsFarAsTheyGo) {
  OleItemRecord item = *makeTextItem({'a', '\n', 'b'});
  for (int i = 0; i < 100; ++i) {
    item.picture = below(2) ? damage(picture) : anyRecords();
    const Bytes bytes = below(2) ? damage(item.toBytes()) : item.toBytes();
    KxArray<std::uint8_t> data;
    const auto size = static_cast<DWORD>(bytes.size());
    // The data starts with its size, lowest byte first: 300 is stored as 2C 01 00 00. It is taken
    // after the damage and thus fits the bytes that follow.
    for (int shift = 0; shift < 32; shift += 8) data.append(static_cast<BYTE>(size >> shift));
    for (const BYTE byte : bytes) data.append(byte);
    KxDbOle2Frame frame;
    frame.setItemData(data);
    SIZE extent;
    // The extent is set only if the call succeeds, so fonts are collected just in that case.
    if (frame.getOleClientItem()->GetCachedExtent(&extent))
      COleFontScale::collectFonts(*frame.getOleClientItem(), extent);
  }
}

}  // namespace
