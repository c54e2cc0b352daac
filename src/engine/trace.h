// Where exceptions come from.
#pragma once
#include "pch.h"

// The functions that led to the last exception of this thread, the innermost first. Empty if the system can't tell.
std::vector<std::string> thrownFrom();
