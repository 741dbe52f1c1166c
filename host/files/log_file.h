#pragma once

#include "platform/machine/transcript.h"

class Host;

// Adds what the command line shows to a text file with the drawing's name, while LOGFILEMODE is not 0.
void writeLogFile(Host& host, const Transcript::Entry& entry);
// Says where that file is, or that it can't be written, when the user doesn't know yet.
void tellOfLogFile(Host& host);
