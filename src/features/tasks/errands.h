// What tasks and achievements have in common: two lists of rows whose rewards are taken.
#pragma once
#include "page.h"
#include "row_state.h"
#include "views.h"

struct Errand {
  std::string name, text, icon;
  std::vector<AwardView> awards;
  RowState state = RowState::go;
  int done = 0, limit = 0;  // limit 0: not counted
  std::function<void()> take, go = {};
};
// On a row with the outlets of TaskCell.xml; its picture is the cell's own.
void showErrand(Piece& cell, const Errand& errand);

template <class Cell> class ErrandsPage : public BaseItem {
 public:
  ErrandsPage(Layout& layout, const std::vector<std::string>& tabs)
      : BaseItem(layout), tabs_(*this, tabs, [this](int) { fill(Reload::top); }) {
    sound("ui_getaward");
    button("fanhuiMBn", [] { gameUI().removeAllUIAndOpen(); });
    tabs_.select(0);
  }

 protected:
  void show(std::vector<Errand> first, std::vector<Errand> second) {
    lists_ = {std::move(first), std::move(second)};
    fill(Reload::keepPlace);
  }

 private:
  void fill(Reload how) { list_.show(lists_[size_t(tabs_.selected())], how); }
  std::array<std::vector<Errand>, 2> lists_;
  Rows<Cell> list_ = rows<Cell>("listNod");
  Tabs tabs_;
};
