#include "action.h"
#include "config.h"
#include "data_center.h"
#include "equip.pb.h"
#include "gear_slots.h"
#include "grow_dialogs.h"
#include "growth.h"
#include "keys.h"
#include "sound_handler.h"

namespace {

// Strengthens one piece by gold: a level at a time, or as many as the gold allows. The server decides; the panel then
// counts up level by level.
class ZbsjPanel final : public BasePanel, public GrowDialog {
 public:
  static constexpr auto key = kCCB_ZbsjPanel;
  explicit ZbsjPanel(Layout& layout) : BasePanel(layout) {
    sound("ui_equip_strengthen");
    button("closeMBn", [this] { close(); });
    button("qianghuaMBn", [this] { onQianghua(); });
    button("autoMBn", [this] { onAutoQianghua(); });
  }

  void show(const std::shared_ptr<EquipItem>& shown) override {
    piece = std::make_shared<EquipItem>(*shown);  // it counts up by itself, behind the bag
    stepping.stop();
    refreshing.stop();
    stepsLeft = 0;
    refresh();
  }

 private:
  enum class Verdict { ready, poor, atPlayersLevel, atTop };

  void refresh() {
    const int level = piece->level();
    showPiece(ui, *piece, kEmblem);
    levelBTF.setText(fmt::format("{}/{}", level, topLevel(kWeapon)));
    const Row price = config().equipLevelUpConfig()[level];
    if (!price) return;
    coinBTF.setText(price.num("needCoin"));
    gains.show(grownByLevels(*piece, 1));
  }

  // Judges by the level that the piece has already, not by the one that the panel has counted up to.
  Verdict verdict() const {
    const int level = piece->level() + stepsLeft;
    const Row price = config().equipLevelUpConfig()[level];
    if (!price) return Verdict::atTop;
    if (dataCenter().gold() < price.num("needCoin")) return Verdict::poor;
    return level >= dataCenter().level() ? Verdict::atPlayersLevel : Verdict::ready;
  }

  void onQianghua() {
    rest(qianghuaMBn);
    switch (verdict()) {
      case Verdict::ready:
        return request(aboutGear<EquipLevelUpRequestMessage>(piece->equipuid()),
                       [this](const EquipLevelUpResultMessage& now) {
                         if (now.state() != 0) return;
                         if (now.baoji()) addNotice("暴击啦！！！");
                         playLevelUpAction(now.nowlevel(), false);
                       });
      case Verdict::poor: return say("金币不足，不能强化!");
      case Verdict::atPlayersLevel: return say("装备等级不能超过战队等级！");
      case Verdict::atTop: return;
    }
  }

  void onAutoQianghua() {
    rest(autoMBn);
    switch (verdict()) {
      case Verdict::ready:
        return request(aboutGear<EquipAutoLevelUpRequestMessage>(piece->equipuid()),
                       [this](const EquipAutoLevelUpResultMessage& now) {
                         if (now.state() == 0) playLevelUpAction(now.nowlevel(), true);
                       });
      case Verdict::poor: return say("金币不足，不能强化!");
      case Verdict::atPlayersLevel: return say("装备等级不能超过人物等级！");
      case Verdict::atTop: return say("装备已经强化到顶级了！！");
    }
  }

  void rest(Button& pressed) {
    pressed.setEnabled(false);
    after(2, [&pressed] { pressed.setEnabled(true); });
  }

  void playLevelUpAction(int told, bool automatic) {
    stepping.stop();
    refreshing.stop();
    piece->set_level(piece->level() + stepsLeft);  // what the last answer gave counts, seen or not
    const int players = dataCenter().level();
    stepsLeft = std::max(0, std::min(automatic ? told : piece->level() + 1, players) - piece->level());
    const auto ranOut = [this, automatic, players] {
      if (automatic && piece->level() < players) addNotice("金币不足!");
    };
    if (!stepsLeft) {
      refresh();
      return ranOut();
    }
    step();
    stepping = every(1.2, [this, ranOut] {
      if (stepsLeft) return step();
      stepping.stop();
      ranOut();
    });
  }

  void step() {
    const Row row = rowOf(*piece);
    const Gain gain = gainOf(row.num("mainPropID"), row.real("promoteValue"));
    strengthenBTF.setText(gain.name + gain.text());
    ui.run("levelUpTL");
    refreshing = after(.9, [this] {
      soundHandler().playUISound("ui_equip_strengthen");
      --stepsLeft;
      piece->set_level(piece->level() + 1);
      refresh();
    });
  }

  std::shared_ptr<EquipItem> piece;
  int stepsLeft = 0;
  Timer stepping, refreshing;
  Label& levelBTF = outlet("levelBTF");
  Label& coinBTF = outlet("coinBTF");
  Label& strengthenBTF = outlet("strengthenBTF");
  Button& qianghuaMBn = outlet("qianghuaMBn");
  Button& autoMBn = outlet("autoMBn");
  Rows<GrowthCell> gains = rows<GrowthCell>("gainsNod", {.gap = 4});
};

const RegisterScreen<ZbsjPanel> registered;

}  // namespace
