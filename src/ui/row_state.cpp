#include "row_state.h"

#include "layout.h"

namespace {
enum Tag { light = 1, paper, title, text, takes, goes, waits, tick };  // as <state_row> numbers them
}

void showRowState(Node& row, RowState state) {
  constexpr const char* papers[] = {"row_on.png", "row.png", "row_grey.png", "row_dark.png"};
  const bool done = state == RowState::done;
  if (auto* plate = dynamic_cast<NineSlice*>(row.childByTag(paper))) plate->setFrame(papers[int(state)]);
  const std::pair<Tag, bool> parts[] = {{light, state == RowState::take},
                                        {takes, state == RowState::take},
                                        {goes, state == RowState::go},
                                        {waits, state == RowState::later},
                                        {tick, done}};
  for (auto [tag, shown] : parts)
    if (auto* node = row.childByTag(tag)) node->setVisible(shown);
  if (auto* node = row.childByTag(title)) node->setColor(styleColor(done ? "cream" : "ink"));
  if (auto* node = row.childByTag(text)) node->setColor(styleColor(done ? "pale" : "soft-ink"));
}
