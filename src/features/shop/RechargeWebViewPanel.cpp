#include "RechargeWebViewPanel.h"

#include "channel.h"
#include "net_constants.h"
#include "page.h"
#include "platform.h"
#include "ways.h"

namespace {

class RechargeWebViewPanelScreen final : public BasePanel, public RechargeWebViewPanel {
 public:
  using RechargeWebViewPanel::key;
  explicit RechargeWebViewPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("againMBn", [this] { openPage(); });
  }
  void show(const std::string& url, WebPage kind) override {
    struct Words {
      const char *title, *text;
    };
    static constexpr Words words[] = {{"充值", "付款页面已在浏览器中打开。\n付完以后回到这里，钻石会自己上船。"},
                                      {"论坛", "论坛已在浏览器中打开。\n看完记得回来开船。"},
                                      {"客服", "客服页面已在浏览器中打开。\n说完记得回来开船。"}};
    const auto& [title, text] = words[int(kind) - 1];
    ui.get<Label>("titleTTF").setText(title);
    ui.get<Label>("textTTF").setText(text);
    ui.get<Label>("addressTTF").setText(url);
    url_ = url;
    openPage();
  }

 private:
  void openPage() {
    showOpened(true);
    platform().openUrl(url_, whileAlive([this] { showOpened(false); }));
  }
  void showOpened(bool yes) {
    ui.get<Node>("textTTF").setVisible(yes);
    ui.get<Node>("failedNod").setVisible(!yes);
  }

  std::string url_;
};

void askService(Key) {
  const bool vestrin = build().GAME_NUM == GAME_NUM_VESTRIN;
  const auto& contact = vestrin ? build().groupContact : build().serviceContact;
  if (channel().appStore) say((vestrin ? "QQ交流群:" : "客服QQ:") + contact);
  else gameUI().openOrGet<RechargeWebViewPanel>().show(netConstants.serviceUrl(), WebPage::service);
}

const RegisterScreen<RechargeWebViewPanelScreen> registered;
const RegisterWay service{"CustomerService", askService};

}  // namespace
