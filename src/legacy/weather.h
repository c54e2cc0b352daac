// Weather over a map of the moving layer: particles that follow the view, and ripples where rain falls.
#pragma once
#include "particles.h"

namespace legacy {

struct WeatherMap {
  Node& layerChara;
  float areaTop = 400;  // of what can be walked on
  std::function<std::shared_ptr<Node>(const std::string& file)> particles = [](auto& file) {
    return std::make_shared<Particles>(file);
  };
};

class WEBase : protected Owner {
 public:
  // nullptr: no such weather
  static std::unique_ptr<WEBase> createByName(std::string_view name, const WeatherMap& map);
  ~WEBase() override;
  virtual void onSetCameraPositionX(float x) = 0;

 protected:
  explicit WEBase(const WeatherMap& map) : map_(map) {}
  void fall(const std::string& file, Point from);
  const WeatherMap map_;
  std::shared_ptr<Node> particle_;
};

}  // namespace legacy
