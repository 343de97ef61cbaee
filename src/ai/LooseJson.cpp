/*
 * Finds arrays and objects in a model's answer with a forgiving recursive parser. The reader jumps
 * from bracket to bracket and tries to read a value at each. Its methods share one position, which
 * moves forward as they take text, and return nothing when the text doesn't fit. Where the
 * position stands after such a failure decides whether the search goes on.
 */
#include "ai/LooseJson.h"

#include <optional>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
class Reader
{
public:
    explicit Reader(const QString& text) : m_text(text) {}

    QList<QJsonValue> readAll()
    {
        QList<QJsonValue> values;
        // After a value, the search goes on behind it. After a failure, it goes on one character
        // behind the failed bracket, so "{x} [1]" still yields [1]. If the failure came at the end
        // of the text, the JSON was cut off and the search ends: `[{"a":1}, {"b"` yields nothing,
        // not even the complete inner object.
        for (qsizetype begin = nextBracket(0); begin >= 0;) {
            m_position = begin;
            const std::optional<QJsonValue> value = readValue();
            if (value)
                values << *value;
            else if (m_position >= m_text.size())
                break;
            begin = nextBracket(value ? m_position : begin + 1);
        }
        return values;
    }

private:
    qsizetype nextBracket(qsizetype from) const
    {
        static const QRegularExpression bracket(uR"([\[{])"_s);
        return m_text.indexOf(bracket, from);
    }

    QRegularExpressionMatch take(const QRegularExpression& pattern)
    {
        // The pattern has to match right at the position, not somewhere behind it. Without a
        // match, the position stays, so callers can try another pattern.
        const QRegularExpressionMatch match = pattern.match(m_text, m_position, QRegularExpression::NormalMatch,
                                                            QRegularExpression::AnchorAtOffsetMatchOption |
                                                                QRegularExpression::DontCheckSubjectStringMatchOption);
        if (match.hasMatch())
            m_position = match.capturedEnd();
        return match;
    }

    /// Skips whitespace, commas, and comments. If the bracket comes next, takes it and returns true.
    bool takeEnd(QChar bracket)
    {
        // Commas count as whitespace, so "[1 2,,3]" has three elements.
        static const QRegularExpression idle(uR"((?:[\s,]|//.*|#.*|/\*[\s\S]*?\*/)*)"_s);
        take(idle);
        const bool isEnd = m_position < m_text.size() && m_text[m_position] == bracket;
        m_position += isEnd;
        return isEnd;
    }

    /// Reads the value at this position. Returns nothing if there's none.
    std::optional<QJsonValue> readValue()
    {
        // Limits the recursion. Inside 50 open brackets, the position jumps to the end, which
        // makes `readAll` stop too.
        constexpr int maxDepth = 50;
        if (m_depth >= maxDepth)
            m_position = m_text.size();
        if (m_position >= m_text.size())
            return {};
        const QChar first = m_text[m_position];
        if (first != u'{' && first != u'[')
            return readScalar();
        ++m_position;
        ++m_depth;
        const std::optional<QJsonValue> value = first == u'{' ? readObject() : readArray();
        --m_depth;
        return value;
    }

    std::optional<QJsonValue> readArray()
    {
        QJsonArray array;
        while (!takeEnd(u']')) {
            const std::optional<QJsonValue> element = readValue();
            if (!element)
                return {};
            array << *element;
        }
        return array;
    }

    std::optional<QJsonValue> readObject()
    {
        static const QRegularExpression colon(uR"(\s*:\s*)"_s);
        QJsonObject object;
        while (!takeEnd(u'}')) {
            // Keys can be unquoted, and a number or word becomes its text. If a key occurs twice,
            // the last value wins.
            const std::optional<QJsonValue> key = readScalar();
            if (!key || !take(colon).hasMatch())
                return {};
            const std::optional<QJsonValue> value = readValue();
            if (!value)
                return {};
            object[key->toVariant().toString()] = *value;
        }
        return object;
    }

    std::optional<QJsonValue> readScalar()
    {
        // The possessive `*+` keeps a failed match from backtracking through a long string.
        static const QRegularExpression string(uR"re("((?:[^"\\]|\\.)*+)"|'((?:[^'\\]|\\.)*+)')re"_s,
                                               QRegularExpression::DotMatchesEverythingOption);
        static const QRegularExpression escape(uR"(\\(.))"_s, QRegularExpression::DotMatchesEverythingOption);
        static const QRegularExpression word(uR"([\w.$+-]+)"_s, QRegularExpression::UseUnicodePropertiesOption);
        if (const auto match = take(string); match.hasMatch()) {
            const QJsonArray exact = QJsonDocument::fromJson(u"[%1]"_s.arg(match.captured()).toUtf8()).array();
            return exact.isEmpty() ? match.captured(match.lastCapturedIndex()).replace(escape, u"\\1"_s)
                                   : exact.first();
        }
        if (QStringView(m_text).sliced(m_position).startsWith(u'"'))
            m_position = m_text.size(); // the string never ends
        const QString text = take(word).captured();
        const QString lower = text.toLower();
        if (text.isEmpty())
            return {};
        if (lower == u"true" || lower == u"false")
            return lower == u"true";
        // A JSON null is a value, unlike the empty result above, which means that nothing could be
        // read.
        if (lower == u"null" || lower == u"none")
            return QJsonValue();
        bool isNumber = false;
        const double number = text.toDouble(&isNumber);
        // "-1.5" becomes a number, "gpt-4" stays text.
        return isNumber ? QJsonValue(number) : QJsonValue(text);
    }

    const QString m_text;
    qsizetype m_position = 0;
    int m_depth = 0;
};
} // namespace

QList<QJsonValue> LooseJson::valuesIn(const QString& text)
{
    return text.isValidUtf16() ? Reader(text).readAll() : QList<QJsonValue>(); // `take` doesn't check this
}
