#pragma once
#include <mutex>

#include "game/core/session.h"
#include "server/web/back_end.h"
#include "tests/stage.h"

// The login view, with the web back-end behind it.
struct LoginStage : Stage {
  static constexpr const char* kPassword = "s3cret-word";

  LoginStage() {
    setenv("no_proxy", "127.0.0.1", 1);
    machine().operations["getMainServer"] = [address = web.address()](const Json&) { return Json(address); };
    doLogout();
    until([this] { return isShow("LoginAccount"); });
  }

  void enterAccount(const char* name, const char* password = kPassword) {
    part("username").text(name), part("password").text(password);
    tap("btn_login");
    pass(0.1);
  }
  void choose() {                                          // a server, the way a new player does
    if (part("pnl_notice")) tap("btn_notice_close");
    tap("pnl_choosed_server");
    until([this] { return bool(part("pnl_server_list")); });
  }
  void login(const char* name) {
    enterAccount(name);
    choose();
    tap("login_button");
  }
  std::string takeReports() {                              // what the client has reported to its makers
    const std::lock_guard lock(reporting);
    return std::exchange(reports, {});
  }

 private:
  std::string reports;
  std::mutex reporting;
  server::WebBackEnd web{{.mainServer = server.address(), .report = [this](std::string_view text) {
                            const std::lock_guard lock(reporting);
                            reports += text;
                          }}};
};
