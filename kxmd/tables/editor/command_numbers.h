#pragma once

// What the user does with the selected cells of a table, by menus and the toolbar. The host's texts and
// pictures have numbers of their own, and some are the same.
namespace TableCommand {
enum : unsigned {
  First = 65201,
  Last = 65298,

  // --- merged cells
  MergeAll = 65201,
  MergeByRow = 65202,
  MergeByColumn = 65203,
  Unmerge = 65204,

  // --- looks
  AlignTopLeft = 65205,
  AlignTopCentre = 65206,
  AlignTopRight = 65207,
  AlignMiddleLeft = 65208,
  AlignMiddleCentre = 65209,
  AlignMiddleRight = 65210,
  AlignBottomLeft = 65211,
  AlignBottomCentre = 65212,
  AlignBottomRight = 65213,
  EditBackground = 65233,
  ClearOverrides = 65234,
  EditBorders = 65253,
  MatchCell = 65255,

  // --- locks
  Unlock = 65214,
  LockContent = 65215,
  LockFormat = 65216,
  LockContentAndFormat = 65217,

  // --- formats of data
  FormatAngle = 65218,
  FormatCurrency = 65219,
  FormatDate = 65220,
  FormatDecimal = 65221,
  FormatGeneral = 65222,
  FormatPercentage = 65223,
  FormatPoint = 65224,
  FormatText = 65225,
  FormatWholeNumber = 65226,
  FormatCustom = 65227,
  EditDataFormat = 65254,

  // --- contents
  InsertSum = 65228,
  InsertAverage = 65229,
  InsertCount = 65230,
  InsertCellValue = 65231,
  InsertEquation = 65232,
  InsertBlock = 65235,
  EditField = 65236,
  ManageContent = 65237,
  DeleteAllContents = 65239,
  EditText = 65248,
  Cut = 65249,
  Copy = 65250,
  Paste = 65251,

  // --- columns and rows
  InsertColumnsLeft = 65240,
  InsertColumnsRight = 65241,
  DeleteColumns = 65242,
  SizeColumnsEqually = 65243,
  InsertRowsAbove = 65244,
  InsertRowsBelow = 65245,
  DeleteRows = 65246,
  SizeRowsEqually = 65247,

  // --- links
  LinkCells = 65252,
  UpdateLink = 65257,
  WriteLink = 65258,
  OpenLinkFile = 65259,
  DetachLink = 65260,
  UpdateExtraction = 65261,
  EditExtraction = 65262,

  // --- properties
  ShowProperties = 65256,
  ShowQuickProperties = 65263,

  // --- as many as the drawing and the session have
  FirstInput = 63000,
  FirstStyle = 65301,
  LastStyle = 65398,
  FirstContent = 65400
};
}
