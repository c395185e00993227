#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// Switches that tune the client, and the addresses of the web back-end.
namespace Config {
inline int GAME_SERVERLIST_MODE = 2;                       // 1: the local list of game servers, 2: the online one
inline int SERVER_LIST_STATUS = 0;                         // what the server list says: 1 is the test group
inline std::string LOAD_TEXTURE_VERSION;                   // the version whose animations and pictures are ready
inline bool ENABLE_MEM_DEBUG = false, ENABLE_SOCKET_DEBUG = false, ENABLE_PROFILING = false;
inline bool MEM_USAGE_LOG = false;                         // the report on memory goes to "mem.txt" as well
inline bool ENABLE_SVC_CFG = false;                        // at each loading the server adds rows to the configuration
inline bool IGNORE_ERROR = false;                          // errors are reported, but never shown
inline bool SKIP_SERVER_LIST = false;                      // the login goes straight to the chosen server
inline bool TD_LOG_OPEN = true;                            // usage statistics
void init();                                               // what the host says about them

std::string getGameName();                                 // stands for "<game>" in texts of the server

std::string getOriginMainServer();                         // of the web back-end, as the host says
std::string getMainServer();                               // the same, or the one that the developer console has chosen
std::string getUpdateUrl(bool isTest), getPackageUpdateTestUrl(bool isTest);
std::string getServerListUrl(bool recommend), getServerNoticeUrl(int64_t sid), getTopNoticeUrl();
std::string getChangeMainServerUrl(std::string_view field);
std::string getErrorUrl();
std::string getOffersUrl();                                // the page of the partner who sells gold; "" where the build has none

bool isConsoleWord(std::string_view typed);                // what opens the developers' console from the chat; never where none is set

// Of scrambled patches of the configuration; "" where none is set. For one player it begins with a sign of his own key.
std::string getPatchKey(std::string_view uidKey = {});
}  // namespace Config
