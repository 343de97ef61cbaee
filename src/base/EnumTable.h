#pragma once

#include <cstddef>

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
