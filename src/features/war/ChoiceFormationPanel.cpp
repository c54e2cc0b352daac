#include "ChoiceFormationPanel.h"

#include "TroopCell.h"
#include "guozhan.pb.h"
#include "guozhan2.pb.h"
#include "icons.h"

namespace {

enum Sender { kCommander = 1, kMember = 2 };  // as the server counts them
constexpr Color kName{247, 233, 220};

class ChoiceFormationPanelScreen final : public BasePanel, public ChoiceFormationPanel {
 public:
  using ChoiceFormationPanel::key;
  explicit ChoiceFormationPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("allInMBn", [this] { chooseAll(); });
    button("okMBn", [this] { send(); });
    list.each() = [this](TroopCell& cell, int i) { fill(cell, troops_[size_t(i)]); };
  }

  void offer(const TroopChoice& choice) override {
    choice_ = choice;
    show({});
    ui.get<Node>("noneTTF").setVisible(false);  // until that is known
    if (!choice.ofHall)
      return ask(QueryMyFormationRequestMessage(),
                 [this](const QueryMyFormationResultMessage& own) { show(troopViews(own.formations())); });
    ask(QueryHallFormationRequestMessage(), [this](const QueryHallFormationResultMessage& hall) {
      show(troopViews(hall.formations()));
      if (troops_.empty() && choice_.kind == TroopChoice::ignition)
        createAutoCloseAlert("请将编好的队伍放入【统战大厅】");
    });
  }

 private:
  void show(std::vector<TroopView> troops) {
    troops_ = std::move(troops);
    chosen_.clear();
    allInSpr.setVisible(false);
    list.show(troops_);
    ui.get<Node>("noneTTF").setVisible(troops_.empty());
    showCount();
  }
  bool isReady(const TroopView& troop) const { return choice_.ofHall || troop.state == kHome; }

  void fill(TroopCell& cell, const TroopView& troop) {
    cell.setChosen(chosen_.contains(troop.fID));
    showIcon(cell.ui.get<Node>("iconNod"),
             getHeadIconByIdForGuozhan({.id = troop.general.id, .stage = troop.general.stage}, !isReady(troop)));
    cell.ui.get<Label>("nameTTF").setColor(kName);
    if (!isReady(troop)) return;
    cell.onTap(cell.node(), [this, &cell, fID = troop.fID] {
      if (!chosen_.erase(fID)) chosen_.insert(fID);
      cell.setChosen(chosen_.contains(fID));
      showCount();
    });
  }
  void chooseAll() {
    allInSpr.setVisible(!allInSpr.visible());
    chosen_.clear();
    if (allInSpr.visible())
      for (auto& troop : troops_)
        if (isReady(troop)) chosen_.insert(troop.fID);
    list.refresh();
    showCount();
  }
  void showCount() { ui.get<Label>("numBTF").setText(chosen_.size()); }

  template <class Asked> void send(Asked asked) {
    for (auto& fID : chosen_) asked.add_formations(fID);
    close();
    client().send(asked);
  }
  void send() {
    if (chosen_.empty()) return createAutoCloseAlert("请选择编队!");
    if (choice_.kind == TroopChoice::toHall) return send(FormationToHallRequestMessage());
    if (choice_.kind == TroopChoice::ignition) {
      IgnitionRequestMessage fire;
      fire.set_cityid(choice_.city);
      fire.set_countryid(choice_.country);
      return send(fire);
    }
    FillFormationToCityRequestMessage help;
    help.set_type(choice_.kind == TroopChoice::attack ? 1 : 2);
    help.set_iscreator(choice_.ofHall ? kCommander : kMember);
    help.set_countryid(choice_.country);
    help.set_cityid(choice_.city);
    return send(help);
  }

  TroopChoice choice_;
  std::vector<TroopView> troops_;
  std::set<std::string> chosen_;
  Node& allInSpr = outlet("allInSpr");
  Rows<TroopCell> list = rows<TroopCell>("listNod", {.perRow = 4});
};

const RegisterScreen<ChoiceFormationPanelScreen> registered;

}  // namespace
