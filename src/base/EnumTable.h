#pragma once

#include <array>
#include <cstddef>
#include <utility>

/// Whether row N is that of the enum's value N, so that a value can be the index. For a `static_assert`.
template <typename Row, size_t count, typename Enum>
consteval bool isInEnumOrder(const Row (&table)[count], Enum Row::* key)
{
    for (size_t index = 0; index < count; ++index) {
        if (table[index].*key != Enum(index))
            return false;
    }
    return true;
}

/// For rows that don't name their value of the enum: what stands beside the values, with a value as index. Rows in
/// another order than the enum's don't compile.
template <typename Enum, typename Value, size_t count>
consteval std::array<Value, count> enumTable(const std::pair<Enum, Value> (&rows)[count])
{
    if (!isInEnumOrder(rows, &std::pair<Enum, Value>::first))
        throw "A row isn't where its value of the enum is";
    return [&]<size_t... index>(std::index_sequence<index...>) {
        return std::array<Value, count>{rows[index].second...};
    }(std::make_index_sequence<count>());
}
