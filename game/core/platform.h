#pragma once
#include <string>
#include <string_view>
#include <utility>

#include "game/core/scope.h"

// The only road to the program that hosts the client: the publisher's SDK, the device, and what is special about this build.
// On a desktop there is no host, and every operation has its own answer.
namespace Platform {
void init();  // once, before anything asks the platform

// The build.
std::string getPlatformName();  // "local", "nosdk", "nosdk_ios", or what the SDK says
std::string getChannel();
std::string getPlatformOSType();                                                                  // "android", "ios" or "local"
Json callNativeSelfFunc(std::string_view operation, std::initializer_list<Json> arguments = {});  // "getGameName"; nothing when unanswered
bool isFunctionOpen(std::string_view name);

// The device.
int getNetState();      // 1: no patch is too big for this network
int getTotalRamSize();  // in MB
std::string getDeviceUUID(), getDeviceIMEI(), getDeviceIdfa(), getDeviceModelName(), getPackageName(), getPlayerArea();
int isSimulator();
std::pair<int, std::string> getNotificationDeviceId();  // its kind, 0 iOS, 1 Android, 2 desktop, and the id for pushes
std::string getTdid(), getDataEyeUid();                 // the device in the statistics
void openUrl(const std::string& address);
void openUrlInApp(const std::string& address);
void getClipText(Scope&, std::function<void(const std::string& text)>);  // silent on a desktop
void startNewVersionUpdate(Scope&, const std::string& address, bool force, const std::string& text, Fn started);
void openPlatformStoreUrl();
void openHelpAdviceUrl(bool notLoggedIn = false, bool advice = false);  // the page of the customer service
}  // namespace Platform
