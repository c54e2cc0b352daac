// Masks over the whole screen while the player waits. Each may be shown and removed again and again; none can stay for
// ever. The one for requests is shown by the client itself, for every answer that is due.
#pragma once

// Blocks from the start, but is seen only when a wait lasts longer than half a second. Also for web requests.
namespace SmallLoading {
void show();
void remove();
}  // namespace SmallLoading

// For a wait that a screen knows about.
namespace SmallLoading2 {
inline constexpr double kLongest = 15;  // seconds; whoever waits under it for a service gives up then, too
void show();
void removeWhenAnswered();  // ends with the answers to what was sent until now, unless it is shown anew before
void remove();
}  // namespace SmallLoading2

// For long waits: 60 s at the latest, or until the connection is lost.
namespace SmallLoading3 {
void show();
void remove();
}  // namespace SmallLoading3
