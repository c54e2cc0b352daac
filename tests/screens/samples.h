// How the rooms open their screens, so that these have something to show. One that isn't named here is just opened.
#pragma once
#include "screen.h"

const std::map<Key, std::function<void()>>& samples();
