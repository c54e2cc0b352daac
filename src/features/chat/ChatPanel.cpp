#include "ChatPanel.h"

#include "offers.h"
#include "TalkCell.h"
#include "account.pb.h"
#include "config.h"
#include "data_center.h"
#include "enter_key.h"
#include "local_storage.h"
#include "page.h"
#include "rich_label.h"
#include "tabs.h"
#include "text_checks.h"
#include "ways.h"

namespace {

enum ChatChannel { none, kChatType_SJ, kChatType_GH, kChatType_SL, kChatType_BROADCAST, kChatType_GZ, channels };
constexpr auto kLastTarget = "SLACCOUNT";
constexpr auto kBlank = "${string}";
constexpr int kOfGuild = 2, kLinePrice = 5;
constexpr double kRetold = 1;
constexpr float kRedrawn = 0.2f, kGlide = 0.15f;
constexpr const char* kAbout[channels] = {"", "全服的船都听得见", "", "", "选一句，喊给全服听", "说给全国的弟兄听"};

struct Horn {
  int id = 0, price = 0;
  std::string text, name;  // its "${string}" stands for this name
  bool chosen = false;
  std::string filled(const std::string& with) const {
    std::string all = text;
    for (size_t at = 0; (at = all.find(kBlank, at)) != std::string::npos; at += with.size())
      all.replace(at, std::strlen(kBlank), with);
    return all;
  }
};

// What can be shouted, and what that costs.
struct BroadcastCell : Piece {
  static constexpr auto layout = "BroadcastCell";
  using Piece::Piece;
  void show(const Horn& horn) {
    ui.get<Label>("priceTTF").setText(horn.price);
    ui.get<Node>("gouSpr").setVisible(horn.chosen);
    auto& text = ui.get<Node>("textNod");
    text.removeAllChildren();
    auto& words = text.add<RichLabel>(
        "[color=3a2712]" + horn.filled("[/color][color=b32a17]" + plainText(horn.name) + "[/color][color=3a2712]") +
            "[/color]",
        text.width(), textStyle("row"));
    words.fitInto(text.size());  // a long name takes a line more
    words.setPosition(0, text.height());
  }
};

// Everybody's talk, the guild's, that with one captain, the country's; and the horn, which all can hear.
class ChatPanelScreen final : public BasePanel, public ChatPanel, public Tabbed {
 public:
  using ChatPanel::key;
  explicit ChatPanelScreen(Layout& layout);
  void onChangeTag(int channel) override { tabs_.select(channel - 1); }
  void talkTo(const std::string& name, const std::string& uid) override {
    target_ = {uid, name};
    nameEdt_.setText(name);
    onChangeTag(kChatType_SL);
  }

 private:
  void open(int channel);
  void read(int channel);
  void showFree();
  void hear(const TalkResultMessage& talk);
  void hearAgain();
  void giveBack();
  void redraw();
  void choose(int id);
  void onSendMsg();
  void speak(const std::string& text);
  void shout(const std::string& text);
  void send(const std::string& text, const std::string& uid = "", const std::string& name = "", int horn = 0);
  std::vector<Horn> horns() const;
  static int guild() { return dataCenter().roleBaseInfo()->gonghuiid(); }

  EditBox &messageEdt_ = ui.get<EditBox>("messageEdt"), &nameEdt_ = ui.get<EditBox>("slNameInput");
  Rows<TalkCell<Said>, TalkCell<SaidByMe>> list_ = rows<TalkCell<Said>, TalkCell<SaidByMe>>("listNod");
  Rows<BroadcastCell> hornList_ = rows<BroadcastCell>("hornsNod", {.gap = 6, .reload = Reload::keepPlace});
  std::vector<TalkLine> lines_[channels];
  int channel_ = none;
  int free_ = 0;  // lines to everybody that cost nothing today
  int horn_ = 0;  // the chosen one
  bool isFree_ = false;
  std::pair<std::string, std::string> target_;  // UID and name of whoever was tapped
  std::set<int> read_;
  std::optional<TalkRequestMessage> said_;  // and not yet heard
  Timer redraw_;
  Tabs tabs_{*this, {"sjMBn", "ghMBn", "slMBn", "lbMBn", "gzMBn"}, [this](int tab) { open(tab + 1); }};
};

ChatPanelScreen::ChatPanelScreen(Layout& layout) : BasePanel(layout) {
  button("closeMBn", [this] { close(); });
  button("friendMBn", [] { dynamic_cast<BaseItem&>(gameUI().openOrGet(kCCB_FriendItem)).setHeadType(kType_Big); });
  button("sendMBn", [this] { onSendMsg(); });
  goOnAtEnter({&messageEdt_}, [this] { onSendMsg(); });
  nameEdt_.setText(localStorage().getStringForKey(kLastTarget));
  hornList_.each() = [this](BroadcastCell& cell, int at) {
    cell.onTap(cell.node(), [this, id = horns()[size_t(at)].id] { choose(id); });
  };
  on<TalkResultMessage>([this](auto& talk) { hear(talk); });
  on<ErrorMessage>([this] { giveBack(); });
  onChangeTag(kChatType_SJ);
  ask(TalkQueryRequestMessage(), [this](const TalkQueryResultMessage& state) {
    free_ = state.remainneedcharge();
    isFree_ = !state.nextwoldtalkcharge();
    showFree();
    if (client().refreshes()) hearAgain();
  });
}

// After a lost connection the server sends all lines again. If the player's last one isn't among them, it goes back
// into the input box.
void ChatPanelScreen::hearAgain() {
  for (auto& lines : lines_) lines.clear();
  after(kRetold, [this, lost = std::exchange(said_, {})] {
    if (!lost || lost->broadcastid() || lost->type() != channel_ || !messageEdt_.text().empty()) return;
    const bool heard = std::ranges::any_of(lines_[channel_], [&](const TalkLine& line) {
      const auto* mine = std::get_if<SaidByMe>(&line);
      return mine && mine->item->msg() == lost->msg();
    });
    if (!heard) messageEdt_.setText(lost->msg());
  });
}

void ChatPanelScreen::open(int channel) {
  if (channel == kChatType_GH && !guild()) {
    createAutoCloseAlert("暂未加入军团，不能使用军团聊天!");
    return onChangeTag(channel_);
  }
  if (channel == channel_) return;
  channel_ = channel;
  const bool horn = channel == kChatType_BROADCAST;
  list_.view().setVisible(!horn);
  hornList_.view().setVisible(horn);
  ui.get<Node>("slNod").setVisible(channel == kChatType_SL);
  ui.get<Label>("aboutTTF")
      .setText(channel == kChatType_GH ? dataCenter().roleBaseInfo()->gonghuiname() : kAbout[channel]);
  showFree();
  horn_ = 0;
  if (horn) return hornList_.show(horns());
  list_.show(lines_[channel], Reload::end);
  read(channel);
}

// Tells the server that the player has seen this channel, once until somebody else speaks there.
void ChatPanelScreen::read(int channel) {
  if ((channel != kChatType_GH && channel != kChatType_SL) || !read_.insert(channel).second) return;
  TalkSetReadPersonalRequestMessage read;
  read.set_type(channel);
  client().send(read);
}

// Shows whether the next line to everybody is free or costs diamonds.
void ChatPanelScreen::showFree() {
  ui.get<Node>("freeNod").setVisible(channel_ == kChatType_SJ && isFree_);
  ui.get<Node>("payNod").setVisible(channel_ == kChatType_SJ && !isFree_);
  ui.get<Label>("numTTF").setText(fmt::format("免费({})", free_));
}

void ChatPanelScreen::hear(const TalkResultMessage& talk) {
  std::set<int> heard;
  for (auto& item : talk.msgitem()) {
    const int channel = item.type();
    if (channel == kChatType_BROADCAST || channel <= none || channel >= channels) continue;
    const bool mine = item.fromplayeruid() == dataCenter().playerUID();
    if (mine && talk.retstate()) giveBack();
    if (talk.retstate()) continue;
    if (mine) said_.reset();
    lines_[channel].push_back(lineOf(item));
    heard.insert(channel);
    if (!mine && channel == channel_) read_.erase(channel);
  }
  read(channel_);  // what came in sight
  if (!heard.contains(channel_)) return;
  if (channel_ != kChatType_SJ) return redraw();
  if (!redraw_.running()) redraw_ = after(kRedrawn, [this] { redraw(); });  // many talk at once here
}

// Puts a refused line back into the input box, and gives back the free line that it took.
void ChatPanelScreen::giveBack() {
  const auto refused = std::exchange(said_, {});
  if (!refused) return;
  if (refused->type() == kChatType_SJ) isFree_ = ++free_ > 0;
  showFree();
  if (refused->type() == channel_ && !refused->broadcastid() && messageEdt_.text().empty())
    messageEdt_.setText(refused->msg());
}

// Scrolls to the newest line.
void ChatPanelScreen::redraw() {
  if (channel_ == kChatType_BROADCAST) return;
  auto& view = list_.view();
  const bool first = !list_.count();
  list_.show(lines_[channel_], first ? Reload::end : Reload::keepPlace);
  if (!first && view.maxOffset() > view.offset()) view.scrollTo(view.maxOffset(), kGlide);
}

// The horn

std::vector<Horn> ChatPanelScreen::horns() const {
  std::vector<Horn> all;
  const auto& role = *dataCenter().roleBaseInfo();
  for (const Row row : config().table("broadcastConfig")) {
    const bool ofGuild = row.num("type") == kOfGuild;
    if (ofGuild && !guild()) continue;
    all.push_back({row.num("id"), row.num("price"), row.text("content"),
                   ofGuild ? role.gonghuiname() : role.playername(), row.num("id") == horn_});
  }
  return all;
}

void ChatPanelScreen::choose(int id) {
  horn_ = horn_ == id ? 0 : id;
  messageEdt_.setText("");
  const auto all = horns();
  for (auto& horn : all)
    if (horn.chosen) messageEdt_.setText(horn.filled(horn.name));
  hornList_.show(all);
}

void ChatPanelScreen::shout(const std::string& text) {
  const auto all = horns();
  const auto horn = std::ranges::find(all, true, &Horn::chosen);
  if (horn == all.end()) return createAutoCloseAlert("请先选择喇叭内容!");
  if (dataCenter().diamond() < horn->price) return createAutoCloseAlert("钻石不足!");
  const auto end = [this](const Alert& alert) {
    alert.close();
    if (horn_) choose(horn_);  // a second time: none
  };
  createSimpleAlert(fmt::format("本条消息将要发送到世界聊天和全服广播,消耗{}钻石,是否继续?", horn->price),
                    {{"取消", end}, {"确定", [this, text, id = horn->id, end](const Alert& alert) {
                                       send(text, "", "", id);
                                       end(alert);
                                     }}});
}

// Sending

void ChatPanelScreen::onSendMsg() {
  const std::string text = messageEdt_.text();
  if (text.empty()) return say("发送信息不能为空!");
  if (!checkString(text)) return;
  if (channel_ == kChatType_BROADCAST) return shout(text);
  speak(text);
  ui.get<Node>("sendMBn").about = text;  // a double tap doesn't send an empty line after it
  messageEdt_.setText("");
  messageEdt_.focus();  // for the next line
}

void ChatPanelScreen::speak(const std::string& text) {
  if (channel_ == kChatType_GH && !guild()) return say("请先加入军团");
  if (channel_ == kChatType_SL) {
    const std::string name = nameEdt_.text();
    if (name.empty()) return say("请选择私聊对象");
    localStorage().setStringForKey(kLastTarget, name);
    return send(text, name == target_.second ? target_.first : "", name);  // another name means somebody else
  }
  send(text);
  if (channel_ != kChatType_SJ) return;
  if (free_ <= 0) reportPurchase("聊天", kLinePrice);
  isFree_ = --free_ > 0;
  showFree();
}

void ChatPanelScreen::send(const std::string& text, const std::string& uid, const std::string& name, int horn) {
  TalkRequestMessage talk;
  talk.set_msg(text);
  talk.set_type(channel_);
  talk.set_toplayeruid(uid);
  talk.set_toplayername(name);
  talk.set_gonghuiid(horn ? 0 : guild());
  talk.set_broadcastid(horn);
  said_ = talk;
  client().send(talk);
}

const RegisterScreen<ChatPanelScreen> registered;
const RegisterPiece<BroadcastCell> row;
const RegisterWay way{kCCB_ChatPanel, opensBigPage, systemLevel};

}  // namespace
