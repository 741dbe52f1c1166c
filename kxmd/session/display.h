/*
 * Declares the commands that repaint, regenerate or shade the current drawing surface.
 */
#pragma once

void cmdRedraw();
void cmdRedrawall();
void cmdRegen();
void cmdRegenall();
void cmdRegenauto();
void cmdShade();
