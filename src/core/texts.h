// Input hints of the login screen.
#pragma once

namespace TXT_UI {
inline constexpr auto login_input_account = "点击输入账号";
inline constexpr auto login_input_password = "点击输入密码";
inline constexpr auto login_input_password_again = "点击再次输入密码";
inline constexpr auto login_input_password_olg = "点击再次输入旧密码";
inline constexpr auto login_input_password_new = "点击再次输入新密码";
}  // namespace TXT_UI
