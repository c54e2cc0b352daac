// A player who is a program. He goes by what is on the screen, has a luck of his own, and all that he does are lines of
// a script: those that led to a fault can be played again.
#pragma once
#include <random>

#include "pch.h"

class Node;
class Pilot;

class Bot {
 public:
  Bot(Pilot& pilot, std::string account, unsigned seed);

  int roll(int sides) { return int(chance_() % unsigned(sides)); }  // from 0
  template <class Choices> const auto& any(const Choices& all) { return all[size_t(roll(int(std::size(all))))]; }

  // Begins anew as somebody whom the game doesn't know yet, until he has a name.
  std::string signUp();

  // The button that costs least, a little by chance; nullptr: nothing can be tapped now.
  Node* choose(const std::function<int(const Node&)>& cost);
  std::string act(std::string_view lines);  // stops at the first line that fails, and says why
  void tap(const Node& node);
  void tapAnywhere();
  // He taps, and something comes between. nullptr: he taps anywhere.
  void tapDisturbed(const Node* tapped);

  std::string wait();  // until there is something for a finger; "" or what has no end
  // Leaves what lies on top, by the button that most likely ends it and was tried least.
  using Tries = std::map<std::string, int>;
  void leave(Tries& tries);

  std::string fail(const std::string& why) const;  // with his last steps, and a script of all

 private:
  void remember(std::string line);
  void tap(const Node* node, std::string_view mishap);

  Pilot& pilot_;
  std::string account_;
  std::mt19937 chance_;
  std::vector<std::string> lines_;
};

std::string goHome(Bot& bot);  // from anywhere; "" or what keeps him
// Starts the game anew, and finds the same purse, bags and red dots as before.
std::string lookAnew(Bot& bot);

// Goes wherever the tutorial points, until it lets go. Every other one is disturbed on the way.
std::string follow(Pilot& pilot, unsigned seed);
// Lives anywhere in the game for a while, is disturbed, and gets home.
std::string live(Pilot& pilot, unsigned seed);
