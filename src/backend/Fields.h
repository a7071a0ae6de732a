#pragma once

#include <nlohmann/json.hpp>

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Zolvan::Backend {

using Document = nlohmann::ordered_json;

/// Checked reading of request bodies. A missing or null key reads as its default, as it does in
/// the game; a value of the wrong kind refuses the call as a bad request.
namespace Fields {

Document ParseObject(std::string_view text);

std::string Text(const Document& object, const char* key);
int64_t Integer(const Document& object, const char* key);
Document Object(const Document& object, const char* key);

/// The GUID in the lower-case form in which ids are stored.
std::string CanonicalId(std::string text);
std::string Id(const Document& object, const char* key);
std::vector<std::string> Ids(const Document& object, const char* key);

} // namespace Fields
} // namespace Zolvan::Backend
