#pragma once

#include "access/current_document.h"
#include "afx/ole_dialogs.h"
#include "kxcore/ole_services.h"
#include "kxdb/ole_frame.h"
#include "kxdb/open.h"

OleFrameService* oleFrameService();

// The one frame that was chosen before the command, open for writing; none after telling why.
KxDbObjectPointer<KxDbOle2Frame> getSelectedOleFrame();

// Puts a new frame into the upper left corner of the view, as large as its object is on the screen.
void placeOleFrame(KxApDocument& document, KxDbOle2Frame& frame, COleClientItem& item,
                   COleInsertDialog::Selection selection);

// The quality with which new frames are printed.
void applyOleQuality(KxDbOle2Frame* frame);

// Before its application opens the object: what is known of its size is brought up to date.
void refreshOleExtent(KxDbOle2Frame& frame, const COleClientItem* item);

// Tells the object's application for whom it works; one that doesn't want to know works all the same.
void nameOleHost(COleClientItem& item);

// Opens the object in its application.
void openOleItem(KxDbOle2Frame& frame, COleClientItem& item);

// What an object's application does; false when it fails.
template <typename Step>
bool tryOle(Step step) {
  try {
    return step();
  } catch (const COleException&) {
    return false;
  }
}

// The width and height of the object, as the caller reads them; a centimetre each when they can't be had.
template <typename Read>
SIZE oleExtent(Read read) {
  constexpr SIZE kUnknown{1000, 1000};
  SIZE size;
  return read(&size) && (size.cx != 0 || size.cy != 0) ? size : kUnknown;
}
