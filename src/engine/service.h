// A single instance the game is made of, reached by its name:
//   class TickHandler : public Service<TickHandler> { ... };
//   inline TickHandler& tickHandler() { return TickHandler::get(); }
// Whoever makes it owns it; a restart destroys it and makes a new one.
#pragma once
#include "pch.h"

template <class T> class Service {
 public:
  static T& get() {
    assert(current && "service not made yet");
    return *static_cast<T*>(current);
  }
  static bool exists() { return current != nullptr; }
  Service(const Service&) = delete;
  Service& operator=(const Service&) = delete;

 protected:
  Service() {
    assert(!current && "made twice");
    current = this;
  }
  ~Service() { current = nullptr; }

 private:
  inline static Service* current = nullptr;
};
