/*
 * Checks that contents kept at one moment can be put back after many random edits, and that
 * successive states share what did not change. change() acts out an edit on shape, a plain string
 * with # for each field, and builds matching contents in which surviving fields are the same
 * objects. The tests call keep() after each change and compare what restore() or the kept parts
 * give.
 */
#include "text/editor/kept_contents.h"

#include "host/kxcore/documents.h"
#include "kxdb/field.h"
#include "tests/support/host_test.h"
#include "tests/support/random_numbers.h"
#include "text/model/contents_text.h"

namespace {

// A text whose letters and fields change as in an edit, where fields that stay are the same objects.
class KeptContentsTest : public DocumentTest {
 protected:
  using Field = KxDbObjectPointer<KxDbField>;

  std::size_t below(std::size_t limit) { return static_cast<std::size_t>(numbers() >> 8) % limit; }

  KxDbField* newField() {
    auto* field = new KxDbField;
    write(*field);
    return field;
  }
  // Each code is a new number, so a field put back with the wrong state shows up in the contents.
  void write(KxDbField& field) {
    field.setFieldCode(std::to_wstring(++written).c_str(), KxDbField::kFieldCode | KxDbField::kTextField);
  }

  void change() {
    // The field over the whole text lists the present fields in reading order. A text without
    // fields has none, and the list stays empty.
    KxDbObjectId whole;
    text.getField(L"TEXT", whole);
    const KxArray<KxDbObjectId> present =
        whole.isValid() ? Field(whole)->childIds() : KxArray<KxDbObjectId>();
    // Takes out up to three characters and never runs past the end: with one character behind
    // begin the limit is 2, which gives 0 or 1.
    const std::size_t begin = below(shape.size() + 1),
                      removed = below(std::min<std::size_t>(4, shape.size() - begin + 1));
    std::wstring changed = shape.substr(0, begin);
    for (std::size_t i = below(4); i > 0; --i) changed += L"aab#"[below(4)];
    // From here on the changed text is the old tail, moved but otherwise the same.
    const std::size_t end = changed.size();
    changed += shape.substr(begin + removed);

    KxArray<KxDbField*> fields;
    std::wstring contents;
    const auto countFields = [](std::wstring_view part) {
      return static_cast<int>(std::count(part.begin(), part.end(), L'#'));
    };
    for (std::size_t i = 0; i < changed.size(); ++i) {
      if (changed[i] != L'#') {
        contents += changed[i];
        continue;
      }
      const int before = countFields(std::wstring_view(changed).substr(0, i));
      // This count includes the field at i itself, so length minus behind is its old index: the
      // last of three fields has behind 1 and index 2.
      const int behind = countFields(std::wstring_view(changed).substr(i));
      const int stays = i < begin ? before : i >= end ? present.length() - behind : -1;
      KxDbField* field = nullptr;
      if (stays >= 0) kxdbOpenObject(field, present[stays], KxDb::kForWrite);
      // The placeholder needs the index that the field is about to get, so it is made before the
      // field is appended. A null field here is a new one, or one that could not be opened.
      contents += fieldPlaceholder(fields.length()).view();
      fields.append(field ? field : newField());
    }
    shape = changed;
    if (fields.isEmpty())
      text.setContents(contents);
    else
      text.setContents(contents, fields);
  }

  RandomNumbers numbers;
  int written = 0;
  std::wstring shape;  // of the text, with # for its fields
  KxDbMText text;
};

TEST_F(KeptContentsTest, AreThoseOfTheirMoment) {
  struct Moment {
    KeptContents kept;
    std::wstring shape, contents;
  };
  ContentsKeeper keeper;
  std::vector<Moment> moments;
  for (int i = 0; i < 1500; ++i) {
    if (below(5) == 0 && !moments.empty()) {
      const Moment& earlier = moments[below(moments.size())];
      keeper.restore(earlier.kept, text);
      // The shape has to go back with the text, or change() would match the wrong fields.
      shape = earlier.shape;
      ASSERT_EQ(text.contents(), earlier.contents.c_str()) << i;
    }
    if (KxDbObjectId whole; below(10) == 0 && text.getField(L"TEXT", whole) == Kstx::eOk) {
      const KxArray<KxDbObjectId> fields = Field(whole)->childIds();
      const KxDbObjectId changed = fields[static_cast<int>(below(static_cast<std::size_t>(fields.length())))];
      // The field stays the same object while its code changes, so the keeper is told to drop what
      // it knows of it before the write.
      keeper.forget(changed);
      write(*Field(changed, KxDb::kForWrite));
    }
    change();
    moments.push_back({keeper.keep(text), shape, std::wstring(text.contents().view())});
  }
}

// What a person types into a long text takes no more room than in a short one.
TEST_F(KeptContentsTest, ShareWhatStays) {
  KxArray<KxDbField*> fields;
  std::wstring contents;
  for (int i = 0; i < 100; ++i) {
    contents += fieldPlaceholder(i).view();
    fields.append(newField());
  }
  text.setContents(contents, fields);
  ContentsKeeper keeper;
  const KeptContents before = keeper.keep(text);
  for (int i = 0; i < 1000; ++i) {
    KxDbObjectId whole;
    text.getField(L"TEXT", whole);
    // The letter goes behind the first field, so the other 99 and their placeholders stay as they
    // were.
    contents.insert(fieldPlaceholder(0).view().size(), L"x");
    Field(whole, KxDb::kForWrite)->setFieldCode(contents, KxDbField::kFieldCode | KxDbField::kTextField);
    const KeptContents after = keeper.keep(text);
    ASSERT_LT(after.parts.size(), 10u);
    // However many letters were added, the last part still has the piece of the first state, and
    // the number of parts stays below ten.
    ASSERT_EQ(after.parts.back().piece, before.parts.back().piece) << i;
  }
}

}  // namespace
