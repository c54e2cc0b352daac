// What Enter does in an edit box, after it has ended the typing there:
//   goOnAtEnter({&account, &password}, [this] { onLogin(); });   // to the next box; after the last it sends the form
#pragma once
#include "edit_box.h"

void goOnAtEnter(const std::vector<EditBox*>& form, std::function<void()> send);
void pressEnter(EditBox& box);  // from the window
