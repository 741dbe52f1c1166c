/*
 * Follows trees of fields into the drawing and back. A node's code names its children by the
 * addresses of their fields; commit() makes one stored field of the tree, with indexes instead,
 * and loadFromField() builds a tree from such a field again. The results are checked by their
 * codes and by the values they evaluate to.
 */
#include "fields/field_node.h"
#include "fields/field_code.h"
#include "host/kxcore/documents.h"
#include "kxdb/database.h"
#include "tests/support/host_test.h"

namespace {

class FieldNodeTest : public DocumentTest {
 protected:
  static std::unique_ptr<FieldNode> node(const wchar_t* code) {
    auto made = std::make_unique<FieldNode>();
    made->field->setFieldCode(code);
    return made;
  }

  static KxString valueOf(const KxDbField& field) { return field.getFieldCode(KxDbField::kEvaluatedText); }
};

TEST_F(FieldNodeTest, BecomesOneFieldWithThoseThatItsCodeNames) {
  const auto root = node(L"");
  for (const wchar_t* code : {L"\\AcExpr (2)", L"\\AcExpr (9)", L"\\AcExpr (40)"})
    root->children.push_back(node(code));
  const auto place = [&](int child) { return placeholderOf(root->children[child]->field.get()); };
  // Twice the third, a stale one, one that was typed, and not the second.
  root->field->setFieldCode(KxString(L"\\AcExpr (") + place(2).view() + L"+" + place(0).view() + L"+" +
                            place(2).view() + L"%<\\_FldPtr 9>%%<\\_FldIdx 1>%)");
  const KxDbObjectPointer<KxDbField> field = root->commit();
  EXPECT_EQ(field->database(), drawing.database.get());
  // Only the third and the first child are named by address, so the second, \AcExpr (9), is left
  // out.
  EXPECT_EQ(field->childCount(), 2);
  // Indexes follow the first mention: the third child is 0, the first is 1. The stale and the
  // typed placeholder each become a blank, even though the typed one reads like a valid index.
  EXPECT_EQ(field->getFieldCode(), L"\\AcExpr (%<\\_FldIdx 0>%+%<\\_FldIdx 1>%+%<\\_FldIdx 0>%  )");
  // 40 + 2 + 40.
  EXPECT_EQ(valueOf(*field), L"82");
}

TEST_F(FieldNodeTest, GoesFromTheDrawingAndBackWithAllItHolds) {
  const auto outer = node(L"");
  // Starts with an empty code: a code can name a child only after that child exists and has an
  // address.
  outer->children.push_back(node(L""));
  FieldNode& inner = *outer->children[0];
  inner.children.push_back(node(L"\\AcExpr (3)"));
  inner.field->setFieldCode(KxString(L"\\AcExpr (2*") + placeholderOf(inner.children[0]->field.get()).view() +
                            L")");
  outer->field->setFieldCode(KxString(L"\\AcExpr (1+") + placeholderOf(inner.field.get()).view() +
                             L") \\f \"%lu2%pr1\"");
  const KxDbObjectPointer<KxDbField> stored = outer->commit();

  FieldNode loaded;
  ASSERT_TRUE(loaded.loadFromField(stored.get()));
  EXPECT_EQ(loaded.field->getFormat(), L"%lu2%pr1");
  const auto copy = loaded.clone();
  // 1 + 2 * 3, with one decimal from %pr1.
  EXPECT_EQ(valueOf(*copy->field), L"7.0");
  // Changes the innermost node of the copy to give 1 + 2 * 5. The loaded tree must still give 7,
  // so clone() has to copy every level.
  copy->children[0]->children[0]->field->setFieldCode(L"\\AcExpr (5)");
  const KxDbObjectPointer<KxDbField> changed = copy->commit();
  EXPECT_EQ(valueOf(*changed), L"11.0");
  EXPECT_EQ(valueOf(*loaded.commit()), L"7.0");
}

TEST_F(FieldNodeTest, IsNotLoadedWithoutAChildThatCantBeRead) {
  const auto root = node(L"");
  root->children.push_back(node(L"\\AcExpr (3)"));
  root->field->setFieldCode(KxString(L"\\AcExpr (1+") + placeholderOf(root->children[0]->field.get()).view() +
                            L")");
  const KxDbObjectPointer<KxDbField> stored = root->commit();
  // The temporary pointer closes the child at the end of the statement, before the parent is read.
  KxDbObjectPointer<KxDbField>(stored->childIds()[0], KxDb::kForWrite)->erase();
  EXPECT_FALSE(FieldNode().loadFromField(stored.get()));
}

TEST_F(FieldNodeTest, OnlyTheDateIsWorkedOutOnRequestOnly) {
  // The name has to match as a whole: SaveDate and DateX contain "Date" and still get the other
  // option, while a format behind the name makes no difference.
  for (const auto& [code, option] :
       std::initializer_list<std::pair<const wchar_t*, int>>{{L"\\AcVar Date \\f \"yyyy\"", 32},
                                                             {L"\\AcVar Date", 32},
                                                             {L"\\AcVar SaveDate", 63},
                                                             {L"\\AcVar DateX", 63}})
    EXPECT_EQ(node(code)->commit()->evaluationOption(), option) << code;
}

}  // namespace
