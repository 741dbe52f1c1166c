#pragma once

#include "maintenance/comparison/compared_sets.h"

// Asks for objects and their reference point. Answers a status of the prompts.
int selectComparisonObjects(ComparedObjects& objects);
