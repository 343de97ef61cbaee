#pragma once

#include <algorithm>
#include <functional>
#include <QByteArray>

/// Assembles lines from a program's output, which arrives in pieces. Passes on each line without its line break.
class ProcessLines
{
public:
    using LineHandler = std::function<void(const QByteArray& line)>;

    explicit ProcessLines(LineHandler onLine) : m_onLine(std::move(onLine)) {}

    void add(const QByteArray& piece)
    {
        qsizetype start = 0;
        for (qsizetype end; (end = piece.indexOf('\n', start)) >= 0; start = end + 1) {
            extend(QByteArrayView(piece).sliced(start, end - start));
            m_onLine(std::exchange(m_incompleteLine, {}));
        }
        extend(QByteArrayView(piece).sliced(start));
    }

    /// The output has ended, so whatever follows the last line break is also a line.
    void end()
    {
        if (!m_incompleteLine.isEmpty())
            m_onLine(std::exchange(m_incompleteLine, {}));
    }

private:
    /// A line can have many megabytes. `resize` extends it in place, whereas `append` would copy everything.
    void extend(QByteArrayView bytes)
    {
        m_incompleteLine.resize(m_incompleteLine.size() + bytes.size());
        std::ranges::copy(bytes, m_incompleteLine.end() - bytes.size());
    }

    LineHandler m_onLine;
    QByteArray m_incompleteLine;
};
