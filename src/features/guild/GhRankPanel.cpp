#include "GuildClr.h"
#include "account.pb.h"
#include "data_center.h"
#include "gonghui.pb.h"
#include "keys.h"
#include "ranking.h"

namespace {

using netmessage::gonghui_pb::GHRankItemStruct;

// The guilds by their power; those without any take no place.
class GhRankPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_GhRankPanel;
  explicit GhRankPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    ask(GHRankRequestMessage(), [this](const GHRankResultMessage& ranking) { show(ranking); });
  }

 private:
  void show(const GHRankResultMessage& ranking) {
    std::vector<GHRankItemStruct> all(ranking.rankitems().begin(), ranking.rankitems().end());
    std::erase_if(all, [](auto& one) { return one.zhanli() <= 0; });
    std::ranges::stable_sort(all, std::greater(), &GHRankItemStruct::zhanli);
    const auto& own = dataCenter().roleBaseInfo()->gonghuiname();
    std::vector<Ranker> lines;
    for (auto& one : all)
      lines.push_back({.rank = int64_t(lines.size()) + 1,
                       .name = one.name(),
                       .score = std::to_string(one.zhanli()),
                       .unit = "战力",
                       .emblem = one.logo(),
                       .country = one.countryid(),
                       .me = one.name() == own});
    const auto* hall = room<GuildClr>().guild();
    ranking_.show(lines, Ranker{.name = own, .emblem = hall ? hall->selfghitem().logo() : 0});
  }

  Ranking ranking_{*this};
};

const RegisterScreen<GhRankPanel> registered;

}  // namespace
