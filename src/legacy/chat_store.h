// The last lines of the chat, and how each is put together from its channel, its sender and its coloured text.
#pragma once
#include "colour_markup.h"
#include "framed_text.h"
#include "json.h"

namespace legacy {

enum ChatKind { kChat_world, kChat_private, kChat_system, kChat_notice };
struct ChatLine {
  std::string name = " ";
  int towho = 0;  // of a private line: 0 from us, 1 to us
  int typeid_ = kChat_system;
  std::string strMsg;
  bool operator==(const ChatLine&) const = default;
};

template <class T> class ChatQueue {
 public:
  const std::deque<T>& get() const { return all_; }
  void set(std::deque<T> all) { all_ = std::move(all); }
  void push(T one) { all_.push_back(std::move(one)); }
  void pop() {
    if (!all_.empty()) all_.pop_front();
  }

 private:
  std::deque<T> all_;
};

class ChatCenter {
 public:
  static constexpr size_t kLines = 20;
  ChatQueue<ChatLine> world, person;
  ChatQueue<std::pair<std::string, std::string>> name_UID;
  ChatQueue<LinkData> data_Tag;  // a link's place is its tag, from 1

  void addMsgToWorld(const std::string& text, int kind = kChat_system);
  std::optional<int> getTagByData(const LinkData& link) const;
  const LinkData* getDataByTag(int tag) const;
  void addMsgToView(Node& view) const;  // as many of the newest as it holds, the last at the bottom
  FrameRichLabel createRichLabel(const ChatLine& line) const;
  std::function<void(int tag)> receiveLabelTouched = [](int) {};

  // The last messages of a page: 1 the world's, 2 the guild's, 3 private ones.
  static constexpr size_t kChatNum_Limit = 10;
  void addChatData(int page, Json message);
  const std::deque<Json>& chatData(int page) const { return pages_.at(size_t(page - 1)).get(); }
  static std::vector<Json> readChatData(int page);  // as an older version has left them on this device

 private:
  std::array<ChatQueue<Json>, 3> pages_;
};

}  // namespace legacy
