#pragma once

#include <QString>

namespace NodeJSCode {
/// Whether a reply is JavaScript, without a comment where code should be.
bool isValidCodeResponse(const QString& reply);
} // namespace NodeJSCode
