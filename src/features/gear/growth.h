// Making gear stronger: what the buttons of a piece open.
#pragma once
#include "EquipInfoPanel.h"
#include "screen.h"

void strengthen(const std::shared_ptr<EquipItem>& piece);  // by gold, or by eating others: wings, pets, fashion
bool advance(const std::shared_ptr<EquipItem>& piece);  // wings and pets; false: at the top, and the player has read so
// The details of a piece just made or grown. Nothing if the bag doesn't have it yet, or others are open.
EquipInfoPanel* showMade(const std::shared_ptr<EquipItem>& piece);
void chooseGem(const std::shared_ptr<EquipItem>& piece);  // for its socket
void recast(Piece& screen, const EquipItem& crystal);     // into another of its colour, once the player agrees

// A request about one piece: aboutGear<EquipLevelUpRequestMessage>(piece->equipuid()).
template <class Request> Request aboutGear(const std::string& uid) {
  Request request;
  request.set_equipuid(uid);
  return request;
}
