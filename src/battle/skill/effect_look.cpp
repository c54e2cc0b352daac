#include "effect_look.h"

#include "action.h"
#include "config.h"
#include "director.h"

namespace {

constexpr double kAnimationTime = 0.05;  // a frame's, times the row's `effect_time`
constexpr double kSkeletalTime = 0.7;

struct Exception {
  int id;
  bool behindCard, fromBottom, turnsForEnemy, clipped;
  const char* second;  // a sheet that takes turns with its own
};
constexpr Exception kExceptions[] = {{10010004, 0, 1, 0, 0},
                                     {10010005, 0, 1, 0, 0},
                                     {10010012, 1, 0, 0, 0},
                                     {10010019, 0, 1, 0, 0},
                                     {30010003, 0, 1, 0, 1},
                                     {50010024, 0, 0, 1, 0},
                                     {50010027, 0, 1, 0, 1},
                                     {50010029, 0, 0, 0, 0, "dd_saoxiandandao"},
                                     {50010031, 0, 0, 0, 0, "dd_bingqiu"}};
constexpr int kStills = 50010028;  // throws several pictures, each of which shows one frame
constexpr int kTwice = 50010033;   // plays its frames twice

const Exception* exception(int id) {
  auto at = std::find_if(std::begin(kExceptions), std::end(kExceptions), [&](auto& e) { return e.id == id; });
  return at == std::end(kExceptions) ? nullptr : at;
}

std::string path(const std::string& name, const char* ending) {
  return fmt::format("skill/effect/{0}/{0}{1}", name, ending);
}

FrameAnimation pictures(const std::string& name, double delay, int times = 1) {
  FrameAnimation all{.delay = delay};
  const int count = frames().countIn(path(name, ".plist"));
  for (; times > 0; --times)
    for (int i = 1; i <= count; ++i) all.frames.push_back(fmt::format("{}_{:02}.png", name, i));
  return all;
}

// Keeps a skeleton's files loaded while something made from them lives.
struct Export {
  explicit Export(std::string file) : path(std::move(file)) { skeletons().load(path); }
  ~Export() {
    if (Director::exists()) skeletons().remove(path);
  }
  std::string path;
};
class SkillSkeleton : Export, public Skeleton {
 public:
  explicit SkillSkeleton(const std::string& name) : Export(::path(name, ".json")), Skeleton(name) {}
};

}  // namespace

std::vector<std::string> EffectLook::sheets(int id) {
  const Row row = config().table("clientSkillTexiaoConfig")[id];
  if (!row || row.num("effect_type") != 2) return {};
  std::vector<std::string> all{path(row.text("effect_name"), ".plist")};
  if (auto* e = exception(id); e && e->second) all.push_back(path(e->second, ".plist"));
  return all;
}

EffectLook EffectLook::of(int id) {
  EffectLook look;
  const Row row = config().table("clientSkillTexiaoConfig")[id];
  if (!row) return look;
  look.name = row.text("effect_name");
  look.offset = {float(row.real("effect_offx")), float(row.real("effect_offy"))};
  look.scale = float(row.real("effect_scale"));
  look.loops = row.num("effect_isround") != -1;
  look.time = look.loops ? -1 : 0;
  const auto* e = exception(id);
  if (e) {
    look.behindCard = e->behindCard;
    look.fromBottom = e->fromBottom;
    look.turnsForEnemy = e->turnsForEnemy;
    look.clipped = e->clipped;
  }
  const int type = row.num("effect_type");
  if (type == 0) {
    look.kind = skeletal;
    look.time = look.pass = kSkeletalTime;
  } else if (type == 2) {
    look.kind = film;
    const double delay = kAnimationTime * std::max(0., row.real("effect_time"));
    look.plain = pictures(look.name, delay);
    auto own = pictures(look.name, delay, id == kTwice ? 2 : 1);
    look.pass = delay * double(own.frames.size());
    look.time += look.pass;
    if (!own.frames.empty())
      if (auto first = frames().find(own.frames[0])) look.picture = first->size;
    if (id == kStills)
      for (auto& frame : own.frames) look.films.push_back({.frames = {frame}, .delay = delay});
    else look.films.push_back(std::move(own));
    if (e && e->second) look.films.push_back(pictures(e->second, delay));
  }
  return look;
}

std::shared_ptr<Node> EffectLook::make() const {
  std::shared_ptr<Node> node;
  if (kind == skeletal) node = std::make_shared<SkillSkeleton>(name);
  else node = std::make_shared<Sprite>();
  node->setScale(scale);
  node->setVisible(false);
  return node;
}

void EffectLook::play(Node& node, size_t n, bool again, std::function<void()> over) const {
  node.setVisible(true);
  if (auto* skeleton = dynamic_cast<Skeleton*>(&node))
    return skeleton->play("ci01", [over](const std::string& event) {
      if (event == "over" && over) over();
    });
  if (films.empty()) {
    if (over) over();
    return;
  }
  auto animation = n ? films[n % films.size()] : plain;
  animation.loop = again;
  node.run(act::frames(std::move(animation), std::move(over)));
}
