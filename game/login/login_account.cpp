// The account form of builds without a publisher's SDK. It asks no server: the game's main server decides.
#include "engine/data/store.h"
#include "engine/ui/edit_box.h"
#include "game/platform/platform.h"
#include "game/ui/dialog.h"
#include "game/ui/question.h"

namespace {

constexpr const char *kName = "login_name", *kPassword = "login_password";

// Earlier builds kept the password in the open.
void sealPassword() {
  const std::string open = store().get(kPassword);
  if (open.empty()) return;
  secrets().set(kPassword, open);
  if (secrets().flush()) store().set(kPassword, "");
}

class LoginAccount : public Dialog {
 public:
  LoginAccount() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_login"].onTap([this] { login(); });
    ui["password"].as<EditBox>()->onEdit([this](EditBox::Event event) {
      if (event == EditBox::Event::Return) login();
    });
    sealPassword();
    ui["username"].text(store().get(kName));
    ui["password"].text(secrets().get(kPassword));
  }

 private:
  void open(const Args& args) override {
    if (args.el(1).flag()) login();                        // a device that remembers both needs no form
  }

  void login() {
    const std::string name = ui["username"].text(), password = ui["password"].text();
    if (name.empty() || password.empty()) {
      tell(Tell::Toast, runs("请输入用户名和密码"));
    } else {
      store().set(kName, name);
      secrets().set(kPassword, password);
      store().flush();
      secrets().flush();
      close();
    }
    Platform::accountEntered(name, password);
  }
};

const DialogEntry<LoginAccount> entry{"LoginAccount", {.layout = "login_account"}};

}  // namespace
