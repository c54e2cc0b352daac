// The older chat lines, the quests of a town, and purchases in the device's own shop.
#include "../features/fixture.h"
#include "channel.h"
#include "chat_store.h"
#include "http.h"
#include "npc_tasks.h"
#include "sdk.h"
#include "store_managers.h"

using namespace legacy;
using testing::ElementsAre;

namespace {

// Gathers a node's own text and then that of its children, depth first, so a line built of several
// coloured labels reads as one string.
std::string textOf(const Node& node) {
  auto* label = dynamic_cast<const Label*>(&node);
  std::string all = label ? label->text() : "";
  for (auto& child : node.children()) all += textOf(*child);
  return all;
}

struct Errands : RoomTest {
  // Stands in for the network: it notes each request and holds the callback until the test calls
  // answer(). One callback is kept, so a second request before the answer replaces the first.
  struct Web : Http {
    struct Asked {
      std::string url;
      std::map<std::string, std::string> fields;
    };
    std::vector<Asked> asked;
    Fn fn;
    bool get(const std::string& url, Fn f, double) override {
      asked.push_back({url, {}});
      fn = std::move(f);
      return true;
    }
    bool post(const std::string& url, const Fields& fields, Fn f, double) override {
      asked.push_back({url, {fields.begin(), fields.end()}});
      fn = std::move(f);
      return true;
    }
    void answer(const std::string& body, HttpResult::State state = HttpResult::completed) {
      // The callback is taken out before it runs, because it may send the next request and store a
      // new one; clearing afterwards would lose that. An empty fn thus also means that nothing is
      // pending.
      std::exchange(fn, nullptr)({.state = state, .status = 200, .body = body});
    }
  };
  std::shared_ptr<Web> web = std::make_shared<Web>();
  Errands() { setHttp(web); }
  // The web is installed for the whole program, so it must be taken out again or later tests would
  // send their requests to it.
  ~Errands() override { setHttp(nullptr); }
};

TEST_F(Errands, AChatLineNamesItsChannelAndSender) {
  ChatCenter chat;
  const struct {
    // In private chat the second value tells the direction: 0 is said to the named player, 1 by
    // them. In the world channel a 1 gives no text at all. Colour tags do not show, since only the
    // labels' texts are read.
    ChatLine line;
    const char* text;
  } cases[] = {{{"阿信", 0, kChat_world, "出<color:0xFF0000>海</color>"}, "[世界]阿信:出海"},
               {{"阿信", 1, kChat_world, "出海"}, ""},
               {{"阿信", 0, kChat_private, "早"}, "[私聊]你对阿信说:早"},
               {{"阿信", 1, kChat_private, "早"}, "[私聊]阿信对你说:早"},
               {{"", 0, kChat_system, "起风"}, "[系统]起风"},
               {{"", 0, kChat_notice, "起风"}, "[公告]起风"}};
  for (auto& c : cases) EXPECT_EQ(textOf(*chat.createRichLabel(c.line).frame()), c.text);
  chat.data_Tag.push({1, "MailPanel", "7"});
  EXPECT_EQ(chat.getTagByData({1, "MailPanel", "7"}), 1);
  // The whole link has to match; another type with the same panel and data finds no tag.
  EXPECT_FALSE(chat.getTagByData({2, "MailPanel", "7"}));
  EXPECT_EQ(chat.getDataByTag(1)->panel, "MailPanel");
}

TEST_F(Errands, TheChatShowsTheNewestLines) {
  ChatCenter chat;
  Node view(Size{400, 100});
  chat.addMsgToView(view);
  EXPECT_TRUE(view.children().empty());
  for (int i = 1; i <= 21; ++i) chat.addMsgToWorld(std::to_string(i));
  EXPECT_EQ(chat.world.get().size(), 20u);
  // The world keeps 20 lines, so the 21st pushes out "1".
  EXPECT_EQ(chat.world.get().front().strMsg, "2");
  chat.addMsgToView(view);
  ASSERT_EQ(view.children().size(), 3u);  // 90 of 100
  EXPECT_EQ(textOf(*view.children().back()), "[系统]21");
  // Two older lines of 30 come before the newest, and 100 - 60 leaves 40.
  EXPECT_EQ(view.children().back()->y(), 40);
  // Each id has a list of its own with room for 10, so the eleventh entry drops the 1 and the one
  // for id 4 does not count here.
  for (int i = 1; i <= 11; ++i) chat.addChatData(3, i);
  chat.addChatData(4, 1);
  EXPECT_EQ(chat.chatData(3).size(), 10u);
  EXPECT_EQ(chat.chatData(3).front().num(), 2);
  dataCenter().uid = "7";
  EXPECT_TRUE(ChatCenter::readChatData(3).empty());
  // The key joins the uid, the server id and the other's id, so accounts and servers keep separate
  // logs.
  localStorage().setStringForKey(fmt::format("7{}msg_3", dataCenter().serverId), R"([{"msg":"早"}])");
  EXPECT_EQ(ChatCenter::readChatData(3).at(0)["msg"].text(), "早");
}

TEST(Quests, TheMostUrgentComesFirst) {
  // The player's level is asked for through this function, and 10 is below the 11 that quest 1
  // demands.
  TaskData tasks([] { return 10; });
  const auto add = [&](int id, int type, int state, int level = 1) {
    tasks.addOneTask(Json::object()
                         .set("taskId", id)
                         .set("type", type)
                         .set("state", state)
                         .set("levelLimit", level)
                         .set("npc_id", 5));
  };
  const auto first = [&] { return int(tasks.getPriorityTask()["taskId"].num()); };
  EXPECT_TRUE(tasks.getPriorityTask().isNull());
  add(1, 1, 1, 11);
  EXPECT_EQ(first(), 1);  // not yet, but nothing else is there
  add(2, 2, 1);
  EXPECT_EQ(first(), 2);
  add(3, 2, TaskData::kAccepted);
  EXPECT_EQ(first(), 3);
  // The type weighs more than the state: quest 4 of type 1 is not accepted yet but passes quest 3,
  // which is. Between 4 and 5 of the same type the accepted one wins.
  add(4, 1, 1);
  EXPECT_EQ(first(), 4);
  add(5, 1, TaskData::kAccepted);
  EXPECT_EQ(first(), 5);
  std::vector<int> shown;
  // Set after the quests were added, so the list holds just what the steps below show.
  tasks.setCurrentTask = [&](auto& task) { shown.push_back(int(task["taskId"].num())); };
  tasks.curTaskId = 3;
  // Quest 2 is not the current one, so completing it shows nothing yet. It follows once 3 has been
  // shown and removed, ahead of quest 5, which is accepted but not completed.
  tasks.changeTaskDataById(2, TaskData::kCompleted);
  tasks.changeTaskDataById(3, TaskData::kCompleted);
  tasks.removeTaskById(3);
  tasks.updatePlayerLevel();
  EXPECT_THAT(shown, ElementsAre(3, 2));
  EXPECT_EQ(tasks.numTaskForNpc(5), 4);
}

// Writes down what the manager asks of the device's shop, so the order of the calls can be
// compared at the end.
struct Shop : QNIAPHandler {
  std::vector<std::string> did;
  void IAPCreatePurchaseId(int amount, bool open) override { did.push_back(fmt::format("id {} {}", amount, open)); }
  void IAPPay(int amount) override { did.push_back(fmt::format("pay {}", amount)); }
  void IAPValid(const std::string& id) override { did.push_back("valid " + id); }
};

TEST_F(Errands, AChannelsOwnOrderIsPaidWithItsSdk) {
  struct Sdk : ChannelSdk {
    std::string did;
    std::optional<int> call(const std::string&, const std::string& method, const std::vector<Value>& all) override {
      did = method;
      // The arguments follow the method, each behind a bar, so an empty one shows as two bars in a
      // row.
      for (auto& value : all) did += std::visit([](auto& one) { return fmt::format("|{}", one); }, value);
      return {};
    }
  };
  const auto sdk = std::make_shared<Sdk>();
  setChannelSdk(sdk);
  // A copy, because the loop changes the shared settings.
  const auto before = build();
  const std::tuple<std::string_view, const char*, const char*> cases[] = {
      {"android_ves_bt", "/chongzhi/common/chargeRequest_bt.php", "exchangeGoods|6|钻石|钻石|海风船长|1000001||b7"},
      {"ios_ves_kuaiyong", "/ves/kuaiyongios/kuaiyongNotify.php", "exchangeGoods|6|b7|充值6元RMB|1000001|0"}};
  for (auto& [key, path, paid] : cases) {
    build().CONS_CHANNEL_NAME = key;
    // The channel is made from the build's settings, so it has to be made anew after the name
    // changes, and again once they are restored.
    channel() = Channel(build());
    channelCharge({.product = "钻石", .type = ChargeType::diamonds, .fen = 600});
    EXPECT_EQ(web->asked.back().url, build().paymentHost + path);
    // The SDK is called with the order number b7 from this reply, so the payment has to wait for
    // it. The 600 fen of the charge appear there as 6.
    web->answer(R"({"amount":6,"billno":"b7"})");
    EXPECT_EQ(sdk->did, paid);
    channelLogout();
    EXPECT_EQ(sdk->did, "logout");
  }
  build() = before;
  channel() = Channel(build());
  setChannelSdk(nullptr);
}

TEST_F(Errands, APurchaseStaysOpenUntilItIsVerified) {
  Shop shop;
  IAPManager purchases(shop, {.verify = "verify", .log = "log"});
  const auto product = IAPManager::getParamByCNY(30);
  EXPECT_TRUE(product.ends_with("product5"));
  EXPECT_EQ(IAPManager::getCNYByParam(product), 30);
  // A price without a product gives an empty text.
  EXPECT_EQ(IAPManager::getParamByCNY(31), "");
  purchases.pay(30);
  purchases.onCreatePurchaseId(30, "p0");
  web->answer(product, HttpResult::failed);  // not on record: a new one, and nothing is paid yet
  purchases.onCreatePurchaseId(30, "p1");
  EXPECT_EQ(web->asked.back().fields["act"], "add");
  web->answer("ok");
  purchases.pay(30);  // it is still open
  // The manager has to remember p1 from the creation, for the receipt comes with the product
  // alone.
  purchases.onSuccess("receipt", product);
  EXPECT_EQ(web->asked.back().url, "verify");
  EXPECT_EQ(web->asked.back().fields["purchaseId"], "p1");
  // The reply holds the verdict and the product, parted by three bars. It closes the purchase, so
  // the next pay asks with false again.
  web->answer("SUCCESS|||" + product);
  purchases.pay(30);
  EXPECT_THAT(shop.did,
              ElementsAre("id 30 false", "id 30 false", "pay 30", "id 30 true", "valid " + product, "id 30 false"));
}

TEST_F(Errands, AFailedPurchaseIsTakenBack) {
  Shop shop;
  IAPManager purchases(shop, {.log = "log"});
  const auto product = IAPManager::getParamByCNY(6);
  purchases.onFailed("cancelled|||" + product);
  EXPECT_EQ(web->asked.back().fields["state"], "2");
  size_t tries = 0;
  // A failed report is sent again, which fills fn anew: one request and five repeats make 6. The
  // bound of 20 ends the loop if the repeats do not stop.
  while (web->fn && tries < 20) {
    ++tries;
    web->answer(product, HttpResult::failed);
  }
  EXPECT_EQ(tries, 6u);
  purchases.onSuccess("receipt", product);
  web->answer("NO");
  EXPECT_TRUE(shown("很抱歉,充值失败！请在网络畅通环境下重新登录！"));
}

TEST_F(Errands, SwitchesComeFromTheServer) {
  SwitchManager switches;
  // No address for the score wall is given here; checkAndPostScoreWall gets its own below.
  switches.init({.switches = "switches"});
  EXPECT_TRUE(web->asked.back().url.starts_with("switches?v="));
  web->answer(R"({"open_ad":true})");
  EXPECT_TRUE(switches.isOpenAd());
  // Switches that the reply leaves out count as off.
  EXPECT_FALSE(switches.isCloseCharge());
  EXPECT_FALSE(switches.isIAP());
  checkAndPostScoreWall({.scoreWall = "wall/{}/{}/{}"});
  EXPECT_EQ(web->asked.size(), 1u);  // only in the device's own shop
  channel().appStore = true;
  // The answer follows the channel at the time of the call, without another init.
  EXPECT_TRUE(switches.isIAP());
  checkAndPostScoreWall({.scoreWall = "wall/{}/{}/{}"});
  EXPECT_TRUE(web->asked.back().url.starts_with("wall/tvkqw/"));
  // The channel is shared by the whole program, so the changed flag must not reach later tests.
  channel() = Channel(build());
}

}  // namespace
