#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Zolvan {

/// A JSON value. Integers are exact to 64 bits and an object keeps its keys in the order they were
/// set. Reading never fails: a missing key is null, and a value of another kind gives the fallback.
/// For described records use `RecordJson` instead.
class Json {
public:
    struct Member;
    using Items = std::vector<Json>;
    using Members = std::vector<Member>;

    Json();
    Json(bool flag);
    Json(int64_t whole);
    Json(std::integral auto whole) : Json(static_cast<int64_t>(whole)) {}
    Json(double fraction);
    /// Keeps the shortest decimal form of the float: 0.1f is written "0.1".
    Json(float fraction);
    Json(std::string string);
    Json(std::string_view string);
    Json(const char* string);

    // Out of line, as `Member` is not complete here.
    Json(const Json&);
    Json(Json&&) noexcept;
    Json& operator=(const Json&);
    Json& operator=(Json&&) noexcept;
    ~Json();

    static Json Array();
    static Json Array(Items items);
    /// `Json::Object({{"login", login}, {"age", 3}})`.
    static Json Object(Members members);
    static Json Object();

    /// Empty when the text is malformed or nested absurdly deep.
    static std::optional<Json> Parse(std::string_view text);
    /// One line, or indented when `pretty`. Numbers that are not finite become null.
    std::string ToString(bool pretty = false) const;

    bool IsNull() const { return kind == Kind::Null; }
    bool IsBool() const { return kind == Kind::Bool; }
    bool IsInteger() const { return kind == Kind::Integer; }
    bool IsNumber() const { return IsInteger() || kind == Kind::Fraction; }
    bool IsString() const { return kind == Kind::String; }
    bool IsArray() const { return kind == Kind::Array; }
    bool IsObject() const { return kind == Kind::Object; }

    bool AsBool(bool fallback = false) const;
    int64_t AsInteger(int64_t fallback = 0) const;
    double AsNumber(double fallback = 0) const;
    /// These three are empty for a value of another kind.
    const std::string& AsString() const { return text; }
    const Items& AsArray() const { return items; }
    const Members& AsObject() const { return members; }

    const Json& operator[](std::string_view key) const;

    /// Adds or replaces a key; a value that is not an object becomes one first.
    void Set(std::string_view key, Json member);
    void Remove(std::string_view key);
    /// Appends an item; a value that is not an array becomes one first.
    void Add(Json item);

    bool operator==(const Json& other) const;

private:
    enum class Kind : uint8_t { Null, Bool, Integer, Fraction, String, Array, Object };

    Kind kind = Kind::Null;
    int64_t integer = 0; ///< Also holds a flag.
    double number = 0;
    std::string text;
    Items items;
    Members members;
};

struct Json::Member {
    std::string key;
    Json value;

    bool operator==(const Member& other) const { return key == other.key && value == other.value; }
};

} // namespace Zolvan
