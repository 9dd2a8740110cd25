/*
 * Wraps OpenSSL for random names, digests, password keys and text encodings, with raw bytes
 * carried in std::string. SecureBytes feeds NewToken and NewGuid, which only reshape its output
 * through ToBase64 and ToHex. A failing random source, digest or key derivation throws, while text
 * that cannot be decoded gives an empty optional.
 */
#include "system/Secure.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <stdexcept>

namespace zandrel {

namespace {

unsigned char* Raw(std::string& text) {
    return reinterpret_cast<unsigned char*>(text.data());
}
const unsigned char* Raw(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

}  // namespace

std::string SecureBytes(std::size_t count) {
    std::string bytes(count, '\0');
    if (RAND_bytes(Raw(bytes), static_cast<int>(count)) != 1) throw std::runtime_error("no secure random source");
    return bytes;
}

std::string NewToken() {
    std::string token = ToBase64(SecureBytes(32));
    for (char& letter : token) {
        if (letter == '+') letter = '-';
        if (letter == '/') letter = '_';
    }
    // 32 bytes become 44 characters, of which exactly one is '='. Another byte count could leave
    // none or two.
    token.pop_back();  // the padding
    return token;
}

std::string NewGuid() {
    std::string bytes = SecureBytes(16);
    bytes[6] = static_cast<char>((bytes[6] & 0x0F) | 0x40);  // version 4: random
    // The two highest bits become 10, so the first digit of the fourth group is 8, 9, a or b.
    bytes[8] = static_cast<char>((bytes[8] & 0x3F) | 0x80);
    std::string guid = ToHex(bytes);
    // Ascending order matters: each place already counts the dashes inserted before it.
    for (const std::size_t place : {8, 13, 18, 23})
        guid.insert(place, 1, '-');
    return guid;
}

std::string Sha256(std::string_view bytes) {
    std::string digest(32, '\0');
    if (EVP_Digest(bytes.data(), bytes.size(), Raw(digest), nullptr, EVP_sha256(), nullptr) != 1) {
        throw std::runtime_error("no SHA-256");
    }
    return digest;
}

std::string PasswordKey(std::string_view password, std::string_view salt) {
    constexpr std::uint64_t ROUNDS = 32768;
    constexpr std::uint64_t BLOCKS = 8;
    // scrypt needs about 128 * 8 * 32768 bytes here, which is 32 MiB. Raising ROUNDS or BLOCKS may
    // need a higher limit, or the call fails; it also changes every key, so stored ones no longer
    // match.
    constexpr std::uint64_t MOST_MEMORY = 64U << 20U;
    std::string key(32, '\0');
    if (EVP_PBE_scrypt(password.data(), password.size(), Raw(salt), salt.size(), ROUNDS, BLOCKS, 1, MOST_MEMORY,
                       Raw(key), key.size()) != 1) {
        throw std::runtime_error("no scrypt");
    }
    return key;
}

bool AreSameSecret(std::string_view one, std::string_view other) {
    // Only the length check may end early; CRYPTO_memcmp looks at every byte wherever the first
    // difference is.
    return one.size() == other.size() && CRYPTO_memcmp(one.data(), other.data(), one.size()) == 0;
}

std::string ToHex(std::string_view bytes) {
    static constexpr char DIGITS[] = "0123456789abcdef";
    std::string text;
    text.reserve(bytes.size() * 2);
    for (const char signedByte : bytes) {
        const auto byte = static_cast<unsigned char>(signedByte);
        text += DIGITS[byte >> 4U];
        text += DIGITS[byte & 0x0FU];
    }
    return text;
}

std::string ToBase64(std::string_view bytes) {
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // the library ends it with a zero byte
    text.resize(static_cast<std::size_t>(EVP_EncodeBlock(Raw(text), Raw(bytes), static_cast<int>(bytes.size()))));
    return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
    // Counts from the first '=' to the end, so a '=' in the middle makes the count too large or
    // leaves a last character that is not '='.
    const std::size_t padding = text.size() - std::min(text.find('='), text.size());
    if (padding > 2 || text.size() % 4 != 0 || (padding > 0 && text.back() != '=')) return std::nullopt;
    std::string bytes(text.size() / 4 * 3, '\0');
    const int length = EVP_DecodeBlock(Raw(bytes), Raw(text), static_cast<int>(text.size()));
    if (length < 0 || static_cast<std::size_t>(length) != bytes.size()) return std::nullopt;
    // The decoder counts padding as zero bytes: "TQ==" gives 3 bytes, and cutting 2 leaves "M".
    bytes.resize(bytes.size() - padding);
    return bytes;
}

}  // namespace zandrel
