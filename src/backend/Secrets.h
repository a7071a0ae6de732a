#pragma once

#include <string>
#include <string_view>

namespace Zolvan::Backend::Secrets {

/// Call before anything else here.
void Initialize();

/// 32 random bytes as 64 hex digits.
std::string NewToken();
std::string NewGuid();

/// The only form in which a token or ticket is stored.
std::string Digest(std::string_view secret);

/// Takes the same time wherever the two differ.
bool Equal(std::string_view left, std::string_view right);

/// Argon2id: each of these takes about 0.1 s and 64 MiB.
std::string HashPassword(std::string_view password);
bool VerifyPassword(const std::string& hash, std::string_view password);

} // namespace Zolvan::Backend::Secrets
