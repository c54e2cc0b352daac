#include "build.h"

#include <charconv>

#include "channel.h"
#include "log.h"

namespace {

using Field = std::variant<std::string Build::*, int Build::*, bool Build::*>;

// Some settings have names for what they hold; either will do.
struct Choice {
  std::string_view name, value = name;
};
using Choices = std::vector<Choice>;

struct Setting {
  std::string_view key;
  Field field;
  std::string_view meaning;
  Choices (*choices)() = nullptr;
};

Choices platforms() { return {{"windows"}, {"mac"}, {"android"}, {"ios"}, {"unknown"}}; }
Choices channels() {
  Choices all;
  for (auto& row : channelRows()) all.push_back({row.key});
  return all;
}
Choices subChannels() {
  Choices all;
  for (auto& row : subChannelRows()) all.push_back({row.name, row.id});
  return all;
}

constexpr Setting kSettings[] = {
    {"CONS_CHANNEL_NAME", &Build::CONS_CHANNEL_NAME, "channel key", channels},
    {"CONS_CHANNEL", &Build::CONS_CHANNEL, "channel number"},
    {"IOS_DEFAULT_CHANNEL", &Build::IOS_DEFAULT_CHANNEL, "channel number on the pay page of channel varnok"},
    {"CONS_GAME_ID", &Build::CONS_GAME_ID, "game id sent to the account service"},
    {"CONS_STATISTICS_APP_ID", &Build::CONS_STATISTICS_APP_ID, "analytics id"},
    {"attributionId", &Build::attributionId, "install attribution"},
    {"attributionAppstore", &Build::attributionAppstore, "the same in the App Store"},
    {"attributionVestrin", &Build::attributionVestrin, "the same for edition 2 there and on ios_ves_yinhe"},
    {"quickChannelID", &Build::quickChannelID, "sub-channel of the aggregator channels, by name or number",
     subChannels},
    {"platform", &Build::platform, "windows, mac, unknown; android and ios want PNG_ENCRYPT_FLAG=1, too", platforms},
    {"GAME_NUM", &Build::GAME_NUM, "edition number"},
    {"GAME_QUDAO", &Build::GAME_QUDAO, "distribution variant"},
    {"GAME_IPVISON", &Build::GAME_IPVISON, "2: connect by host name"},
    {"GAME_GLOBAL", &Build::GAME_GLOBAL, "told to the log only"},
    {"VERSION_FLAG", &Build::VERSION_FLAG, "told to the log only"},
    {"DEBUG_LOG", &Build::DEBUG_LOG, "1: developers' log"},
    {"DEBUG_NOT_UPDATE", &Build::DEBUG_NOT_UPDATE, "1: never update"},
    {"DEBUG_IS_LAN", &Build::DEBUG_IS_LAN, "1: test build"},
    {"DEBUG_IS_AS", &Build::DEBUG_IS_AS, "1: App Store variant"},
    {"DEBUG_IS_IN_AS_REVIEW", &Build::DEBUG_IS_IN_AS_REVIEW, "1: the App Store looks at it"},
    {"DEBUG_FPS", &Build::DEBUG_FPS, "1: shows the frame rate"},
    {"DEBUG_LUA_MEM", &Build::DEBUG_LUA_MEM, "1: test builds show the memory used"},
    {"DEBUG_BLOCK_MSG", &Build::DEBUG_BLOCK_MSG, "1: shows the requests waited for"},
    {"DEBUG_LOCAL_LOG", &Build::DEBUG_LOCAL_LOG, "1: writes the log into a file, too"},
    {"DEBUG_ASSET", &Build::DEBUG_ASSET, "1: logs the pictures in memory at each new screen"},
    {"PNG_ENCRYPT_FLAG", &Build::PNG_ENCRYPT_FLAG, "1: phones update; without it they ask for a newer app"},
    {"accountHost", &Build::accountHost, "account service"},
    {"paymentHost", &Build::paymentHost, "payment service"},
    {"staticHost", &Build::staticHost, "server lists"},
    {"storageHost", &Build::storageHost, "notices and switches"},
    {"updateHost", &Build::updateHost, "updates"},
    {"statisticsHost", &Build::statisticsHost, "counts where App Store players come from"},
    {"channelHost", &Build::channelHost, "logins of channels"},
    {"fixedChannelHost", &Build::fixedChannelHost, "logins of the channels with a fixed address"},
    {"secret360", &Build::secret360, "key of channel android_360"},
    {"secret360kelt", &Build::secret360kelt, "key of channel android_360kelt"},
    {"secretKuaiyong", &Build::secretKuaiyong, "key of channel ios_ves_kuaiyong"},
    {"serviceContact", &Build::serviceContact, "customer service, where players write to it"},
    {"groupContact", &Build::groupContact, "the players' group"},
    {"scrambler", &Build::scrambler, "byte of the account service, 0 to 255"},
};

bool isHost(const Setting& setting) { return setting.key.ends_with("Host"); }

template <class... F> struct Cases : F... { using F::operator()...; };
template <class... F> Cases(F...) -> Cases<F...>;

std::string valueOf(const Build& build, const Setting& setting) {
  if (setting.key.starts_with("secret")) return "not shown";
  return std::visit(Cases{
                        [&](bool Build::*flag) { return std::string(build.*flag ? "1" : "0"); },
                        [&](auto field) { return fmt::format("{}", build.*field); },
                    },
                    setting.field);
}

// Sets a field. Returns false if it needs a number and the text is none.
bool assign(Build& build, const Setting& setting, std::string_view value) {
  return std::visit(Cases{
                        [&](std::string Build::*text) {
                          build.*text = isHost(setting) ? withScheme(value) : std::string(value);
                          return true;
                        },
                        [&](int Build::*number) {
                          int read = 0;
                          const auto [end, error] = std::from_chars(value.begin(), value.end(), read);
                          if (error != std::errc() || end != value.end()) return false;
                          build.*number = read;
                          return true;
                        },
                        [&](bool Build::*flag) {
                          build.*flag = value == "1";
                          return true;
                        },
                    },
                    setting.field);
}

}  // namespace

bool Build::set(std::string_view key, std::string_view value) {
  const auto setting = std::find_if(std::begin(kSettings), std::end(kSettings), [&](auto& s) { return s.key == key; });
  if (setting == std::end(kSettings)) {
    warn("no setting {}; there are:\n{}", key, help());
    return false;
  }
  if (setting->choices) {
    const auto choices = setting->choices();
    const auto meant = std::ranges::find_if(choices, [&](auto& c) { return c.name == value || c.value == value; });
    if (meant == choices.end()) {
      std::string names;
      for (auto& choice : choices) names += fmt::format(" {}", choice.name);
      warn("{} can't be \"{}\"; choose one of:{}", key, value, names);
      return false;
    }
    value = meant->value;
  }
  if (!assign(*this, *setting, value)) {
    warn("{} takes a whole number, not \"{}\"", key, value);
    return false;
  }
  if (isHost(*setting)) ownHosts.insert(setting->key);
  logging::setSwitch(DEBUG_LOG);
  return true;
}

void Build::setServer(std::string_view url) {
  for (auto& setting : kSettings)
    if (isHost(setting) && !ownHosts.contains(setting.key)) assign(*this, setting, url);
}

std::string Build::told() const {
  std::string text;
  for (auto& setting : kSettings) text += fmt::format("{}: {}\n", setting.key, valueOf(*this, setting));
  return text;
}

std::string Build::help() {
  const Build defaults;
  std::string text;
  for (auto& setting : kSettings)
    text += fmt::format("  {:<24} {} ({})\n", setting.key, setting.meaning, valueOf(defaults, setting));
  return text;
}

Build& build() {
  static Build build;
  return build;
}

std::string withScheme(std::string_view host) {
  while (host.ends_with('/')) host.remove_suffix(1);
  if (host.empty() || host.find("://") != host.npos) return std::string(host);
  const bool here = host.starts_with("localhost") || host.starts_with("127.") || host.starts_with("[::1]");
  return fmt::format("{}://{}", here ? "http" : "https", host);
}
