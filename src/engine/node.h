// The scene tree. Everything on the screen is a node.
#pragma once
#include "geometry.h"
#include "scheduler.h"
#include "touch.h"

class Painter;
class Action;
class Actions;
struct Frame;

namespace anchor {
inline constexpr Point centre{0.5f, 0.5f}, bottomLeft{0, 0}, bottomRight{1, 0}, topLeft{0, 1}, topRight{1, 1},
    left{0, 0.5f}, right{1, 0.5f}, top{0.5f, 1}, bottom{0.5f, 0};
}

class Node : public std::enable_shared_from_this<Node> {
 public:
  Node();
  explicit Node(Size size) : Node() { size_ = size; }
  virtual ~Node();
  Node(const Node&) = delete;
  Node& operator=(const Node&) = delete;

  // Place. The position counts from the lower left corner of the parent's content box, whatever the parent's anchor.
  Point position() const { return position_; }
  void setPosition(Point p) {
    position_ = p;
    changed();
  }
  void setPosition(float x, float y) { setPosition(Point{x, y}); }
  float x() const { return position_.x; }
  float y() const { return position_.y; }
  void setX(float x) { setPosition({x, position_.y}); }
  void setY(float y) { setPosition({position_.x, y}); }
  void moveBy(float dx, float dy) { setPosition({position_.x + dx, position_.y + dy}); }
  float scale() const { return scaleX_; }
  float scaleX() const { return scaleX_; }
  float scaleY() const { return scaleY_; }
  void setScale(float s) { setScale(s, s); }
  void setScale(float sx, float sy) {
    scaleX_ = sx;
    scaleY_ = sy;
    changed();
  }
  float rotation() const { return rotation_; }  // degrees, clockwise
  void setRotation(float degrees) {
    rotation_ = degrees;
    changed();
  }
  Point anchor() const { return anchor_; }
  void setAnchor(Point a) {
    anchor_ = a;
    changed();
  }
  Size size() const { return size_; }  // content size, right at once after every change
  float width() const { return size_.width; }
  float height() const { return size_.height; }
  virtual void setSize(Size size) {
    size_ = size;
    changed();
  }

  // Look. Opacity and colour are not passed to children unless the node asks for it.
  bool visible() const { return visible_; }
  void setVisible(bool on) { visible_ = on; }
  bool shown() const;                       // visible, and every parent too, and in the running scene
  int opacity() const { return opacity_; }  // 0 to 255
  void setOpacity(int o) { opacity_ = uint8_t(std::clamp(o, 0, 255)); }
  Color color() const { return color_; }
  virtual void setColor(Color c) { color_ = c; }
  void setCascade(bool on) { cascade_ = on; }
  int z() const { return z_; }  // children below 0 lie behind the parent's own picture
  void setZ(int z);
  void raise();                                                                 // before its siblings of the same z
  std::pair<int, uint32_t> placeAmongSiblings() const { return {z_, order_}; }  // z, then order of adding

  // Tree.
  std::string name;   // the outlet's name, for logs and the pilot
  std::string about;  // whom or what it shows, if that changes: a quick second tap isn't meant for another
  int tag = 0;
  Node* parent() const { return parent_; }
  const std::vector<std::shared_ptr<Node>>& children() const { return children_; }  // in drawing order
  void addChild(std::shared_ptr<Node> child);                                       // leaves its old parent first
  void addChild(std::shared_ptr<Node> child, int z, int tag = 0);
  template <class T = Node, class... A> T& add(A&&... args) {  // makes a child and gives it back
    auto child = std::make_shared<T>(std::forward<A>(args)...);
    addChild(child);
    return *child;
  }
  // Stops the actions of the whole subtree. A removed node that is still held stays valid and may be added again;
  // one that nobody holds is destroyed at the end of the frame.
  void removeFromParent();
  void removeAllChildren();
  Node* childByTag(int tag) const;
  void removeChildByTag(int tag);
  Node* find(std::string_view name);        // this node or the first below it with the name
  bool inside(const Node& ancestor) const;  // the ancestor itself, or anywhere below it
  std::shared_ptr<Node> shared() { return shared_from_this(); }

  Point toScreen(Point local) const;  // own content box to screen units
  Point toLocal(Point screen) const;
  Rect screenBox() const;               // the upright box around the content box, in screen units
  const Transform& transform() const {  // own content box to the parent's
    if (stale_) place();
    return transform_;
  }
  Transform toScreenTransform() const;

  // Actions belong to the node. A stopped action never calls back.
  int run(Action action);  // a handle for stopAction
  void stopAction(int handle);
  void stopAllActions();  // of this node alone
  size_t runningActions() const;
  const Actions* actions() const { return actions_.get(); }

  // Touch. A node has at most one handler; see touch.h for the rules.
  void onTouch(TouchHandler handler);  // replaces the old one and switches touch on
  void setTouchEnabled(bool on);
  bool touchEnabled() const;
  void setSwallow(bool on);
  bool swallows() const;
  TouchHandler* touchHandler() const { return touch_.get(); }

  // Timers and connections that die with this node.
  Owner& owner();

  // For node classes.
  virtual void draw(Painter&) {}                // its own picture, in its content box
  virtual bool clips() const { return false; }  // children are cut at the content box, for drawing and touch
  virtual void visit(Painter&);                 // negative children, own picture, the other children
  bool running() const { return running_; }     // part of the running scene
  virtual void entered() {}                     // it became so
  virtual void left() {}
  virtual bool controlEnabled() const { return true; }  // disabled controls take no touches
  virtual bool holdsLayers() const { return false; }    // to a finger, a new child is never an old one built anew
  static size_t alive();

 protected:
  // The position is then the lower left corner's, while scaling and turning stay about the anchor.
  void setPlacedByCorner(bool on) {
    byCorner_ = on;
    changed();
  }

 private:
  friend class Director;
  friend class Painter;
  friend class Touches;
  friend class Actions;
  void setRunning(bool on);
  void insert(std::shared_ptr<Node> child);
  std::shared_ptr<Node> takeOut(const Node& child);
  static void leave(std::shared_ptr<Node> node);  // after its parent let go of it
  void silence(bool unheld);
  void changed() {  // place, size or parent changed: what was computed from them is stale
    stale_ = true;
    reachKnown_ = false;
    for (Node* p = parent_; p && p->reachKnown_; p = p->parent_) p->reachKnown_ = false;
  }
  const Rect& reach() const;  // around all that this node and those below it draw, in its own units
  void place() const;

  Point position_, anchor_ = anchor::centre;
  float scaleX_ = 1, scaleY_ = 1, rotation_ = 0;
  Size size_;
  bool visible_ = true, cascade_ = false, byCorner_ = false, running_ = false;
  uint8_t opacity_ = 255;
  Color color_;
  mutable bool stale_ = true;
  int z_ = 0;
  uint32_t order_ = 0, lastOrder_ = 0;  // when its parent added it, from 1; the last one given to a child
  mutable Transform transform_;
  mutable Rect reach_;
  mutable bool reachKnown_ = false;  // then it is known below, too
  Node* parent_ = nullptr;
  std::vector<std::shared_ptr<Node>> children_;
  std::unique_ptr<Actions> actions_;
  std::shared_ptr<TouchHandler> touch_;  // shared: it may be replaced while it is asked
  std::unique_ptr<Owner> owner_;
};

// A rectangle of one colour, placed by its lower left corner and scaled about its middle.
class ColorLayer : public Node {
 public:
  explicit ColorLayer(Size size = {}, Color color = {0, 0, 0}, int opacity = 255);
  void draw(Painter&) override;
};
