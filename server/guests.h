// Loopback is open to every user of the machine; the server is there for its own.
#pragma once

namespace practice {

bool isOwnUser(int connection);  // whether a program of this user holds the other end of this TCP connection

}  // namespace practice
