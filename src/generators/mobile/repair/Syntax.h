#pragma once

/// A language, as far as comments and strings are concerned.
enum class Syntax { dart, kotlin, swift, typeScript, tsx };
