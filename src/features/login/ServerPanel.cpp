#include "ServerPanel.h"

#include "rows.h"

namespace {

constexpr size_t kPerRow = 2, kRecent = 2;

struct Line {
  std::string heading;                 // or up to two servers
  std::vector<GameServer> servers;
};

void addServers(std::vector<Line>& lines, const std::vector<GameServer>& servers) {
  for (size_t i = 0; i < servers.size(); ++i) {
    if (i % kPerRow == 0) lines.emplace_back();
    lines.back().servers.push_back(servers[i]);
  }
}

struct ServerRow : Piece {
  static constexpr auto layout = "ServerRow";
  using Piece::Piece;
  static float heightOf(const Line& line) { return line.heading.empty() ? 72 : 52; }

  void show(const Line& line) {
    headingNod.setVisible(!line.heading.empty());
    headingTTF.setText(line.heading);
    for (size_t i = 0; i < kPerRow; ++i) {
      const auto number = std::to_string(i + 1);
      Button& choice = button("server" + number + "MBn", [this, i, servers = line.servers] { choose(servers[i]); });
      choice.setVisible(i < line.servers.size());
      if (!choice.visible()) continue;
      ui.get<Label>("name" + number + "TTF").setText(line.servers[i].name);
      ui.get<Sprite>("flag" + number + "Spr").setFrame(line.servers[i].xinfu ? "ser_xin.png" : "ser_baoman.png");
    }
  }
  std::function<void(const GameServer&)> choose;

 private:
  Node& headingNod = outlet("headingNod");
  Label& headingTTF = outlet("headingTTF");
};

class Panel final : public BasePanel, public ServerPanel {
 public:
  static constexpr auto key = kCCB_ServerPanel;
  explicit Panel(Layout& layout) : BasePanel(layout) { button("closepanelMBn", [this] { close(); }); }

  void setData(const ServerList& list, std::function<void(const GameServer&)> choose) override {
    std::vector<GameServer> recent, all(list.servers().rbegin(), list.servers().rend());
    for (int id : list.logined())
      if (recent.size() < kRecent) recent.push_back(*list.find(id));
    std::vector<Line> lines;
    if (!recent.empty()) lines.push_back({"最近登录"});
    addServers(lines, recent);
    lines.push_back({"所有服务器"});
    addServers(lines, all);
    listScr.each() = [this, choose = std::move(choose)](ServerRow& row, int) {
      row.choose = [this, choose](const GameServer& server) {
        choose(server);
        close();
      };
    };
    listScr.show(lines);
  }

 private:
  Rows<ServerRow> listScr = rows<ServerRow>("listScr");
};

const RegisterScreen<Panel> registered;
const RegisterPiece<ServerRow> row;

}  // namespace
