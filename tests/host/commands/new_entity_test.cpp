/*
 * Checks that a new object takes over the current settings of the database, that LIST shows them
 * where they differ from the usual ones, and that they can be passed on to another object. The
 * settings are made directly in the database, the objects by typed commands.
 */
#include "host/kxcore/documents.h"
#include "kxdb/arc.h"
#include "kxdb/curves.h"
#include "kxdb/linetype.h"
#include "kxgi/draw.h"
#include "tests/support/host_test.h"

namespace {

class NewEntity : public DocumentTest {
 protected:
  bool isListed(std::wstring_view wanted) const { return shown().find(wanted) != std::wstring::npos; }
};

TEST_F(NewEntity, HasTheCurrentSettings) {
  KxDbDatabase& database = *drawing.database;
  type({L"line 0,0 1,0", L"", L"list last", L""});
  // With nothing set, none of these lines may appear. Otherwise the list would be filled with
  // defaults.
  for (const wchar_t* usual :
       {L"Color", L"Linetype", L"Lineweight", L"Transparency", L"Thickness", L"Material", L"Plot style"})
    EXPECT_FALSE(isListed(usual)) << usual;

  database.setCecolor(KxCmColor(KxCmEntityColor::kByACI, 3));
  database.setCeltype(database.continuousLinetype());
  database.setCeltscale(2.5);
  database.setCelweight(35);
  // An alpha of 127 out of 255 leaves about half of the object opaque, which is listed as 50. The
  // line weight above is in hundredths of a millimetre, so 35 is listed as 0.35 mm.
  database.setCetransparency(KxCmTransparency::fromAlpha(127));
  database.setThickness(4);
  type({L"circle 0,0 5", L"list last", L""});
  KxGiSubEntityTraits traits;
  const KxDbObjectPointer<KxDbCircle> circle = newest<KxDbCircle>(KxDb::kForWrite);
  circle->setAttributes(&traits);
  EXPECT_EQ(traits.trueColor().colorIndex(), 3);
  EXPECT_EQ(traits.layerId(), database.clayer());
  EXPECT_EQ(traits.lineTypeId(), database.continuousLinetype());
  EXPECT_EQ(traits.lineTypeScale(), 2.5);
  EXPECT_EQ(traits.lineWeight(), 35);
  EXPECT_EQ(traits.thickness(), 4);
  for (const wchar_t* own : {L"Color: 3", L"Linetype: \"Continuous\"", L"Linetype scale: 2.5",
                             L"Lineweight: 0.35 mm", L"Transparency: 50", L"Thickness: 4"})
    EXPECT_TRUE(isListed(own)) << own << shown();

  // The arc was never added to a database, so its values can come from nowhere but the circle.
  KxDbArc other;
  other.setPropertiesFrom(circle.get());
  EXPECT_EQ(other.transparency(), circle->transparency());
  EXPECT_EQ(other.thickness(), 4);
}

}  // namespace
