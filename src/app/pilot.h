// Plays the game from a script, as a player would. One line a step:
//   tap MainPanel.cardsMBn     tap "确定"     tap LineupPanel.list[2].item3Nod     drag A B     hold A 1.5
//   type ACCOUNT text          pass 60        wait KapaiBeibaoItem                 gone MailPanel
//   expect lvTTF 32            server level 60                                     shot heroes.png
// A step that can't be done ends the script and names its line.
#pragma once
#include "geometry.h"

class Node;

class Pilot {
 public:
  // `server`: does what follows the word "server"; an empty answer is success.
  Pilot(std::string script, std::string name, std::function<std::string(const std::string&)> server);
  // Runs the whole script, one frame after another. "" or what went wrong.
  std::string run();
  std::function<void()> afterFrame;   // draws, when there is a window

 private:
  std::string step(const std::string& line);
  void frames(double seconds);
  std::string until(const std::function<bool()>& condition, const std::string& otherwise);
  std::string point(const std::string& target, Point& at);
  std::string script_, name_;
  std::function<std::string(const std::string&)> server_;
};

// "MainPanel.cardsMBn", "listNod[2].item3Nod" or "\"确定\"" among what is shown now; the topmost if there are several.
Node* findShown(const std::string& target);
