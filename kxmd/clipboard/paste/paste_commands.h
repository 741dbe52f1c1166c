/*
 * Declares the four paste commands, which take and return nothing.
 */
#pragma once

void cmdPasteclip();
void cmdPasteblock();
void cmdPasteorig();
void cmdPastespec();
