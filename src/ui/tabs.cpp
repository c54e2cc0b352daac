#include "tabs.h"

Tabs::Tabs(Piece& owner, const std::vector<std::string>& buttons, std::function<void(int)> show)
    : show_(std::move(show)) {
  for (auto& name : buttons)
    buttons_.push_back(&owner.button(name, [this, tab = int(buttons_.size())] { select(tab); }));
}

void Tabs::select(int tab) {
  selected_ = tab;
  for (int i = 0; i < int(buttons_.size()); ++i) buttons_[size_t(i)]->setSelected(i == tab);
  show_(tab);
}
