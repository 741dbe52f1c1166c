/*
 * Declares the commands that undefine and redefine a command by name.
 */
#pragma once

void cmdUndefine();
void cmdRedefine();
