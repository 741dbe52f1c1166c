#pragma once

// Registers the module's commands, services and classes with the host, and takes them back.
void initModule();
void unloadModule();
