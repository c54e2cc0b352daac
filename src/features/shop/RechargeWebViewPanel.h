// A page of the web, which opens in the device's browser; here stands what it is, and the way back.
//   gameUI().openOrGet<RechargeWebViewPanel>().show(url, WebPage::service);
#pragma once
#include "game_ui.h"
#include "ui_keys.h"

enum class WebPage { payment = 1, forum = 2, service = 3 };

struct RechargeWebViewPanel {
  static constexpr auto key = kCCB_RechargeWebViewPanel;
  virtual void show(const std::string& url, WebPage kind = WebPage::payment) = 0;

 protected:
  ~RechargeWebViewPanel() = default;
};
