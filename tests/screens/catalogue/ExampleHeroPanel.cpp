/*
 * Shows one hero record in a popup and lets the player make that hero his portrait. The opener
 * must call show after opening, since the constructor only wires the buttons. The choice runs from
 * the button through a confirmation to a request with the card id that show has stored, and only
 * the server's answer closes the popup.
 */
#include "ExampleHeroPanel.h"

#include "account.pb.h"
#include "config.h"
#include "quality.h"
#include "zhenrong.pb.h"

namespace {

// A popup as most are: opened with a record, it shows it, asks the player, then the server, and closes on the answer.
class Panel final : public BasePanel, public ExampleHeroPanel {
 public:
  using ExampleHeroPanel::key;
  explicit Panel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    // The name is read from the label at the tap and not here, where show has not yet filled it.
    button("chooseMBn", [this] { confirm("让" + nameTTF.text() + "当你的头像吗？", [this] { choose(); }); });
  }

  void show(const OneCardItem& hero) override {
    id = hero.cardid();
    const Row row = config().cardinfo()[id];
    const auto picture = row.text("resourceID");
    sheet("card/card/" + picture + ".plist");
    cardSpr.setFrame("card_" + picture + ".png");
    nameTTF.setText(row.text("cardName"));
    showQuality(nameTTF, hero.colorid());
    levelTTF.setText(fmt::format("Lv.{}", hero.cardlevel()));
    showRaceIcon(raceSpr, row.num("raceID"));
    showStar(ui, "xing", row.num("star"));
    descTTF.setText(row.text("cardDesc"));
  }

 private:
  void choose() {
    ChooseHeadImageRequestMessage request;
    request.set_cardid(id);
    ask(request, [this] {
      createAutoCloseAlert("换好了");
      close();
    });
  }

  Sprite& cardSpr = outlet("cardSpr");
  Sprite& raceSpr = outlet("raceSpr");
  Label& nameTTF = outlet("nameTTF");
  Label& levelTTF = outlet("levelTTF");
  Label& descTTF = outlet("descTTF");
  // Set by show and read by choose; it stays 0 until a hero is shown.
  int id = 0;
};

const RegisterScreen<Panel> registered;

}  // namespace
