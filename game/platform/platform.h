#pragma once
#include <string>
#include <string_view>
#include <utility>

#include "game/core/scope.h"

namespace EventName {
inline constexpr Event PAY_SUCCESS{"pay_success"};         // {cpid}: the trade code
}

// The only road to the program that hosts the client: the publisher's SDK, the device, and what is special about this build.
// On a desktop there is no host, and every operation has its own answer.
namespace Platform {
void init();                                               // once, before anything asks the platform

// The build.
std::string getPlatformName();                             // "local", "nosdk", "nosdk_ios", or what the SDK says
std::string getChannel();
std::string getPlatformOSType();                           // "android", "ios" or "local"
Json callNativeSelfFunc(std::string_view operation, std::initializer_list<Json> arguments = {});   // "getGameName"; nothing when unanswered
bool isFunctionOpen(std::string_view name);

// The device.
int getNetState();                                         // 1: no patch is too big for this network
int getTotalRamSize();                                     // in MB
std::string getDeviceUUID(), getDeviceIMEI(), getDeviceIdfa(), getDeviceModelName(), getPackageName(), getPlayerArea();
int isSimulator();
std::pair<int, std::string> getNotificationDeviceId();     // its kind, 0 iOS, 1 Android, 2 desktop, and the id for pushes
std::string getTdid(), getDataEyeUid();                    // the device in the statistics
void openUrl(const std::string& address);
void openUrlInApp(const std::string& address);
void openPlatformStoreUrl();
enum class Asking { Player, Guest, Adviser };              // a guest: nobody has logged in yet; an adviser has something to say about the game
void openHelpAdviceUrl(Asking = Asking::Player);           // the page of the customer service
void getClipText(Scope&, std::function<void(const std::string& text)>);   // what he has copied elsewhere
void startNewVersionUpdate(Scope&, const std::string& address, bool force, const std::string& text, Fn started);

// The account that the player signed in with, at the SDK or in our own form.
using OnLogin = std::function<void(bool signedIn)>;
void doLogin(Scope&, OnLogin);
void doLogout(Scope&, OnLogin);                            // some SDKs go straight on to the next login
void switchAccount();                                      // opens the form again, where it is ours
void accountEntered(const std::string& name, const std::string& password);   // by that form; "": it could not log in
bool hasLogin();
std::string getLoginName(), getLoginPassword();
Json getLoginType();                                       // -1 logged out, 1 our form, 2 a guest, or what the SDK says
void cleanLoginSession();
void doGuestRegist();
void showBindingAccount(Scope&, bool atLogin, Fn bound, Fn success, Fn closed);   // reminds a guest; one of the three follows
void setServerLoginId(std::string_view id);                // as the game server calls the account
void setGameLoginId(std::string_view id);                  // as the publisher's game does

// What the SDK is told, and what it shows.
void doSubmitGameInfo();                                   // after loading, and with each new level
void doSubmitUserInfoCreateRole();
void trackPlayerLevelUp(int level);
bool needShowUserCenter();
void showUserCenter();
void openNaverCafe();
enum class Privacy { Terms, Policy };
void showPrivacy(Privacy);
void rateApp();
void doExitGame();                                         // asks first

// Sharing. Some SDKs never say whether it worked.
using OnShared = std::function<void(bool shared)>;
void shareLinkUrl(Scope&, OnShared, const std::string& link = "", const std::string& title = "");
void shareLocalPicture(Scope&, const std::string& file, OnShared);
void shareScreenShots();
void inviteFriend(Scope&, OnShared);

// Real money. The prices are those of callNativeSelfFunc("getPriceInfo").
struct Order {
  int64_t tradeCode = 0;                                   // of the game server, which delivers what was paid
  double money = 0;
  int payType = 0;                                         // 1 gold, 2 the monthly card, or the type of a gift
  std::string product{};
};
void setPayUrl(std::string_view address);
void buyItem(const Json& price, const Json& navigation = 0);   // a row of the price list
// Tells the player; PAY_SUCCESS says which trade code it was, where the publisher's order names it.
void doPay(Scope&, const Order&, std::function<void(bool paid)> ended = {});
void logThirdPay(const std::string& channel, int64_t fee);
}  // namespace Platform
