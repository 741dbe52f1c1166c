/*
 * Constant tables for the choice of units and precisions of lengths, areas and angles. Each unit
 * row joins a message number and its text with a format token and, where a precision can be
 * chosen, with one of the precision tables above it. The spans at the end are the only way in from
 * outside.
 */
#include "fields/pages/unit_choices.h"

namespace {

constexpr PrecisionChoice kDecimalPlaces[] = {
    {L"0", 0},       {L"0.0", 1},      {L"0.00", 2},      {L"0.000", 3},      {L"0.0000", 4},
    {L"0.00000", 5}, {L"0.000000", 6}, {L"0.0000000", 7}, {L"0.00000000", 8},
};
// The code is the power of two in the denominator: 1/16 has code 4, as 2 to the 4th is 16.
constexpr PrecisionChoice kArchitecturalSteps[] = {
    {L"0'-0\"", 0},      {L"0'-0 1/2\"", 1},  {L"0'-0 1/4\"", 2},   {L"0'-0 1/8\"", 3},   {L"0'-0 1/16\"", 4},
    {L"0'-0 1/32\"", 5}, {L"0'-0 1/64\"", 6}, {L"0'-0 1/128\"", 7}, {L"0'-0 1/256\"", 8},
};
constexpr PrecisionChoice kEngineeringPlaces[] = {
    {L"0'-0\"", 0},        {L"0'-0.0\"", 1},       {L"0'-0.00\"", 2},
    {L"0'-0.000\"", 3},    {L"0'-0.0000\"", 4},    {L"0'-0.00000\"", 5},
    {L"0'-0.000000\"", 6}, {L"0'-0.0000000\"", 7}, {L"0'-0.00000000\"", 8},
};
constexpr PrecisionChoice kFractionalSteps[] = {
    {L"0", 0},      {L"0 1/2", 1},  {L"0 1/4", 2},   {L"0 1/8", 3},   {L"0 1/16", 4},
    {L"0 1/32", 5}, {L"0 1/64", 6}, {L"0 1/128", 7}, {L"0 1/256", 8},
};
constexpr PrecisionChoice kScientificPlaces[] = {
    {L"0E+01", 0},        {L"0.0E+01", 1},       {L"0.00E+01", 2},
    {L"0.000E+01", 3},    {L"0.0000E+01", 4},    {L"0.00000E+01", 5},
    {L"0.000000E+01", 6}, {L"0.0000000E+01", 7}, {L"0.00000000E+01", 8},
};

// The codes have gaps here, so a position in the list is not a code: the third entry has code 3
// and the fourth has 5.
constexpr PrecisionChoice kMinutesAndSeconds[] = {
    {L"0d", 0},           {L"0d00'", 1},         {L"0d00'00\"", 3},      {L"0d00'00.0\"", 5},
    {L"0d00'00.00\"", 6}, {L"0d00'00.000\"", 7}, {L"0d00'00.0000\"", 8},
};
constexpr PrecisionChoice kGrads[] = {
    {L"0g", 0},       {L"0.0g", 1},      {L"0.00g", 2},      {L"0.000g", 3},      {L"0.0000g", 4},
    {L"0.00000g", 5}, {L"0.000000g", 6}, {L"0.0000000g", 7}, {L"0.00000000g", 8},
};
constexpr PrecisionChoice kRadians[] = {
    {L"0r", 0},       {L"0.0r", 1},      {L"0.00r", 2},      {L"0.000r", 3},      {L"0.0000r", 4},
    {L"0.00000r", 5}, {L"0.000000r", 6}, {L"0.0000000r", 7}, {L"0.00000000r", 8},
};
// Has the same codes, with the same gaps, as kMinutesAndSeconds.
constexpr PrecisionChoice kBearings[] = {
    {L"N 0d E", 0},           {L"N 0d00' E", 1},         {L"N 0d00'00\" E", 3},      {L"N 0d00'00.0\" E", 5},
    {L"N 0d00'00.00\" E", 6}, {L"N 0d00'00.000\" E", 7}, {L"N 0d00'00.0000\" E", 8},
};

// Messages of precisions are numbered on from the first one. The nine decimal entries take 31664
// to 31672, and the next table starts at 31673, so a row added to a table would run into the
// numbers of the next.
constexpr UnitChoice kLengths[] = {
    {31656, L"(无)", L"", {}},
    {31662, L"当前单位", L"%lu6", {}},
    {31658, L"小数", L"%lu2", {31664, kDecimalPlaces}},
    {31660, L"建筑", L"%lu4", {31673, kArchitecturalSteps}},
    {31659, L"工程", L"%lu3", {31682, kEngineeringPlaces}},
    {31661, L"分数", L"%lu5", {31691, kFractionalSteps}},
    {31657, L"科学", L"%lu1", {31700, kScientificPlaces}},
};

// Three rows share %lu2 and the decimal places, so the token alone doesn't tell which of them was
// chosen.
constexpr UnitChoice kAreas[] = {
    {31656, L"(无)", L"", {}},
    {31662, L"当前单位", L"%lu6%qf1", {}},
    {31658, L"小数", L"%lu2", {31664, kDecimalPlaces}},
    {31660, L"建筑", L"%lu2", {31664, kDecimalPlaces}},
    {31659, L"工程", L"%lu2", {31664, kDecimalPlaces}},
    {31661, L"分数", L"%lu5", {31691, kFractionalSteps}},
    {31657, L"科学", L"%lu1", {31700, kScientificPlaces}},
};

constexpr UnitChoice kAngles[] = {
    {31715, L"(无)", L"", {}},
    {31714, L"当前单位", L"%au5", {}},
    {31709, L"十进制度数", L"%au0", {31717, kDecimalPlaces}},
    {31710, L"度/分/秒", L"%au1", {31726, kMinutesAndSeconds}},
    {31711, L"百分度", L"%au2", {31733, kGrads}},
    {31712, L"弧度", L"%au3", {31742, kRadians}},
    {31713, L"勘测单位", L"%au4", {31751, kBearings}},
};

}  // namespace

// The arrays have static storage, so the spans stay valid for the whole run. The header's extern
// declaration gives these constants external linkage, which const would otherwise deny them.
const std::span<const UnitChoice> kLengthUnits = kLengths;
const std::span<const UnitChoice> kAreaUnits = kAreas;
const std::span<const UnitChoice> kAngleUnits = kAngles;
