/*
 * Checks how the host copes with small files that unfold into very much: nested blocks, a long
 * list of toolbars and a deep key. The fixture writes such a file itself, commands like those of a
 * user then open or load it, and the test searches the transcript for the message or for its
 * absence. Blocks multiply from level to level, so a few records stand for 100'000 lines against a
 * limit of 10'000 shown parts.
 */
#include "host/kxcore/documents.h"
#include "host/kxdb/drawings.h"
#include "kxdb/block.h"
#include "kxdb/block_reference.h"
#include "kxdb/curves.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/support/command_test.h"

namespace {

// Small files from somebody else that ask for much.
class GreedyFiles : public CommandTest {
 protected:
  GreedyFiles() { host.drawings.mostPartsShown = 10'000; }

  // Each block shows the one before it a number of times.
  void writeNestedBlocks(const wchar_t* path, int levels = 4, int each = 10) {
    // With the defaults, levels 0 to 4 make five blocks. Level 0 holds 10 lines, and four levels
    // of 10 references above it turn them into 10 * 10'000 = 100'000 lines for the one reference
    // in model space.
    KxDbDatabase nested;
    KxDbObjectId inner;
    for (int level = 0; level <= levels; ++level) {
      const KxDbObjectPointer<KxDbBlockTable> blocks(nested.symbolTableId(KxDbBlockTable::desc()),
                                                     KxDb::kForWrite);
      const KxDbObjectPointer<KxDbBlockTableRecord> block(new KxDbBlockTableRecord);
      block->setName(text::format(L"Level%d", level).c_str());
      ASSERT_EQ(blocks->add(block.get()), Kstx::eOk);
      for (int i = 0; i < each; ++i) {
        const KxDbObjectPointer<KxDbEntity> part(level ? static_cast<KxDbEntity*>(new KxDbBlockReference)
                                                       : new KxDbLine);
        // inner still names the block of the level before, as it moves on only behind this loop.
        // At level 0 it is null, but there the parts are lines.
        if (auto* reference = KxDbBlockReference::cast(part.get())) reference->setBlockTableRecord(inner);
        if (auto* line = KxDbLine::cast(part.get())) line->setEndPoint({double(i), 1, 0});
        block->appendKxDbEntity(part.get());
      }
      inner = block->objectId();
    }
    {
      const KxDbObjectPointer<KxDbBlockTableRecord> space(nested.modelSpaceId(), KxDb::kForWrite);
      const KxDbObjectPointer<KxDbBlockReference> whole(new KxDbBlockReference);
      whole->setBlockTableRecord(inner);
      space->appendKxDbEntity(whole.get());
    }
    ASSERT_EQ(nested.saveAs(path), Kstx::eOk);
  }

  void writeToolbars(const wchar_t* path) {
    std::string names = "\"T\"";
    for (int i = 0; i < 1000; ++i) names += ",\"T" + std::to_string(i) + "\"";
    host.machine.files.replace(path, R"({"Group": "Greedy", "Toolbars": [)" + names + "]}");
  }

  void writeProfile(const wchar_t* path) {
    std::string text = "key \"Profile";
    for (int i = 0; i < 1000; ++i) text += "\\\\a";
    host.machine.files.replace(path, text + "\"\n");
  }
};

constexpr const wchar_t* kTooMany = L"show more objects than can be drawn";

TEST_F(GreedyFiles, AreOpenedWithoutALookAtEachObject) {
  writeNestedBlocks(L"C:\\nested.dwg");
  type({L"open", L"nested", L"", L"zoom extents"});
  EXPECT_EQ(host.documents.current()->name, L"C:\\nested.dwg");
  EXPECT_EQ(shown().find(kTooMany), std::wstring::npos) << shown();
}

TEST_F(GreedyFiles, MayNestTheirBlocksDeeperThanTheStack) {
  // One part per level keeps it at a single line, so that only the depth of 3'001 blocks counts.
  // The circle is picked at 55,50, its centre plus the radius of 5.
  writeNestedBlocks(L"C:\\nested.dwg", 3'000, 1);
  type({L"open", L"nested", L"", L"circle 50,50 5", L"list 0,0", L"", L"zoom extents", L"list 55,50", L"",
        L"copyclip", L"all", L"", L"pasteclip 100,0", L"dimlinear 55,50 155,50 100,80"});
  EXPECT_NE(shown().find(kTooMany), std::wstring::npos) << shown();
  EXPECT_NE(shown().find(L"center point X=50"), std::wstring::npos) << shown();
}

TEST_F(GreedyFiles, AreLimitedWithAMessage) {
  writeNestedBlocks(L"C:\\nested.dwg");
  writeToolbars(L"C:\\greedy.cuix");
  writeProfile(L"C:\\deep.arg");
  const struct {
    std::vector<const wchar_t*> steps;
    const wchar_t* message;
  } cases[] = {
      {{L"insert", L"nested", L"0,0", L"!pick 0,0", L"!esc"}, kTooMany},
      {{L"cuiload", L"!set 40056 C:\\greedy.cuix", L"!click 40053", L"!click cancel"}, L"can't be read"},
      {{L"options", L"!set 42005 配置", L"!click 42359", L"!set 1152 C:\\deep.arg", L"!click ok",
        L"!click ok", L"!click ok", L"!click cancel"},
       L"操作未完成"},
  };
  for (const auto& c : cases) {
    // Without this, the message of one case could also satisfy a later one.
    host.machine.transcript.clear();
    for (const wchar_t* step : c.steps) host.machine.user.does(step);
    type({});
    // steps[1] labels a failed case, so a case needs at least two steps.
    EXPECT_NE(shown().find(c.message), std::wstring::npos) << c.steps[1] << shown();
  }
}

}  // namespace
