// Talk and friends: what the server's answers say with every screen closed, and what they ask for next.
#include "bounds.h"
#include "clr.h"
#include "renew.h"
#include "screen.h"
#include "talk.pb.h"

namespace {

constexpr int kNotice = 4;  // among the kinds of talk
constexpr const char* kRefusals[] = {"玩家不存在",          "发送消息太快", "发送消息过长",
                                     "聊天功能未开放",      "其他错误",     "对方在黑名单中,不能聊天",
                                     "私人留言不能超过10条"};

struct TalkClr : Clr {
  TalkClr() {
    on<TalkResultMessage>([](auto& talk) {
      const std::string refusal = entryOr(kRefusals, talk.retstate() - 1, "");
      for (auto& item : talk.msgitem())
        if (!refusal.empty() && item.type() != kNotice) say(refusal);
    });
    on<FriendsAddResultMessage>([](auto& added) {
      const bool hadRoom = added.islimit();
      createAutoCloseAlert(hadRoom ? "添加成功!" : "好友人数已经达到上限50，不能添加!");
    });
    renewsAfter<FriendsQueryResultMessage, FriendsAddResultMessage, FriendsDelResultMessage>(*this);
    renewsAfter<TalkBlackQueryResultMessage, TalkAddToBlackResultMessage, TalkDismissFromBlackResultMessage>(*this);
  }
};
const RegisterClr<TalkClr> registered;

}  // namespace
