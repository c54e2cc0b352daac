// The whole game in a window of any size, without a network. Its captain owns a bit of everything, and the catalogue's
// layouts are found beside the game's own.
#pragma once
#include <SDL.h>
#include <unistd.h>

#include "account.pb.h"
#include "audio.h"
#include "canvas.h"
#include "director.h"
#include "equip.pb.h"
#include "files.h"
#include "game.h"
#include "http.h"
#include "item.pb.h"
#include "local_storage.h"
#include "log.h"
#include "zhenrong.pb.h"

// The order of the members matters: device_ comes first, so folder, files, network and sound are
// ready before the director and the game are built, and are taken away only after these are gone.
class Stage {
  struct Device {
    // The process number keeps tests that run side by side out of each other's folders.
    std::filesystem::path own = std::filesystem::temp_directory_path() / fmt::format("screens_{}", getpid());
    Device() {
      struct Offline : Http {
        // Takes the request but never calls back, so whoever asked just goes on waiting.
        bool get(const std::string&, Fn, double) override { return true; }
        bool post(const std::string&, const Fields&, Fn, double) override { return true; }
      };
      std::filesystem::create_directories(own / "upd");
      constexpr auto whole = std::filesystem::copy_options::recursive;
      std::filesystem::copy(FIXTURES "/catalogue/layouts", own / "upd/layouts", whole);
      files().init(buildFolder() / "content", own);
      setHttp(std::make_shared<Offline>());
      setAudio(std::make_shared<SilentAudio>());
      // Stages of one process follow each other in the same folder, so layouts and log lines left
      // by the one before are dropped.
      Layout::forgetFiles();
      logging::clearRecent();
    }
    ~Device() {
      setAudio(nullptr);
      setHttp(nullptr);
      std::filesystem::remove_all(own);
    }
  } device_;

 public:
  Director director;
  LocalStorage storage;
  Game game;

  explicit Stage(Size window) : director(window) {
    auto& behind = gameUI().container().add<Sprite>("back_coast.jpg");   // what popups dim
    behind.setPosition(320, display().PreferredUISize.height / 2);
    // Stretches the picture with the height of the window: 1 at 960, about 1.33 at 1280.
    behind.setScale(display().PreferredUISize.height / 960);
    RoleBaseInfo role;
    role.set_playeruid("1000001");
    role.set_playername("追风的信天翁");
    role.set_headcardid(10000051);
    role.set_level(32);
    role.set_exp(2600);
    role.set_vip(9);
    role.set_diamond(12480);
    role.set_coin(936'000'000);
    role.set_tili(96);
    role.set_tili_full(120);
    role.set_gonghuiid(1024);
    role.set_gonghuiname("瘸腿海鸥");
    dataCenter().setRoleBaseInfo(role);

    google::protobuf::RepeatedPtrField<OneCardItem> cards;
    for (const Row row : config().cardinfo()) {
      auto& card = *cards.Add();
      card.set_carduid(fmt::format("c:{}", row.id()));
      card.set_cardid(row.id());
      card.set_colorid(row.num("colorID"));
      card.set_raceid(row.num("raceID"));
      // The size already counts this card, so the first gets 1, the sixth 0, and all stages from 0
      // to 5 come up in turn.
      card.set_stage(cards.size() % 6);
      card.set_cardlevel(60);
      card.set_zhandouli(9800);
      // Checked after the card is filled, so the fortieth is whole.
      if (cards.size() == 40) break;
    }
    dataCenter().setCardBagData(cards);
    google::protobuf::RepeatedPtrField<EquipItem> equips;
    for (const Row row : config().equipConfig()) {
      auto& equip = *equips.Add();
      // The uid is made from the row's id, with another letter in front for cards, equipment and
      // things, so the three can't clash.
      equip.set_equipuid(fmt::format("e:{}", row.id()));
      equip.set_equipid(row.id());
      equip.set_level(12);
    }
    dataCenter().setBeibaoData(equips);
    google::protobuf::RepeatedPtrField<ItemInfo> things;
    for (const Row row : config().wupingConfig()) {
      auto& thing = *things.Add();
      thing.set_itemuid(fmt::format("i:{}", row.id()));
      thing.set_itemid(row.id());
      thing.set_itemnum(99);
    }
    dataCenter().setBaoguoData(things);
  }
  void pass(double seconds) {
    // Runs whole frames of a thirtieth of a second and drops the rest: 0.5 makes 15 steps, 0.02
    // none.
    for (int frame = 0; frame < int(seconds * 30); ++frame) director.step(1. / 30);
  }
  void draw() {
    // Each drawing also moves the game on by one frame.
    director.step(1. / 30);
    director.draw(*canvas_);
  }
  static std::filesystem::path buildFolder() {
    // Goes up two levels from the running program: from build/tests/screens_tests to build. /proc
    // is there on Linux only.
    return std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path();
  }

 private:
  // Always 640 by 960, whatever the window. It stands before canvas_, which draws on it and so
  // must go first.
  std::shared_ptr<SDL_Surface> picture_{SDL_CreateRGBSurfaceWithFormat(0, 640, 960, 32, SDL_PIXELFORMAT_RGB888),
                                        SDL_FreeSurface};
  std::unique_ptr<Canvas> canvas_ = Canvas::on(picture_.get());
};
