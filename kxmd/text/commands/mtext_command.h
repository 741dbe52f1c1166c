#pragma once

// Draws a frame and lets the user type the text in it, or asks for it on the command line.
void cmdMtext();
void cmdMtextCommandLine();
// Edits a multiline text in place.
void cmdMtedit();
