#include "engine/base/colour.h"

#include <array>

namespace ruxi {

Colour Colour::fromHex(std::string_view text) {
    std::array<int, 8> digits;
    digits.fill(15);
    std::size_t count = 0;
    for (const char sign : text) {
        if (count == digits.size()) break;
        if (sign >= '0' && sign <= '9')
            digits[count++] = sign - '0';
        else if (sign >= 'a' && sign <= 'f')
            digits[count++] = sign - 'a' + 10;
        else if (sign >= 'A' && sign <= 'F')
            digits[count++] = sign - 'A' + 10;
    }
    const auto channel = [&](int index) { return (digits[index * 2] * 16 + digits[index * 2 + 1]) / 255.0; };
    return {channel(0), channel(1), channel(2), channel(3)};
}

}  // namespace ruxi
