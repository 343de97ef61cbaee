#pragma once

#include <array>
#include <cstddef>
#include <string_view>
#include <utility>

/// For `static_assert`: whether the rows are in the order of the enum, so that its values can be used as indexes.
template <typename Row, size_t count, typename Enum>
consteval bool isInEnumOrder(const Row (&table)[count], Enum Row::* key)
{
    for (size_t index = 0; index < count; ++index) {
        if (table[index].*key != Enum(index))
            return false;
    }
    return true;
}

/// Whether the enum has a name for this value. The compiler describes any other value as a cast, such as "(Color)3".
template <auto value> consteval bool hasName()
{
    const std::string_view description = __PRETTY_FUNCTION__;
    const char start = description[description.rfind(')') + 1];
    return start < '0' || start > '9';
}

/// Turns pairs into an array of their second values, with the enum's values as indexes. If a row is missing or in the
/// wrong place, it doesn't compile.
template <typename Enum, typename Value, size_t count>
consteval std::array<Value, count> enumTable(const std::pair<Enum, Value> (&rows)[count])
{
    if (!isInEnumOrder(rows, &std::pair<Enum, Value>::first) || hasName<Enum(count)>())
        throw "The rows don't match the enum";
    return [&]<size_t... index>(std::index_sequence<index...>) {
        return std::array<Value, count>{rows[index].second...};
    }(std::make_index_sequence<count>());
}
