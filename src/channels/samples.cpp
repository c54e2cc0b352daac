#include "samples.h"

#include "test_channel.h"

namespace {

const Sample login{ChannelLoginPanel::key, [] { gameUI().add<ChannelLoginPanel>().ask("anna", [](auto&) {}); }};
const Sample payment(ChannelPayPanel::key, [] {
  gameUI().add<ChannelPayPanel>().ask("30元", "9000钻石包\n购买钻石:9000\n追风的信天翁\n1000001\nanna\n1000001-5f3a9c",
                                      [](bool) {});
});

}  // namespace
