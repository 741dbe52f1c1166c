#pragma once

void cmdVportsCommandLine();
void cmdVports();
void cmdVportsTab();
