#pragma once

void cmdOptions();
void cmdOptionsTab();
void cmdConfig();
