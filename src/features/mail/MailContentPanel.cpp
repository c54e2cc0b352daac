#include "MailContentPanel.h"

#include "draws/arrival.h"
#include "draws/presents.h"
#include "help_panels.h"
#include "thing_ids.h"

namespace {

using namespace netmessage::mail_pb;

constexpr size_t kShownThings = 4;
bool isMoney(const AwardView& gift) { return kindOf(gift.id) == thing::money; }

// The reason that the statistics get for the diamonds in a letter.
const char* reasonOf(const MailItem& letter) {
  if (letter.sendertype() == arenaSender) return "竞技场奖励";
  if (letter.sendertype() != systemSender) return "";
  return letter.mailtype() == sysNotice ? "系统公告" : "系统奖励";
}

class MailContentPanelScreen final : public BasePanel, public MailContentPanel {
 public:
  using MailContentPanel::key;
  explicit MailContentPanelScreen(Layout& layout) : BasePanel(layout) {
    button("doMBn", [this] { take(); });
    button("closeMBn", [this] { close(); });
  }

  void show(const MailItem& letter) override {
    id_ = std::to_string(letter.timestamp());
    MailSetReadRequestMessage read;
    read.set_id(id_);
    client().send(read);
    ui.get<Label>("titleTTF").setText(letter.title());
    showText(outlet("textScr"), letter.msg());

    const auto gifts = awardViews(letter.mailaward());
    std::vector<AwardView> money, things;
    for (auto& gift : gifts) (isMoney(gift) ? money : things).push_back(gift);
    things.resize(std::min(things.size(), kShownThings));
    showRewardLine(outlet("moneyNod"), money, {.icon = 34, .style = "number"});
    showRewards(outlet("thingsNod"), things, {.step = 126, .names = true});
    for (auto& gift : money) reportReward(gift, reasonOf(letter));
    hero_ = {};
    for (auto& thing : things)
      if (isHero(thing.id)) hero_ = thing;
    brings_ = !gifts.empty();
    ui.get<Node>("fjNod").setVisible(brings_);
    if (!brings_) ui.get<Node>("mainNod").setY(ui.get<Node>("deskSpr").y());
    ui.get<Button>("doMBn").setCaption(brings_ ? "领取" : "确定");
  }

 private:
  // Takes what is in the letter, and closes it. The answer then changes the mailbox, and shows a hero if there was one.
  void take() {
    if (brings_) {
      rememberHeroes();
      MailDrawRequestMessage take;
      take.set_id(id_);
      client().ask(take, Client::Turn::screen,
                   [hero = AwardView{.id = hero_.id, .num = 1, .color = hero_.color}](auto&) { showArrival(hero); });
    }
    close();
  }

  std::string id_;
  AwardView hero_;
  bool brings_ = false;
};

const RegisterScreen<MailContentPanelScreen> registered;

}  // namespace
