/*
 * Drives the field dialog through its pages for objects, formulas, block placeholders and named
 * objects, and checks the field code and value that come out. A test hands choose a list of steps;
 * while the modal dialog runs, the simulated user asks for the next one, and a step may first read
 * the controls of the open window. The field that chooseField gives back stays in chosen, so a
 * test that reopens it must move it out before calling choose again.
 */
#include "fields/choose_field.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/edited_block.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/block_tools.h"
#include "kxdb/attribute.h"
#include "kxdb/block_reference.h"
#include "kxdb/layer.h"
#include "kxdb/viewport.h"
#include "platform/dialogs/template.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"
#include "platform/machine/windows.h"
#include "platform/user/user.h"
#include "tests/support/host_test.h"
#include "tests/support/random_numbers.h"
#include "win/controls.h"
#include "win/dispatch.h"

namespace {

// The pages on which fields speak of objects, as the user has them in the dialog.
class ObjectPages : public DocumentTest {
 protected:
  // What the user does next, with the dialog before him.
  using Deed = std::function<std::wstring(HWND dialog)>;
  static Deed does(const std::wstring& step) {
    return [step](HWND) { return step; };
  }

  // chooseField doesn't return before the dialog has closed, so the steps are handed out from a
  // callback while it runs. A null result, as after cancelling, gives an empty code. A dialog that
  // closes too early is caught by the count of the steps done.
  KxString choose(const KxDbField* present, const std::vector<Deed>& deeds, const FieldPlace& place = {}) {
    std::size_t done = 0;
    host.machine.user.more = [&]() -> std::optional<std::wstring> {
      if (done == deeds.size()) return std::nullopt;
      return deeds[done++](GetActiveWindow());
    };
    chosen = chooseField(present, place);
    // The callback refers to locals of this function, so it has to go before they do.
    host.machine.user.more = nullptr;
    EXPECT_EQ(done, deeds.size());
    return chosen ? chosen->getFieldCode() : KxString();
  }

  // The length doesn't count the closing null, but GetWindowTextW writes it, hence the size plus
  // one: for Area the string holds 4 characters, the call is given 5, and the null lands on the
  // string's own terminator.
  static std::wstring textOf(HWND dialog, int id) {
    const HWND control = controlOf(dialog, id);
    std::wstring text(static_cast<std::size_t>(GetWindowTextLengthW(control)), L'\0');
    GetWindowTextW(control, text.data(), static_cast<int>(text.size()) + 1);
    return text;
  }

  KxDbObjectPointer<KxDbField> chosen;
};

constexpr int kPropertyList = 40085, kValue = 40155;

// The first point, 500,500, is far from the circle, and picking goes on until 10,0 meets its edge.
// The area is 10 * 10 * pi = 314.159..., of which five characters are compared, as no precision is
// chosen here.
TEST_F(ObjectPages, ShowAnObjectThatWasPicked) {
  type({L"CIRCLE", L"0,0", L"10"});
  std::wstring type, value;
  const KxString code =
      choose(nullptr, {does(L"!set 40071 对象"), does(L"!set 40072 对象"), does(L"!click 40082"),
                       does(L"500,500"), does(L"10,0"), does(L"!set 40085 Area"),
                       [&](HWND dialog) {
                         type = textOf(dialog, 40083);
                         return L"!set 40156 小数";
                       },
                       [&](HWND dialog) {
                         value = textOf(dialog, kValue);
                         return L"!click 40075";
                       }});
  EXPECT_EQ(type, L"Circle");
  EXPECT_EQ(value.substr(0, 5), L"314.1");
  // text::format turns %% into a single %, so the expected code holds %<\_ObjId n>%, with n the
  // number of the circle, which is still the newest object.
  EXPECT_EQ(
      code,
      text::format(L"\\AcObjProp Object(%%<\\_ObjId %llu>%%).Area \\f \"%%lu2\"", newest().number()).c_str());
}

// However a field was made, the dialog shows it again as it is.
TEST_F(ObjectPages, BuildTheSameCodeWhenTheyAreOpenedAgain) {
  RandomNumbers numbers;
  const auto random = [&](int count) { return static_cast<int>(numbers() % static_cast<unsigned>(count)); };
  type({L"CIRCLE", L"0,0", L"10"});
  // An entry of a list or of a box, where the page has one.
  const auto chooses = [&](int id) -> Deed {
    // The id is copied because the Deed runs after chooses has returned; the other captures are
    // locals of the test and outlive it.
    return [&, id](HWND dialog) -> std::wstring {
      const HWND control = controlOf(dialog, id);
      // For the property just chosen a control may be hidden, disabled or empty. The wait uses up
      // this deed without choosing, so the count in choose still comes out right.
      if (!IsWindowVisible(control) || !IsWindowEnabled(control)) return L"!wait 1";
      const bool isList = Machine::current().windows.find(control)->className == L"ListBox";
      const int count = static_cast<int>(SendMessageW(control, isList ? LB_GETCOUNT : CB_GETCOUNT, 0, 0));
      if (count < 1) return L"!wait 1";
      const int entry = random(count);
      std::wstring text(
          static_cast<std::size_t>(
              SendMessageW(control, isList ? LB_GETTEXTLEN : CB_GETLBTEXTLEN, static_cast<WPARAM>(entry), 0)),
          L'\0');
      SendMessageW(control, isList ? LB_GETTEXT : CB_GETLBTEXT, static_cast<WPARAM>(entry),
                   reinterpret_cast<LPARAM>(text.data()));
      return L"!set " + std::to_wstring(id) + L" " + text;
    };
  };
  std::set<std::wstring> codes;
  for (int round = 0; round < 60; ++round) {
    const KxString code = choose(
        nullptr, {does(L"!set 40071 对象"), does(L"!set 40072 对象"), does(L"!click 40082"), does(L"10,0"),
                  chooses(kPropertyList), chooses(40156), chooses(40157), does(L"!click 40075")});
    ASSERT_FALSE(code.isEmpty());
    codes.emplace(code.view());
    const KxDbObjectPointer<KxDbField> made(std::move(chosen));
    // Coming back from another page has this one build the code anew from what it shows.
    EXPECT_EQ(choose(made.get(), {does(L"!set 40072 公式"), does(L"!set 40072 对象"), does(L"!click 40075")}),
              code);
    // OK without a change gives an empty code, so a caller can tell it from an edit that happened
    // to build the same code again.
    EXPECT_TRUE(choose(made.get(), {does(L"!click 40075")}).isEmpty()) << "nothing was edited";
  }
  EXPECT_GT(codes.size(), 20u);
}

// The architectural format shows an area in square feet: with radius 12 about 452.39 square inches
// / 144 = 3.14. A radius is a length, so the conversion mustn't survive the change of property;
// the value is a plain 12.0000 and the code has no %ct.
TEST_F(ObjectPages, GiveUpWhatOnlyFitsTheFormerProperty) {
  type({L"CIRCLE", L"0,0", L"12"});
  std::wstring value;
  const auto looksThen = [&](const wchar_t* step) -> Deed {
    return [&, step](HWND dialog) {
      value = textOf(dialog, kValue);
      return step;
    };
  };
  choose(nullptr, {does(L"!set 40071 对象"), does(L"!set 40072 对象"), does(L"!click 40082"), does(L"12,0"),
                   does(L"!set 40085 Area"), does(L"!set 40156 建筑"), looksThen(L"!click 40075")});
  EXPECT_NE(value.find(L"SQ. FT."), std::wstring::npos) << text::toUtf8(value);
  const KxDbObjectPointer<KxDbField> area(std::move(chosen));
  const KxString radius = choose(area.get(), {does(L"!set 40085 Radius"), looksThen(L"!click 40075")});
  EXPECT_EQ(value, L"12.0000");
  EXPECT_EQ(radius.find(L"%ct"), -1) << radius;
}

TEST_F(ObjectPages, KnowAttributesAndDynamicBlocks) {
  type({L"CIRCLE", L"0,0", L"1"});
  KxDbObjectId reference, second;
  {
    const KxDbObjectPointer<KxDbBlockTable> blocks(drawing.database->symbolTableId(KxDbBlockTable::desc()),
                                                   KxDb::kForWrite);
    const KxDbObjectPointer<KxDbBlockTableRecord> block(new KxDbBlockTableRecord);
    block->setName(L"door");
    blocks->add(block.get());
    const KxDbObjectPointer<KxDbBlockReference> placed(new KxDbBlockReference);
    placed->setBlockTableRecord(block->objectId());
    KxDbObjectPointer<KxDbBlockTableRecord>(drawing.database->currentSpaceId(), KxDb::kForWrite)
        ->appendKxDbEntity(placed.get());
    reference = placed->objectId();
    for (const wchar_t* tag : {L"NUMBER", L"PRICE"}) {
      const KxDbObjectPointer<KxDbAttribute> attribute(new KxDbAttribute);
      attribute->setTag(tag);
      attribute->setTextString(text::format(L"of %s", tag).c_str());
      placed->appendAttribute(attribute.get());
      second = attribute->objectId();
    }
  }
  auto& tools = host.part<BlockTools>();
  // The first parameter has two names: the list shows Breite, while the code takes Width after the
  // parameter's index, as in Parameter(0).Width.
  tools.dynamicBlocks[reference] = {{L"Width", L"Breite", 40, true, 5.5},
                                    {L"Hidden", L"Hidden", 40, false, 1.0}};
  tools.arrays[reference] = KxDbConstraintsTools::kPolar;

  KxDbField field;
  field.setFieldCode(text::format(L"\\AcObjProp Object(%%<\\_ObjId %llu>%%).TextString", second.number()));
  field.setData(L"ObjectPropertyId", KxDbSoftPointerId(second));
  field.evaluate(32, drawing.database.get());
  std::wstring type, selected, all;
  // The field belongs to the PRICE attribute, the last one that second was set to. The page shows
  // the block reference that holds it, with the attribute's text as the value, and choosing Breite
  // moves on to the reference itself.
  const KxString width = choose(&field, {[&](HWND dialog) {
                                           type = textOf(dialog, 40083);
                                           selected = textOf(dialog, kValue);
                                           const HWND list = controlOf(dialog, kPropertyList);
                                           for (int i = 0; i < SendMessageW(list, LB_GETCOUNT, 0, 0); ++i) {
                                             wchar_t text[100];
                                             SendMessageW(list, LB_GETTEXT, static_cast<WPARAM>(i),
                                                          reinterpret_cast<LPARAM>(text));
                                             all += std::wstring(text) + L";";
                                           }
                                           return L"!set 40085 Breite";
                                         },
                                         does(L"!click 40075")});
  EXPECT_EQ(selected, L"of PRICE");
  EXPECT_EQ(type, L"Block Reference");
  EXPECT_NE(all.find(L"NUMBER;PRICE;Breite;"), all.npos) << text::toUtf8(all);
  EXPECT_EQ(all.find(L"Position"), all.npos) << "arrays stand where their items do";
  EXPECT_NE(width.find(L").Parameter(0).Width"), -1) << width;
}

// The number belongs to no object, and the field has no other link to one. The message comes up
// before any step on the page, so ok closes it and then the dialog is cancelled.
TEST_F(ObjectPages, TakeNoTypedNumberForAnObject) {
  KxDbField field;
  field.setFieldCode(L"\\AcObjProp Object(%<\\_ObjId 987654321987>%).Area");
  choose(&field, {does(L"ok"), does(L"!click 40076")});
  EXPECT_NE(shown().find(L"is not a valid object"), std::wstring::npos);
}

// Its own table isn't named, but shows the value.
TEST_F(ObjectPages, TakeABoundaryForItsViewport) {
  // TILEMODE 0 makes a layout current, so currentSpaceId below is its paper space, where viewports
  // belong.
  host.variables.set(L"TILEMODE", short{0});
  type({L"CIRCLE", L"0,0", L"10"});
  const KxDbObjectId boundary = newest();
  {
    const KxDbObjectPointer<KxDbViewport> viewport(new KxDbViewport);
    KxDbObjectPointer<KxDbBlockTableRecord>(drawing.database->currentSpaceId(), KxDb::kForWrite)
        ->appendKxDbEntity(viewport.get());
    // The centre is far from the circle, so the pick at 10,0 meets the boundary, and the page has
    // to get from there to the viewport it clips.
    viewport->setCenterPoint({500, 500, 0});
    viewport->setNonRectClipEntityId(boundary);
  }
  std::wstring type;
  const Deed looks = [&](HWND dialog) {
    type = textOf(dialog, 40083);
    return L"!click 40075";
  };
  choose(nullptr,
         {does(L"!set 40071 对象"), does(L"!set 40072 对象"), does(L"!click 40082"), does(L"10,0"), looks});
  EXPECT_EQ(type, L"Viewport");
}

TEST_F(ObjectPages, RefuseAnObjectThatSaysNothing) {
  type({L"CIRCLE", L"0,0", L"10"});
  const std::vector<Deed> picks{does(L"!set 40071 对象"), does(L"!set 40072 对象"),
                                does(L"!click 40082"),    does(L""),
                                does(L"!click 40082"),    does(L"10,0"),
                                does(L"!click 40075")};
  // RPC_E_CHANGED_MODE says that COM already runs on this thread in the other mode, which mustn't
  // keep the field from being made. When the second mode fails too, OK brings a message and leaves
  // the dialog open, hence the ok and the cancel added to the same picks.
  host.machine.calls.setAnswer(L"CoInitializeEx one thread", RPC_E_CHANGED_MODE);
  EXPECT_FALSE(choose(nullptr, picks).isEmpty());
  host.machine.calls.setAnswer(L"CoInitializeEx many threads", E_FAIL);
  std::vector<Deed> refused = picks;
  refused.insert(refused.end(), {does(L"ok"), does(L"!click 40076")});
  EXPECT_TRUE(choose(nullptr, refused).isEmpty());
}

// The place carries the id of the table, so the code can say A1 without naming a table. The cell
// holds 2.5, and A1*2 gives 5.0000.
TEST_F(ObjectPages, CalculateWithTheCellsBesideTheText) {
  type({L"table 0,100 2 2", L"table write", L"last", L"A1", L"2.5"});
  const FieldPlace place{newest()};
  std::wstring value;
  const Deed looks = [&](HWND dialog) {
    value = textOf(dialog, kValue);
    return L"!click 40075";
  };
  const KxString code = choose(nullptr,
                               {does(L"!set 40071 对象"), does(L"!set 40072 公式"), does(L"!set 40147 A1*2"),
                                does(L"!click 40148"), looks},
                               place);
  EXPECT_EQ(code, L"\\AcExpr (A1*2) \\f \"%lu6\"");
  EXPECT_EQ(value, L"5.0000");

  KxDbField field;
  // Here the code names the table and wraps the formula in Evaluate. The page has to take both off
  // and show the bare formula.
  field.setFieldCode(
      text::format(L"\\AcExpr (Table(%%<\\_ObjId %llu>%%).Evaluate(Sum(A1:A2)))", newest().number()));
  field.evaluate(32, drawing.database.get());
  std::wstring formula;
  choose(&field, {[&](HWND dialog) {
    formula = textOf(dialog, 40147);
    return L"!click 40075";
  }},
         place);
  EXPECT_EQ(formula, L"Sum(A1:A2)");
}

// In a block that is being edited the code can't name one object. It gets ?BlockRefId,1 where an
// object id would stand, and the page shows the name of the block in place of a type.
TEST_F(ObjectPages, AskEachReferenceOfTheBlockThatIsEdited) {
  {
    const KxDbObjectPointer<KxDbBlockTable> blocks(drawing.database->symbolTableId(KxDbBlockTable::desc()),
                                                   KxDb::kForWrite);
    const KxDbObjectPointer<KxDbBlockTableRecord> block(new KxDbBlockTableRecord);
    block->setName(L"door");
    blocks->add(block.get());
    host.part<EditedBlock>().id = block->objectId();
  }
  const FieldPlace place{KxDbObjectId(), true};
  std::wstring name;
  const std::vector<Deed> opened{does(L"!set 40071 对象"), does(L"!set 40072 块占位符")};
  const auto with = [&](std::vector<Deed> deeds) {
    deeds.insert(deeds.begin(), opened.begin(), opened.end());
    return deeds;
  };
  // BLOCKEDITOR isn't set yet, so OK is refused with a message; ok closes that, and the dialog,
  // still open, is cancelled.
  EXPECT_TRUE(
      choose(nullptr, with({does(L"!click 40075"), does(L"ok"), does(L"!click 40076")}), place).isEmpty());
  EXPECT_NE(shown().find(L"仅可以在块编辑器中访问"), std::wstring::npos);

  host.variables.set(L"BLOCKEDITOR", short{1});
  KxString code = choose(nullptr,
                         with({does(L"!set 40085 Rotation"), does(L"!set 40156 弧度"),
                               [&](HWND dialog) {
                                 name = textOf(dialog, 40083);
                                 return L"!click 40087";
                               },
                               does(L"!click 40075")}),
                         place);
  EXPECT_EQ(name, L"door");
  EXPECT_EQ(code, L"\\AcObjProp.16.2 Object(?BlockRefId,1).Rotation \\f \"%au3\"");

  // A factor stays while the precision changes.
  KxDbField field;
  // Choosing 0.00 turns %pr1 into %pr2. The factor 5 in %ct8[5] isn't touched by any step, so it
  // must be carried over from the old format.
  field.setFieldCode(L"\\AcObjProp.16.2 Object(?BlockRefId,1).LinetypeScale \\f \"%lu2%pr1%ct8[5]\"");
  field.evaluate(32, drawing.database.get());
  code = choose(&field, {does(L"!set 40157 0.00"), does(L"!click 40075")}, place);
  EXPECT_EQ(code, L"\\AcObjProp.16.2 Object(?BlockRefId,1).LinetypeScale \\f \"%lu2%pr2%ct8[5]\"");
}

TEST_F(ObjectPages, NameWhatDrawingsKeepByName) {
  {
    const KxDbObjectPointer<KxDbLayerTable> layers(drawing.database->symbolTableId(KxDbLayerTable::desc()),
                                                   KxDb::kForWrite);
    const KxDbObjectPointer<KxDbLayerTableRecord> layer(new KxDbLayerTableRecord);
    layer->setName(L"walls");
    layers->add(layer.get());
  }
  const KxString code =
      choose(nullptr, {does(L"!set 40071 对象"), does(L"!set 40072 命名对象"), does(L"!set 40125 Layer"),
                       does(L"!set 40127 walls"), does(L"!set 40156 大写"), does(L"!click 40075")});
  ASSERT_TRUE(chosen);
  EXPECT_EQ(chosen->getFieldCode(KxDbField::kEvaluatedText), L"WALLS");
  const KxDbObjectPointer<KxDbField> made(std::move(chosen));
  EXPECT_EQ(
      choose(made.get(), {does(L"!set 40072 公式"), does(L"!set 40072 命名对象"), does(L"!click 40075")}),
      code);
}

}  // namespace
