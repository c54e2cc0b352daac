#include "find_shown.h"

#include "list.h"

Node* topmost(Node& node, const std::function<bool(Node&)>& matches) {
  if (!node.visible()) return nullptr;
  auto& children = node.children();
  for (auto child = children.rbegin(); child != children.rend(); ++child)
    if (auto* found = topmost(**child, matches)) return found;
  return matches(node) ? &node : nullptr;
}

Node* findShown(Node& from, const std::string& path) {
  Node* at = &from;
  size_t begin = 0;
  while (begin < path.size() && at) {
    const auto end = std::min(path.find('.', begin), path.size());
    auto name = path.substr(begin, end - begin);
    int index = -1;
    if (auto bracket = name.find('['); bracket != std::string::npos) {
      index = std::atoi(name.c_str() + bracket + 1);
      name.resize(bracket);
    }
    at = topmost(*at, [&](Node& n) { return n.name == name; });
    if (auto* list = dynamic_cast<ListView*>(at); list && index >= 0) at = list->row(index);
    begin = end + 1;
  }
  return at;
}
