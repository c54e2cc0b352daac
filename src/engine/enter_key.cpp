#include "enter_key.h"

namespace {

// A child of the edit box that keeps what Enter does there.
struct EnterKey : Node {
  explicit EnterKey(std::function<void()> fn) : does(std::move(fn)) {}
  std::function<void()> does;
};

}  // namespace

void goOnAtEnter(const std::vector<EditBox*>& form, std::function<void()> send) {
  for (size_t i = 0; i + 1 < form.size(); ++i) form[i]->add<EnterKey>([next = form[i + 1]] { next->focus(); });
  if (!form.empty()) form.back()->add<EnterKey>(std::move(send));
}

void pressEnter(EditBox& box) {
  const auto kept = box.shared();
  box.done();
  for (auto& child : std::vector(box.children()))
    if (auto* key = dynamic_cast<EnterKey*>(child.get())) guarded("Enter", key->does);
}
