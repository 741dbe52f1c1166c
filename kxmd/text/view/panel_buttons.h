#pragma once

#include "afx/tool_bar.h"

// The controls of the formatting panel by their numbers.
namespace PanelId {
enum : int {
  Gap = 3000,
  Style = 4000,
  Font,
  Height,
  Bold,
  Italic,
  Underline,
  Overline,
  Undo,
  Redo,
  Stack,
  Color,
  Ruler,
  Ok,
  Options,
  Annotative,
  FormatCopy,
  Columns = 5000,
  Attachment,
  Paragraph,
  Left,
  Centre,
  Right,
  Justified,
  Distributed,
  LineSpacing,
  Numbering,
  Field,
  UpperCase,
  LowerCase,
  Symbol,
  ObliqueLabel,
  TrackingLabel,
  WidthLabel,
  ObliqueEdit,
  TrackingEdit,
  WidthEdit,
  ObliqueSpin,
  TrackingSpin,
  WidthSpin,
  Strikethrough,
  Spelling,
  SpellingList,
  Superscript,
  Subscript,
  Bar = 59392
};
}

// What a menu or a state changes on a button.
enum PanelPicture {
  kPlainNumbering = 10,
  kNoColumnsPicture = 15,
  kDynamicColumnsPicture = 21,
  kStaticColumnsPicture = 22,
  kBulletsPicture = 23,
  kLowerLettersPicture = 24,
  kUpperLettersPicture = 25
};

void addUpperButtons(CToolBar& bar);
void addLowerButtons(CToolBar& bar);

// As large as the host's own.
SIZE panelPictureSize();

// The pictures of the buttons, by their numbers.
void loadUpperPictures(CImageList& normal);
void loadLowerPictures(CImageList& normal, CImageList& disabled);
