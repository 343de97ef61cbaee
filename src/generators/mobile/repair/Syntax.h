#pragma once

/// A language, as far as its comments and strings go.
enum class Syntax { dart, kotlin, swift, typeScript, tsx };
