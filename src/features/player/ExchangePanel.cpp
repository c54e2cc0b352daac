#include "ExchangeSuccessPanel.h"
#include "account.pb.h"
#include "channel.h"
#include "config.h"
#include "draws/arrival.h"
#include "enter_key.h"
#include "game_ui.h"
#include "keys.h"

namespace {

// In one edition some codes belong to certain channels: their characters 5 to 7 are the number of a list of those.
bool isForThisChannel(const std::string& code) {
  if (build().GAME_NUM != GAME_NUM_VESTRIN || code.size() < 5) return true;
  char* end = nullptr;
  const auto digits = code.substr(4, 3);
  const long number = std::strtol(digits.c_str(), &end, 10);
  const Row row = config().table("exchangeCode")[number];
  if (*end || !row.has("channel")) return true;
  const std::string own = channel().subChannels ? build().quickChannelID : channel().CHANNEL_NAME;
  const auto names = row.text("channel");
  bool any = false;
  for (size_t from = 0; from < names.size();) {
    const size_t to = std::min(names.find_first_of(",'", from), names.size());
    if (to > from && names.compare(from, to - from, own) == 0) return true;
    any = any || to > from;
    from = to + 1;
  }
  return !any;
}

// Takes gift codes, one after the other.
class ExchangePanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_ExchangePanel;
  explicit ExchangePanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("quxiaoMBn", [this] { close(); });
    button("quedingMBn", [this] { onQueding(); });
    goOnAtEnter({&codeInput}, [this] { onQueding(); });
  }

 private:
  void onQueding() {
    const auto& code = codeInput.text();
    if (code.empty()) return say("兑换码不能为空!");
    if (!isForThisChannel(code)) return say("兑换失败！该兑换码只能在特定渠道使用，如有疑问请联系VES客服！");
    rememberHeroes();
    ExchangeCodeRequestMessage request;
    request.set_code(code);
    ask(request, [](const ExchangeCodeResultMessage& gift) {
      if (gift.ret()) return ::say("兑换码无效");
      gameUI().openOrGet<ExchangeSuccessPanel>().setData(awardViews(gift.items()));
    });
  }
  EditBox& codeInput = outlet("codeInput");
};

const RegisterScreen<ExchangePanel> registered;

}  // namespace
