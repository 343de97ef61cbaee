#pragma once

#include <QString>

namespace NodeJSCode {
/// Whether a reply is JavaScript, without a comment in place of what it should do.
bool isValidCodeResponse(const QString& reply);
} // namespace NodeJSCode
