#pragma once

void cmdFeedback();
void cmdVrzsk();
void cmdZixun();
