// What comes from a server or lies in the player's folder may be broken or meant ill. Each of these takes up to 1 MB,
// and is done or refused before anybody notices.
#include <ctime>

#include "folder_lock.h"
#include "client.h"
#include "device.h"
#include "fight.pb.h"
#include "file_list.h"
#include "guide.pb.h"
#include "json.h"
#include "label.h"
#include "layout.h"
#include "local_storage.h"
#include "record_io.h"

namespace {

// Joins part(0) to part(count - 1) in order; a count of 0 gives an empty string.
std::string times(int count, const std::function<std::string(int)>& part) {
  std::string all;
  for (int i = 0; i < count; ++i) all += part(i);
  return all;
}

// A picture that has a header but no pixels, only filler after it. The length 29 must be given,
// because the literal contains zero bytes and would otherwise end at the first of them.
std::string hugePicture() {
  return std::string("\x89PNG\r\n\x1a\n\0\0\0\rIHDR\0\0\x75\x30\0\0\x75\x30\x08\x06\0\0\0", 29) +
         std::string(1000, 'x');
}

struct Outside : Device {
  Director director{{640, 960}};
  LocalStorage storage;
  Client client;
  std::shared_ptr<Scene> scene = std::make_shared<Scene>();
  Outside() { director.replaceScene(scene); }

  // Shows the node alone: what an earlier input left in the scene goes first. The step and the
  // saved picture make sure that it is really laid out and painted, not just built.
  void draw(std::shared_ptr<Node> node) {
    scene->removeAllChildren();
    scene->addChild(std::move(node));
    director.step(0.1);
    director.savePicture((root / "picture.png").string());
  }
  // Every call writes the same Odd.xml, so what is remembered of the one before has to be
  // forgotten before the name is used again.
  void layout(const std::string& inside) {
    put(own / "upd/layouts/Odd.xml", "<layout>" + inside + "</layout>");
    Layout::forgetFiles();
    draw(Layout("Odd").root());
  }
  // Sends the message through the client as a frame from the server would come, and tells whether
  // a listener got it within one step. False means that the client held it back.
  template <class M> bool heard(M message) {
    struct Ear : Listening {
    } ear;
    bool heard = false;
    ear.template on<M>([&] { heard = true; });
    setHeadSid(message, 0);
    client.receive(encodeFrame(messageId<M>(), 0, message.SerializeAsString()));
    director.step(0.1);
    return heard;
  }
};

TEST_F(Outside, NothingHoldsUpTheGame) {
  const std::string mega(1 << 20, 'x');
  // 80,000 fields stay below 1 MB: the longest, such as "k79999":1, with its comma, has 11
  // characters, so all of them have less than 880,000.
  const auto fields = [](const char* format) {
    return times(80'000, [&](int i) { return fmt::format(fmt::runtime(format), i); });
  };
  const struct {
    const char* what;
    std::function<void()> fn;
  } inputs[] = {
      {"JSON of many fields", [&] { EXPECT_TRUE(Json::parse("{" + fields("\"k{}\":1,") + "\"last\":1}")); }},
      {"a list of many fields", [&] { EXPECT_FALSE(parseRecord("return {" + fields("k{}=1,") + "}")); }},
      {"a long name",
       [&] {
         auto label = std::make_shared<Label>(mega.substr(0, 1 << 18));
         label->setFit(200);
         draw(label);
       }},
      {"a long text",
       [&] {
         // One word of 16,384 letters, without a space at which a line could be broken.
         auto label = std::make_shared<Label>(mega.substr(0, 1 << 14));
         label->setWrap(500);
         draw(label);
       }},
      {"a wide outline",
       [&] { draw(std::make_shared<Label>("海", TextStyle{.size = 1e9, .outline = Color{}, .outlineWidth = 3000})); }},
      {"nested nodes",
       [&] { layout(times(20'000, [](int) { return "<node>"; }) + times(20'000, [](int) { return "</node>"; })); }},
      {"nested repeats",
       [&] {
         // Three repeats of 1000 inside each other ask for a billion nodes. The second layout has
         // nothing in the innermost one, so a limit that counts only the nodes made would not stop
         // it.
         const std::string repeat = "<repeat count=\"1000\">", end = "</repeat>";
         layout(repeat + repeat + repeat + "<node/>" + end + end + end);
         layout(repeat + repeat + repeat + end + end + end);
       }},
      {"endless numbers",
       [&] {
         layout(
             R"(<node size="1e30,1e30" x="nan" y="-inf" scale="1e20"><node size="100000%,100000%"><colour size="100000%,9"/></node></node>)");
       }},
      {"a huge picture",
       [&] {
         put(own / "upd/huge.png", hugePicture());
         draw(Sprite::fromFile("huge.png"));
       }},
      {"a message's text",
       [&] {
         // The short text shows first that this kind of message is heard at all; otherwise the
         // refusal of the long one would prove nothing.
         GuideGonggaoResultMessage news;
         news.set_msg("new");
         EXPECT_TRUE(heard(news));
         news.set_msg(mega);
         EXPECT_FALSE(heard(news));
       }},
      {"a message's list",
       [&] {
         // There are two limits. Of 4000 hurts the reader keeps at most 200 for the cast, and with
         // 16,000 more, 20,000 in all, the client doesn't even deliver the message.
         FightRecordResult fight;
         auto& cast = *fight.add_hurtround()->add_hurtdetail();
         for (int i = 0; i < 4000; ++i) cast.add_hurt()->set_attacked(-1);
         EXPECT_LE(readRecord(fight).rounds[0].casts[0].hurt.size(), 200u);
         for (int i = 0; i < 16'000; ++i) cast.add_hurt()->set_attacked(-1);
         EXPECT_FALSE(heard(fight));
       }},
  };
  for (auto& [what, fn] : inputs) {
    const auto before = std::clock();  // of this program alone: the machine may be busy
    fn();
    EXPECT_LT(double(std::clock() - before) / CLOCKS_PER_SEC, 1) << what;
  }
}

// The second call fails although it comes from the same process, so a program can't take its own
// folder twice by mistake.
TEST_F(Device, AFolderBelongsToOneProgram) {
  EXPECT_TRUE(lockFolder(own));
  EXPECT_FALSE(lockFolder(own));
}

}  // namespace
