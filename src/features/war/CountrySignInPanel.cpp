#include "GuozhanClr.h"
#include "config.h"
#include "countries.h"
#include "data_center.h"
#include "game_ui.h"
#include "guozhan2.pb.h"
#include "keys.h"

namespace {

// The day's sign-in of the country: free, or paid in diamonds for more.
class CountrySignInPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_CountrySignInPanel;
  explicit CountrySignInPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("tili1MBn", [this] { signIn(1); });
    button("tili2MBn", [this] { signIn(2); });
    showCoast(ui.get<Sprite>("landSpr"), room<GuozhanClr>().myCountry());
    auto show = [&](const char* label, int id, const char* field) {
      ui.get<Label>(label).setText(config().table("countrySignConfig")[id].num(field));
    };
    show("food11BTF", 1, "gainFood");
    show("food22BTF", 2, "gainFood");
    show("exp1BTF", 1, "gainActive");
    show("exp2BTF", 2, "gainActive");
    show("jinbiBTF", 2, "consumeDiamond");
  }

 private:
  void signIn(int type) {
    const Row row = config().table("countrySignConfig")[type];
    if (type == 2 && dataCenter().diamond() < row.num("consumeDiamond")) return createAutoCloseAlert("钻石不足");
    room<GuozhanClr>().signIn(type, row.num("gainFood"));
    close();
  }
};

const RegisterScreen<CountrySignInPanel> registered;

}  // namespace
