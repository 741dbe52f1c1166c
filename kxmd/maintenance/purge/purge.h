/*
 * Two commands: one purges through a dialog, the other by prompts.
 */
#pragma once

void cmdPurge();
void cmdPurgeCommandLine();
