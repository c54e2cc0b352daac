// Who holds which post in a guild, and what that lets him do.
#pragma once
#include "gonghui_fwd.h"
#include "pch.h"

enum class Post { member, staff, acting, actingStaff, commander };
Post postOf(const GHQueryResultMessage& guild, const std::string& player);
inline bool manages(Post post) { return post == Post::staff || post == Post::actingStaff || post == Post::commander; }

// What can be done with a member; the numbers are the server's.
enum class MemberOrder { handOver, appointStaff, dismissStaff, expel, appointActing, dismissActing };
bool mayOrder(Post viewer, Post member, MemberOrder order);
