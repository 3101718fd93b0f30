/*
 * Takes web addresses apart, resolves links and encodes form values. libcurl does the parsing,
 * through Url, which takes a base first and then a link. Origin::isLoopback() relies on the lower
 * case that originOf() gives the host.
 */
#include "engine/net/address.h"

#include <arpa/inet.h>
#include <curl/curl.h>

#include <algorithm>
#include <cctype>
#include <memory>

#include "engine/base/lower_case.h"

namespace ruxi {

namespace {

class Url {
  public:
    // A second address is read as relative to the first.
    bool set(const std::string& text) {
        // c_str() would end at a zero byte; the check before it refuses such a text.
        return !hasControlCharacters(text) &&
               curl_url_set(url_.get(), CURLUPART_URL, text.c_str(), 0) == CURLUE_OK;
    }

    std::string get(CURLUPart part, unsigned flags = 0) const {
        char* value = nullptr;
        const std::string text = curl_url_get(url_.get(), part, &value, flags) == CURLUE_OK ? value : "";
        curl_free(value);
        return text;
    }

  private:
    std::unique_ptr<CURLU, void (*)(CURLU*)> url_{curl_url(), curl_url_cleanup};
};

}  // namespace

bool Origin::isLoopback() const {
    in_addr address{};
    // inet_pton() takes only four whole numbers, so a name such as 127.example isn't mistaken for
    // loopback.
    if (inet_pton(AF_INET, host.c_str(), &address) == 1) return ntohl(address.s_addr) >> 24 == 127;
    return host == "localhost" || host == "[::1]";
}

std::optional<Origin> originOf(const std::string& url) {
    Url parsed;
    if (!parsed.set(url)) return std::nullopt;
    // With the default port filled in, an https address gives the same origin with and without
    // :443.
    Origin origin{parsed.get(CURLUPART_SCHEME), parsed.get(CURLUPART_HOST),
                  parsed.get(CURLUPART_PORT, CURLU_DEFAULT_PORT)};
    if (origin.scheme != "http" && origin.scheme != "https") return std::nullopt;
    origin.host = lowerCase(std::move(origin.host));
    return origin;
}

std::string resolveAddress(const std::string& base, const std::string& link) {
    Url url;
    return url.set(base) && url.set(link) ? url.get(CURLUPART_URL) : "";
}

std::string encodeFormValue(std::string_view value) {
    constexpr std::string_view digits = "0123456789ABCDEF";
    std::string encoded;
    // Unsigned, so that the shift gives a digit: 0xE9 becomes %E9, from 14 and 9.
    for (const unsigned char byte : value) {
        if (byte == '\n')
            encoded += "%0D%0A";
        else if (byte == ' ')
            encoded += '+';
        else if (byte < 128 && std::isalnum(byte))
            encoded += static_cast<char>(byte);
        else
            encoded += {'%', digits[byte >> 4], digits[byte & 15]};
    }
    return encoded;
}

bool hasControlCharacters(std::string_view text) {
    // Unsigned here too: where char is signed, the bytes of UTF-8 letters beyond ASCII would be
    // negative and count as below ' '.
    return std::ranges::any_of(text, [](unsigned char byte) { return byte < ' ' || byte == 127; });
}

}  // namespace ruxi
