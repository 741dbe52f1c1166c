/*
 * Sets the variables of a drawing by their names, reads them back, and checks which error a wrong
 * name, type or value gets. The second test turns an object id into an entity name and back again.
 * Both work on the one drawing of the fixture, so what a row sets stays in force for the rows and
 * checks after it.
 */
#include "host/kxdb/variables_by_name.h"
#include "kxdb/entity_name.h"
#include "tests/host/kxdb/drawing_test.h"

namespace {

using DrawingVariablesTest = DrawingTest;

TEST_F(DrawingVariablesTest, AreSetByName) {
  addLayer(L"Walls");
  const struct {
    const wchar_t* name;
    KxDbValue value;
  } good[] = {{L"TextSize", 7.5},
              {L"TILEMODE", 0},
              {L"insbase", KxGePoint3d{1, 2, 3}},
              {L"UCSXDIR", KxGePoint3d{0, 1, 0}},
              {L"CLAYER", KxString(L"Walls")},
              {L"CECOLOR", KxString(L"BYBLOCK")},
              {L"CECOLOR", KxString(L"RGB:1,20,255")},
              {L"CECOLOR", KxString(L"12")}};
  // The names are found in any case of letters. CLAYER needs the layer Walls, which was therefore
  // added first.
  for (const auto& [name, value] : good) {
    EXPECT_EQ(setHeaderVariable(drawing, name, value), Kstx::eOk) << name;
    EXPECT_EQ(headerVariable(drawing, name), value) << name;
  }
  // The row that set TILEMODE to 0 has switched the drawing to paper space.
  EXPECT_EQ(drawing.currentSpaceId(), drawing.paperSpaceId());

  const struct {
    const wchar_t* name;
    KxDbValue value;
    Kstx::ErrorStatus answer;
  } bad[] = {{L"NOSUCH", 1, Kstx::eKeyNotFound},
             {L"TEXTSIZE", 1, Kstx::eInvalidInput},
             {L"TILEMODE", 2, Kstx::eInvalidInput},
             {L"CLAYER", KxString(L"Doors"), Kstx::eInvalidInput},
             {L"CECOLOR", KxString(L"RGB:1,2,256"), Kstx::eInvalidInput},
             {L"CECOLOR", KxString(L"12x"), Kstx::eInvalidInput}};
  for (const auto& [name, value, answer] : bad)
    EXPECT_EQ(setHeaderVariable(drawing, name, value), answer) << name;
  // The refused layer Doors must not have replaced the one set before.
  EXPECT_EQ(headerVariable(drawing, L"CLAYER"), KxDbValue(KxString(L"Walls")));
}

TEST_F(DrawingVariablesTest, EntityNamesLeadBackToTheObject) {
  const KxDbObjectId line = addLine({});
  KxGdsName name;
  ASSERT_EQ(kxdbGetGdsName(name, line), Kstx::eOk);
  KxDbObjectId id;
  EXPECT_EQ(kxdbGetObjectId(id, name), Kstx::eOk);
  EXPECT_EQ(id, line);
  EXPECT_EQ(kxdbGetObjectId(id, {{-1, 0}}), Kstx::eInvalidInput);
  EXPECT_EQ(kxdbGetGdsName(name, {}), Kstx::eInvalidInput);
}

}  // namespace
