/*
 * Keeps the name of the file that a block was inserted from in the block's extended data, under
 * one application name that reading and writing share.
 */
#include "host/kxdb/references/inserted_file.h"

#include "kxdb/block.h"
#include "kxdb/open.h"

namespace {

constexpr const wchar_t* kInsertedFile = L"KSTX_INSERTED_FILE";

}  // namespace

KxString insertedFileOf(const KxDbBlockTableRecord& block) {
  const KxArray<KxDbXDataItem>* data = block.xData(kInsertedFile);
  return data && !data->isEmpty() ? (*data)[0].text : KxString();
}

void noteInsertedFile(KxDbObjectId block, const KxString& name) {
  KxArray<KxDbXDataItem> data;
  // An empty name writes an empty list, which insertedFileOf reads as no file, just as it does
  // missing data.
  if (!name.isEmpty()) data.append({.code = KxDbXDataItem::kText, .text = name});
  if (const KxDbObjectPointer<KxDbBlockTableRecord> open(block, KxDb::kForWrite); open)
    open->setXData(kInsertedFile, data);
}
