#pragma once

// Draws lines of text, typed where they stand or on the command line.
void cmdText();
void cmdTextCommandLine();  // a single one
