#pragma once

#include <boost/describe.hpp>
#include <boost/mp11/list.hpp>

#include <utility>

namespace Zolvan {

/// What `BOOST_DESCRIBE_STRUCT` says of a record: a plain struct that can be copied, without bases
/// or C arrays.
template <class Record>
class RecordDescription {
    /// Initialises a member of any type.
    struct Anything {
        template <class T>
        operator T&() const&;
        template <class T>
        operator T&() const&&;
    };

    template <size_t... Indices>
    static constexpr bool HasMembers(std::index_sequence<Indices...>)
    {
        return requires { Record{(void(Indices), Anything{})...}; };
    }

public:
    using Fields = boost::describe::describe_members<Record, boost::describe::mod_public>;
    static constexpr size_t Count = boost::mp11::mp_size<Fields>::value;
    static constexpr bool Complete = HasMembers(std::make_index_sequence<Count>()) &&
                                     !HasMembers(std::make_index_sequence<Count + 1>());
};

template <class Record>
constexpr auto CheckedFields()
{
    static_assert(RecordDescription<Record>::Complete,
                  "Name every member of this record in its BOOST_DESCRIBE_STRUCT: one that is left "
                  "out is neither sent nor saved");
    return typename RecordDescription<Record>::Fields();
}

/// A record's fields in order, for `mp_for_each`.
template <class Record>
using RecordFields = decltype(CheckedFields<Record>());

} // namespace Zolvan
