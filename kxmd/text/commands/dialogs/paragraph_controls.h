/*
 * Names the control ids of the paragraph dialog. Their order matters, because message ranges and
 * lookups span neighbouring ids, such as kFirstIndent to kRightIndent.
 */
#pragma once

// The controls of the paragraph dialog.
enum ParagraphControl : int {
  kTabLeft = 40302,
  kTabRight = 40303,
  kTabCentre = 40304,
  kTabDecimal = 40305,
  kTabPosition = 40306,
  kAddTab = 40307,
  kTabStops = 40308,
  kRemoveTab = 40309,
  kDecimalSign = 40310,
  kFirstIndent = 40311,
  kLeftIndent = 40312,
  kRightIndent = 40313,
  kAlignmentOn = 40314,
  kFirstAlignment = 40315,
  kLastAlignment = 40319,
  kSpacingOn = 40320,
  kSpaceBefore = 40321,
  kSpaceAfter = 40322,
  kLineSpacingOn = 40323,
  kLineSpacingType = 40324,
  kLineSpacing = 40325,
  kChangeTab = 40326
};
