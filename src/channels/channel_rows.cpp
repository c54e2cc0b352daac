/*
 * Holds the table of channels and the functions that read its small notations. channelRow picks
 * the row by the channel's name, and learnChannel renews the channel that this choice rests on.
 * loginUrl turns a row's path and query, with the SDK's answer, into the address for the login
 * service; payValue builds a payment's values from the row's patterns. Both split their patterns
 * with fieldsOf, so a change to that notation reaches logins and payments alike. forVariant
 * settles the braces in paths and bridges, which are not the braces of the payment patterns.
 */
#include "channel_rows.h"

#include "channel.h"
#include "json.h"
#include "sdk.h"
#include "text_checks.h"

namespace {

// The ways to log in.
constexpr Flow kLive{.maskAtStart = true}, kLate{.enterOff = Flow::afterDelay}, kUsual{};
// With no delay the request goes out as soon as the SDK has answered. The mask still covers the
// screen; `never` spares only the enter buttons.
constexpr Flow kIos{.enterOff = Flow::never, .delay = 0};
// Both keep the default atAnswer, so the buttons go off when the SDK answers, and only the wait
// before the request differs from kUsual.
constexpr Flow kTwoSeconds{.delay = 2}, kAtOnce{.delay = 0};

// What their payments want to know about the player or the order.
constexpr std::string_view
    kRole = "{#level gonghui username=name server=serverName}",
    kRich = "{#balance=diamond #vip #level gonghui username=name server=serverName}",
    kLenovo = "{#id=ware #vip #level gonghui username=name server=serverName}",
    kServer = "{#level gonghui username=name #serverID=serverId serverName}",
    k360 = "{level gonghui username=name serverID=serverId serverName balance=diamond vip roldId=uid uid360=pid}",
    kMz = "{sign payTime #level gonghui username=name server=serverName}",
    kVivo = "{#level gonghui accesskey #vip account username=name server=serverName}",
    kProduct = "{productName=title productPrice=amount billNO=billno userName=name userArea=serverName}",
    kTencent = "{productName=title productPrice=amount billNO=billno userName=name serverName}";

// The order is month card, then the six prices from 6 to 648 yuan, then the ware for any other
// amount. Here 98 yuan is "13", and 50 yuan falls to "17", which is the month card's number too.
constexpr Wares kKeltz{"17", {"11", "12", "13", "14", "15", "16"}, "17"};
// An amount that isn't on the list falls to the 6 yuan ware here.
constexpr Wares kYinhe{
    "com.ios.game.vestrin.yinhe_yueka",
    {"com.ios.game.vestrin.yinhe_6", "com.ios.game.vestrin.yinhe_30", "com.ios.game.vestrin.yinhe_98",
     "com.ios.game.vestrin.yinhe_198", "com.ios.game.vestrin.yinhe_328", "com.ios.game.vestrin.yinhe_648"},
    "com.ios.game.vestrin.yinhe_6"};
// Unlike kYinhe, an amount that isn't on the list falls to the month card.
constexpr Wares kAnqu{"com.hb.trbnolf_yueka",
                      {"com.hb.trbnolf_6", "com.hb.trbnolf_30", "com.hb.trbnolf_98", "com.hb.trbnolf_198",
                       "com.hb.trbnolf_328", "com.hb.trbnolf_648"},
                      "com.hb.trbnolf_yueka"};
// The numbers don't run in step with the prices: 6 yuan is "11220" but 30 yuan is "11237", so they
// can't be computed from one another.
constexpr Wares kLenovoWares{"11236", {"11220", "11237", "11238", "11239", "11240", "11241"}, "11220"};

// Names for fixedHost, so that the rows can be read: loginUrl puts fixedChannelHost before the
// path for kFixed and channelHost for kService.
constexpr bool kFixed = true, kService = false;
// Shows most of the query notation at once. An answer {"data":{"access_token":"T"}} gives
// act=get_user&token=T, then app_key with the secret that secretOf picks for the row, then
// channel_name with the row's key.
constexpr auto kQuery360 = "act='get_user token=data.access_token app_key=$secret channel_name=$key";

using enum ChannelRow::Special;

// The first inner braces of a row are its ChannelLogin, by position; the second are its
// ChannelHabits, by name and in the order of their declaration, and may be left out where the
// defaults fit. The search takes the first row whose key matches, so a key must stand here once. A
// bare LogOff list such as {true, true, false} means all, lightAtStart, allAtStart. The prefix
// must be just what the SDK puts before its callback names, since callBack cuts it off by its
// length.
constexpr ChannelRow kRows[] = {
    {{PLATFORM_IOS_APPSTORE, "veskeltz", "VesKeltzFunctions", kIos, kService, "/ves/ioskelt/keltLogin.php",
      "authcode=token qudao=$qudao"},
     {.third = "ware", .fourth = "name", .wares = kKeltz, .report = RoleReport::same, .logOff = {.all = true}}},
    {{PLATFORM_IOS_PP, "pp", "PPFunctions", kIos, kService, "/pp/PPLogin.php", "token=@text channel_name=$key"},
     {.special = pp}},
    {{PLATFORM_IOS_iTools, "iTools", "IToolsFunctions", kIos, kFixed, "/itools/itoolsLogin.php",
      "userId userName sessionId channel_name=$key"}},
    {{PLATFORM_IOS_le8, "le8", "Le8Functions", kIos, kFixed, "/le8/le8Login.php", "uid token channel_name=$key"}},
    {{PLATFORM_IOS_iiapple, "iiapple", "IIAppleFunctions", kIos, kFixed, "/iiapple/iiappleLogin.php",
      "session userid channel_name=$key"}},
    {{PLATFORM_IOS_xy, "xy", "XyFunctions", kIos, kFixed, "/xyapple/xyappleLogin.php",
      "token openuid channel_name=$key"}},
    {{PLATFORM_IOS_haima, "haima", "HaimaFunctions", kIos, kFixed, "/haima/haimaLogin.php",
      "validateToken userId channel_name=$key"}},
    {{PLATFORM_IOS_I4, "i4", "I4Functions", kIos, kFixed, "/i4/i4Login.php",
      "token userId userName channel_name=$key"}},
    {{PLATFORM_IOS_kelt, "veskelty", "VesKeltyFunctions", kIos, kFixed, "/ves/iosyykelt/keltLogin.php",
      "authcode=token"},
     {.fourth = "name"}},
    {{PLATFORM_IOS_ves_yijie, "vesYijieIOS", "VesYijieFunctions", kIos, kService, "/ves/yijie/yijieLogin.php",
      "sdk app uin sess"},
     {.report = RoleReport::same}},
    {{PLATFORM_IOS_ves_quick, "vesQuickIOS", "VesQuickFunctions", kIos, kService, "/ves/quickios/quickLogin.php",
      "token uid username channeltoken"},
     {.report = RoleReport::same, .logOff = {true, true, true}, .special = quick}},
    {{PLATFORM_IOS_ves_kuaiyong, "vesKuaiyongIOS", "VesKuaiyongFunctions", kIos, kService,
      "/ves/kuaiyongios/kuaiyongLogin.php", "token uid username channeltoken=$secret"},
     {.report = RoleReport::same}},
    {{PLATFORM_IOS_ves_yinhe, "vesyinheIOS", "VesYinheFunctions", kIos, kService, "/ves/iosyinhe/yinheLogin.php",
      "nike uid atoken"},
     {.fourth = "ware", .wares = kYinhe, .change = Change::logOff, .logOff = {true, true, true}, .special = yinhe}},
    {{PLATFORM_IOS_ves_jikefu, "vesJikefuIOS", "VesJikefuFunctions", kIos, kService, "/ves/iosjikefu/jikefuLogin.php",
      "userid token"},
     {.change = Change::logOff, .logOff = {true, true, false}}},
    {{PLATFORM_IOS_ves_anqu, "vesAnquIOS", "VesAnquFunctions", kIos, kService, "/ves/anqu/anquLogin.php",
      "username uid sessiond"},
     {.fourth = "nameAndWare", .wares = kAnqu, .report = RoleReport::same, .logOff = {true, true, true}}},

    {{PLATFORM_ANDROID_360, "q360", "com/varnok/pallimore/p360", kUsual, kService, "/360/360Login.php", kQuery360},
     {.fourth = "account", .exit = Exit::sdk, .change = Change::startScreen}},
    {{PLATFORM_ANDROID_360kelt, "q360kelt", "com/varnok/pallimore/kelt/qh360", kUsual, kService,
      "/360kelt/360Login.php", kQuery360},
     {.fourth = "account", .exit = Exit::sdk, .change = Change::startScreen}},
    {{PLATFORM_ANDROID_UC, "uc", "com/varnok/pallimore/uc", kUsual, kFixed, "/uc/UCLogin.php", "token=@text"},
     {.report = RoleReport::same, .exit = Exit::sdk, .change = Change::startScreen}},
    {{PLATFORM_ANDROID_ves_uc, "vesuc", "com/varnok/game/vestrin/uc", kUsual, kService, "/ves/uc/UCLogin.php",
      "token=@text"},
     {.report = RoleReport::same, .exit = Exit::sdk, .change = Change::startScreen}},
    {{PLATFORM_ANDROID_Baidu, "baidu", "com/varnok/pallimore/baidu", kTwoSeconds, kFixed, "/baidu/baiduLogin.php",
      "token=@text"},
     {.exit = Exit::sdk, .change = Change::restartIfPlaying}},
    {{PLATFORM_ANDROID_Xiaomi, "mi", "com/varnok/pallimore/mi", kUsual, kFixed, "/xiaomi/xiaomiLogin.php", "token uid"},
     {.fourth = kRich, .change = Change::startScreen}},
    {{PLATFORM_ANDROID_Mumayi, "mumayi", "com/varnok/pallimore/mumayi", kUsual, kFixed, "/mumayi/mumayiLogin.php",
      "token uid session uname"},
     {.sixth = kProduct, .change = Change::disconnect}},
    {{PLATFORM_ANDROID_Downjoy, "downjoy", "com/varnok/pallimore/downjoy", kUsual, kFixed, "/downjoy/downJoyLogin.php",
      "token username memberId"},
     {.sixth = kProduct, .exit = Exit::sdk, .change = Change::disconnect}},
    {{PLATFORM_ANDROID_Tencent, "tencent", "com/tencent/tmgp/plmkrt", kUsual, kFixed, "/tencent/tencent*Login.php",
      "token user_id open_id pf"},
     {.sixth = kTencent, .exit = Exit::twoPresses, .special = tencent}},
    {{PLATFORM_ANDROID_ves_tencent, "vestencent", "com/tencent/tmgp/yybves", kUsual, kService,
      "/ves/tencent/tencent*Login.php", "token user_id open_id pf"},
     {.sixth = kTencent, .exit = Exit::twoPresses, .change = Change::restartApp, .special = tencent}},
    {{PLATFORM_ANDROID_Gfan, "gfan", "com/varnok/pallimore/gfan", kUsual, kFixed, "/jifeng/jifengLogin.php",
      "token username"},
     {.sixth = kProduct}},
    {{PLATFORM_ANDROID_4399, "m4399", "com/varnok/pallimore/m4399", kUsual, kFixed, "/4399/4399Login.php",
      "name uid state"},
     {.fourth = kRich, .report = RoleReport::same, .exit = Exit::sdk, .change = Change::restartSoon}},
    {{PLATFORM_ANDROID_huawei, "huawei", "com/varnok/pallimore/huawei", kUsual, kFixed, "/huawei/huaweiLogin.php",
      "token"},
     {.fourth = kRich}},
    {{PLATFORM_ANDROID_youku, "youku", "com/varnok/pallimore/youku", kUsual, kFixed, "/youku/youkuLogin.php",
      "session userName"},
     {.fourth = kRich, .exit = Exit::sdk}},
    {{PLATFORM_ANDROID_lenovo, "lenovo", "com/varnok/pallimore/lenovo", kUsual, kFixed, "/lenovo/lenovoLogin.php",
      "token"},
     {.fourth = kLenovo, .wares = kLenovoWares, .exit = Exit::sdk}},
    {{PLATFORM_ANDROID_mz, "mz", "com/varnok/pallimore/mz", kUsual, kFixed, "/meizu/meizuLogin.php",
      "session_id uid name"},
     {.keeps = "uid", .fourth = kMz, .exit = Exit::sdk, .special = mz}},
    {{PLATFORM_ANDROID_oppo, "oppo", "com/varnok/pallimore/nearme/gamecenter", kUsual, kFixed, "/oppo/oppoLogin.php",
      "token_key token_secret"},
     {.fourth = kRole, .report = RoleReport::same, .exit = Exit::sdk}},
    {{PLATFORM_ANDROID_wdj, "wdj", "com/varnok/pallimore/wdj", kUsual, kFixed, "/wandoujia/wandoujiaLogin.php",
      "token id nickname"},
     {.fourth = kRole, .report = RoleReport::same, .exit = Exit::sdk}},
    {{PLATFORM_ANDROID_am, "am", "com/varnok/pallimore/am", kUsual, kFixed, "/jinli/jinliLogin.php",
      "token playid nickname"},
     {.keeps = "playid", .fourth = "submit_time", .report = RoleReport::same, .exit = Exit::sdk, .special = am}},
    {{PLATFORM_ANDROID_sogou, "sogou", "com/varnok/pallimore/sogou", kUsual, kFixed, "/sogou/sogouLogin.php",
      "session_key user_id nickname"},
     {.fourth = kRole, .report = RoleReport::same, .exit = Exit::sdk}},
    {{PLATFORM_ANDROID_anzhi, "anzhi", "com/varnok/pallimore/anzhi", kUsual, kFixed, "/anzhi/anzhiLogin.php",
      "sid nickname"},
     {.fourth = kRole, .report = RoleReport::same, .exit = Exit::sdk}},
    {{PLATFORM_ANDROID_vivo, "vivo", "com/varnok/solbeckdraveth/vivo", kUsual, kFixed, "/vivo/vivoLogin.php",
      "access_token name"},
     {.fourth = kVivo, .report = RoleReport::same, .exit = Exit::sdk, .special = vivo}},
    {{PLATFORM_ANDROID_htc, "htc", "com/varnok/pallimore/htc", kUsual, kFixed, "/htc/htcLogin.php",
      "sign account userid"},
     {.fourth = kRole, .report = RoleReport::same, .exit = Exit::sdk}},
    {{PLATFORM_ANDROID_nduo, "nduo", "com/varnok/pallimore/nduo", kAtOnce, kFixed, "/nduowang/nduowangLogin.php",
      "token userid nickname"},
     {.fourth = kServer, .report = RoleReport::same, .exit = Exit::sdk}},
    {{PLATFORM_ANDROID_kelt, "kelt", "com/varnok/pallimore/kelt", kLate, kFixed, "/kelt/keltLogin.php", "authcode"},
     {.fourth = kServer, .sixth = "empty", .special = handsBack}},

    {{PLATFORM_ANDROID_ves_kelt, "veskelt", "com/android/game/vestrin/yinhe", kLate, kService,
      "/ves/veskelt/keltLogin.php", "authcode"},
     {.fourth = kServer, .sixth = "empty", .change = Change::restartApp, .special = handsBack}},
    {{PLATFORM_ANDROID_ves_yijie, "vesyijie", "com/varnok/vestrin/yj", kUsual, kService, "/ves/yijie/yijieLogin.php",
      "sdk app uin sess"},
     {.report = RoleReport::same, .exit = Exit::sdk, .change = Change::startScreen}},
    {{PLATFORM_ANDROID_ves_quick, "vesquick", "com/varnok/game/vestrin/quick", kLive, kService,
      "/ves/quick/quickLogin.php", "token uid username channeltoken"},
     {.report = RoleReport::quick, .exit = Exit::sdk, .change = Change::restartApp, .special = quick}},
    {{PLATFORM_ANDROID_ves_yinhe, "vesyinhe", "com/android/game/vestrin/yinhe", kLive, kService,
      "/ves/yinhe/keltLogin.php", "nike uid atoken"},
     {.exit = Exit::sdk, .change = Change::restartApp}},
    {{PLATFORM_ANDROID_ves_huosu, "veshuosu", "com/varnok/game/vestrin/yw", kLive, kService,
      "/ves/huosu/huosuLogin.php", "user_id user_token"},
     {.third = "serverId", .fourth = "serverName", .exit = Exit::sdk, .change = Change::restartApp}},
    {{PLATFORM_ANDROID_ves_360RongHe, "ves360RongHe", "com/varnok/game/vestrin/ju360", kLive, kService,
      "/ves/jusdk/jusdkLogin.php", "token"},
     {.fourth = k360, .report = RoleReport::same, .exit = Exit::sdk, .change = Change::logOut}},
    {{PLATFORM_ANDROID_ves_bt, "vescgamex", "com/varnok/game/vestrin/VESqmbr", kLive, kService, "/ves/bt/btLogin.php",
      "token userid"},
     {.report = RoleReport::same, .exit = Exit::sdk, .change = Change::logOut, .special = namedPacks}},
    {{PLATFORM_ANDROID_ves_re185, "vesbt185", "com/varnok/game/vestrin/VESqmbr", kLive, kService,
      "/ves/re185/btLogin.php", "token userid"},
     {.report = RoleReport::minus5000, .exit = Exit::sdk, .change = Change::restartApp, .special = namedPacks}},
    {{PLATFORM_ANDROID_ves_bt73fen, "vesbt73fen", "com/qoria/{vesstar,vessy,ves}", kLive, kService,
      "/ves/bt73{,qd,hf}/btLogin.php", "sp_id token platform_id expand uid"},
     {.report = RoleReport::minus5000, .exit = Exit::sdk, .change = Change::restartApp, .special = namedPacks}},
};

// Only the two 360 rows and the kuaiyong row ask for $secret, which is why the last one needs no
// test. Another row that uses $secret needs a branch of its own, or it would get secretKuaiyong.
std::string secretOf(const ChannelRow& row) {
  if (row.key == PLATFORM_ANDROID_360) return build().secret360;
  return row.key == PLATFORM_ANDROID_360kelt ? build().secret360kelt : build().secretKuaiyong;
}

// Finds the value of one query field. The signs ' @ and $ are tried first, so what is left is a
// field of the answer. An empty result means that the login can't go on, and loginUrl then gives
// up the whole address.
std::optional<std::string> queryValue(const ChannelRow& row, std::string_view source, const std::string& text,
                                      const Json& answer) {
  if (source.starts_with('\'')) return std::string(source.substr(1));
  if (source == "@text") return text.empty() ? std::nullopt : std::optional(text);
  if (source == "$key") return std::string(row.key);
  if (source == "$qudao") return std::to_string(build().GAME_QUDAO);
  if (source == "$secret") return secretOf(row);
  // Only the first dot divides, so a source reaches one level down: "data.access_token" is the
  // field access_token inside data.
  const auto dot = source.find('.');
  const Json& field = dot == source.npos ? answer[source] : answer[source.substr(0, dot)][source.substr(dot + 1)];
  // Only a null field counts as lacking. One that is there but holds an empty text is sent as it
  // is.
  return field.isNull() ? std::nullopt : std::optional(field.text());
}

}  // namespace

// Returns a reference to the static table or to a static empty row, so callers may keep it. It
// follows channel().CHANNEL_NAME and may give another row after learnChannel.
const ChannelRow& channelRow() {
  static constexpr ChannelRow none;
  const auto& key = channel().CHANNEL_NAME;
  // The table has a row for this key, but it is meant for the App Store build with a third-party
  // login. Without this line the plain build would find it too.
  if (key == PLATFORM_IOS_APPSTORE && !channel().PLATFORM_IS_THIRD) return none;
  const auto row = std::ranges::find(kRows, key, &ChannelRow::key);
  return row == std::end(kRows) ? none : *row;
}

// Builds the channel in two rounds, because the SDK can be asked only through the bridge of a row,
// and the row is found by the channel's name. The whole object is replaced, so a CHANNEL that a
// callback has set before is overwritten.
void learnChannel() {
  channel() = Channel(build());
  if (!channel().subChannels) return;
  const auto shop = channelSdk().call(bridgeOf(channelRow()), "getChannelID", {});
  // If the SDK gives no number, the shop is taken to be PLATFORM_ves_quick_360, so the ID is set
  // either way before the channel is built again from it.
  build().quickChannelID = shop ? std::to_string(*shop) : PLATFORM_ves_quick_360;
  channel() = Channel(build());
}

// Replaces the first pair of braces by one of its words. "/ves/bt73{,qd,hf}/btLogin.php" becomes
// "/ves/bt73qd/btLogin.php" for GAME_QUDAO 2 and ends in "bt73hf/btLogin.php" for 3. Other values
// take the first word, here an empty one, which gives "/ves/bt73/btLogin.php". Text without braces
// comes back unchanged.
std::string forVariant(std::string_view text) {
  const auto open = text.find('{'), close = text.find('}');
  if (open == text.npos || close == text.npos) return std::string(text);
  auto words = text.substr(open + 1, close - open - 1);
  // Cuts off one word and its comma for each step above 1. In a list that is too short, find gives
  // npos, npos + 1 is 0 and nothing is cut, so the last word stands in for those that are lacking.
  for (int i = build().GAME_QUDAO == 2 || build().GAME_QUDAO == 3 ? build().GAME_QUDAO : 1; i > 1; --i)
    words.remove_prefix(words.find(',') + 1);
  return std::string(text.substr(0, open)) + std::string(words.substr(0, words.find(','))) +
         std::string(text.substr(close + 1));
}

// On iOS the bridge is used as it stands; on Android it is a package path that gets the class
// added, as in "com/varnok/pallimore/uc/thirdplatform/ThirdFunctions". The empty row gets this
// ending too, so whether there is an SDK must be asked of row.bridge and not of this result.
std::string bridgeOf(const ChannelRow& row) {
  return forVariant(row.bridge) + (row.ios() ? "" : "/thirdplatform/ThirdFunctions");
}

// Splits at single spaces: "#level username=name" gives level from level as a number, and username
// from name as text. Two spaces in a row would make a field without a name. The fields are views
// into `text`, which has to outlive them.
std::vector<RowField> fieldsOf(std::string_view text) {
  std::vector<RowField> fields;
  while (!text.empty()) {
    auto word = text.substr(0, text.find(' '));
    // The last word has no space behind it, and remove_prefix must not go past the end. For "a b"
    // the first round cuts 2 characters, and the second cuts 1 instead of 2.
    text.remove_prefix(std::min(word.size() + 1, text.size()));
    const bool number = word.starts_with('#');
    if (number) word.remove_prefix(1);
    const auto equals = word.find('=');
    fields.push_back({word.substr(0, equals), equals == word.npos ? word : word.substr(equals + 1), number});
  }
  return fields;
}

std::optional<std::string> loginUrl(const ChannelRow& row, const std::string& text) {
  // An answer that isn't JSON is no failure yet: rows with @text send it whole and read no field
  // of it. Rows that do need a field fail below.
  const auto answer = Json::parse(text).value_or(Json());
  auto path = forVariant(row.path);
  // The star stands for the service the player logged in with: "/tencent/tencent*Login.php"
  // becomes "/tencent/tencentQQLogin.php" for platform 2. With any other number than 1 or 2 there
  // is no address.
  if (const auto star = path.find('*'); star != path.npos) {
    const int platform = answer["platform"].whole();
    if (platform != 1 && platform != 2) return {};
    path.replace(star, 1, platform == 1 ? "Weixin" : "QQ");
  }
  std::string url = (row.fixedHost ? build().fixedChannelHost : build().channelHost) + path;
  char mark = '?';
  for (auto& field : fieldsOf(row.query)) {
    const auto value = queryValue(row, field.source, text, answer);
    if (!value) return {};
    // exchange returns the old mark and leaves '&' behind, so the first field follows a '?' and
    // the later ones an '&', as in ?uid=7&token=ab. The values are encoded, the names are not.
    url += std::exchange(mark, '&') + std::string(field.name) + "=" + encodeURI(*value);
  }
  return url;
}

std::string wareOf(const ChannelRow& row, bool monthCard, int64_t yuan) {
  // Must keep the order of Wares::prices, since the place found here is the index there: 198 is at
  // 3 and takes the fourth ware. The month card is settled before, whatever its price, and a row
  // without wares gives empty texts.
  static constexpr int64_t prices[] = {6, 30, 98, 198, 328, 648};
  if (monthCard) return std::string(row.wares.monthCard);
  const auto at = std::ranges::find(prices, yuan);
  return std::string(at == std::end(prices) ? row.wares.other : row.wares.prices[at - std::begin(prices)]);
}

// A plain source is looked up by its name; one in braces becomes a JSON text whose fields are
// looked up by calling this function again. A name without a value gives an empty text and doesn't
// stop the payment, unlike a lacking field in loginUrl.
std::string payValue(std::string_view source, const PayValues& values) {
  if (!source.starts_with('{')) {
    const auto found = values.find(source);
    return found == values.end() ? "" : found->second;
  }
  Json json = Json::object();
  // The braces are cut off first, so that they don't stick to the first and last names.
  for (auto& field : fieldsOf(source.substr(1, source.size() - 2))) {
    const auto value = payValue(field.source, values);
    // A field marked # is written without quotes: level "35" becomes 35. An empty or lacking value
    // becomes 0 there, and "" in a field without the mark.
    json.set(field.name, field.number ? Json(int64_t(std::atoll(value.c_str()))) : Json(value));
  }
  return json.dump();
}
