// A new player chooses one of five heroes to begin with.
#include "SelectNamePanel.h"
#include "account.pb.h"
#include "clock.h"
#include "config.h"
#include "game_ui.h"
#include "icons.h"
#include "keys.h"
#include "masks.h"
#include "sound_handler.h"

namespace {

constexpr int kHeroes = 5, kFirst = 3;

class SelectPlayerPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_SelectPlayerPanel;
  explicit SelectPlayerPanel(Layout& layout);
  void didFinishLaunching() override { SmallLoading2::remove(); }

 private:
  void select(int hero);
  void sparkle(const std::string& place, double least, double most);

  std::vector<Row> heroes_;  // rows of cardinfo; the first is number 1
  std::string suggestedName_;
  int chosen_ = 0;
  Sprite& playerSpr = outlet("playerSpr");
  Label& cardNameTTF = outlet("cardNameTTF");
  Label& cardContentBTF = outlet("cardContentBTF");
  Sprite& selectSpr = outlet("selectSpr");  // on the head of the chosen one
};

std::string picture(const Row& hero) { return fmt::format("card_{}.png", hero.text("resourceID")); }

SelectPlayerPanel::SelectPlayerPanel(Layout& layout) : BasePanel(layout) {
  for (const Row choice : config().table("xuanrenConfig")) {
    if (heroes_.size() == kHeroes) break;
    const Row hero = heroes_.emplace_back(config().cardinfo()[choice.num("cardID")]);
    const int number = int(heroes_.size());
    for (auto kind : {"card", "head"}) sheet(fmt::format("card/{}/{}.plist", kind, hero.text("resourceID")));
    sound(hero.text("voice"));
    Button& head = button(fmt::format("player{}MBn", number), [this, number] { select(number); });
    showIcon(head, getHeadIconById({.id = hero.id(), .color = 4}, {.kind = RectType::Fang}));
    ui.get<Label>(fmt::format("name{}BTF", number)).setText(hero.text("cardName"));
    ui.get<Label>(fmt::format("part{}BTF", number)).setText(choice["part"].text());
  }
  button("nextMBn", [this] {
    gameUI().openOrGet<SelectNamePanel>().setData(suggestedName_, chosen_ ? heroes_[size_t(chosen_ - 1)].id() : 0);
  });
  sparkle("sparkle1Nod", 5, 7.1);
  sparkle("sparkle2Nod", 1.3, 5);
  select(std::min(kFirst, int(heroes_.size())));
  ask(CreatePlayerRequestMessage(),
      [this](const CreatePlayerResultMessage& answer) { suggestedName_ = answer.name(); });
}

void SelectPlayerPanel::select(int number) {
  if (number < 1) return;
  chosen_ = number;
  int side = 0;
  for (int i = 1; i <= int(heroes_.size()); ++i) {
    ui.get<Sprite>(fmt::format("name{}bgSpr", i)).setFrame(i == number ? "nameselect.png" : "sp_name.png");
    if (i != number) ui.get<Sprite>(fmt::format("player{}Spr", ++side)).setFrame(picture(heroes_[size_t(i - 1)]));
  }
  const Row hero = heroes_[size_t(number - 1)];
  playerSpr.setFrame(picture(hero));
  cardNameTTF.setText(hero.text("cardName"));
  cardContentBTF.setText(hero.text("cardDesc"));
  ui.get<Button>(fmt::format("player{}MBn", number)).addChild(selectSpr.shared(), 2);
  ui.run("chosenTL");
  soundHandler().playUISound(hero.text("voice"));
}

void SelectPlayerPanel::sparkle(const std::string& place, double least, double most) {
  every(least + (most - least) * randomSource().fraction(),
        [this, place] { effect("ui_liangdian", ui.get<Node>(place), {}); });
}

const RegisterScreen<SelectPlayerPanel> registered;

}  // namespace
