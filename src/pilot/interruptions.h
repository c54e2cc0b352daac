// What comes between a script and what it is about: talks, announcements and other news that come up by themselves, and
// screens that lie above others.
#pragma once
#include "pch.h"

class Node;

// The player must pass something before he gets at the target. Nothing interrupts the step that is about it.
bool isInterrupted(const std::string& target);
bool passInterruption(const std::string& target);  // he reads it and goes on; false: there was none

bool covers(const Node& screen, const Node& node);
std::string coveredBy(const Node& node);  // the screen that hides this control from the player; "": none does
