// What the commander does with one member.
#pragma once
#include "game_ui.h"
#include "keys.h"
#include "posts.h"

struct ManagedMember {
  std::string uid, name;
  int level = 0, head = 0;
  Post viewer = Post::commander, post = Post::member;
};

struct GhManageDialog {
  static constexpr auto key = kCCB_GhManageDialog;
  virtual void show(const ManagedMember& member) = 0;

 protected:
  ~GhManageDialog() = default;
};
