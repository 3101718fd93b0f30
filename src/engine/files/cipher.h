#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace ruxi {

// Enciphers bytes under a text key (AES-256-CBC) and authenticates them, so that neither
// damaged bytes nor another key's ever come back as data. Make one for a key and
// keep it: deriving its keys takes longer than a small file. Any thread may use it.
class Cipher {
  public:
    explicit Cipher(std::string_view key);  // an empty key throws a ProgramError
    Cipher(Cipher&&) noexcept;
    Cipher& operator=(Cipher&&) noexcept;
    ~Cipher();

    // A random IV, the ciphertext, and a MAC over both.
    std::string encipher(std::string_view bytes) const;

    // Nothing when the MAC does not match.
    std::optional<std::string> decipher(std::string_view enciphered) const;

  private:
    struct Machine;
    std::unique_ptr<Machine> machine_;
};

}  // namespace ruxi
