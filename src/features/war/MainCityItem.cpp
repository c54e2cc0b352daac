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
  void show(const netmessage::guozhan_pb::MainCityListStruct& legion) {
    ui.get<Label>("nameBTF").setText(legion.ghname());
    ui.get<Label>("idBTF").setText(fmt::format("编号 {}", legion.ghid()));
    ui.get<Label>("membersBTF").setText(legion.membernum());
    ui.get<Label>("troopsBTF").setText(legion.zhenrongs());
    ui.get<Label>("killsBTF").setText(legion.killnum());
    showIcon(ui.get<Node>("iconNod"), {guildEmblem(legion.logo(), 66)});
  }
};

// The player's country, and the legions that fight for it.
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
    ui.get<Label>("descBTF").setText(config().countryConfig()[country.countryid()].text("desc"));
    ui.get<Label>("cityBTF").setText(country.havecitys());
    ui.get<Label>("playerBTF").setText(country.players());
    showEmblem(ui.get<Sprite>("ciconSpr"), country.countryid());
    list.show(told.itens());
  }
  Rows<MainCityCell> list = rows<MainCityCell>("listNod", {.fromBottom = true});
};

const RegisterScreen<MainCityItem> registered;
const RegisterPiece<MainCityCell> cell;

}  // namespace
