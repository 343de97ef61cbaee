/*
 * Lists the kinds of copied text and gives each a fixed name.
 */
#pragma once

#include "base/EnumTable.h"

#include <QStringView>

enum class ClipboardContentType { text, code, url, filePath };

// Stored entries are read back through these names, so a changed name would no longer match older
// entries.
inline constexpr auto clipboardContentTypeNames = enumTable<ClipboardContentType, QStringView>({
    {ClipboardContentType::text, u"text"},
    {ClipboardContentType::code, u"code"},
    {ClipboardContentType::url, u"url"},
    {ClipboardContentType::filePath, u"filePath"},
});

/// The type's name in stored entries and prompts.
constexpr QStringView name(ClipboardContentType type)
{
    return clipboardContentTypeNames[int(type)];
}
