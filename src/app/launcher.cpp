#include "launcher.h"

#include "director.h"
#include "http.h"
#include "platform.h"
#include "row_words.h"

namespace {

constexpr double kLogoTime = 3, kBreath = 0.1, kPatience = 5;
constexpr int kTries = 4;
constexpr float kBarStart = -226, kBarWidth = 450;  // of the marker's way, from the bar's middle

std::string updateServer() {
  return build().updateHost + "/up/ves_bt73fen_qdhf/" + (build().DEBUG_IS_LAN ? "inner/" : "") + "data_android/" +
         (build().PNG_ENCRYPT_FLAG ? "packed_ves_bt73fen_2/" : "");
}

}  // namespace

Launcher::Launcher(std::function<void(const Launched&)> enter) : enter_(std::move(enter)) {
  learnChannel();
  if (build().isPhone()) {
    Update::settle();
    damaged_ = std::async(std::launch::async, Update::damaged);
  }
  const auto begin = whileAlive([this] { showScene(); });
  if (build().GAME_NUM != GAME_NUM_VESTRIN) showScene();
  else if (!platform().playIntroVideo(begin)) film_.emplace(begin);
}

void Launcher::showScene() {
  ui_.emplace("Launcher");
  const int variant = build().GAME_QUDAO;
  if (variant == 2 || variant == 3) {
    const auto picture = variant == 2 ? "launcher/luncher_bg.jpg" : "launcher/luncher_bg2.jpg";
    ui_->get<Sprite>("bgSpr").setFrame(frames().file(picture));
    ui_->get<Sprite>("bgSpr").setVisible(true);
  }
  auto scene = std::make_shared<Scene>();
  scene->name = "launcher";
  Node& container = scene->add<Node>();
  container.setScale(display().UIScale);
  container.addChild(ui_->root());
  director().replaceScene(scene);
  showLogos();
}

void Launcher::showLogos() {
  const bool opens = build().platform != "ios";
  const auto logo = std::string(channel().logo);
  Node &opening = ui_->get<Node>("logoNod"), &second = ui_->get<Node>("sdkLogoNod");  // behind the first
  opening.setVisible(opens);
  second.setVisible(!logo.empty());
  if (!logo.empty()) ui_->get<Sprite>("sdkLogoSpr").setFrame(frames().file(logo));
  ui_->run("logoTL");

  const double first = opens ? kLogoTime : 0, all = first + (logo.empty() ? 0 : kLogoTime);
  after(first, [&opening] { opening.setVisible(false); });
  after(all, [&second] { second.setVisible(false); });
  after(all + kBreath, [this] { start(); });
}

void Launcher::start() {
  if (!build().isPhone()) return enterAsItIs();
  if (!build().PNG_ENCRYPT_FLAG) return enter_({.version = version_, .needNewApp = true});
  if (const auto list = Update::currentList()) version_ = list->version;
  if (build().platform == "android") return checkVersion();
  platform().init(whileAlive([this](const std::string& answer) {
    print("initPlatform {}", answer);
    if (answer == "successed") checkVersion();
  }));
}

void Launcher::checkVersion() {
  if (build().DEBUG_NOT_UPDATE) {
    print("不需要更新");
    return enterAsItIs();
  }
  const auto url = updateServer() + (channel().AppstoreCodeFlag ? "version_appstore" : "version");
  const bool asked = http().get(url, whileAlive([this](const HttpResult& answer) {
                                  if (answer.state == HttpResult::completed)
                                    return answer.status == 200 ? onVersion(answer.body) : enterAsItIs();
                                  if (++failures_ == kTries) {
                                    print("网络超时直接进入游戏");
                                    return enterAsItIs();
                                  }
                                  print("网络超时重新尝试:{}", failures_);
                                  checkVersion();
                                }),
                                kPatience);
  if (!asked) enterAsItIs();
}

void Launcher::onVersion(const std::string& text) {
  const auto answer = Json::parse(text);
  const auto version = answer ? (*answer)["tappVersion"].text() : "";
  auto damaged = damaged_.get();
  if (version.empty() || (version == version_ && damaged.empty())) return enterAsItIs();
  print("需要更新");
  after(kBreath, [this, big = std::max(1., (*answer)["bigVersion"].num()), damaged] { update(big, damaged); });
}

void Launcher::update(double bigVersion, std::set<std::string> damaged) {
  update_.emplace(Update::Options{
      .server = updateServer(),
      .bigVersion = bigVersion,
      .damaged = std::move(damaged),
      .progress = [this](int64_t received, int64_t total) { showProgress(received, total); },
      .done =
          [this](const Launched& launched) {
            Layout::forgetFiles();
            frames() = {};  // what shows a frame keeps it
            enter_(launched);
          },
  });
}

void Launcher::showProgress(int64_t received, int64_t total) {
  ui_->get<Label>("statusTTF").setText("正在更新数据资源,请耐心等待...");
  ui_->get<Node>("progressNod").setVisible(true);
  const float part = total ? float(received) / float(total) : 0;
  const bool large = total >= 1'000'000;
  const double unit = large ? 1'000'000 : 1000;
  ui_->get<Label>("progressTTF")
      .setText(fmt::format("{:.1f}/{:.1f}{}", double(received) / unit, double(total) / unit, large ? "MB" : "KB"));
  auto& bar = ui_->get<Bar>("progressSpr");
  bar.setPercent(part * 100);
  ui_->get<Sprite>("markerSpr").setX(bar.x() + kBarStart + part * kBarWidth);
}

void Launcher::enterAsItIs() { enter_({.version = version_}); }
