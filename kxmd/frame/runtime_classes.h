/*
 * Adds the module's runtime classes to the host and deletes them again.
 */
#pragma once

void addRuntimeClasses();
void deleteRuntimeClasses();
