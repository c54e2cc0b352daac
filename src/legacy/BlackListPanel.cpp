/*
 * Asks the server for the black list when the window opens and fills the rows from the answer,
 * with the listener set before the request goes out.
 */
#include "friends/people.h"
#include "keys.h"

namespace legacy {
namespace {

// The black list in a small window.
class BlackListPanel final : public BasePanel {
 public:
  static constexpr auto key = kCCB_BlackListPanel;
  static constexpr auto layout = "legacy/BlackListPanel";
  explicit BlackListPanel(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    on<TalkBlackQueryResultMessage>([this](auto& all) { list_.show(all.blackitem()); });
    client().send(TalkBlackQueryRequestMessage());
  }

 private:
  // A later answer leaves the list scrolled where it was.
  Rows<BlackListCell> list_ = rows<BlackListCell>("listNod", {.gap = 4, .reload = Reload::keepPlace});
};

const RegisterScreen<BlackListPanel> registered;

}  // namespace
}  // namespace legacy
