#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

namespace zandrel {

/// Bytes that nobody can foresee: for tokens, nonces and names that must not be guessed.
std::string SecureBytes(std::size_t count);

/// 43 letters, digits, - and _ that nobody can guess.
std::string NewToken();

/// A random GUID in its usual form: 36 characters, hexadecimal groups of 8, 4, 4, 4 and 12.
std::string NewGuid();

/// The digest as 32 bytes.
std::string Sha256(std::string_view bytes);

/// What is kept of a password: 32 bytes that take a tenth of a second and 32 MB to compute, so that nobody tries many.
std::string PasswordKey(std::string_view password, std::string_view salt);

/// Takes as long for equal texts as for different ones of that length.
bool AreSameSecret(std::string_view one, std::string_view other);

/// Two lower-case digits for each byte.
std::string ToHex(std::string_view bytes);

std::string ToBase64(std::string_view bytes);
/// None when the text is not base64.
std::optional<std::string> FromBase64(std::string_view text);

}  // namespace zandrel
