#pragma once

#include "kxbase/array.h"
#include "kxbase/string.h"

// The plotters that there are, with or without the system's own printers.
KxArray<KxString> plotDevices(bool hidesPrinters);

// On which new drawings are plotted: a printer, or the file of a plotter by its name alone.
KxString defaultDevice();
void setDefaultDevice(const KxString& name);
// Of the last plot from the kind of layout that is open; empty when there was none.
KxString lastPlottedDevice();
