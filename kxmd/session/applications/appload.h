#pragma once

void cmdAppload();
