// Plays the game from a script, as a player would. Each line is a step: a word that `./play --help` lists, and what
// belongs to it. The device's clock goes with the game's, and stands still while the server answers: a busy machine
// changes nothing. Talks, announcements, chance encounters and other news that come up by themselves are passed, unless
// a step names them or a question that must be answered first lies above them. A step that can't be done ends the
// script and names its line and a picture of what was seen then.
#pragma once
#include "clock.h"
#include "geometry.h"

class Node;
class Platform;

// A device for scripts, set before the game begins: it fetches what the player opens in the browser, and nobody looks
// at it.
std::shared_ptr<Platform> pilotsDevice();

class Pilot {
 public:
  // `server`: does what follows the word "server"; an empty answer is success. Another server has none.
  Pilot(std::string script, std::string name, std::function<std::string(const std::string&)> server);
  ~Pilot();
  // Runs the whole script, one frame after another. "" or what went wrong.
  std::string run();
  std::string step(const std::string& line);  // one of its lines
  static std::string help();                  // all words, a line each

 private:
  struct Word {
    std::string_view word, example, meaning;
    std::string (*act)(Pilot& pilot, std::string rest);  // gets what follows the word; gives "" or what went wrong
  };
  static const Word kWords[];
  static constexpr double kFrame = 1.0 / 30;
  static std::string word(std::string& line);     // takes the first word or quoted text off the line
  static Point placeOf(const std::string& text);  // "320,40", in design units
  std::string tellServer(const std::string& line);
  void frames(double seconds);
  void hearServices();
  std::string until(const std::string& target, const std::function<bool()>& condition, const std::string& otherwise);
  std::string point(const std::string& target, Point& at);
  std::string touch(const std::string& target, double seconds);
  void slide(Point from, Point to);  // the finger that is down
  std::string wander(unsigned seed, int taps);
  std::string pay();
  std::string letPass(int64_t seconds, const std::string& command);  // here, and by this command at the server
  std::string letPassUntil(int64_t moment);

  struct Watch : Clock {
    int64_t start = Clock::now();
    double played = 0;
    int64_t now() const override { return start + int64_t(played); }
  };
  std::shared_ptr<Watch> watch_ = std::make_shared<Watch>();
  std::string script_, name_;
  std::function<std::string()> place_;  // the line that is done now, for messages
  Point finger_;
  std::function<std::string(const std::string&)> server_;
  enum { reliable, faulty, mended } services_ = reliable;  // mended: what was asked before may stay without an answer
  bool spoils_ = false;                                    // the server, so that an answer may stay away
  double lateness_ = 0;                                    // of one that it delays, in seconds
  std::optional<double> lateUntil_;
  double held_ = 0;  // seconds under a mask that has nothing to wait for
  bool heldTooLong_ = false;
};
