/*
 * Types random angles into drawing commands while the zero direction and the sense of counting
 * vary, and checks that the results lead where they should and are shown again as typed. Each
 * round calls countFromAnywhere first and then hands expectToLead the typed text and the angle it
 * means, in radians counterclockwise from the x axis.
 */
#include "host/kxcore/variables.h"
#include "host/kxdb/properties/property.h"
#include "kxdb/curves.h"
#include "kxdb/mtext.h"
#include "kxdb/text.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/support/command_test.h"
#include "tests/support/random_numbers.h"

namespace {

// With angles that count from anywhere, either way round.
class CountedAngles : public CommandTest {
 protected:
  int below(int limit) { return static_cast<int>(random() % static_cast<unsigned>(limit)); }

  void countFromAnywhere() {
    base = below(360) * kDegree;
    isClockwise = below(2) == 1;
    host.variables.set(L"ANGBASE", base);
    host.variables.set(L"ANGDIR", static_cast<short>(isClockwise));
  }

  // Draws with an angle as it is typed, which leads where the other one does.
  void expectToLead(const std::wstring& typed, double angle) {
    // Compares cosines because angles that differ by full turns are the same direction. The limit
    // of 1e-9 still allows only about 0.0026 degrees of difference.
    const auto isSame = [&](double found) {
      EXPECT_NEAR(std::cos(found - angle), 1, 1e-9)
          << text::toUtf8(typed) << " from " << base / kDegree << (isClockwise ? " clockwise" : "");
    };
    type({(L"line 0,0 @100<" + typed).c_str(), L""});
    const KxGePoint3d end = newest<KxDbLine>()->endPoint();
    isSame(std::atan2(end.y, end.x));
    EXPECT_EQ(directionOfLine(), typed);

    type({L"-text", L"0,0", L"5", typed.c_str(), L"Word"});
    isSame(newest<KxDbText>()->rotation());
    type({L"-mtext", L"0,0", L"r", typed.c_str(), L"90,20", L"lines", L""});
    isSame(newest<KxDbMText>()->rotation());
    // Without this the search below could find a rotation that an earlier command printed.
    host.machine.transcript.clear();
    type({L"list last", L""});
    std::wstring listed = shown();
    std::erase(listed, L' ');
    EXPECT_NE(listed.find(L"rotation" + typed + L"\n"), std::wstring::npos) << text::toUtf8(shown());
  }

  // As a field shows it.
  std::wstring directionOfLine() {
    const auto line = newest<KxDbLine>();
    std::wstring shown(findProperty(KxDbLine::desc(), L"Angle")->shown(*line).format().view());
    std::erase(shown, L' ');
    return shown;
  }

  static constexpr double kDegree = M_PI / 180;
  RandomNumbers random;
  double base = 0;
  bool isClockwise = false;
};

TEST_F(CountedAngles, NumbersCountAsTheUserDoes) {
  // With no decimals a whole number of degrees is shown exactly as it was typed.
  host.variables.set(L"AUPREC", short{0});
  for (int i = 0; i < 40; ++i) {
    countFromAnywhere();
    const int degrees = below(360);
    // With a base of 90 degrees and clockwise counting, a typed 30 leads to 90 - 30 = 60 degrees.
    expectToLead(std::to_wstring(degrees), base + (isClockwise ? -degrees : degrees) * kDegree);
  }
}

TEST_F(CountedAngles, BearingsNameTheirAxis) {
  host.variables.set(L"AUNITS", short{4});
  host.variables.set(L"AUPREC", short{0});
  for (int i = 0; i < 40; ++i) {
    countFromAnywhere();
    const bool isNorth = below(2) == 0, isEast = below(2) == 0;
    // From 1 to 89, which keeps the bearing off the axes.
    const int degrees = 1 + below(89);
    // A bearing counts from north or south, so the cosine goes to y and the sine to x: N30dE leads
    // to 60 degrees. Base and sense of counting have no part in it.
    const double angle = std::atan2((isNorth ? 1 : -1) * std::cos(degrees * kDegree),
                                    (isEast ? 1 : -1) * std::sin(degrees * kDegree));
    const std::wstring typed = text::format(L"%s%dd%s", isNorth ? L"N" : L"S", degrees, isEast ? L"E" : L"W");
    expectToLead(typed, angle);

    type({L"snapang", typed.c_str()});
    EXPECT_NEAR(std::cos(std::get<double>(*host.variables.get(L"SNAPANG")) - angle), 1, 1e-9);
  }
}

}  // namespace
