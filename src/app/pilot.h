// Plays the game from a script, as a player would. One line a step:
//   tap MainPanel.cardsMBn     tap "确定"     tap LineupPanel.list[2].item3Nod     drag A B     hold A 1.5
//   type ACCOUNT text          pass 60        wait KapaiBeibaoItem                 gone MailPanel
//   expect lvTTF 32            server level 60            server fault close       shot heroes.png
//   background 60              restart                  fight 10700003 (a stage, without its screens)
//   back (the device's key)    sdk LogOffCallBack (so the channel's own software reports, with an argument after it)
//   ended (the step before has left the game)        escort (its page, without the way there)
//   owns 10300001 5            (so many heroes, pieces or coins of this id, as far as the game knows)
//   clock +3600    day +1 (time passes, here and at the server)    midmonth (until the next 15th: no season ends soon)
//   down 320,40     up     up 320,400 (the finger, wherever it is and whatever lies there: nobody waits or helps)
//   wander 7 400 (400 taps on whatever can be tapped; 7 begins another way than 8)
//   follow 7 (a newcomer goes wherever the tutorial points, until it is over; one with an odd number is disturbed)
//   live 7 (a captain lives anywhere in the game for a while, is disturbed, and must get home by what is on the screen)
//   repeat 3 ... end (what stands between; "repeat n" inside it: as often as the block around it has begun)
// "background" leaves the app for so many seconds, "restart" begins the program anew. The device's clock goes with the
// game's, and stands still while the server answers: a busy machine changes nothing. Talks, announcements, chance
// encounters and other news that come up by themselves are passed, unless a step names them or a question that must be
// answered first lies above them. A step that can't be done ends the script and names its line and a picture of what
// was seen then.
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
  // `server`: does what follows the word "server"; an empty answer is success.
  Pilot(std::string script, std::string name, std::function<std::string(const std::string&)> server);
  ~Pilot();
  // Runs the whole script, one frame after another. "" or what went wrong.
  std::string run();
  std::string step(const std::string& line);  // one of its lines

 private:
  struct Steps;
  static constexpr double kFrame = 1.0 / 30;
  static std::string word(std::string& line);     // takes the first word or quoted text off the line
  static Point placeOf(const std::string& text);  // "320,40", in design units
  void beginInTheMorning();
  std::string tellServer(const std::string& line);
  void frames(double seconds);
  void hearServices();
  std::string until(const std::string& target, const std::function<bool()>& condition, const std::string& otherwise);
  std::string point(const std::string& target, Point& at);

  struct Watch : Clock {
    int64_t start = Clock::now();
    double played = 0;
    int64_t now() const override { return start + int64_t(played); }
  };
  std::shared_ptr<Watch> watch_ = std::make_shared<Watch>();
  std::string script_, name_;
  Point finger_;
  std::function<std::string(const std::string&)> server_;
  enum { reliable, faulty, mended } services_ = reliable;  // mended: what was asked before may stay without an answer
};
