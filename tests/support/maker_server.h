#pragma once

#include <string>
#include <vector>

#include "tests/support/web_server.h"

// Of a size, and as long as a real one.
std::string pngOf(int width, int height);

// The maker's servers for promotions and advertisements. They check what they are asked on their own.
class MakerServer {
 public:
  explicit MakerServer(bool isSecure = true, WebServer::Stage silentFrom = WebServer::Never);

  std::string secretKey = "0123456789abcdef";
  std::string promotion;      // in clear text, as the client is to read it
  std::string advertisement;  // the same
  std::string image = pngOf(360, 170);
  std::string date;                       // that a request is to bear
  std::string wrong;                      // what was wrong with requests
  std::string asked;                      // the last request for a promotion, deciphered
  std::string adAsked;                    // the last form
  std::size_t cutAt = std::string::npos;  // of each reply

  WebServer web;

 private:
  WebReply answer(const WebRequestSeen& request);
  std::string givePromotion(const WebRequestSeen& request);
  std::string giveAdvertisement(const WebRequestSeen& request);
  void expect(bool holds, const char* what);
};
