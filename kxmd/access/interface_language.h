#pragma once

bool isChineseInterface();
