#include "samples.h"

#include "LoginAlertPanel.h"
#include "SelectNamePanel.h"
#include "ServerPanel.h"
#include "keys.h"

namespace {

void showServers() {
  static constexpr const char* names[] = {"初航湾",       "珊瑚门", "金帆港", "鲸歌海峡", "雾灯岛", "无风角",
                                          "海盗的旧码头", "星砂滩", "铁锚镇", "极光群岛", "新月礁"};
  Json servers = Json::object(), file = Json::object();
  for (int id = 1; id <= int(std::size(names)); ++id) {
    auto server = Json::object()
                      .set("id", id)
                      .set("name", fmt::format("{}区 {}", id, names[id - 1]))
                      .set("xinfu", id > 9 ? 1 : 0);
    servers.set(std::to_string(id), server);
  }
  file.set("server_list", servers);
  ServerList list(file);
  list.setLogined(Json::array().add(3).add(7));
  gameUI().add<ServerPanel>().setData(list, [](auto&) {});
}

const Sample servers{kCCB_ServerPanel, showServers};
const Sample guest{kCCB_LoginAlertPanel, [] { gameUI().add<LoginAlertPanel>().setData("dv1700000000", "abcdefghjk"); }};
const Sample name{kCCB_SelectNamePanel, [] { gameUI().add<SelectNamePanel>().setData("追风的信天翁", 10000001); }};

}  // namespace
