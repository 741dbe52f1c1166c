/*
 * Declares the call that makes the dimension services known to the host.
 */
#pragma once

void addDimensionServices();
