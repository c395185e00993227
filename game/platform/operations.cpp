/*
 * Pairs the client's names for host operations with the text of the call on Android and on iOS,
 * and with the answer a desktop gives itself. Callers go through native(), which looks a name up
 * here, so a feature such as payment or sharing doesn't need to know how either system spells the
 * call. Most of the table is plain literals; the desktop's main server comes from the environment
 * and its price list is put together by code. The table is built once, at the first use, and is
 * read only from then on.
 */
#include "game/platform/operations.h"

#include <cstdlib>

namespace {

// A variable that isn't set comes back as a null pointer, and making a std::string from null is
// undefined behaviour, hence the test. A caller can't tell a variable that is missing from one
// that is set to nothing: both give an empty text.
std::string setting(const char* name) {
  const char* const value = std::getenv(name);
  return value ? value : "";
}

// Builds the desktop's answer to getPriceInfo in three steps: the gift rows from kGifts, the plain
// prices from a literal, then the gifts hung into that list under "gift". The result has to fit
// Platform::buyItem, which takes one row of it and reads the fields by position, not by name.
std::string desktopPrices() {
  struct Gift {
    int type, money, full;
  };
  // Each entry is type, money, full. The type ends up as the pay type of an order, so it must stay
  // clear of 1 and 2, which stand for gold and the monthly card there; these run from 101 to 108
  // and from 201 to 226.
  constexpr Gift kGifts[] = {{101, 42, 180},  {102, 60, 120},  {103, 180, 400}, {104, 180, 400}, {105, 240, 600}, {106, 240, 600}, {107, 60, 300},
                             {108, 180, 800}, {201, 6, 150},   {202, 30, 128},  {203, 150, 400}, {204, 150, 400}, {205, 200, 600}, {206, 200, 600},
                             {207, 30, 200},  {208, 100, 800}, {209, 6, 120},   {210, 6, 120},   {211, 6, 120},   {212, 30, 180},  {213, 30, 180},
                             {214, 30, 300},  {215, 30, 75},   {216, 6, 207},   {217, 30, 210},  {218, 100, 400}, {219, 30, 150},  {220, 6, 36},
                             {221, 100, 300}, {222, 150, 500}, {223, 150, 500}, {224, 150, 500}, {225, 150, 500}, {226, 200, 800}};
  Json gifts = Json::array();
  // The order changes here: money comes first, then the type, ten times the money, and full,
  // because buyItem reads el(1) as the money, el(2) as the pay type and el(3) as the gold. {101,
  // 42, 180} becomes [42, 101, 420, 180]. With the first two swapped, that gift would be ordered
  // as pay type 42 for a price of 101.
  for (const auto& [type, money, full] : kGifts) gifts.add(Json::array({money, type, money * 10, full}));
  // The plain rows have the same first three fields and no fourth: [30,2,300] costs 30, has pay
  // type 2, the monthly card, and 300 as its gold. This text is parsed while the program runs, so
  // the compiler won't notice a slip in it.
  Json list = Json::parse(R"({"tag": "￥%d", "price": [[30,2,300], [500,1,5000], [300,1,3000], [100,1,1000], [50,1,500], [10,1,100]]})");
  // The gift rows sit one level deeper than the plain ones: the list has its own "price", and
  // "gift" holds a second "price" beside its type and ratio.
  list.set("gift", Json::map({{"type", 1}, {"ratio", "0.01"}, {"price", gifts}}));
  // Written out as text because getPriceInfo is declared with the result S, so the desktop answers
  // in the same form as a host.
  return list.write();
}

}  // namespace

// A name is the client's own and may differ from the host's method: getDeviceIdfa calls
// getDeviceAAID on Android. Callers pass it as a literal, so renaming a row means changing them
// too, and the compiler won't point them out. The place of & matters: shareLinkUrl is called with
// a link and a title, yet both of its texts put the callback before them. isSimulator and
// showPrivacy have no iOS text, getTdid and initSDK no Android one.
const std::vector<Operation>& operations() {
  // Being static inside the function, it lives until the program ends and the returned reference
  // stays valid. setting() and desktopPrices() run only once, so a later change of the environment
  // isn't seen. The first three fields of a row are string_views and own nothing: give them
  // literals, never a string built on the spot. Only the desktop answer may be computed.
  static const std::vector<Operation> all{
      // The device.
      {"getNetState", "AppUtils.getNetState()I", "AppUtils.getNetState()", 1},
      {"openUrl", "AppUtils.openUrl(S)V", "AppUtils.openUrl(url)"},
      {"openUrlInApp", "AppUtils.openUrlInApp(S)V", "AppUtils.openUrlInApp(url)"},
      {"getClipText", "AppUtils.getClipText(&)V", "AppUtils.getClipText()&"},
      {"startNewVersionUpdate", "AppUtils.callUpdate(SIS&)V", "AppUtils.callUpdate(url,force,&callback)", true},
      {"getDeviceUUID", "AppUtils.getDeviceUUID()S", "AppUtils.getDeviceUUID()", "12345"},
      {"getDeviceIMEI", "AppUtils.getDeviceIMEI()S", "AppUtils.getDeviceIMEI()", "imei12345"},
      {"getDeviceIdfa", "AppUtils.getDeviceAAID()S", "AppUtils.getDeviceIdfa()"},
      {"getPackageName", "AppUtils.getPackageName()S", "AppUtils.getBundleIdentifier()", "win32"},
      {"isSimulator", "AppUtils.Issimulator()S", "", 1},
      {"getTotalRamSize", "AppUtils.getTotalRam()I", "AppUtils.getTotalRam()"},
      {"getDeviceModelName", "AppUtils.getSystemModel()S", "AppUtils.deviceModelName()", "win32"},
      {"getPlayerArea", "AppUtils.getPlayerArea()S", "AppUtils.getPlayerArea()"},
      {"rateApp", "AppUtils.rateApp2(SSSSS&)V", "AppUtils.rateApp2(title,msg,laterBtn,goodBtn,badBtn,&callback)"},
      {"getRemoteFileSize", "AppUtils.getRemoteFileSize(S)I", "AppUtils.getRemoteFileSize(url)", 0},
      {"openUrlPost", "AppUtils.openUrlPost(SS)V", "AppUtils.openUrlPost(url)", 0},
      {"setClipText", "AppUtils.setClipText(S)V", "AppUtils.setClipText(1)"},

      // The build.
      {"isFunctionOpen", "SelfUtils.isFunctionOpen(S)I", "SelfUtils.isFunctionOpen(param1)"},
      {"getGameName", "SelfUtils.getGameName()S", "SelfUtils.getGameName()", "Kelvora"},
      {"getMainServer", "SelfUtils.getMainServer()S", "SelfUtils.getMainServer()", setting("KELVORA_MAIN_SERVER")},
      {"getPriceInfo", "SelfUtils.getPriceInfo()S", "SelfUtils.getPriceInfo()", desktopPrices()},
      {"getLanguageMap", "SelfUtils.getLanguageMap()S", "SelfUtils.getLanguageMap()",   // the names of languages are not translated
       R"([["zh_cn", "简体中文", "选择语言", "确定"], ["zh_tw", "繁體中文", "選擇語言", "確定"], ["en_us", "English", "Language", "OK"]])"},
      {"needShowFlashScreen", "SelfUtils.needShowFlashScreen()I", "SelfUtils.needShowFlashScreen()", 1},
      {"getLoadingAnimationType", "SelfUtils.getLoadingAnimationType()I", "SelfUtils.getLoadingAnimationType()", 1},
      {"getLoadingAnimationEnableBack", "SelfUtils.getLoadingAnimationEnableBack()I", "SelfUtils.getLoadingAnimationEnableBack()", 0},
      {"getDebugIgnoreError", "SelfUtils.getDebugIgnoreError()I", "SelfUtils.getDebugIgnoreError()", 0},
      {"isTDLogOpen", "SelfUtils.isTDLogOpen()I", "SelfUtils.isTDLogOpen()"},
      {"needShowInviteFriend", "SelfUtils.needShowInviteFriend()I", "SelfUtils.needShowInviteFriend()", 1},
      {"needShowNaverCafe", "SelfUtils.needShowNaverCafe()I", "SelfUtils.needShowNaverCafe()", 0},
      {"needShowGerenXinxiTiaokuan", "SelfUtils.needShowGerenXinxiTiaokuan()I", "SelfUtils.needShowGerenXinxiTiaokuan()", 0},
      {"onGameLoadingEnd", "SelfUtils.onGameLoadingEnd(I)V", "SelfUtils.onGameLoadingEnd(param1)"},
      {"openPlatformStoreUrl", "SelfUtils.openPlatformStoreUrl()V", "SelfUtils.openPlatformStoreUrl()"},
      {"trackPlayerLevelUp", "SelfUtils.trackPlayerLevelUp(I)V", "SelfUtils.trackPlayerLevelUp(param1)"},
      {"logThirdPay", "SelfUtils.logThirdPay(SI)V", "SelfUtils.logThirdPay(param1,param2)"},

      // The publisher's SDK.
      {"getPlatformName", "MyPlatform.PlatformGetName()S", "MyPlatform.PlatformGetName()", "local"},
      {"getChannel", "MyPlatform.PlatformGetChannel()S", "MyPlatform.PlatformGetChannel()", "0"},
      {"getNotificationDeviceId", "MyPlatform.getNotificationDeviceId()S", "AppUtils.getNotificationDeviceId()", "12345"},
      {"getTdid", "", "MyPlatform.getTdid()"},
      {"getDataEyeUid", "MyPlatform.getDataEyeUid()S", "MyPlatform.getDataEyeUid()"},
      {"initSDK", "", "MyPlatform.PlatformInitSDK(login,logout,payend)"},
      {"doLogin", "MyPlatform.PlatformLogin(&)V", "MyPlatform.PlatformLogin()"},
      {"doLogout", "MyPlatform.PlatformLogout(&)V", "MyPlatform.PlatformLogout()"},
      {"doGuestRegist", "MyPlatform.PlatformdoGuestRegist()V", "MyPlatform.PlatformdoGuestRegist()"},
      {"bindingAccount", "MyPlatform.bindingAccount(&)V", "MyPlatform.bindingAccount(&bindingCallback)", "cancel"},
      {"doPay", "MyPlatform.PlatformPay(S&)V", "MyPlatform.PlatformPay(*,&onPayCallback)"},
      {"doExitGame", "MyPlatform.PlatformExitGame(&)V", "MyPlatform.PlatformExitGame(&callback)"},
      {"doSubmitUserInfo", "MyPlatform.PlatformSubmitUinfo(S)V", "MyPlatform.PlatformSubmitUinfo(uinfo)"},
      {"doSubmitUserInfoCreateRole", "MyPlatform.PlatformNeedSubUinfoCreateRole(S)V", "MyPlatform.PlatformSubmitUinfoCreateRole(uinfo)"},
      {"showUserCenter", "MyPlatform.PlatformShowUserCenter()V", "MyPlatform.PlatformShowUserCenter()"},
      {"openNaverCafe", "MyPlatform.PlatformOpenNaverCafe(I)V", "MyPlatform.PlatformOpenNaverCafe(uid)"},
      {"showPrivacy", "MyPlatform.showPrivacy(I)V", ""},
      {"inviteFriend", "MyPlatform.PlatformInviteFriend(&)V", "MyPlatform.PlatformInviteFriend(&callback)", "success"},
      {"shareLinkUrl", "MyPlatform.PlatformShareLink(&SS)V", "MyPlatform.PlatformShareLink(&callback,linkurl,title)", "success"},
      {"shareLocalPicture", "MyPlatform.PlatformShareScreenshots(S)V", "MyPlatform.PlatformShareScreenshots(&callback,outputFile)"},
      {"likeClick", "MyPlatform.PlatformLikeClick()V", "MyPlatform.PlatformLikeClick()"},
      {"isExitNeedRelogin", "MyPlatform.PlatformIsNeedExitReLogin()I", "MyPlatform.PlatformIsNeedExitReLogin()"},
      {"isNeedShowUserCenter", "MyPlatform.PlatformIsNeedShowUserCenter()I", "MyPlatform.PlatformIsNeedShowUserCenter()"},
      {"isNeedSubmitUinfo", "MyPlatform.PlatformIsNeedSubmitUinfo()I", "MyPlatform.PlatformIsNeedSubmitUinfo()"},
      {"isNeedSubUinfoCreateRole", "MyPlatform.PlatformIsNeedSubUinfoCreateRole()I", "MyPlatform.PlatformIsNeedSubUinfoCreateRole()"},
      {"isNeedPlatformExit", "MyPlatform.PlatformIsNeedPlatformExit()I", "MyPlatform.PlatformIsNeedPlatformExit()"},

      // Usage statistics. All that the host can take; the client sends the first three.
      {"setAccount", "TalkingData.setAccount(S)V", "TalkingDataLog.setAccount(1)"},
      {"setGameServer", "TalkingData.setGameServer(S)V", "TalkingDataLog.setGameServer(1)"},
      {"setLevel", "TalkingData.setLevel(I)V", "TalkingDataLog.setLevel(1)"},
      {"doChargeRequest", "TalkingData.doChargeRequest(SSIIS)V", "TalkingDataLog.doChargeRequest(1,2,3,4,5)"},
      {"onChargeSuccess", "TalkingData.onChargeSuccess(S)V", "TalkingDataLog.onChargeSuccess(1)"},
      {"onReward", "TalkingData.onReward(IS)V", "TalkingDataLog.onReward(1,2)"},
      {"onPurchase", "TalkingData.onPurchase(SII)V", "TalkingDataLog.onPurchase(1,2,3)"},
      {"onUse", "TalkingData.onUse(SI)V", "TalkingDataLog.onUse(1,2)"},
      {"onMissBegin", "TalkingData.onMissionBegin(S)V", "TalkingDataLog.onMissionBegin(1)"},
      {"onMissComplete", "TalkingData.onMissionComplete(S)V", "TalkingDataLog.onMissionComplete(1)"},
      {"onMissFailed", "TalkingData.onMissionFailed(SS)V", "TalkingDataLog.onMissionFailed(1,2)"},
  };
  return all;
}
