/*
 * Gives access to the one SMTools object of the host.
 */
#pragma once

#include "sheetset/tools.h"

SMTools& sheetSetTools();
