#include "posts.h"

#include "gonghui.pb.h"

namespace {

using enum MemberOrder;

// An acting commander can only lose that post; what else he is can be changed afterwards.
const struct {
  Post member;
  std::set<MemberOrder> byCommander, byOthers;
} kOrders[] = {
    {Post::member, {handOver, expel, appointStaff, appointActing}, {expel, appointActing}},
    {Post::staff, {handOver, expel, dismissStaff, appointActing}, {expel, appointActing}},
    {Post::acting, {dismissActing}, {expel, dismissActing}},
    {Post::actingStaff, {dismissActing}, {expel, dismissActing}},
    {Post::commander, {}, {}},
};

}  // namespace

Post postOf(const GHQueryResultMessage& guild, const std::string& player) {
  if (guild.creatoruid() == player) return Post::commander;
  const bool staff = guild.managerauid() == player || guild.managerbuid() == player;
  if (guild.actingcommander() == player) return staff ? Post::actingStaff : Post::acting;
  return staff ? Post::staff : Post::member;
}

bool mayOrder(Post viewer, Post member, MemberOrder order) {
  const auto* row = std::ranges::find(kOrders, member, [](auto& one) { return one.member; });
  return (viewer == Post::commander ? row->byCommander : row->byOthers).contains(order);
}
