/*
 * Declares the functions behind the commands for editing references in place.
 */
#pragma once

void cmdRefEdit();
void cmdRefEditCommandLine();
void cmdRefSet();
void cmdRefClose();
