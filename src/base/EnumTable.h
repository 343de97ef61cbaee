#pragma once

#include <array>
#include <cstddef>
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

/// Turns pairs into an array of their second values, with the enum's values as indexes. If the rows aren't in the
/// enum's order, it doesn't compile.
template <typename Enum, typename Value, size_t count>
consteval std::array<Value, count> enumTable(const std::pair<Enum, Value> (&rows)[count])
{
    if (!isInEnumOrder(rows, &std::pair<Enum, Value>::first))
        throw "The rows aren't in the order of the enum";
    return [&]<size_t... index>(std::index_sequence<index...>) {
        return std::array<Value, count>{rows[index].second...};
    }(std::make_index_sequence<count>());
}
