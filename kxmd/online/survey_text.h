#pragma once

#include <string>

struct SurveyClient {
  std::wstring country;
  std::wstring language;
  std::wstring clientType;
  std::wstring clientVersion;
};

// What the maker's server is asked for a promotion with.
std::wstring surveyRequestBody(const SurveyClient& client);
// What the promotion's page is told, as Base64 text; empty when this computer's system is not known.
std::wstring surveyClientKey(const SurveyClient& client, const std::wstring& promotionId);
