#include "CaptainAwakenItem.h"
#include "config.h"
#include "game_ui.h"
#include "keys.h"
#include "quality.h"
#include "rows.h"

namespace {

struct CaptainAwakenCell : Piece {
  static constexpr auto layout = "CaptainAwakenCell";
  explicit CaptainAwakenCell(Layout& layout) : Piece(layout) {
    button("choiceMBn", [this] {
      const Row skill = skill_;
      if (auto* captain = gameUI().get<CaptainAwakenItem>()) captain->choose(skill);
      gameUI().remove(kCCB_ChoiceSkillDetailsPanel);
    });
  }
  void show(const Row& skill) {
    skill_ = skill;
    const bool active = skill.num("skillType") == kActiveSkill;
    const auto picture = skill.text("resourceID");
    sheet((active ? "card/head/" : "card/talent/") + picture + ".plist");
    ui.get<Sprite>("iconSpr").setFrame((active ? "head_" : "") + picture + ".png");
    ui.get<Label>("nameBTF").setText(skill.text("skillName"));
    ui.get<Label>("whoTTF").setText(skill.text("name"));
    ui.get<Label>("remarkTTF").setText(skill.text("skillDesc"));
    Sprite& typeSpr = outlet("typeSpr");
    typeSpr.setVisible(active);
    showTypeIcon(typeSpr, skill.num("typeID"));
  }

 private:
  Row skill_;
};

// The skills of one kind that a captain may have.
class ChoiceSkillDetailsPanelScreen final : public BasePanel, public ChoiceSkillDetailsPanel {
 public:
  using ChoiceSkillDetailsPanel::key;
  explicit ChoiceSkillDetailsPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
  }
  void show(int skillType) override {
    ui.get<Label>("titleTTF").setText(skillType == kActiveSkill ? "主动技能" : "被动技能");
    std::vector<Row> skills;
    for (const Row skill : config().table("captainSkill"))
      if (skill.num("skillType") == skillType) skills.push_back(skill);
    list.show(skills);
  }

 private:
  Rows<CaptainAwakenCell> list = rows<CaptainAwakenCell>("listNod");
};

const RegisterScreen<ChoiceSkillDetailsPanelScreen> registered;
const RegisterPiece<CaptainAwakenCell> cell;

}  // namespace
