#pragma once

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
            m_begun += piece.sliced(start, end - start);
            m_take(std::exchange(m_begun, {})); // not copied: a line can have many megabytes
        }
        m_begun += piece.sliced(start);
    }

    /// The output is over: what follows its last line feed is a line, too.
    void end()
    {
        if (!m_begun.isEmpty())
            m_take(std::exchange(m_begun, {}));
    }

private:
    Take m_take;
    QByteArray m_begun;
};
