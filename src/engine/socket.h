// A TCP connection that never blocks the frame loop. Bytes go in and come out; what they mean is up to the caller.
#pragma once
#include "pch.h"

class TcpSocket {
 public:
  TcpSocket();
  ~TcpSocket();
  struct Handler {
    std::function<void()> connected;
    std::function<void(std::string_view bytes)> received;
    std::function<void(const std::string& why)> failed;  // also when connecting fails; nothing comes after it
  };
  // Names resolve with a time-out, IPv6 and IPv4. Bytes sent before the connection stands wait and leave in order.
  void open(const std::string& host, int port, Handler handler, double timeout = 10);
  void send(std::string_view bytes);  // dropped silently when closed
  void close();                       // planned: no error follows, and nothing of the old connection arrives
  bool isOpen() const;                // from open() until it is closed or has failed
  void poll();                        // called every frame; delivers what has come

 private:
  struct Impl;
  std::shared_ptr<Impl> impl_;
};
