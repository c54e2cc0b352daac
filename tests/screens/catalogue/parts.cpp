// The pages of the catalogue that show what pages and popups are built from, and three screens built from nothing else.
#include "icons.h"
#include "page.h"
#include "rewards.h"
#include "row_state.h"

namespace {

// Named arrays, since a string literal cannot be a template argument.
constexpr char kParts[] = "CatalogueParts", kRows[] = "CatalogueRows", kTasks[] = "CatalogueTasks",
               kShop[] = "CatalogueShop", kWaiting[] = "CatalogueWaiting";

// The base can be chosen because some pages here are built on BaseItem instead of Screen. Its
// constructors are inherited, so a page hands on its layout in the same way with either.
template <const char* kName, class Base = Screen> class Page : public Base {
 public:
  static constexpr Key key = kName;
  using Base::Base;

 protected:
  void icon(const std::string& number, const Icon& icon) {
    // The base depends on a template parameter, so ui is found only through this, and get needs
    // the word template before its angle bracket.
    showIcon(this->ui.template get<Node>("icon" + number + "Nod"), icon);
  }
  void write(const std::string& label, const std::string& text) { this->ui.template get<Label>(label).setText(text); }
  // Fills one row by its number, counted from 1: row 2 writes to icon2Nod, title2TTF and text2TTF
  // and sets the state on row2Nod.
  void row(int i, RowState state, const Icon& picture, const std::string& title, const std::string& text) {
    const auto number = std::to_string(i);
    icon(number, picture);
    write("title" + number + "TTF", title);
    write("text" + number + "TTF", text);
    showRowState(this->ui.template get<Node>("row" + number + "Nod"), state);
  }
  // Numbers work as in row: person 4 fills head4Nod, name4TTF and lv4TTF.
  void person(int i, int hero, const std::string& name, int level) {
    const auto number = std::to_string(i);
    showHead(this->ui.template get<Node>("head" + number + "Nod"), hero, 68);
    write("name" + number + "TTF", name);
    write("lv" + number + "TTF", fmt::format("Lv.{}", level));
  }
};

class Parts : public Page<kParts> {
 public:
  explicit Parts(Layout& layout) : Page(layout) {
    auto yard = std::make_shared<Sprite>("ship_boat.png");
    yard->setScale(0.7f);
    // The sprite is scaled inside a plain node, so the node handed over as the icon keeps a scale
    // of its own.
    auto frame = std::make_shared<Node>();
    frame->addChild(yard);
    icon("1", {frame});
    showHead(ui.get<Node>("headNod"), 10000016, 92);
    write("mateTTF", "猫不理包子");
    write("mateLvTTF", "34");
    write("oldTTF", "5120");
    write("nowTTF", "5300");
    write("plan1TTF", "漏水船坞");
    write("level1TTF", "3级");
  }
};

class Rows : public Page<kRows> {
 public:
  explicit Rows(Layout& layout) : Page(layout) {
    const char* names[] = {"退休再说", "锅里有龙", "全靠运气"};
    // The first three get only a name and a level, 60, 59 and 58; the two after them get a head as
    // well and go through person.
    for (int i = 1; i <= 3; ++i) {
      write(fmt::format("name{}TTF", i), names[i - 1]);
      write(fmt::format("lv{}TTF", i), fmt::format("Lv.{}", 61 - i));
    }
    person(4, 10000016, "猫不理包子", 58);
    person(5, 10000051, "追风的信天翁", 52);
    const char* titles[] = {"午饭", "敲敲打打", "晚饭", "早饭"};
    const char* texts[] = {"十二点到两点，大烤腿一只", "强化装备三次", "六点到八点，大烤腿两只", "已经吃了两只"};
    // The index is cast to a RowState, so titles and texts have to stand in the order of its
    // values. A new value in the middle would pair them wrongly.
    for (int i = 0; i < 4; ++i) row(i + 1, RowState(i), getLayerByItemID(10300004), titles[i], texts[i]);
  }
};

// A notice board with the day's tasks.
class Tasks : public Page<kTasks, BaseItem> {
 public:
  explicit Tasks(Layout& layout) : Page(layout) {
    // What a row shows, written out by hand. The percentage is not worked out from the text beside
    // it, so both must be changed together: 2/3 goes with 66, 6/10 with 60.
    struct Task {
      const char *sign, *title, *text;
      RowState state;
      std::vector<AwardView> awards;
      const char* done;
      int percent;
    };
    const Task tasks[] = {
        {"sign_lantern.png", "午饭", "十二点到两点，大烤腿一只", RowState::take, {{10410006, 50}}, "", 0},
        {"sign_lantern.png", "晚饭", "六点到八点，大烤腿两只", RowState::later, {{10410006, 50}}, "", 0},
        {"sign_anvil.png", "敲敲打打", "强化装备三次", RowState::go, {{10410002, 3000}}, "1/3", 33},
        {"sign_helmet.png",
         "多喝鱼汤",
         "给英雄喂三次经验鱼汤",
         RowState::go,
         {{10410002, 2000}, {10300004, 5}},
         "2/3",
         66},
        {"sign_helm.png", "出海十趟", "完成关卡十次", RowState::go, {{10410002, 5000}}, "6/10", 60}};
    for (int i = 1; const auto& task : tasks) {
      row(i, task.state, {std::make_shared<Sprite>(task.sign)}, task.title, task.text);
      // The number moves on here, after row has used it; the lines below go by the string, which
      // still names the present row.
      const auto number = std::to_string(i++);
      showRewardLine(ui.get<Node>("award" + number + "Nod"), task.awards);
      write("done" + number + "TTF", task.done);
      ui.get<Bar>("done" + number + "Spr").setPercent(float(task.percent));
      // Only a task that is still to be done shows its progress. The two meals hide theirs, so
      // their empty text and 0 percent do no harm.
      ui.get<Node>("done" + number + "Nod").setVisible(task.state == RowState::go);
    }
  }
};

// A stall with three shelves.
class Shop : public Page<kShop, BaseItem> {
 public:
  explicit Shop(Layout& layout) : Page(layout) {
    setHeadType(kType_Small);
    // Things and prices pair by index, nine of each for the nine places.
    constexpr int things[] = {10300004, 10300005, 10300006, 10300003, 10300102, 10300007, 10300015, 10300020, 10300101};
    constexpr int prices[] = {16, 40, 80, 64, 48, 30, 16, 96, 48};
    for (int i = 0; i < 9; ++i) {
      const auto number = std::to_string(i + 1);
      write("name" + number + "TTF",
            showIcon(ui.get<Node>("icon" + number + "Nod"), getLayerByItemID(things[i], {.count = 1 + i % 3 * 4})));
      write("price" + number + "TTF", std::to_string(prices[i]));
    }
  }
};

// A popup that opens with a painting.
class Waiting : public Page<kWaiting> {
 public:
  explicit Waiting(Layout& layout) : Page(layout) {
    // States, things and texts pair by index. One row is done, one can be taken, and the two that
    // wait share the same text.
    constexpr RowState states[] = {RowState::done, RowState::take, RowState::later, RowState::later};
    constexpr int things[] = {10300004, 10300003, 10300006, 10160024};
    const char* texts[] = {"恭喜您在线时长已超过5分钟!", "恭喜您在线时长已超过10分钟!", "点击领取上一层奖励,开启计时!",
                           "点击领取上一层奖励,开启计时!"};
    for (int i = 0; i < 4; ++i) {
      // Kept in a variable because the row needs it twice, as the picture and for its name as the
      // title.
      auto picture = getLayerByItemID(things[i], {.count = 5});
      row(i + 1, states[i], picture, picture.name, texts[i]);
      // Only the third row reads 30:00.
      write(fmt::format("time{}TTF", i + 1), i == 2 ? "30:00" : "60:00");
    }
  }
};

// Each registration ties a page to its key before the tests run, as these are objects at namespace
// scope.
const RegisterScreen<Parts> parts;
const RegisterScreen<Rows> rows;
const RegisterScreen<Tasks> tasks;
const RegisterScreen<Shop> shop;
const RegisterScreen<Waiting> waiting;

}  // namespace
