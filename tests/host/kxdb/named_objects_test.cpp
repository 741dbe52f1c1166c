/*
 * Types commands into the host and checks the drawing they leave behind: named linetypes and
 * materials can be made and then made current by name in either case, and a group command stopped
 * halfway changes nothing.
 */
#include "kxdb/named_objects.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "kxcore/variables.h"
#include "kxdb/entity.h"
#include "kxdb/linetype.h"
#include "kxdb/material.h"
#include "tests/support/contents.h"
#include "tests/support/host_test.h"

namespace {

using NamedObjects = DocumentTest;

TEST_F(NamedObjects, AreMadeAndBecomeCurrentByTheirNames) {
  for (const wchar_t* variable : {L"CELTYPE", L"DIMSTYLE", L"TABLESTYLE", L"MLEADERSTYLE", L"CMATERIAL"})
    EXPECT_FALSE(std::get<std::wstring>(*host.variables.get(variable)).empty()) << text::toUtf8(variable);
  type({L"named", L"ltype", L"DASHED", L"named", L"material", L"Glass"});
  // DOTTED has not been made in this drawing, so the variable refuses it; DASHED has, and is
  // accepted in lower case.
  EXPECT_FALSE(host.variables.set(L"CELTYPE", std::wstring(L"DOTTED")));
  EXPECT_TRUE(host.variables.set(L"CELTYPE", std::wstring(L"dashed")));
  EXPECT_TRUE(host.variables.set(L"CMATERIAL", std::wstring(L"glass")));
  KxDbObjectId linetype;
  ASSERT_EQ(kxedGetVarObjectID(L"CELTYPE", linetype, drawing.database.get()), RTNORM);
  EXPECT_EQ(KxDbObjectPointer<KxDbLinetypeTableRecord>(linetype)->getName(), L"DASHED");
  type({L"circle", L"0,0", L"1"});
  EXPECT_EQ(newest<KxDbEntity>()->linetypeId(), linetype);

  KxArray<KxDbObjectId> ids{linetype, drawing.database->continuousLinetype()};
  // purge narrows the list it is given: DASHED drops out, being current and worn by the new
  // circle, and Continuous is left in it.
  ASSERT_EQ(drawing.database->purge(ids), Kstx::eOk);
  EXPECT_EQ(ids, KxArray<KxDbObjectId>{drawing.database->continuousLinetype()});
}

TEST_F(NamedObjects, AGroupIsMadeOnceItsObjectsAreChosen) {
  type({L"circle 0,0 1"});
  const std::string before = contentsOf(*drawing.database);
  type({L"named group", L"Oaks", L"!esc"});
  EXPECT_EQ(contentsOf(*drawing.database), before);
  type({L"named group", L"Oaks", L"last", L""});
  EXPECT_NE(contentsOf(*drawing.database), before) << shown();
}

}  // namespace
