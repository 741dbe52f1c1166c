/*
 * Declares the command that changes a view in steps.
 */
#pragma once

void cmdDview();
