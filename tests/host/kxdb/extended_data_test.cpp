/*
 * Attaches extended data to objects under an application name and follows them through saving,
 * reading, wblock and removal. The second test rearranges the stored values of a dimension so that
 * its data stand where earlier drawings have them, loads the result, and expects the same items.
 * Both compare with one list that has an item of each of four kinds.
 */
#include "host/kxdb/file/drawing_file.h"
#include "kxdb/linear_dimensions.h"
#include "tests/host/kxdb/drawing_test.h"

namespace {

class ExtendedDataTest : public DrawingTest {
 protected:
  using Items = KxArray<KxDbXDataItem>;
  // The last value is too big for 16 bits, so it shows whether the long kind keeps its full width.
  const Items items{{.code = KxDbXDataItem::kText, .text = L"house"},
                    {.code = KxDbXDataItem::kReal, .real = 2.5},
                    {.code = KxDbXDataItem::kInteger, .integer = -7},
                    {.code = KxDbXDataItem::kLongInteger, .integer = 70000}};

  static Items dataOf(const KxDbObject* object) {
    // A missing object or missing data gives an empty list, so a comparison fails instead of the
    // test crashing.
    const Items* data = object ? object->xData(L"MAKER") : nullptr;
    return data ? *data : Items();
  }
  static KxDbObjectId firstIn(const KxDbDatabase& of) {
    return KxDbObjectPointer<KxDbBlockTableRecord>(of.modelSpaceId())->entityIds().first();
  }
};

TEST_F(ExtendedDataTest, StayWithAnyObjectUntilTheyAreTakenAway) {
  const KxDbObjectId line = addLine({4, 0, 0});
  // Set in small letters and looked up in capitals: the name's case makes no difference.
  KxDbObjectPointer<KxDbLine>(line, KxDb::kForWrite)->setXData(L"maker", items);
  KxDbObjectPointer<KxDbLine>(line, KxDb::kForWrite)->setXData(L"other", {{.code = 1070, .integer = 1}});
  ASSERT_EQ(drawing.saveAs(L"C:\\kept.dwg"), Kstx::eOk);
  KxDbDatabase read(false);
  ASSERT_EQ(read.readDwgFile(L"C:\\kept.dwg"), Kstx::eOk);
  EXPECT_EQ(dataOf(KxDbObjectPointer<KxDbLine>(firstIn(read)).get()), items);
  KxDbDatabase* written = nullptr;
  ASSERT_EQ(drawing.wblock(written, {line}, {}), Kstx::eOk);
  EXPECT_EQ(dataOf(KxDbObjectPointer<KxDbLine>(firstIn(*written)).get()), items);
  // The database that wblock made belongs to the caller.
  delete written;

  const KxDbObjectPointer<KxDbLine> open(line, KxDb::kForWrite);
  // An empty list takes away the data of this name and leaves those of the other.
  EXPECT_EQ(open->setXData(L"MAKER", Items()), Kstx::eOk);
  EXPECT_EQ(open->xData(L"maker"), nullptr);
  EXPECT_NE(open->xData(L"other"), nullptr);
}

// As drawings have them from when only dimensions had such data.
TEST_F(ExtendedDataTest, OfEarlierDimensionsAreFound) {
  KxDbObjectId id;
  {
    const KxDbObjectPointer<KxDbAlignedDimension> dimension(new KxDbAlignedDimension);
    KxDbObjectPointer<KxDbBlockTableRecord>(drawing.modelSpaceId(), KxDb::kForWrite)
        ->appendKxDbEntity(dimension.get());
    id = dimension->objectId();
    dimension->setXData(L"MAKER", {{.code = KxDbXDataItem::kText}});  // registers it
    dimension->setXData(L"MAKER", Items());
  }
  // Stored while the dimension has no data, so that comparing it with the next one shows where the
  // data go.
  StoredDrawing stored = storedDrawing(drawing);
  KxDbObjectPointer<KxDbAlignedDimension>(id, KxDb::kForWrite)->setXData(L"MAKER", items);
  const std::vector<StoredValue> with = storedDrawing(drawing).objects[id.handle()].members.values;
  std::vector<StoredValue>& values = stored.objects[id.handle()].members.values;

  // The data stand where the two differ; they move to their earlier place.
  const auto start = std::mismatch(values.begin(), values.end(), with.begin()).second;
  // One more than the difference, because without data a single zero stands in their place: if the
  // data take 12 values, the sizes differ by 11.
  const auto length = static_cast<std::ptrdiff_t>(with.size() - values.size()) + 1;
  constexpr int kLaterMembers = 4;
  // Counts back from the class's own mark over the later members to the value before them.
  const auto place =
      std::find(values.begin(), values.end(), StoredValue(KxDbAlignedDimension::desc())) - kLaterMembers - 1;
  ASSERT_EQ(*place, StoredValue(0));
  // The zero goes and the data take its place; they are copied from the other list, so the erasing
  // doesn't disturb their iterators.
  values.insert(values.erase(place), start, start + length);
  KxDbDatabase read(false);
  ASSERT_EQ(loadDrawing(read, std::move(stored)), Kstx::eOk);
  EXPECT_EQ(dataOf(KxDbObjectPointer<KxDbAlignedDimension>(firstIn(read)).get()), items);
}

}  // namespace
