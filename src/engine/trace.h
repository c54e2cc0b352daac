// Where exceptions come from, and where the program hangs: functions, the innermost first, without those of the standard
// library. None if the system can't tell.
#pragma once
#include <pthread.h>

#include "pch.h"

std::vector<std::string> thrownFrom();                  // that led to the last exception of this thread
std::vector<std::string> whereIsNow(pthread_t thread);  // in which another thread is

// Whoever catches an exception that nobody expected notes it, here or in the practice server; scripts then fail.
void noteFailure(std::string_view where, std::string_view message);
std::string takeFailure();  // the first since this was last asked, or ""
