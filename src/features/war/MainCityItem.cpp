#include "config.h"
#include "countries.h"
#include "guozhan.pb.h"
#include "icons.h"
#include "keys.h"
#include "page.h"
#include "rows.h"
#include "shop/ShopClr.h"

namespace {

struct MainCityCell : Piece {
  static constexpr auto layout = "MainCityCell";
  using Piece::Piece;
  void show(const netmessage::guozhan_pb::MainCityListStruct& guild) {
    ui.get<Label>("nameBTF").setText(guild.ghname());
    ui.get<Label>("idBTF").setText(fmt::format("编号 {}", guild.ghid()));
    ui.get<Label>("membersBTF").setText(guild.membernum());
    ui.get<Label>("troopsBTF").setText(guild.zhenrongs());
    ui.get<Label>("killsBTF").setText(guild.killnum());
    showIcon(ui.get<Node>("iconNod"), {guildEmblem(guild.logo(), 66)});
  }
};

// The player's country, and the guilds that fight for it.
class MainCityItem final : public BaseItem {
 public:
  static constexpr auto key = kCCB_MainCityItem;
  explicit MainCityItem(Layout& layout) : BaseItem(layout, Kind::guozhan) {
    setHeadType(kType_Small);
    button("closeMBn", [this] { close(); });
    button("shopMBn", [] { room<ShopClr>().shopQuery(TYPE_GUOZHAN); });
    on<QueryMyCountryResultMessage>([this](auto& told) { show(told); });
  }

 private:
  void show(const QueryMyCountryResultMessage& told) {
    const auto& country = told.mycountry();
    ui.get<Label>("nameBTF").setText(countryName(country.countryid()));
    ui.get<Label>("descBTF").setText(config().table("countryConfig")[country.countryid()].text("desc"));
    ui.get<Label>("cityBTF").setText(country.havecitys());
    ui.get<Label>("playerBTF").setText(country.players());
    showCoast(ui.get<Sprite>("landSpr"), country.countryid());
    showEmblem(ui.get<Sprite>("ciconSpr"), country.countryid());
    list.show(told.itens());
  }
  Rows<MainCityCell> list = rows<MainCityCell>("listNod", {.fromBottom = true});
};

const RegisterScreen<MainCityItem> registered;
const RegisterPiece<MainCityCell> cell;

}  // namespace
