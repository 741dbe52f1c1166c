/*
 * Tests editing the attribute of a block reference in place, and the several-line text of an
 * attribute definition from its dialog. The fixture builds a part with one such attribute and
 * inserts it into a new drawing before each test. The tests then select the attribute by name, by
 * a pick or by a double click, feed steps to the editor, and compare the stored contents.
 */
#include "kxcore/coordinates.h"
#include "kxcore/selection_sets.h"
#include "kxdb/attribute.h"
#include "kxdb/block_reference.h"
#include "kxdb/database.h"
#include "kxdb/entity_name.h"
#include "kxdb/layer.h"
#include "kxdb/mtext.h"
#include "kxdb/services.h"
#include "tests/support/command_test.h"

namespace {

// A block reference with a text of several lines.
class AttributeEdit : public CommandTest {
 protected:
  // The definition at 5,5 is saved as a part and inserted at 20,20 with the value "me", which puts
  // the attribute near 25,25, where the tests pick.
  AttributeEdit() {
    type({L"attdef", L"name", L"Whose?", L"nobody", L"m", L"5,5", L"2", L"qsave", L"part", L"!click ok",
          L"new", L"insert", L"part.dwg", L"20,20", L"me"});
  }

  // Opens the attribute of the newest reference afresh on each call. In the tests the result is a
  // temporary, so it is let go before the next command needs the object.
  KxDbObjectPointer<KxDbAttribute> attribute(KxDb::OpenMode mode = KxDb::kForRead) const {
    return KxDbObjectPointer<KxDbAttribute>(newest<KxDbBlockReference>()->attributeIds().first(), mode);
  }
  std::wstring lines() const { return std::wstring(attribute()->getMTextAttribute()->contents().view()); }

  // Makes the attribute itself, not its reference, the selection that the next command finds. This
  // needs no point on the screen. The set is freed here after it has been handed over.
  void preselect() const {
    KxGdsName name, set;
    kxdbGetGdsName(name, attribute()->objectId());
    kxedSSAdd(&name, nullptr, set);
    kxedSSSetFirst(&set, nullptr);
    kxedSSFree(set);
  }

  int count(std::wstring_view text) const {
    int found = 0;
    const std::wstring all = shown();
    // Going on by one letter keeps find from returning the same place for ever.
    for (std::size_t at = 0; (at = all.find(text, at)) != all.npos; ++at) ++found;
    return found;
  }
};

TEST_F(AttributeEdit, KeepsInvisibleOnesInvisible) {
  for (const bool isInvisible : {false, true}) {
    attribute(KxDb::kForWrite)->setInvisible(isInvisible);
    // Read in each round, because the second one starts with the line that the first has added.
    const std::wstring before = lines();
    preselect();
    // Esc asks whether to keep the change, and "no" has to leave both the contents and the
    // visibility as they were.
    type({L"attipedit", L"!key ctrl+end", L"!type x", L"!esc", L"!click no"});
    EXPECT_EQ(lines(), before);
    EXPECT_EQ(attribute()->isInvisible(), isInvisible);
    preselect();
    type({L"attipedit", L"!key ctrl+end", L"!key enter", L"!type more", L"!key ctrl+enter"});
    EXPECT_EQ(lines(), before + L"\\Pmore");
    EXPECT_EQ(attribute()->isInvisible(), isInvisible);
  }
}

TEST_F(AttributeEdit, LeavesThoseOnLockedLayersAlone) {
  {
    const KxDbObjectPointer<KxDbLayerTable> layers(
        kxdbHostApplicationServices()->workingDatabase()->symbolTableId(KxDbLayerTable::desc()),
        KxDb::kForWrite);
    const KxDbObjectPointer<KxDbLayerTableRecord> layer(new KxDbLayerTableRecord);
    layer->setName(L"Locked");
    layer->setIsLocked(true);
    // The record has to be in the table before its id can be given to the attribute.
    layers->add(layer.get());
    attribute(KxDb::kForWrite)->setLayer(layer->objectId());
  }
  preselect();
  type({L"attipedit", L"!pick 25.5,24", L"!esc"});
  // The selected attribute is refused and the command asks for another; the pick hits the same
  // one, which is refused again. That makes two messages and two questions.
  EXPECT_EQ(count(L"The attribute is on a locked layer."), 2);
  EXPECT_EQ(count(L"Select attribute to edit"), 2);
}

TEST_F(AttributeEdit, BeginsWithADoubleClickAndCtrl) {
  // Double clicks are given in pixels, so the point in the drawing is converted first.
  const KxGePoint3d at = vrtfWorld2Screen(nullptr, nullptr) * KxGePoint3d{25.5, 24, 0};
  const std::wstring pixel = text::format(L"%d %d", static_cast<int>(at.x), static_cast<int>(at.y));
  type({(L"!dblclick " + pixel).c_str()});
  // Without Ctrl the double click must not start this command; with it the steps that follow reach
  // the editor and add the "!".
  EXPECT_EQ(count(L"ATTIPEDIT"), 0);
  type({(L"!dblclick ctrl+" + pixel).c_str(), L"!key ctrl+end", L"!type !", L"!key ctrl+enter"});
  EXPECT_EQ(lines(), L"me!");
}

// What the button for several lines has changed comes back with Cancel.
TEST_F(AttributeEdit, DefinitionsKeepTheirLinesWhenTheDialogIsCancelled) {
  type({L"attdef", L"name", L"Whose?", L"nobody", L"m", L"50,50", L"2"});
  // Opens the dialog of the definition, presses its button for several lines and runs the given
  // steps, first in the editor and then in the dialog. Gives the plain text and the contents side
  // by side, since the two have to agree, and checks that the definition is visible again.
  const auto linesAfter = [&](std::initializer_list<const wchar_t*> steps) {
    user({L"textedit", L"!pick 50.5,51", L"!click 40384"});
    type(steps);
    const auto definition = newest<KxDbAttributeDefinition>();
    EXPECT_EQ(definition->visibility(), KxDb::kVisible);
    return text::format(L"%s|%s", definition->textString(),
                        definition->getMTextAttributeDefinition()->contents());
  };
  // A change reaches the definition only if both the editor and the dialog take it. The three
  // calls work on the same definition, so a "!" left behind by one of the first two would also
  // show in the last.
  EXPECT_EQ(linesAfter({L"!key ctrl+end", L"!type !", L"!key ctrl+enter", L"!click cancel"}),
            L"nobody|nobody");
  EXPECT_EQ(linesAfter({L"!key ctrl+end", L"!type !", L"!esc", L"!click no", L"!click ok"}),
            L"nobody|nobody");
  EXPECT_EQ(linesAfter({L"!key ctrl+end", L"!type !", L"!key ctrl+enter", L"!click ok"}), L"nobody!|nobody!");
}

}  // namespace
