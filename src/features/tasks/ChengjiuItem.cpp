#include "TaskAwardPanel.h"
#include "errands.h"
#include "frames.h"
#include "keys.h"
#include "task.pb.h"
#include "ways.h"

namespace {

enum List { general = 1, collection = 2 };  // as the server counts them
enum State { running = 0, ready = 1 };

struct ChengjiuCell : Piece {
  static constexpr auto layout = "ChengjiuCell";
  using Piece::Piece;
  void show(const Errand& one) {
    showErrand(*this, one);
    if (!one.icon.empty()) sheet("item/chengjiu/" + one.icon + ".plist");
    const auto frame = "cj_" + one.icon + ".png";
    ui.get<Sprite>("cjIconSpr").setFrame(frames().has(frame) ? frame : "sign_cup.png");
    static const std::map<std::string, const char*> medals{
        {"level", "blue"}, {"lamp", "red"}, {"fight", "violet"}, {"heroes", "green"}};
    const auto medal = medals.find(one.icon);
    ui.get<Sprite>("medalSpr").setFrame(fmt::format("medal_{}.png", medal == medals.end() ? "blue" : medal->second));
  }
};

// Whether the achievement shows a count. Some are reached at once.
bool isCounted(List list, int type) { return type != 2 && type != 7 && type != 21 && (type != 23 || list == general); }

std::vector<Errand> errands(List list, const google::protobuf::RepeatedPtrField<ChengjiuStruct>& told) {
  const Row table = config().table("chengjiu");
  std::vector<ChengjiuStruct> all(told.begin(), told.end());
  std::erase_if(all, [&](auto& one) { return !table[one.id()]; });
  std::ranges::stable_sort(all, {}, [&](auto& one) { return std::tuple(-one.state(), table[one.id()].num("pos")); });
  std::vector<Errand> errands;
  for (auto& one : all) {
    const Row row = table[one.id()];
    const int limit = isCounted(list, row.num("type")) ? row.num("limit") : 0;
    const RowState ahead = limit ? RowState::go : RowState::later;
    errands.push_back({.name = row.text("chengjiuName"),
                       .text = row.text("chengjiuDesc"),
                       .icon = row.text("resourceID"),
                       .awards = awardsOfErrand(ErrandKind::achievement, one.id()),
                       .state = one.state() == ready     ? RowState::take
                                : one.state() == running ? ahead
                                                         : RowState::done,
                       .done = one.done(),
                       .limit = limit,
                       .take = [list, id = one.id()] {
                         ChengjiuDrawRequestMessage take;
                         take.set_type(list);
                         take.set_id(id);
                         client().send(take);
                       }});
  }
  return errands;
}

class ChengjiuItem final : public ErrandsPage<ChengjiuCell> {
 public:
  static constexpr auto key = kCCB_ChengjiuItem;
  explicit ChengjiuItem(Layout& layout) : ErrandsPage(layout, {"tongyongMBn", "shoujiMBn"}) {
    on<ChengjiuQueryResultMessage>([this](auto& told) {
      show(errands(general, told.tongyongchengjiu()), errands(collection, told.shoujichengjiu()));
    });
    on<ChengjiuDrawResultMessage>([](auto& taken) {
      gameUI().openOrGet<TaskAwardPanel>().show(ErrandKind::achievement, taken.id());
      client().send(ChengjiuQueryRequestMessage());
    });
    client().send(ChengjiuQueryRequestMessage());
  }
};

const RegisterScreen<ChengjiuItem> registered;
const RegisterPiece<ChengjiuCell> cell;
const RegisterWay way{kCCB_ChengjiuItem, opensBigPage};

}  // namespace
