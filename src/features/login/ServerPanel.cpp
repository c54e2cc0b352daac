#include "ServerPanel.h"

#include "rows.h"

namespace {

constexpr size_t kRecent = 2;

struct HeadingRow : Piece {
  static constexpr auto layout = "ServerHeading";
  using Piece::Piece;
  void show(const std::string& heading) { ui.get<Label>("headingTTF").setText(heading); }
};

struct ServerCell : Piece {
  static constexpr auto layout = "ServerCell";
  static constexpr int perRow = 2;
  using Piece::Piece;
  void show(const GameServer& server) {
    ui.get<Label>("nameTTF").setText(server.name);
    ui.get<Sprite>("flagSpr").setFrame(server.xinfu ? "ser_xin.png" : "ser_baoman.png");
    button("serverMBn", [this, server] { choose(server); });
  }
  std::function<void(const GameServer&)> choose;
};

class ServerPanelScreen final : public BasePanel, public ServerPanel {
 public:
  static constexpr auto key = kCCB_ServerPanel;
  explicit ServerPanelScreen(Layout& layout) : BasePanel(layout) {
    button("closepanelMBn", [this] { close(); });
  }

  void setData(const ServerList& list, std::function<void(const GameServer&)> choose) override {
    std::vector<std::variant<std::string, GameServer>> lines;
    for (int id : list.logined())
      if (lines.size() < kRecent) lines.push_back(*list.find(id));
    if (!lines.empty()) lines.insert(lines.begin(), "最近登录");
    lines.push_back("所有服务器");
    lines.insert(lines.end(), list.servers().rbegin(), list.servers().rend());
    listScr.each<ServerCell>() = [this, choose = std::move(choose)](ServerCell& cell, int) {
      cell.choose = [this, choose](const GameServer& server) {
        choose(server);
        close();
      };
    };
    listScr.show(lines);
  }

 private:
  Rows<HeadingRow, ServerCell> listScr = rows<HeadingRow, ServerCell>("listScr");
};

const RegisterScreen<ServerPanelScreen> registered;
const RegisterPiece<HeadingRow> heading;
const RegisterPiece<ServerCell> cell;

}  // namespace
