#pragma once

#include <algorithm>
#include <functional>
#include <QByteArray>

/// Puts lines together from the pieces in which a program's output arrives, and hands on each without its line feed.
class ProcessLines
{
public:
    using Take = std::function<void(const QByteArray& line)>;

    explicit ProcessLines(Take take) : m_take(std::move(take)) {}

    void add(const QByteArray& piece)
    {
        qsizetype start = 0;
        for (qsizetype end; (end = piece.indexOf('\n', start)) >= 0; start = end + 1) {
            extend(QByteArrayView(piece).sliced(start, end - start));
            m_take(std::exchange(m_begun, {}));
        }
        extend(QByteArrayView(piece).sliced(start));
    }

    /// The output is over: what follows its last line feed is a line, too.
    void end()
    {
        if (!m_begun.isEmpty())
            m_take(std::exchange(m_begun, {}));
    }

private:
    /// A line can have many megabytes. `resize` grows it in place, where `append` would copy all of it.
    void extend(QByteArrayView bytes)
    {
        m_begun.resize(m_begun.size() + bytes.size());
        std::ranges::copy(bytes, m_begun.end() - bytes.size());
    }

    Take m_take;
    QByteArray m_begun;
};
