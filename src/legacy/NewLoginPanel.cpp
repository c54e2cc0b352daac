// The older login screen: one pair of fields serves to log in and to make an account.
#include "action.h"
#include "data_center.h"
#include "edit_box.h"
#include "game_ui.h"
#include "keys.h"
#include "login/LoginClr.h"
#include "old_login.h"

namespace legacy {
namespace {

// Cuts blanks at both ends: "  ab " gives from 2, a last character at 3 and so a length of 2. A
// text of blanks alone gives "".
std::string trim(const std::string& text) {
  const size_t from = text.find_first_not_of(" \t\r\n\v\f");
  return from == text.npos ? "" : text.substr(from, text.find_last_not_of(" \t\r\n\v\f") - from + 1);
}

class Panel final : public Screen {
 public:
  static constexpr auto key = kCCB_NewLoginPanel;
  static constexpr auto layout = "legacy/NewLoginPanel";
  explicit Panel(Layout& layout) : Screen(layout) {
    button("loginMBn", [this] { onLogin(); });
    button("registerMBn", [this] { showRegistration(true); });
    button("submitMBn", [this] { onSubmit(); });
    button("backMBn", [this] {
      // This empties both fields, so refill() has to come after it.
      showRegistration(false);
      refill();
    });
    showRegistration(false);
    refill();
    intro();
  }

 private:
  // The remembered account carries a flag that the player is not shown; onLogin() puts it back. A
  // remembered name also becomes the placeholder, so it stays readable when the field is emptied.
  void refill() {
    const Credentials last = room<LoginClr>().remembered();
    const auto shown = withoutAppstoreFlag(last.account);
    account.setText(shown);
    psw.setText(last.password);
    if (!shown.empty()) account.setPlaceholder(shown);
  }

  void showRegistration(bool on) {
    for (auto* name : {"loginMBn", "registerMBn"}) ui.get<Node>(name).setVisible(!on);
    for (auto* name : {"submitMBn", "backMBn"}) ui.get<Node>(name).setVisible(on);
    account.setPlaceholder(on ? "字母开头6-23个字母或数字" : "点击输入账号");
    psw.setPlaceholder(on ? "任意6-20个字母或数字" : "点击输入密码");
    account.setText("");
    psw.setText("");
  }

  // A blank account ends here without a notice. The password may be empty.
  void onLogin() {
    const Credentials who{withAppstoreFlag(trim(account.text())), trim(psw.text())};
    if (!who.account.empty()) OldLogin::logIn(who);
  }

  // Both checks return an empty text when all is well. The account is checked first, so two faults
  // bring one notice. Unlike in onLogin(), the texts are taken just as typed, blanks included.
  void onSubmit() {
    auto wrong = checkAccount(account.text());
    if (wrong.empty()) wrong = checkPassword(psw.text());
    if (!wrong.empty()) return addNotice(wrong);
    room<OldLogin>().regist({withAppstoreFlag(account.text()), psw.text()});
  }

  // The block drops in and sways, the rail beside it fills, the name appears, and all of it shakes.
  void intro() {
    Node &block = ui.get<Node>("loginNod"), &logo = ui.get<Node>("logoSpr"), &right = ui.get<Node>("rightSpr");
    const Point home = block.position();
    // The home position is read before the block is lifted by 700, since all later targets count
    // from it. The block falls to 10 below home, then goes to 10 above, 5 below, 5 above and home.
    block.setPosition(home + Point{0, 700});
    std::vector<Action> drop = act::list(act::moveTo(0.6, home + Point{0, -10}));
    for (float y : {10.f, -5.f, 5.f, 0.f}) drop.push_back(act::moveTo(0.1, home + Point{0, y}));
    // The drop has taken 0.6 + 4 * 0.1 = 1 second when the rail begins to fill. The 1.3 seconds
    // that follow bring the block's pulse to 2.3, the moment at which shake() starts the others.
    drop.push_back(act::call([this] { fill(34); }));
    drop.push_back(act::delay(1.3));
    for (float scale : {1.03f, 1.01f, 1.f}) drop.push_back(act::scaleTo(0.05, scale));
    block.run(act::sequence(std::move(drop)));

    // Each step is an offset from the place where the node stands at this call, not from the step
    // before. The closing {} therefore brings it back exactly.
    const auto shake = [](Node& node, std::initializer_list<Point> way) {
      std::vector<Action> steps = act::list(act::delay(2.3));
      for (Point by : way) steps.push_back(act::moveTo(0.05, node.position() + by));
      node.run(act::sequence(std::move(steps)));
    };
    shake(right, {{10, 10}, {-8, -8}, {5, 5}, {-2, -2}, {}});
    shake(rail, {{-10, 0}, {8, 0}, {-5, 0}, {2, 0}, {}});
    right.setVisible(false);
    right.setScale(2);
    // It stays hidden until 1.1 seconds, then appears at double size and shrinks to its own.
    right.run(act::sequence(act::delay(1.1), act::show(), act::scaleTo(0.1, 1)));
    logo.setVisible(false);
    logo.setScale(2);
    logo.run(act::sequence(act::delay(2.1), act::show(), act::scaleTo(0.2, 1)));
  }
  // Calls itself through an action until the rail is full. From 34 to 100 there are 33 steps of
  // 1/33 second, so it is full after about one second, just before the logo appears at 2.1.
  void fill(float percent) {
    rail.setPercent(percent);
    if (percent < 100) rail.run(act::sequence(act::delay(1. / 33), act::call([this, percent] { fill(percent + 2); })));
  }

  EditBox& account = outlet("account");
  EditBox& psw = outlet("psw");
  Bar& rail = outlet("leftSpr");
};

const RegisterScreen<Panel> registered;

}  // namespace
}  // namespace legacy
