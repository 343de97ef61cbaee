/*
 * Measures how long it takes to parse about a megabyte of Markdown, next to md4c alone on the same
 * text. The pieces range from an ordinary tutorial to long runs of brackets, stars and quotes.
 * Both times are processor time of this thread, and only that of `parseMarkdown` becomes the
 * benchmark's own time.
 */
#include "Timing.h"
#include "ui/markdown/parsing/MarkdownParser.h"

#include <benchmark/benchmark.h>
#include <md4c.h>

using namespace Qt::StringLiterals;

namespace {

/// Only the parser, with callbacks that do nothing.
void parseAlone(const QByteArray& text)
{
    MD_PARSER parser{};
    parser.flags = MD_DIALECT_GITHUB;
    // A callback that returns anything but 0 would make md4c stop early.
    parser.enter_block = parser.leave_block = [](MD_BLOCKTYPE, void*, void*) { return 0; };
    parser.enter_span = parser.leave_span = [](MD_SPANTYPE, void*, void*) { return 0; };
    parser.text = [](MD_TEXTTYPE, const MD_CHAR*, MD_SIZE, void*) { return 0; };
    md_parse(text.constData(), MD_SIZE(text.size()), &parser, nullptr);
}

/// Reads a megabyte that repeats one piece of Markdown. "alone" is how many milliseconds the parser itself needs for
/// it.
void readAnswer(benchmark::State& state, const QString& piece)
{
    // The division rounds down: the piece of words has 502 characters, so it's repeated 1,992
    // times. A piece must not be empty.
    const QString answer = piece.repeated(1'000'000 / piece.size());
    // md4c gets UTF-8, and the conversion is left out of its time.
    const QByteArray text = answer.toUtf8();
    double alone = 0;
    for (auto _ : state) {
        alone += processorMilliseconds(Threads::thisOne, [&] { parseAlone(text); });
        // The benchmark library expects seconds, hence the division.
        state.SetIterationTime(processorMilliseconds(Threads::thisOne, [&] { parseMarkdown(answer, {}); }) / 1000);
    }
    state.counters["alone"] = alone / double(state.iterations());
}

const QString tutorial = uR"(## Install it

1. **Get** the [package](https://example.org/a_b):
   ```sh
   sudo apt install nginx
   ```
2. Open `nginx.conf`, and change *two* lines.

| Setting | Value |
|---|---|
| `user` | www-data |

)"_s;

} // namespace

// `UseManualTime` is needed for the library to use the time that `readAnswer` sets.
#define READ(name, piece) BENCHMARK_CAPTURE(readAnswer, name, piece)->UseManualTime()->Unit(benchmark::kMillisecond)
READ(tutorial, tutorial);
READ(words, u"Several words in a line. "_s.repeated(20) + u"\n\n"_s);
READ(brackets, u"["_s);
READ(bracketsInLines, u"["_s.repeated(200) + u'\n');
READ(stars, u"*"_s);
READ(starsInLines, u"*a **b "_s.repeated(30) + u'\n');
READ(quotes, u">"_s);
READ(quotesInLines, u"> "_s.repeated(100) + u"a\n"_s);
READ(linksInLines, u"[a]("_s.repeated(50) + u'\n');
