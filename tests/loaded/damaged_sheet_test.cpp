/*
 * Damages the text of a saved drawing and checks what can be recovered of it. The fixture draws a
 * sheet, saves it as whole.dwg and closes it; each test reads that text, spoils it, puts it back
 * as damaged.dwg and types recover. With one wrong letter, each drawn object must survive further
 * work and saving under its handle and class. With whole blocks spoiled, objects may be lost, but
 * what was recovered must list the same after it is saved and opened again.
 */
#include <algorithm>

#include "host/kxcore/documents.h"
#include "host/kxdb/file/drawing_text.h"
#include "kxbase/string.h"
#include "kxdb/block.h"
#include "kxdb/dimension.h"
#include "kxdb/entity.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/loaded/sheet_of_everything.h"
#include "tests/support/command_test.h"
#include "tests/support/memory_limit.h"
#include "tests/support/random_numbers.h"

namespace {

class DamagedSheet : public CommandTest {
 protected:
  DamagedSheet() {
    host.machine.user.typist = Typist::File;
    for (const std::wstring& line : kSheetOfEverything) host.machine.user.does(line);
    type({L"saveas", L"C:\\whole.dwg", L"close"});
  }

  std::string read(const wchar_t* path) {
    std::string text;
    host.machine.files.read(path, text);
    return text;
  }
  // The objects in spaces and blocks. What a dimension is drawn with it makes anew.
  static std::vector<KxDbHandle> drawn(const StoredDrawing& drawing) {
    std::vector<KxDbHandle> all;
    for (const auto& [handle, object] : drawing.objects) {
      const std::vector<StoredValue>& members = object.members.values;
      // The blocks of dimensions are left out, since their contents needn't keep their handles.
      const bool isOfDimension = std::find(members.begin(), members.end(),
                                           StoredValue(KxString(kKxDbDimensionBlock))) != members.end();
      if (object.className != KxDbBlockTableRecord::desc()->name() || isOfDimension) continue;
      for (const StoredValue& member : members) {
        const auto* id = std::get_if<StoredId>(&member);
        const auto owned = drawing.objects.find(id ? id->id.number() : 0);
        // A block record also names objects that aren't drawn, so only ids that lead to entities
        // count.
        if (owned != drawing.objects.end() &&
            kxrxFindKxRxClass(owned->second.className.c_str())->isDerivedFrom(KxDbEntity::desc()))
          all.push_back(owned->first);
      }
    }
    return all;
  }
  // As the drawing is saved after some work in what could be recovered of it.
  StoredDrawing afterWork(const std::string& text) {
    host.machine.files.replace(L"C:\\damaged.dwg", text);
    // Otherwise the result of an earlier round could pass for this one when saving fails.
    host.machine.files.remove(L"C:\\after.dwg");
    host.machine.transcript.clear();
    // The circle gives "move last" an object of its own, so that no object of the sheet is moved.
    type({L"recover", L"C:\\damaged.dwg", L"circle 500,500 3", L"regen", L"dimregen", L"updatefield all", L"",
          L"move last", L"", L"0,0 1,0", L"saveas", L"C:\\after.dwg", L"close"});
    StoredDrawing after;
    EXPECT_EQ(fromText(read(L"C:\\after.dwg"), after), Kstx::eOk) << shown();
    return after;
  }
};

TEST_F(DamagedSheet, LosesNothingWithOneWrongLetter) {
  const std::string whole = read(L"C:\\whole.dwg");
  StoredDrawing before;
  ASSERT_EQ(fromText(whole, before), Kstx::eOk);
  // With an empty list the loops below would prove nothing.
  ASSERT_GE(drawn(before).size(), 12u);
  RandomNumbers random;
  // Only letters between the first class name and the last END are spoiled.
  const std::size_t first = whole.find("KxDb"), last = whole.rfind("END");
  // Any digit could stand there again, but no table takes 0.
  const std::size_t scale = whole.find("\n0\nKxDb", whole.rfind("\nKxDbTable\n")) - 1;
  for (int i = 0; i < 30; ++i) {
    // The first round always takes this known case, the others any place.
    const std::size_t place = i == 0 ? scale : first + random() % (last - first);
    std::string text = whole;
    text[place] = 'x';
    const StoredDrawing after = afterWork(text);
    for (const KxDbHandle handle : drawn(before)) {
      const auto found = after.objects.find(handle);
      EXPECT_TRUE(found != after.objects.end() && found->second.className == before.objects[handle].className)
          << handle << " after " << text.substr(place - 20, 40);
    }
  }
}

// Blocks of a disk that are missing, twice there or in each other's place, and letters that are wrong.
std::string damaged(std::string text, RandomNumbers& random) {
  constexpr std::size_t kBlock = 512;
  // Gives the start of a whole unit: 1300 letters hold two blocks of 512, so 0 or 512. The text
  // must hold at least one unit, or this divides by zero.
  const auto anyPlace = [&](std::size_t unit) { return random() % (text.size() / unit) * unit; };
  // Starts at 0, 1 or 2, so one to three damages are done.
  for (std::size_t i = random() % 3; i < 3; ++i) {
    const std::size_t place = anyPlace(kBlock), other = anyPlace(kBlock);
    const std::string block = text.substr(place, kBlock);
    switch (random() % 5) {
      case 0:
        text.erase(place, kBlock);
        break;
      case 1:
        text.insert(other, block);
        break;
      case 2:
        // The first block was put aside above, because this overwrites it before it reaches its
        // new place. When both places are equal the text stays as it is.
        text.replace(place, kBlock, text, other, kBlock);
        text.replace(other, block.size(), block);
        break;
      // Two cases in five. The letters fall no earlier than the first class name, while whole
      // blocks may go anywhere.
      default:
        for (int letters = 0; letters < 5; ++letters)
          text[std::max(anyPlace(1), text.find("KxDb"))] = "0123456789abcdefx-.{}\\\n\xFF"[random() % 24];
    }
  }
  return text;
}

TEST_F(DamagedSheet, IsSavedAndOpenedAsItWasRecovered) {
  const MemoryLimit limit(2000);
  const std::string whole = read(L"C:\\whole.dwg");
  RandomNumbers random;
  const auto listed = [&] {
    host.machine.transcript.clear();
    type({L"list all", L""});
    return shown();
  };
  // Without what is left of lost references.
  const auto count = [](const std::wstring& list) {
    constexpr std::wstring_view kBefore = L"all\n", kAttribute = L"\nATTRIB ";
    // Takes the number after "all" and subtracts one for each attribute that is listed on its own:
    // 12 with two of them gives 10.
    int found = std::stoi(list.substr(list.find(kBefore) + kBefore.size()));
    for (std::size_t at = 0; (at = list.find(kAttribute, at)) != list.npos; ++at) --found;
    return found;
  };
  type({L"open", L"C:\\whole.dwg"});
  const int drawn = count(listed());
  type({L"close"});
  for (int i = 0; i < 30; ++i) {
    const std::string text = damaged(whole, random);
    // Swapping a block with itself or with an equal one changes nothing, and then there is nothing
    // to recover.
    if (text == whole) continue;
    host.machine.files.replace(L"C:\\damaged.dwg", text);
    host.machine.files.remove(L"C:\\after.dwg");
    host.machine.transcript.clear();
    type({L"recover", L"C:\\damaged.dwg"});
    ASSERT_NE(shown().find(L"What could be read of it"), std::wstring::npos) << i << shown();
    const std::wstring recovered = listed();
    // No recovered object may be left without the name of a layer.
    EXPECT_EQ(recovered.find(L"Layer: \"\""), std::wstring::npos) << i << recovered;
    // A wrong owner may still bring out a single line of a dimension.
    EXPECT_LE(count(recovered), drawn + 1) << i << recovered;
    type({L"saveas", L"C:\\after.dwg", L"close", L"open", L"C:\\after.dwg"});
    // Compares the whole listing, so a changed property counts as much as a lost object.
    EXPECT_EQ(listed(), recovered) << i;
    type({L"close"});
  }
}

}  // namespace
