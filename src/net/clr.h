// The rooms' controllers. A Clr sends its feature's requests, hears every answer before the screens do and changes the
// model. All of them live as long as the game, so what they keep of a player goes when another one comes:
//   keep(dataCenter().playerChanged.connect([this] { mails_.clear(); MailRequest(); }));
//   class MailClr : public Clr { ... };             and in MailClr.cpp:  const RegisterClr<MailClr> registered;
//   room<MailClr>().MailRequest();
#pragma once
#include <typeindex>

#include "client.h"

class Clr : public Listening {
 protected:
  Clr() : Listening(Client::Turn::room) {}
  // As on(), for an answer that goes into the model: there it is before any room hears it.
  template <class M, class F> void store(F fn) { hear<M>(Client::Turn::model, std::move(fn)); }
};

class Clrs : public Service<Clrs> {
 public:
  Clrs();   // one of each registered class; what another one's constructor asks for comes before it
  ~Clrs();  // in reverse

  struct Kind {
    std::type_index type;
    Clr* (*make)();
  };
  static std::vector<Kind>& kinds();
  static void enrol(std::type_index type, Clr* (*make)());
  Clr& find(std::type_index type);

 private:
  std::vector<Kind> waiting_ = kinds();
  std::vector<std::pair<std::type_index, std::unique_ptr<Clr>>> rooms_;
};

template <class T> struct RegisterClr {
  RegisterClr() {
    Clrs::enrol(typeid(T), []() -> Clr* { return new T; });
  }
};

template <class T> T& room() { return static_cast<T&>(Clrs::get().find(typeid(T))); }
