/*
 * Declares the command that sends hatches behind other objects.
 */
#pragma once

void cmdHatchtoback();
