// Red dots: something waits behind this button. The server says for which modules; that stands in the model, and every
// dot follows it by itself.
//   <button name="mailMBn" red="mail"/>                                hangs one at the button's upper right corner
//   <sprite name="newsMailSpr" frame="news_flag.png" red="mail"/>      this sprite is one
//   <button name="robMBn" red="rob_cangku rob_rizhi"/>                 for any of these
// The modules' names are those of GuideRedModule in guide.proto.
#pragma once
#include "layout.h"

void hangRedDot(Node& node, const std::string& modules);

// On the pages of one hero: whether it can evolve (newsJinhuaSpr) and has a talent to choose (newsTianfuSpr). Call it
// for each hero shown, and on dataCenter().redChanged.
void updateRedCard(Layout& page, std::string_view cardUID);
