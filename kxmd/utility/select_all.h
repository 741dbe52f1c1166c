#pragma once

void cmdAiSelAll();
