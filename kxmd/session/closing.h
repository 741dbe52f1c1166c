/*
 * Declares the argument-less entry points of five session commands, which return nothing.
 */
#pragma once

void cmdClose();
void cmdCloseall();
void cmdCloseothers();
void cmdQuit();
void cmdEnd();
