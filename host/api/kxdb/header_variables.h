/*
 * Lists the settings of a drawing as type, name, setter and initial value, for two macros that
 * turn the entries into members and access. An F entry gets its getter and setter from the list,
 * while namedVariables, the one OWN entry, leaves access to the class and holds variables that
 * have no entry of their own. The order of the entries matters, since a filer gives values back in
 * the order they were written. An initial value with commas between braces needs parentheses
 * around it, as limmax has, or the preprocessor would split it into several arguments.
 */
#pragma once

#include "kxbase/array.h"
#include "kxbase/geometry.h"
#include "kxbase/string.h"
#include "kxdb/color.h"
#include "kxdb/object_id.h"

// The extents of a drawing without anything in it.
constexpr KxGePoint3d kKxDbNoExtmin{1e20, 1e20, 1e20};
// The corners are inverted on purpose: growing the box by a first point with x = 5 gives min(1e20,
// 5) = 5 and max(-1e20, 5) = 5, so no special case is needed for an empty drawing.
constexpr KxGePoint3d kKxDbNoExtmax{-1e20, -1e20, -1e20};

// A variable that only the table of system variables knows. The numbers hold whatever isn't a text.
struct KxDbNamedVariable {
  KxString name;
  // No flag tells whether this or the numbers count, so an empty text alone doesn't prove that the
  // variable is numeric.
  KxString text = {};
  KxGePoint3d numbers = {};

  // Takes in both kinds of value, so a leftover in the one that a variable doesn't use makes two
  // of them unequal.
  friend bool operator==(const KxDbNamedVariable&, const KxDbNamedVariable&) = default;
};

// The variables that are kept in a drawing; a variable's system name is its name here in capitals. The
// measurement is on for metric drawings.
#define KXDB_HEADER_VARIABLES(F, OWN)                                     \
  F(KxDbHardPointerId, clayer, setClayer, {})                             \
  F(KxDbHardPointerId, textstyle, setTextstyle, {})                       \
  F(KxCmColor, cecolor, setCecolor, KxCmColor(KxCmEntityColor::kByLayer)) \
  F(double, textsize, setTextsize, 2.5)                                   \
  F(bool, tilemode, setTilemode, true)                                    \
  F(KxString, cannoscale, setCannoscale, L"1:1")                          \
  F(KxGePoint3d, insbase, setInsbase, {})                                 \
  F(KxGePoint3d, extmin, setExtmin, kKxDbNoExtmin)                        \
  F(KxGePoint3d, extmax, setExtmax, kKxDbNoExtmax)                        \
  F(KxGePoint3d, pextmin, setPextmin, kKxDbNoExtmin)                      \
  F(KxGePoint3d, pextmax, setPextmax, kKxDbNoExtmax)                      \
  F(KxGePoint3d, limmin, setLimmin, {})                                   \
  F(KxGePoint3d, limmax, setLimmax, (KxGePoint3d{420, 297, 0}))           \
  F(KxGePoint3d, ucsorg, setUcsorg, {})                                   \
  F(KxGeVector3d, ucsxdir, setUcsxdir, KxGeVector3d::kXAxis)              \
  F(KxGeVector3d, ucsydir, setUcsydir, KxGeVector3d::kYAxis)              \
  F(bool, qtextmode, setQtextmode, false)                                 \
  F(KxDbHardPointerId, celtype, setCeltype, {})                           \
  F(KxDbHardPointerId, dimstyle, setDimstyle, {})                         \
  F(KxDbHardPointerId, tablestyle, setTablestyle, {})                     \
  F(KxDbHardPointerId, mleaderstyle, setMLeaderstyle, {})                 \
  F(KxDbHardPointerId, cmaterial, setCmaterial, {})                       \
  F(KxDbHardPointerId, cepsnid, setCepsnid, {})                           \
  F(bool, measurement, setMeasurement, true)                              \
  F(double, celtscale, setCeltscale, 1)                                   \
  F(int, celweight, setCelweight, -1)                                     \
  F(KxCmTransparency, cetransparency, setCetransparency, {})              \
  F(double, thickness, setThickness, 0)                                   \
  F(double, elevation, setElevation, 0)                                   \
  F(double, mleaderscale, setMLeaderscale, 1)                             \
  F(bool, msltscale, setMsltscale, true)                                  \
  F(KxGePoint3d, pucsorg, setPucsorg, {})                                 \
  F(KxGeVector3d, pucsxdir, setPucsxdir, KxGeVector3d::kXAxis)            \
  F(KxGeVector3d, pucsydir, setPucsydir, KxGeVector3d::kYAxis)            \
  OWN(KxArray<KxDbNamedVariable>, namedVariables, KxArray<KxDbNamedVariable>())
