/*
 * Wraps libsodium for random tokens and ids, digests and password hashes. Tokens, ids and digests
 * are returned as lower-case hex text made by Hex, while a password hash keeps the library's own
 * text form.
 */
#include "backend/Secrets.h"

#include <sodium.h>

#include <array>
#include <span>
#include <stdexcept>

namespace Zolvan::Backend::Secrets {
namespace {

std::string Hex(std::span<const unsigned char> bytes)
{
    std::string text(bytes.size() * 2, '\0');
    // The library also writes a closing zero. The extra 1 lets it land on the string's own
    // terminator.
    sodium_bin2hex(text.data(), text.size() + 1, bytes.data(), bytes.size());
    return text;
}

} // namespace

void Initialize()
{
    // A repeated call returns 1, which is no failure.
    if (sodium_init() < 0)
        throw std::runtime_error("cannot initialise libsodium");
}

std::string NewToken()
{
    std::array<unsigned char, 32> bytes;
    randombytes_buf(bytes.data(), bytes.size());
    return Hex(bytes);
}

std::string NewGuid()
{
    std::array<unsigned char, 16> bytes;
    randombytes_buf(bytes.data(), bytes.size());
    bytes[6] = (bytes[6] & 0x0F) | 0x40; // Version 4 (random).
    bytes[8] = (bytes[8] & 0x3F) | 0x80; // The RFC 4122 variant.

    std::string text = Hex(bytes);
    // The positions count in the finished text, so they must ascend: each hyphen shifts what
    // follows and leaves groups of 8, 4, 4, 4 and 12 digits.
    for (const size_t position : {8, 13, 18, 23})
        text.insert(position, 1, '-');
    return text;
}

std::string Digest(std::string_view secret)
{
    std::array<unsigned char, crypto_generichash_BYTES> digest;
    crypto_generichash(digest.data(), digest.size(),
                       reinterpret_cast<const unsigned char*>(secret.data()), secret.size(),
                       nullptr, 0);
    return Hex(digest);
}

// Digests have one length whatever the inputs have, which the fixed-size comparison needs.
bool Equal(std::string_view left, std::string_view right)
{
    const std::string leftDigest = Digest(left);
    const std::string rightDigest = Digest(right);
    return sodium_memcmp(leftDigest.data(), rightDigest.data(), leftDigest.size()) == 0;
}

std::string HashPassword(std::string_view password)
{
    // The text includes the salt and the cost settings, so verifying needs nothing else stored,
    // and old hashes still verify if the limits here change.
    char hash[crypto_pwhash_STRBYTES];
    if (crypto_pwhash_str_alg(
            hash, password.data(), password.size(), crypto_pwhash_OPSLIMIT_INTERACTIVE,
            crypto_pwhash_MEMLIMIT_INTERACTIVE, crypto_pwhash_ALG_ARGON2ID13) != 0)
        throw std::runtime_error("not enough memory to hash a password");
    return hash;
}

bool VerifyPassword(const std::string& hash, std::string_view password)
{
    return crypto_pwhash_str_verify(hash.c_str(), password.data(), password.size()) == 0;
}

} // namespace Zolvan::Backend::Secrets
