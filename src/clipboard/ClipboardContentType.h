#pragma once

#include <QStringView>

enum class ClipboardContentType { text, code, url, filePath };

inline constexpr QStringView clipboardContentTypeNames[] = {u"text", u"code", u"url", u"filePath"};

/// As records and prompts spell it.
constexpr QStringView name(ClipboardContentType type)
{
    return clipboardContentTypeNames[int(type)];
}
