// Rows that are there to be taken, gone to, waited for or done, on the layout part <state_row>:
//   showRowState(rowNod, task.done() ? RowState::take : RowState::go);
#pragma once
#include "node.h"

enum class RowState { take, go, later, done };
void showRowState(Node& row, RowState state);
