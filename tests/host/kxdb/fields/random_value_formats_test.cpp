/*
 * Checks fields that show dates, file sizes, scales, lineweights, switches, texts, file names and
 * DIESEL results against answers worked out in another way. Each test puts a state into the
 * drawing or its host, writes field codes for it and hands them to check with the expected text
 * and number, or NAN where no number is expected. The dates come from the C library under a fixed
 * time zone, which applies to the whole process while the test runs. The rest is simple arithmetic
 * and joining of strings.
 */
#include <cstdlib>
#include <ctime>

#include "host/kxdb/layouts.h"
#include "kxdb/layout.h"
#include "kxdb/polyline.h"
#include "kxdb/summary_info.h"
#include "kxdb/viewport.h"
#include "platform/machine/clock.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "tests/host/kxdb/fields/field_formats.h"

namespace {

// Where summer time begins and ends in the night, as the system library counts it.
class CentralEuropeanTime {
 public:
  // Keeps a copy of the old TZ, as setting the variable may overwrite what getenv returned. The
  // destructor puts it back, or removes the variable if there was none. By the rule set here,
  // summer time begins on the last Sunday of March at 2 and ends on the last Sunday of October at
  // 3.
  CentralEuropeanTime() {
    if (const char* zone = std::getenv("TZ")) before_ = zone;
    set("CET-1CEST,M3.5.0,M10.5.0/3");
  }
  ~CentralEuropeanTime() { set(before_ ? before_->c_str() : nullptr); }

  // Uses whatever zone the process has, so the answer is Central European only while an object of
  // this class is alive.
  static std::tm at(std::time_t universal) {
    std::tm parts{};
    localtime_r(&universal, &parts);
    return parts;
  }
  static std::wstring written(const std::tm& parts, const std::string& format) {
    // The whole text has to fit, because strftime returns 0 otherwise and the result would be
    // empty.
    char text[200];
    return text::fromUtf8(std::string(text, std::strftime(text, sizeof text, format.c_str(), &parts)));
  }

 private:
  static void set(const char* zone) {
    if (zone)
      setenv("TZ", zone, 1);
    else
      unsetenv("TZ");
    // Without this, localtime_r might go on with the zone from before.
    tzset();
  }

  std::optional<std::string> before_;
};

// What the field dialog offers, and what the system library calls the same.
constexpr std::pair<const wchar_t*, const char*> kPictures[] = {
    {L"M/d/yyyy", "%-m/%-d/%Y"},
    {L"dddd, MMMM dd, yyyy", "%A, %B %d, %Y"},
    {L"MMMM d, yyyy", "%B %-d, %Y"},
    {L"M/d/yy", "%-m/%-d/%y"},
    {L"yyyy-MM-dd", "%Y-%m-%d"},
    {L"d-MMM-yy", "%-d-%b-%y"},
    {L"M.d.yyyy", "%-m.%-d.%Y"},
    {L"MMM. d, yy", "%b. %-d, %y"},
    {L"d MMMM yyyy", "%-d %B %Y"},
    {L"dd.MM.yyyy", "%d.%m.%Y"},
    {L"dd/MM/yyyy", "%d/%m/%Y"},
    {L"yyyy/MM/dd", "%Y/%m/%d"},
    {L"yyyy-M-d", "%Y-%-m-%-d"},
    {L"MMMM yy", "%B %y"},
    {L"MMM-yy", "%b-%y"},
    {L"M/d/yyyy h:mm tt", "%-m/%-d/%Y %-I:%M %p"},
    {L"M/d/yyyy h:mm:ss tt", "%-m/%-d/%Y %-I:%M:%S %p"},
    {L"h:mm tt", "%-I:%M %p"},
    {L"h:mm:ss tt", "%-I:%M:%S %p"},
    {L"HH:mm", "%H:%M"},
    {L"HH:mm:ss", "%H:%M:%S"},
    {L"%#x", "%A, %B %-d, %Y"},
    {L"%#c", "%A, %B %-d, %Y %-I:%M:%S %p"},
    {L"%x", "%-m/%-d/%Y"},
    {L"%c", "%-m/%-d/%Y %-I:%M:%S %p"},
    {L"%X", "%-I:%M:%S %p"},
    {L"", "%-m/%-d/%Y %-I:%M:%S %p"},
};

// What the user types is made of these, with something between them.
constexpr std::pair<const wchar_t*, const char*> kParts[] = {{L"d", "%-d"},   {L"dd", "%d"},
                                                             {L"ddd", "%a"},  {L"dddd", "%A"},
                                                             {L"M", "%-m"},   {L"MM", "%m"},
                                                             {L"MMM", "%b"},  {L"MMMM", "%B"},
                                                             {L"y", "%-y"},   {L"yy", "%y"},
                                                             {L"yyyy", "%Y"}, {L"h", "%-I"},
                                                             {L"hh", "%I"},   {L"H", "%-H"},
                                                             {L"HH", "%H"},   {L"m", "%-M"},
                                                             {L"mm", "%M"},   {L"s", "%-S"},
                                                             {L"ss", "%S"},   {L"tt", "%p"},
                                                             {L"'de'", "de"}, {L"'o''clock'", "o'clock"},
                                                             {L"年", "年"}};
// Something has to stand between the parts, or d and dd side by side would read as ddd.
constexpr const wchar_t* kBetween[] = {L" ", L".", L"/", L", ", L":", L"-", L" | "};

TEST_F(FieldFormats, OfDatesAreWhatTheSystemSaysInSummerAndWinter) {
  // Has to live as long as the test, since the clock below and the expected texts both depend on
  // it.
  const CentralEuropeanTime zone;
  Clock& clock = host.machine.clock;
  // Gives the clock the offset in seconds at that very moment, so that the fields change to summer
  // time together with the expected texts.
  clock.zoneAt = [](std::int64_t universal) { return CentralEuropeanTime::at(universal).tm_gmtoff; };
  const auto someMoment = [&]() -> std::time_t {
    constexpr std::time_t kDay = 86'400, kYears = 80 * 365;
    // Day and second are drawn apart, because 80 years have about 2.5 billion seconds, more than a
    // 32-bit int can count.
    std::tm parts = CentralEuropeanTime::at(below(kYears) * kDay + below(kDay));
    if (below(3) == 0) {  // the nights in which the clocks are put forward and back, and leap days
      // Months count from 0, so these are March and October. The last Sunday of either falls on
      // one of the days from 25 to 31, and the hours from 0 to 3 lie around the change.
      parts.tm_mon = below(2) ? 2 : 9;
      parts.tm_mday = 25 + below(7);
      parts.tm_hour = below(4);
    } else if (below(3) == 0) {
      // The 29th of February, which mktime turns into the 1st of March in other years.
      parts.tm_mon = 1;
      parts.tm_mday = 29;
    }
    // Has mktime find out whether summer time applies, since the flag of the first moment may not
    // fit the new date. An hour that is skipped in March becomes one that exists.
    parts.tm_isdst = -1;
    return mktime(&parts);
  };
  for (int round = 0; round < 400 && !HasFatalFailure(); ++round) {
    std::wstring picture;
    std::string same;
    if (below(2)) {
      std::tie(picture, same) = kPictures[below(std::size(kPictures))];
    } else {
      // Counts down, so that the last part is the one without anything behind it.
      for (int count = 1 + below(6); count > 0; --count) {
        const auto& [letters, meaning] = kParts[below(std::size(kParts))];
        const wchar_t* between = count > 1 ? kBetween[below(std::size(kBetween))] : L"";
        picture += std::wstring(letters) + between;
        same += meaning + text::toUtf8(between);
      }
    }
    // Three different moments, so that a field that shows the wrong one of them is noticed.
    const std::time_t saved = someMoment(), plotted = someMoment(), now = someMoment();
    // The clock is set to this moment for saving and to another one before the fields are
    // evaluated, so SaveDate can't simply show the present.
    clock.startDate = saved;
    ASSERT_EQ(drawing.database->saveAs(L"C:\\dated.dwg"), Kstx::eOk);
    const std::tm plottedParts = CentralEuropeanTime::at(plotted);
    KxDbImpDate plottedDate;
    // The C library counts years from 1900 and months from 0. The plot date is handed over in
    // local time.
    plottedDate.setDate(plottedParts.tm_year + 1900, plottedParts.tm_mon + 1, plottedParts.tm_mday);
    plottedDate.setTime(plottedParts.tm_hour, plottedParts.tm_min, plottedParts.tm_sec);
    KxDbObjectPointer<KxDbLayout>(layoutOf(*drawing.database)->objectId(), KxDb::kForWrite)
        ->setPlotDate(plottedDate.packedValue());
    clock.startDate = now;
    const std::pair<const wchar_t*, std::time_t> fields[] = {
        {L"SaveDate", saved}, {L"PlotDate", plotted}, {L"Date", now}};
    const auto& [name, moment] = fields[below(3)];
    // Without a picture the whole clause is left out, and the field has to use the form in the
    // last line of kPictures.
    const std::wstring clause = picture.empty() ? L"" : L" \\f \"" + picture + L"\"";
    check(text::format(L"\\AcVar %s%s", name, clause),
          {CentralEuropeanTime::written(CentralEuropeanTime::at(moment), same), NAN});
    // In days since a noon long ago, here.
    std::tm here = CentralEuropeanTime::at(now);
    // Reads the local time as if it were universal, so that the days follow the local clock. A
    // moment 108,000 seconds after the one subtracted is 1.25 days later and gives 2451546.25.
    const double days = 2'451'545 + (static_cast<double>(timegm(&here)) - 946'728'000) / 86'400;
    check(L"\\AcDiesel $(DATE)", {text::format(L"%.15g", days), NAN});
  }
}

// The drawing's file is as large as the round wants it.
TEST_F(FieldFormats, OfFileSizesAreWhatAPlainCalculationSays) {
  // Gives the drawing a file, whose contents the rounds then replace without saving again, so the
  // field has to look at the file itself.
  ASSERT_EQ(drawing.database->saveAs(L"C:\\sized.dwg"), Kstx::eOk);
  for (int round = 0; round < 60 && !HasFatalFailure(); ++round) {
    // Mostly small files, then whole kilobytes, where the decimals have to be zeros, and large
    // ones.
    const int size = below(3) ? below(5000) : below(2) ? 1024 * below(3000) : below(5'000'000);
    host.machine.files.replace(L"C:\\sized.dwg", std::string(static_cast<std::size_t>(size), 'x'));
    check(L"\\AcVar Filesize", {std::to_wstring(size), double(size)});
    check(L"\\AcVar Filesize \\f \"%ld%by1\"", {std::to_wstring(size), double(size)});
    // A kilobyte has 1024 bytes here and a megabyte 1024 * 1024, so 1536 bytes are 1.50KB. The
    // number is the divided size, not the bytes.
    check(L"\\AcVar Filesize \\f \"%.2f%by2\"",
          {text::format(L"%.2fKB", asItReads(size / 1024.0)), size / 1024.0});
    check(L"\\AcVar Filesize \\f \"%.2f%by3\"",
          {text::format(L"%.2fMB", asItReads(size / 1048576.0)), size / 1048576.0});
  }
}

TEST_F(FieldFormats, OfScalesAreWhatAPlainCalculationSays) {
  const KxDbObjectId viewport = add<KxDbViewport>();
  const KxDbObjectId layout = layoutOf(*drawing.database)->objectId();
  // Changes in each round together with LUPREC. The lambda below reads it by reference, so it has
  // to be set before a text is worked out.
  int decimals = 0;
  const auto exact = [](double value) { return PlainNumbers{11, L'.', 0}.length(value, kDecimal, 8); };
  // As the drawing has its numbers, unless that is another scale.
  const auto decimal = [&](double value, int zeros = 11) {
    // Takes 8 decimals if the drawing's own would be off by more than a thousandth: 1/48 is
    // 0.0208333, which 2 decimals make 0.02, wrong by 0.0008 where only 0.00002 is allowed.
    const double shown = std::stod(text::format(L"%.*f", decimals, value));
    const bool isOther = std::abs(shown - value) > value / 1000;
    return PlainNumbers{zeros, L'.', 0}.length(value, kDecimal, isOther ? 8 : decimals);
  };
  for (int round = 0; round < 100 && !HasFatalFailure(); ++round) {
    host.variables.set(L"LUNITS", static_cast<short>(1 + below(5)));
    host.variables.set(L"LUPREC", static_cast<short>(decimals = below(9)));
    constexpr double kUsual[] = {1, 2, 5, 10, 12, 20, 25, 48, 50, 96, 100, 200, 500, 1000, 5000};
    // One of the two sides is always 1, so both directions occur, such as 1:50 with a scale of
    // 0.02 and 50:1 with 50.
    const double some = kUsual[below(std::size(kUsual))], paper = below(4) ? 1 : some,
                 drawn = paper == 1 ? some : 1, scale = paper / drawn;
    KxDbObjectPointer<KxDbLayout>(layout, KxDb::kForWrite)->setCustomPrintScale({paper, drawn});
    {
      // The heights give the viewport the same scale as the layout, so one expected text does for
      // both fields.
      const KxDbObjectPointer<KxDbViewport> open(viewport, KxDb::kForWrite);
      open->setHeight(paper);
      open->setViewHeight(drawn);
    }
    // The inches on paper for a foot in the drawing: a scale of 1/48 gives 12 / 48, a quarter of
    // an inch.
    const std::wstring inches = PlainNumbers{11, L'.', 0}.length(12 * scale, kArchitectural, 8);
    // The number is the one after the format's conversion, which %ct1 makes the reciprocal, %ct2
    // twelve times the scale and %ct9 the given factor divided by the scale. At 1/48 these are 48,
    // 0.25 and 4.
    const struct {
      const wchar_t* format;
      std::wstring text;
      double number;
    } formats[] = {{L"%lu2%qf2816", decimal(scale), scale},
                   {L"%lu2%qf2816:1", decimal(scale) + L":1", scale},
                   {L"1:%lu2%ct1%qf2816", L"1:" + decimal(1 / scale), 1 / scale},
                   {L"1\\\" = %lu2%zs12%ct9[0.0833333333333333]'",
                    L"1\" = " + decimal(1 / 12.0 / scale, 12) + L"'", 1 / 12.0 / scale},
                   {L"%lu4%pr8%ct2%qf2816 = 1'", inches + L" = 1'", 12 * scale},
                   {L"%lu4%pr8%ct2%qf2816 = 1'-0\\\"", inches + L" = 1'-0\"", 12 * scale},
                   {L"%sn", scale < 1 ? L"1:" + exact(1 / scale) : exact(scale) + L":1", scale}};
    const auto& [format, text, number] = formats[below(std::size(formats))];
    check(below(2) ? text::format(L"\\AcVar PlotScale \\f \"%s\"", format)
                   : property(viewport, L"CustomScale", format),
          {text, number});
  }
}

TEST_F(FieldFormats, OfLineweightsAndSwitchesAreWhatTheyStandFor) {
  const KxDbObjectId outline = add<KxDbPolyline>();
  for (int round = 0; round < 60 && !HasFatalFailure(); ++round) {
    // From -3 to 211. The negative ones are no widths but stand for the names below, found at
    // weight + 3, so that -3 is Default and -1 ByLayer.
    const int weight = below(215) - 3;
    const bool isClosed = below(2);
    {
      const KxDbObjectPointer<KxDbPolyline> open(outline, KxDb::kForWrite);
      open->setLineWeight(weight);
      open->setClosed(isClosed);
    }
    constexpr const wchar_t* kNames[] = {L"Default", L"ByBlock", L"ByLayer"};
    // A weight counts hundredths of a millimetre: 25 is 0.25 mm and 25 / 2540 = 0.010 inches.
    for (const auto& [format, unit, size] : {std::tuple(L"%.2f mm%lw1", L"%.2f mm", weight / 100.0),
                                             std::tuple(L"%.3f\\\"%lw2", L"%.3f\"", weight / 2540.0)})
      check(property(outline, L"Lineweight", format),
            weight < 0 ? Shown{kNames[weight + 3], NAN} : Shown{text::format(unit, size), size});

    constexpr const wchar_t* kSwitches[][2] = {{L"False", L"True"},
                                               {L"False", L"True"},
                                               {L"No", L"Yes"},
                                               {L"Off", L"On"},
                                               {L"Disabled", L"Enabled"}};
    // The style picks the pair of words and the switch the word, so style 3 shows On for a closed
    // outline.
    const int style = below(5);
    check(property(outline, L"Closed", text::format(L"%%bl%d", style)), {kSwitches[style][isClosed], NAN});
    // An integer variable can be shown as a switch as well. Here %tc1 makes capitals of the words
    // of style 3.
    host.variables.set(L"DIMTIH", short{isClosed});
    check(L"\\AcVar dimtih \\f \"%tc1%bl3\"", {isClosed ? L"ON" : L"OFF", NAN});
  }
}

TEST_F(FieldFormats, OfTextsHaveTheirCaseInAllScripts) {
  // Both strings have to keep the same order, because a letter and its capital are found at the
  // same index. The ß, the 字 and the 7 are alike in both and must come out unchanged.
  constexpr std::wstring_view kSmall = L"abzäöéßñøčłжяωşğ字7", kCapital = L"ABZÄÖÉßÑØČŁЖЯΩŞĞ字7";
  for (int round = 0; round < 200 && !HasFatalFailure(); ++round) {
    // The index is the number behind %tc: 0 as typed, 1 all capitals, 2 all small, 3 a capital at
    // the start of the text only, 4 one at the start of each word.
    std::wstring asTyped, byCase[5];
    const int words = 1 + below(4);
    for (int word = 0; word < words; ++word) {
      // A word may also follow a bracket, and its first letter still counts as the start of a
      // word.
      const wchar_t* before = word == 0 ? L"" : below(4) ? L" " : L" (";
      asTyped += before;
      for (std::wstring& text : byCase) text += before;
      for (int letter = 0, letters = 1 + below(6); letter < letters; ++letter) {
        const auto which = static_cast<std::size_t>(below(static_cast<int>(kSmall.size())));
        const wchar_t small = kSmall[which], capital = kCapital[which];
        asTyped += below(2) ? small : capital;
        byCase[1] += capital;
        byCase[2] += small;
        byCase[3] += word == 0 && letter == 0 ? capital : small;
        byCase[4] += letter == 0 ? capital : small;
      }
    }
    byCase[0] = asTyped;
    KxDbSummaryInfo info;
    info.title = asTyped;
    // The same text is also stored under a name with letters beyond ASCII, so that either field
    // can be asked for it.
    info.custom = {{L"Größe", asTyped}};
    kxdbPutSummaryInfo(drawing.database.get(), info);
    const int textCase = below(5);
    const std::wstring format = textCase ? text::format(L" \\f \"%%tc%d\"", textCase) : L"";
    check((below(2) ? L"\\AcVar Title" : L"\\AcVar CustomDP.Größe") + format, {byCase[textCase], NAN});
  }
}

TEST_F(FieldFormats, OfFileNamesLeaveOutWhatTheyAreTold) {
  // Dots in names and folders make sure that only the real ending is left out.
  constexpr const wchar_t* kNames[] = {L"Plan", L"site.v2", L"Übersicht 1", L"a b"};
  constexpr const wchar_t* kFolders[] = {L"", L"Work\\", L"Work\\v1.0\\"};
  for (int round = 0; round < 60 && !HasFatalFailure(); ++round) {
    const std::wstring path = std::wstring(L"C:\\") + kFolders[below(3)], name = kNames[below(4)];
    host.machine.files.makeFolder(path);
    ASSERT_EQ(drawing.database->saveAs((path + name + L".dwg").c_str()), Kstx::eOk);
    // The codes add up from 1 for the folder, 2 for the name and 4 for the ending, so 6 is the
    // name with its ending and 7 the whole path.
    for (const auto& [code, text] : {std::pair(1, path), std::pair(2, name), std::pair(3, path + name),
                                     std::pair(6, name + L".dwg"), std::pair(7, path + name + L".dwg")})
      check(text::format(L"\\AcVar Filename \\f \"%%fn%d\"", code), {text, NAN});
  }
}

TEST_F(FieldFormats, OfDieselExpressionsKeepAllDigits) {
  for (int round = 0; round < 200 && !HasFatalFailure(); ++round) {
    const int whole = below(100'000'000), hundredths = below(100);
    // At least 1 and at most 100,000,000.99, which has eleven digits that all have to appear.
    const double size = whole + 1 + hundredths / 100.0;
    host.variables.set(L"LTSCALE", size);
    host.variables.set(L"ISOLINES", static_cast<short>(below(2000)));
    // Drops zeros at the end, and the point if nothing is left behind it: 12.50 becomes 12.5 and
    // 100.00 becomes 100. Zeros before the point are out of reach, as there are always two
    // decimals.
    const auto decimal = [](double value) {
      std::wstring text = text::format(L"%.2f", value);
      while (text.ends_with(L'0')) text.pop_back();
      if (text.ends_with(L'.')) text.pop_back();
      return text;
    };
    const int lines = host.variables.integer(L"ISOLINES");
    check(L"\\AcDiesel $(LTSCALE)", {decimal(size), NAN});
    // Adds a real and an integer variable, and keeps the words around the expression as they are.
    check(L"\\AcDiesel from $(LTSCALE + ISOLINES + 2) on",
          {L"from " + decimal(size + lines + 2) + L" on", NAN});
    // The slash between the two expressions is plain text, and the 0 behind it is the name of the
    // current layer.
    check(L"\\AcDiesel $(ISOLINES)/$(CLAYER)", {std::to_wstring(lines) + L"/0", NAN});
    check(L"\\AcVar ISOLINES", {std::to_wstring(lines), double(lines)});
  }
}

}  // namespace
