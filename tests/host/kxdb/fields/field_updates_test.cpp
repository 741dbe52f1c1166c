/*
 * Checks that working out the fields of a drawing for one occasion reaches those whose option
 * includes it and leaves the others at their old text. An evaluator that returns a variable of the
 * test makes it visible which field has been asked again.
 */
#include "host/kxcore/documents.h"
#include "host/kxdb/fields/field_evaluators.h"
#include "kxdb/field.h"
#include "kxdb/mtext.h"
#include "tests/support/host_test.h"

namespace {

TEST_F(DocumentTest, FieldsAreWorkedOutOnTheirOccasions) {
  constexpr int kOnDemand = 32, kRegeneration = 16;
  std::wstring now = L"before";
  host.fieldEvaluators.byName[L"Now"] = [&](std::wstring_view, const KxDbField&) { return now; };
  const auto field = [](int option) {
    auto* made = new KxDbField;
    made->setEvaluationOption(option);
    made->setFieldCode(L"\\Now ");
    made->evaluate();
    return made;
  };
  const KxDbObjectPointer<KxDbMText> text(new KxDbMText);
  drawing.database->addKxDbObject(text.get());
  // The option 63 includes both 16 and 32, so the second field already follows at the
  // regeneration, while the first, with 32 alone, keeps its text until it is asked for on demand.
  text->setContents(L"%<\\_FldIdx 0>% %<\\_FldIdx 1>%", {field(kOnDemand), field(63)});
  const auto shown = [&] {
    KxDbObjectId id;
    text->getField(L"TEXT", id);
    return KxDbObjectPointer<KxDbField>(id)->getFieldCode(KxDbField::kEvaluatedText);
  };
  now = L"after";
  vrdbEvaluateFields(drawing.database.get(), kRegeneration, false);
  EXPECT_EQ(shown(), L"before after");
  vrdbEvaluateFields(drawing.database.get(), kOnDemand, false);
  EXPECT_EQ(shown(), L"after after");
}

}  // namespace
