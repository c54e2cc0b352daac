// How a feature answers: functions over the player, registered by the feature's own file at its end:
//   VipBuyTiliCoinResult buy(const VipBuyTiliCoinRequest& asked, Player& player);
//   void rename(const ChangePlayerNameRequestMessage& asked, Player& player);
//   const Answers registered{buy, rename};
// One that returns nothing is answered with what the player keeps of the result's class, with the request's own fields
// filled in where the result has them too. So is a request without a function if the player or answers/*.json have such
// a result; otherwise it is refused by name.
#pragma once
#include "frame.h"
#include "player.h"

namespace practice {

using Answer = std::function<std::unique_ptr<Message>(const Message& asked, Player& player)>;
std::map<uint32_t, Answer>& answers();  // by the request's id
void enrolAnswer(uint32_t id, Answer answer);

struct Answers {
  template <class... R, class... M> explicit Answers(R (*... fn)(const M&, Player&)) { (add(fn), ...); }

 private:
  template <class R, class M> static void add(R (*fn)(const M&, Player&)) {
    if constexpr (!std::is_void_v<R>) messageId<R>();  // doesn't link for an answer without a row in net_messages.def
    enrolAnswer(messageId<M>(), [fn](const Message& asked, Player& player) -> std::unique_ptr<Message> {
      if constexpr (std::is_void_v<R>) {
        fn(static_cast<const M&>(asked), player);
        return nullptr;
      } else {
        return std::unique_ptr<Message>(new R(fn(static_cast<const M&>(asked), player)));
      }
    });
  }
};

template <class M> void asKept(const M&, Player&) {}  // a query of what is kept, be it empty

// Lines for pilots and tests, registered in the same way:
//   const Command level("level", [](Player& player, std::istream& words) { ... });
struct Command {
  using Fn = void (*)(Player& player, std::istream& words);
  Command(const std::string& name, Fn fn);
  static std::map<std::string, Fn>& all();
};

// The answer, then the pushes. Whatever came in, something frees the client's wait mask.
std::vector<std::unique_ptr<Message>> respond(const WireMessage& request, Player& player);
std::unique_ptr<Message> refusal(const std::string& why);
std::unique_ptr<Message> resultOf(const Message& request);  // empty; nullptr: it has none

}  // namespace practice
