/*
 * Declares the commands for general help and for new features.
 */
#pragma once

void cmdHelp();
void cmdFeatures();
