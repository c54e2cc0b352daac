// Two programs that keep settings and a practice server's players in one folder would undo each other's work.
#pragma once
#include "pch.h"

// The folder is this program's until it ends. False: another one has it.
bool lockFolder(const std::filesystem::path& folder);
