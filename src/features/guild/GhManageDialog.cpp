#include "GhManageDialog.h"

#include "GuildClr.h"
#include "gonghui.pb.h"
#include "icons.h"

namespace {

using enum MemberOrder;

struct Choice {
  MemberOrder order;
  const char *button, *question;  // {}: the member's name
} kChoices[] = {
    {handOver, "handMBn", "是否要移交指挥到{}?"},
    {expel, "kickMBn", "是否要将{}踢出军团?"},
    {appointStaff, "staffMBn", "是否要{}为参谋?"},
    {dismissStaff, "unstaffMBn", "是否要取消参谋{}?"},
    {appointActing, "actingMBn", "设置代理指挥官，在国战中可以发起点火，增兵，撤军操作，是否继续？"},
    {dismissActing, "unactingMBn", "取消代理指挥官，则失去国战发起点火，增兵，撤军的权利，是否继续？"},
};

class GhManageDialogScreen final : public BasePanel, public GhManageDialog {
 public:
  using GhManageDialog::key;
  explicit GhManageDialogScreen(Layout& layout) : BasePanel(layout) {
    button("closeMBn", [this] { close(); });
    for (auto& choice : kChoices)
      button(choice.button, [this, &choice] {
        confirm(fmt::format(fmt::runtime(choice.question), member_.name),
                [this, order = choice.order] { give(order); });
      });
  }

  void show(const ManagedMember& member) override {
    member_ = member;
    ui.get<Label>("nameTTF").setText(member.name);
    ui.get<Label>("lvTTF").setText(fmt::format("Lv.{}", member.level));
    showHead(outlet("headNod"), member.head, 100);
    for (auto& choice : kChoices)
      ui.get<Node>(choice.button).setVisible(mayOrder(member.viewer, member.post, choice.order));
  }

 private:
  void give(MemberOrder order) {
    GHManagerMemRequestMessage manage;
    manage.set_memuid(member_.uid);
    manage.set_state(int(order));
    client().send(toGuild(manage));
    close();
  }
  ManagedMember member_;
};

const RegisterScreen<GhManageDialogScreen> registered;

}  // namespace
