#include "tests/engine/update/system_authorities.h"

#include <curl/curl.h>
#include <dlfcn.h>

#include <cstdarg>
#include <utility>

namespace {

std::filesystem::path authorities;

}  // namespace

void kavel::SetSystemAuthorities(std::filesystem::path file) {
  authorities = std::move(file);
}

// libcurl's signature has an enum before the ellipsis.
#pragma GCC diagnostic ignored "-Wvarargs"

// Takes the place of libcurl's function. The parentheses keep its macro of that name away.
extern "C" CURLcode(curl_easy_getinfo)(CURL* request, CURLINFO what, ...) {
  std::va_list arguments;
  va_start(arguments, what);
  void* const result = va_arg(arguments, void*);
  va_end(arguments);
  if (what == CURLINFO_CAINFO) {
    *static_cast<const char**>(result) = authorities.empty() ? nullptr : authorities.c_str();
    return CURLE_OK;
  }
  static const auto original =
      reinterpret_cast<decltype(&curl_easy_getinfo)>(dlsym(RTLD_NEXT, "curl_easy_getinfo"));
  return original(request, what, result);
}
