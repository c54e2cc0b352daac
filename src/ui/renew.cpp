#include "renew.h"

#include "game_ui.h"

void renew(uint32_t answer) {
  const auto shows = [answer](auto& open) {
    Screen& screen = *open.second;
    return screen.node().visible() && std::ranges::count(screen.hears(), answer);
  };
  const auto question = client().questionFor(answer);
  if (question && std::ranges::any_of(gameUI().getAllUI(), shows)) client().askAgain({*question});
}
