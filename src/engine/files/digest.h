#pragma once

#include <memory>
#include <string>
#include <string_view>

struct evp_md_ctx_st;

namespace ruxi {

// MD5 of bytes as 32 lower-case hex digits. It detects accidents, not forgery.
std::string md5(std::string_view bytes);

// The same, incrementally.
class Md5 {
  public:
    Md5();
    ~Md5();
    void add(std::string_view bytes);
    std::string finish();  // the digest; then a new one begins

  private:
    std::unique_ptr<evp_md_ctx_st, void (*)(evp_md_ctx_st*)> state_;
};

}  // namespace ruxi
