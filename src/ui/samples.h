// What a screen shows in pictures and in the test of all screens, where nobody plays. It stands in the samples.cpp of
// its room:
//   const Sample mail{kCCB_MailPanel, [] { gameUI().add<MailPanel>().show(...); }};
// A screen without one is just opened. What it asks the server for is answered as in play.
#pragma once
#include "client.h"
#include "frame.h"
#include "game_ui.h"

struct Sample {
  Sample(Key key, std::function<void()> open);

  static void open(Key key) {
    const auto sample = all().find(key);
    sample == all().end() ? void(gameUI().add(key)) : sample->second();
  }
  static std::map<Key, std::function<void()>>& all();
  // The server's answer to whatever the screen asks: said before it opens.
  template <class M> static void answer(M message) {
    client().connect([message = std::move(message)](std::string_view frame) mutable {
      std::string bytes(frame);
      for (auto& request : decodeFrames(bytes).messages) {
        setHeadSid(message, int(request.sid));
        client().receive(encodeFrame(messageId<M>(), request.sid, message.SerializeAsString()));
      }
    });
  }
  // What it says unasked, once the screen is open.
  template <class M> static void hear(const M& message) {
    client().receive(encodeFrame(messageId<M>(), 0, message.SerializeAsString()));
  }
  static inline std::function<void()> logIn = [] {};  // a captain who owns a bit of everything
};
