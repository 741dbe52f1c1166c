#pragma once

void cmdNetload();
