/*
 * Keeps the recent chat lines and turns them into rich text for a view. A line goes from the world
 * queue through createRichLabel, which puts the channel's mark and the sender before the message
 * and has getMsgData split that into coloured runs. Links are known to the labels by number alone:
 * data_Tag holds the targets, and a touched label reports its number through receiveLabelTouched.
 * The raw messages of the three pages are a separate store that the labels don't use.
 */
#include "chat_store.h"

#include "data_center.h"
#include "local_storage.h"
#include "node.h"

namespace legacy {

// Makes room before it adds: at 20 lines the oldest goes, and the new one is the 20th again.
void ChatCenter::addMsgToWorld(const std::string& text, int kind) {
  if (world.get().size() >= kLines) world.pop();
  world.push({.typeid_ = kind, .strMsg = text});
}

// A tag is a place in the queue plus one, so dropping entries from the front of data_Tag shifts
// the tags that labels already carry.
std::optional<int> ChatCenter::getTagByData(const LinkData& link) const {
  const auto at = std::ranges::find(data_Tag.get(), link);
  return at == data_Tag.get().end() ? std::nullopt : std::optional(int(at - data_Tag.get().begin()) + 1);
}
const LinkData* ChatCenter::getDataByTag(int tag) const {
  return tag >= 1 && size_t(tag) <= data_Tag.get().size() ? &data_Tag.get()[size_t(tag - 1)] : nullptr;
}

FrameRichLabel ChatCenter::createRichLabel(const ChatLine& line) const {
  FrameRichLabel label(300, 30);
  // Looks up receiveLabelTouched at the touch, so a handler set later also serves labels made
  // earlier.
  const auto touched = [this](int tag) { receiveLabelTouched(tag); };
  const auto runs = [&](const std::string& text) {
    for (auto& run : getMsgData(text)) {
      Formatter format{Formatter::c_RichText, run.color, 20};
      if (run.link) {
        format.link = true;
        format.underline = UnderLine_Name;
      }
      label.pushItem(run.data, format, touched, run.link ? getTagByData(*run.link).value_or(-1) : -1);
    }
  };
  const auto name = [&](const std::string& text) {
    // The whole LinkData is compared, so a name is found just when data_Tag has an entry with this
    // flag, type 0 and no panel. Otherwise it gets -1, for which getDataByTag returns null.
    label.pushItem(text, Format_Name, touched, getTagByData({.flag = line.name}).value_or(-1));
  };
  switch (line.typeid_) {
    case kChat_world:
      if (line.towho || line.strMsg.empty()) break;
      label.pushItem("[世界]", Format_Notice_World_Siliao);
      name(line.name + ":");
      runs(line.strMsg);
      break;
    case kChat_private:
      label.pushItem("[私聊]", Format_Notice_World_Siliao);
      // With towho 0, name A and text hi this reads "[私聊]你对A说:hi"; with towho 1 it reads
      // "[私聊]A对你说:hi".
      if (!line.towho) label.pushItem("你对", Format_Text);
      name(line.name);
      if (line.towho) label.pushItem("对你", Format_Text);
      runs("说:" + line.strMsg);
      break;
    case kChat_system:
      label.pushItem("[系统]", Format_Notice_Sys);
      runs(line.strMsg);
      break;
    case kChat_notice:
      label.pushItem("[公告]", Format_Notice_Gonggao);
      runs(line.strMsg);
      break;
  }
  return label;
}

void ChatCenter::addMsgToView(Node& view) const {
  view.removeAllChildren();
  std::vector<FrameRichLabel> labels;
  float total = 0;
  // Goes from the newest line back. The height is tested before a line is added, so the last one
  // taken may reach beyond the limit.
  for (auto line = world.get().rbegin(); line != world.get().rend() && total < view.height() - 15; ++line) {
    labels.push_back(createRichLabel(*line));
    // This subtraction and the addition to y below belong together: they suit a getHeight() that
    // is negative for rows running downwards. Change the sign in both or in neither.
    total -= labels.back().getHeight();
  }
  float y = view.height();
  for (auto label = labels.rbegin(); label != labels.rend(); ++label) {
    label->frame()->setPosition(60, y);
    view.addChild(label->frame(), 10);
    y += label->getHeight();
  }
}

void ChatCenter::addChatData(int page, Json message) {
  // Pages count from 1, and a message for another page is dropped, whereas chatData() throws for
  // one.
  if (page < 1 || page > int(pages_.size())) return;
  auto& messages = pages_[size_t(page - 1)];
  messages.push(std::move(message));
  if (messages.get().size() > kChatNum_Limit) messages.pop();
}

std::vector<Json> ChatCenter::readChatData(int page) {
  // For uid 12, server 3 and page 1 the key is "123msg_1". Text that doesn't parse is read as an
  // empty Json.
  const auto key = fmt::format("{}{}msg_{}", dataCenter().uid, dataCenter().serverId, page);
  return Json::parse(localStorage().getStringForKey(key)).value_or(Json()).items();
}

}  // namespace legacy
