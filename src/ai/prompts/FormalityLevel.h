/*
 * Says how formal a text should be; `FormattingContext` starts with `automatic`.
 */
#pragma once

enum class FormalityLevel { formal, casual, automatic };
