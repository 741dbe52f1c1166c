/*
 * Writes chosen objects of a drawing into a new one and checks what came along. The source is
 * filled with things that have to be copied, such as a used layer and text style, and with things
 * that must stay behind. The result is examined twice, as it was made in memory and after a way
 * through a file. The second test covers an empty choice and the errors for objects that are
 * erased or belong to another drawing.
 */
#include "host/kxcore/documents.h"
#include "kxdb/block_reference.h"
#include "kxdb/text.h"
#include "kxdb/text_style.h"
#include "tests/host/kxdb/drawing_test.h"

namespace {

class WblockTest : public DrawingTest {
 protected:
  // The caller of wblock() owns the new drawing, so the raw pointer goes straight into a
  // unique_ptr. After a failure this is null, and the expectation has already told why.
  std::unique_ptr<KxDbDatabase> write(const KxArray<KxDbObjectId>& ids, const KxGePoint3d& base = {}) {
    KxDbDatabase* made = nullptr;
    EXPECT_EQ(drawing.wblock(made, ids, base), Kstx::eOk);
    return std::unique_ptr<KxDbDatabase>(made);
  }
  static KxArray<KxDbObjectId> entities(const KxDbDatabase& of) {
    return KxDbObjectPointer<KxDbBlockTableRecord>(of.modelSpaceId())->entityIds();
  }
  // Gives an empty name for a record that can't be opened, so that a comparison fails instead of
  // the program.
  static KxString nameOf(KxDbObjectId record) {
    const KxDbObjectPointer<KxDbSymbolTableRecord> open(record);
    return open ? open->getName() : KxString();
  }
  static bool has(const KxDbDatabase& in, const wchar_t* layer) {
    return KxDbObjectPointer<KxDbLayerTable>(in.symbolTableId(KxDbLayerTable::desc()))->has(layer);
  }
};

TEST_F(WblockTest, CopiesObjectsWithWhatTheyUseAndNothingElse) {
  const KxDbObjectId stays = addLine({9, 0, 0}, addLayer(L"Other"));
  const KxDbObjectId line = addLine({4, 0, 0}, addLayer(L"Walls"));
  // The reactor points from the copied line to the one that stays. It must neither pull that line
  // and its layer along nor remain in the copy as a dangling link.
  KxDbObjectPointer<KxDbLine>(line, KxDb::kForWrite)->addPersistentReactor(stays);
  KxDbObjectPointer<KxDbTextStyleTableRecord>(drawing.textstyle(), KxDb::kForWrite)->setFileName(L"house");
  KxDbObjectPointer<KxDbText> text(new KxDbText);
  text->setTextStyle(drawing.textstyle());
  KxDbObjectPointer<KxDbBlockTableRecord>(drawing.paperSpaceId(), KxDb::kForWrite)
      ->appendKxDbEntity(text.get());
  // The id is taken while the text is still open, since the pointer is given up by the close that
  // follows.
  const KxDbObjectId textId = text->objectId();
  text.close();
  drawing.setClayer(addLayer(L"Current"));
  drawing.setTextsize(7);
  // The drawing is in paper space from the next line on, so this paper direction is the one that
  // the copy gets as its ucsxdir, though the copy itself starts in model space.
  drawing.setPucsxdir(KxGeVector3d::kYAxis);
  drawing.setTilemode(false);

  // The text lies in paper space and the line in model space, yet both end up in the model space
  // of the copy, in the order given here. The checks of copies[0] and copies[1] depend on it.
  auto made = write({textId, line}, {1, 2, 0});
  // What was made has to be a whole drawing, which another program can open.
  ASSERT_EQ(made->saveAs(L"C:\\part.dwg"), Kstx::eOk);
  KxDbDatabase read(false);
  ASSERT_EQ(read.readDwgFile(L"C:\\part.dwg"), Kstx::eOk);
  for (const KxDbDatabase* copy : {made.get(), &read}) {
    const KxArray<KxDbObjectId> copies = entities(*copy);
    ASSERT_EQ(copies.length(), 2);
    const KxDbObjectPointer<KxDbText> copiedText(copies[0]);
    EXPECT_EQ(copiedText->textStyle(), copy->textstyle());
    EXPECT_EQ(KxDbObjectPointer<KxDbTextStyleTableRecord>(copiedText->textStyle())->fileName(), L"house");
    const KxDbObjectPointer<KxDbLine> copiedLine(copies[1]);
    // The base point doesn't move the objects. It is stored as insbase, so the line still ends at
    // 4,0,0.
    EXPECT_EQ(copiedLine->endPoint(), (KxGePoint3d{4, 0, 0}));
    EXPECT_EQ(nameOf(copiedLine->layerId()), L"Walls");
    EXPECT_TRUE(copiedLine->persistentReactors().isEmpty());
    EXPECT_FALSE(has(*copy, L"Other"));
    EXPECT_EQ(nameOf(copy->clayer()), L"Current");
    EXPECT_EQ(copy->textsize(), 7);
    EXPECT_EQ(copy->ucsxdir(), KxGeVector3d::kYAxis);
    EXPECT_EQ(copy->insbase(), (KxGePoint3d{1, 2, 0}));
    EXPECT_TRUE(copy->tilemode());
  }
  // The source keeps its two lines in model space; the text was never there.
  EXPECT_EQ(entities(drawing).length(), 2);
}

TEST_F(WblockTest, MakesAnEmptyDrawingOfNothingAndNoneOfWhatIsGone) {
  EXPECT_TRUE(entities(*write(KxArray<KxDbObjectId>())).isEmpty());
  const KxDbObjectId line = addLine({4, 0, 0});
  KxDbDatabase* made = nullptr;
  KxDbDatabase other;
  EXPECT_EQ(other.wblock(made, {line}, {}), Kstx::eWrongDatabase);
  // The pointer is a temporary, so the line is closed again before wblock() looks at it.
  KxDbObjectPointer<KxDbLine>(line, KxDb::kForWrite)->erase();
  EXPECT_EQ(drawing.wblock(made, {line}, {}), Kstx::eWasErased);
  // Neither failure may leave a half made drawing behind, which nobody would delete.
  EXPECT_EQ(made, nullptr);
}

}  // namespace
