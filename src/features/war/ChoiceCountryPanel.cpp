#include "GuozhanClr.h"
#include "channel.h"
#include "config.h"
#include "countries.h"
#include "game_ui.h"
#include "guozhan.pb.h"
#include "keys.h"
#include "local_storage.h"
#include "rows.h"

namespace {

constexpr int kStrongest = 1;
constexpr auto kGuideSeen = "is_first_open_guozhan";
using Country = netmessage::guozhan_pb::CountryStruct;

struct ChoiceCountryCell : Piece {
  static constexpr auto layout = "ChoiceCountryCell";
  static constexpr int perRow = 2;
  using Piece::Piece;
  void show(const Country& country) {
    const Row row = config().table("countryConfig")[country.countryid()];
    ui.get<Sprite>("landSpr").setFrame(fmt::format("land_{}.png", country.countryid()));
    ui.get<Label>("nameBTF").setText(row.text("name"));
    ui.get<Label>("descBTF").setText(row.text("desc"));
    ui.get<Label>("citysBTF").setText(country.havecitys());
    ui.get<Label>("resourceBTF").setText(country.players());
    showEmblem(ui.get<Sprite>("logoSpr"), country.countryid());
  }
};

// Shown in place of the chart until the guild has a country for the season.
class ChoiceCountryPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_ChoiceCountryPanel;
  explicit ChoiceCountryPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    button("joinMBn", [this] { join(); });
    list.each() = [this](ChoiceCountryCell& cell, int i) { fill(cell, countries_[size_t(i)]); };
    on<GuozhanQueryResultMessage>([this](auto& told) { show(told); });
  }

 private:
  void show(const GuozhanQueryResultMessage& told) {
    countries_.assign(told.allcountrys().begin(), told.allcountrys().end());
    std::ranges::sort(countries_, {}, [](auto& one) { return std::pair(-one.players(), one.countryid()); });
    opens_ = told.openjointime();
    list.show(countries_);
    if (channel().GAME_NAME_FLAG != GAME_NAME_Vestrin || localStorage().getStringForKey(kGuideSeen, "false") != "false")
      return;
    localStorage().setStringForKey(kGuideSeen, "true");
    gameUI().openOrGet(kCCB_GuozhanGuidePanel);
  }

  void fill(ChoiceCountryCell& cell, const Country& country) {
    const int id = country.countryid();
    auto& choice = cell.button("choiceMBn", [this, id] {
      picked_ = id;
      list.refresh();
    });
    choice.setVisible(country.iscanchoice());
    cell.ui.get<Node>("gouSpr").setVisible(id == picked_);
    cell.ui.get<Node>("onSpr").setVisible(id == picked_);
  }

  void join() {
    const auto picked = std::ranges::find(countries_, picked_, &Country::countryid);
    if (!opens_.empty()) return createAutoCloseAlert("国战即将开启:" + opens_);
    if (picked == countries_.end()) return createAutoCloseAlert("请选择您要加入的国家!");
    if (!room<GuozhanClr>().isCreator()) return createAutoCloseAlert("您不是军团长不能加入国战!");
    if (picked->currresourceindex() == kStrongest) return createAutoCloseAlert("不能加入战力最高的国家!");
    confirm("已加入国战军团分布，请查看军团排行榜!选择国家后，不能更换，直到本赛季（一个月）结束!", [id = picked_] {
      JoinGuozhanRequestMessage asked;
      asked.set_countryid(id);
      client().send(asked);
    });
  }

  std::vector<Country> countries_;
  std::string opens_;
  int picked_ = 0;
  Rows<ChoiceCountryCell> list = rows<ChoiceCountryCell>("listNod");
};

const RegisterScreen<ChoiceCountryPanel> registered;
const RegisterPiece<ChoiceCountryCell> cell;

}  // namespace
