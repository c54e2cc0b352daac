// The round picture of a task, from a sheet of its own; an event may also show a picture that all share.
#pragma once
#include "screen.h"

enum class IconFrom { task, shared };
void showTaskIcon(Piece& cell, Node& holder, const std::string& icon, IconFrom from = IconFrom::task);
