/*
 * Checks the tree of nested block references against a plain recursive walk, and how often a slow
 * preview is drawn. Blocks and references are made directly in the database; walked() and textOf()
 * then write the expected and the built tree in one notation, so that comparing two strings
 * compares reference, order and depth. Blocks from which some way runs into a cycle are left out
 * of both.
 */
#include "maintenance/references/nesting_tree.h"

#include <set>

#include "host/kxcore/documents.h"
#include "host/kxdb/drawings.h"
#include "host/view/picture_service.h"
#include "kxdb/block_reference.h"
#include "platform/machine/clock.h"
#include "platform/machine/machine.h"
#include "tests/support/command_test.h"
#include "tests/support/random_numbers.h"

namespace {

class NestingTree : public CommandTest {
 protected:
  KxDbObjectId addBlock() {
    const KxDbObjectPointer<KxDbBlockTable> blocks(drawing.database->symbolTableId(KxDbBlockTable::desc()),
                                                   KxDb::kForWrite);
    const KxDbObjectPointer<KxDbBlockTableRecord> block(new KxDbBlockTableRecord);
    // The number goes on through all rounds of a test, as the blocks of earlier rounds are still
    // in the table and names must not repeat.
    block->setName(KxString().format(L"block %d", ++number));
    blocks->add(block.get());
    return block->objectId();
  }
  static KxDbObjectId addReference(KxDbObjectId owner, KxDbObjectId shown) {
    const KxDbObjectPointer<KxDbBlockTableRecord> block(owner, KxDb::kForWrite);
    const KxDbObjectPointer<KxDbBlockReference> reference(new KxDbBlockReference);
    block->appendKxDbEntity(reference.get());
    reference->setBlockTableRecord(shown);
    return reference->objectId();
  }

  static KxDbObjectId shownBy(KxDbObjectId reference) {
    return liveObject<KxDbBlockReference>(reference)->blockTableRecord();
  }
  // Whether a way from the block comes back to one that it has passed.
  static bool isCyclic(KxDbObjectId block, std::set<KxDbObjectId> way = {}) {
    // The set is passed by value, so each branch has a way of its own. A block reached by two
    // separate branches is no cycle; only one met again on the same way is.
    if (!way.insert(block).second) return true;
    for (const KxDbObjectId& id : liveObject<KxDbBlockTableRecord>(block)->entityIds())
      if (isCyclic(shownBy(id), way)) return true;
    return false;
  }
  static std::wstring walked(KxDbObjectId reference) {
    std::wstring text = std::to_wstring(reference.number()) + L"(";
    const KxDbObjectId block = shownBy(reference);
    // Leaving out cyclic blocks is also what brings this recursion to an end. The root's own block
    // is not tested, so the root is written even when it leads into a cycle.
    for (const KxDbObjectId& id : liveObject<KxDbBlockTableRecord>(block)->entityIds())
      if (!isCyclic(shownBy(id))) text += walked(id);
    return text + L")";
  }
  static std::wstring textOf(const RefNestNode& node) {
    std::wstring text = std::to_wstring(node.reference.number()) + L"(";
    for (const auto& child : node.children) text += textOf(*child);
    return text + L")";
  }

  int number = 0;
};

TEST_F(NestingTree, IsWhatAPlainWalkGives) {
  RandomNumbers random;
  for (int round = 0; round < 40; ++round) {
    std::vector<KxDbObjectId> blocks;
    for (int i = 0; i < 6; ++i) blocks.push_back(addBlock());
    // Mostly from earlier blocks to later ones, so that cycles are rare enough.
    for (std::size_t i = 0; i < blocks.size(); ++i)
      for (unsigned n = random() % 4; n > 0; --n) {
        // One draw in twelve may go to any block, the same one included, and so can close a cycle.
        // Otherwise the last block has no later one to show and gets no reference.
        const std::size_t least = random() % 12 == 0 ? 0 : i + 1;
        if (least < blocks.size())
          addReference(blocks[i], blocks[least + random() % (blocks.size() - least)]);
      }
    const KxDbObjectId root = addReference(drawing.database->modelSpaceId(), blocks[0]);
    EXPECT_EQ(textOf(*buildNestingTreeRoot(root)), walked(root));
  }
}

// Wide at each level: whoever opens each reference again never comes to an end.
TEST_F(NestingTree, ComesToAnEndWhereManyBlocksLeadBack) {
  const KxDbObjectId first = addBlock(), second = addBlock(), third = addBlock();
  // Second and third show each other, so all hundred references in first lead into a cycle. The
  // root is left without children.
  for (int i = 0; i < 100; ++i) {
    addReference(first, second);
    addReference(second, third);
    addReference(third, second);
  }
  const KxDbObjectId root = addReference(drawing.database->modelSpaceId(), first);
  EXPECT_TRUE(buildNestingTreeRoot(root)->children.empty());
}

TEST_F(NestingTree, DrawsSlowPreviewsInFullOnlyWhenTheUserWantsThem) {
  // The circle goes into inner and inner into outer, and the pick at 1,0 below hits the circle's
  // edge.
  type({L"circle 0,0 1", L"block", L"inner", L"0,0", L"all", L"", L"block", L"outer", L"0,0", L"all", L""});
  host.part<PictureService>().drawingTime = 3000;
  const std::int64_t before = host.machine.clock.now();
  type({L"refedit 1,0", L"!set 42854 outer", L"!set 42854 outer/inner", L"!click 42858", L"!click 42858",
        L"!set 42854 outer", L"!set 42854 outer/inner", L"!esc"});
  // Each preview drawn in full takes 3000 on the machine's clock, so the quotient counts them; the
  // division drops any smaller rest.
  EXPECT_EQ((host.machine.clock.now() - before) / 3000, 3) << shown();
}

}  // namespace
