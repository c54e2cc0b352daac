// The shops' requests, and the black market, which comes and goes.
#pragma once
#include "clr.h"
#include "countdown.h"
#include "shops.h"

class ShopClr : public Clr {
 public:
  ShopClr();
  void shopQuery(int type);  // the answer opens the shop
  void shopFresh(int type);  // new goods
  void shopBuy(int type, int id, int price);
  Signal<> entered;  // by the player: a shop shows its goods

  // Seconds that the black market stays; 0: shut, -1: for good.
  const TimeLeft& heishiTime() const { return heishiTime_; }
  bool marketMayCome() const;  // at the player's level
  void visitHeishi();          // asks how long, and goes in
  bool mayKeepHeishi() const;  // the player may buy that it stays
  void keepHeishi();           // asks him

  struct PrayRebate {
    int percent = 0;  // of the price; 0: not known
    int resets = 0;   // free ones left today
  };
  const PrayRebate& prayRebate() const { return rebate_; }

 private:
  TimeLeft heishiTime_;
  PrayRebate rebate_;
};
