#pragma once

#include <atomic>
#include <memory>
#include <stop_token>
#include <string>

#include "win/types.h"

// A questionnaire or an offer of the maker's, and how a worker gets it.
struct Promotion {
  std::wstring promotionId;
  std::wstring title;
  std::wstring text;
  std::wstring linkText;
  std::wstring targetUrl;
  std::wstring imageUrl;
  std::string image;  // the file's bytes
};

// What the worker needs to know, read before it starts.
struct PromotionRequest {
  std::wstring baseUrl;
  std::wstring body;      // empty when what it should say isn't known
  std::wstring notifyId;  // of the promotion that the user followed last
};

// What the worker hands over. It isn't touched by the worker any more once it is delivered.
struct PromotionDelivery {
  Promotion promotion;
  std::atomic<bool> isDelivered = false;
};

// Tells the host's main window that something was delivered.
constexpr UINT kPromotionMessage = 1225;

std::wstring getRequestUrl(const PromotionRequest& request, const wchar_t* path);
bool getRsaKeys(const PromotionRequest& request, std::wstring& serverKey, const std::stop_token& stop);
bool parseQuestionSurveInfo(const std::wstring& reply, Promotion& promotion);
// Each answers whether there is a promotion to show.
bool getQuestionSurvey(const PromotionRequest& request, Promotion& promotion, const std::stop_token& stop);
bool buildLocalQuestionSurvey(Promotion& promotion);

using GetPromotion = bool (*)(const PromotionRequest& request, Promotion& promotion,
                              const std::stop_token& stop);
// The worker: waits, gets the promotion and tells the window.
void runQuestionSurvey(GetPromotion get, const PromotionRequest& request,
                       const std::shared_ptr<PromotionDelivery>& delivery, HWND (*frame)(),
                       const std::stop_token& stop);
