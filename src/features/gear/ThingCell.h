// A thing in a list of two side by side: its picture, its name, a line about it, and what can be done with it. Lists
// derive from it; what a cell doesn't ask for is hidden.
//   struct PieceCell : ThingCell {
//     using ThingCell::ThingCell;
//     void show(const Piece& piece) { showGear(*piece), onIcon([piece] { ... }), act("装备", [piece] { ... }); }
//   };
#pragma once
#include "icons.h"
#include "model_fwd.h"
#include "rows.h"

struct ThingCell : Piece {
  static constexpr auto layout = "ThingCell";
  static constexpr int perRow = 2;
  using Piece::Piece;

  // The first call of every filling. `text` stands below the name, in two lines if there is no button.
  void showThing(const Icon& icon, int quality, const std::string& text = "");
  void showGear(const EquipItem& piece);  // with its main attribute and its marks
  void badge(int type, int largest);

  void onIcon(std::function<void()> fn) { onTap(iconNod, std::move(fn)); }
  void act(const std::string& caption, std::function<void()> fn);
  // For a sale: shows the price, and whether the thing is marked. A tap anywhere calls `toggle`.
  void offer(int64_t price, bool chosen, std::function<void()> toggle, std::string_view coin = "jinbi.png");

  Sprite& cardSpr = outlet("cardSpr");
  Node& iconNod = outlet("iconNod");
  Label& nameTTF = outlet("nameTTF");
  Label& textTTF = outlet("textTTF");
  Label& valueTTF = outlet("valueTTF");
  Sprite& typeSpr = outlet("typeSpr");
  Sprite& boundSpr = outlet("boundSpr");
  Sprite& grownSpr = outlet("grownSpr");
  Node& priceNod = outlet("priceNod");
  Label& priceTTF = outlet("priceTTF");
  Sprite& coinSpr = outlet("coinSpr");
  Sprite& chosenSpr = outlet("chosenSpr");
  Button& actMBn = outlet("actMBn");
};
