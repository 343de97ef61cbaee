/*
 * Reads pasted instructions for starting a server, and converts argument lists to text and back.
 * `read` tries JSON first and otherwise splits the text into words, from which it takes variables,
 * the command and the arguments. `splitArguments` also tries JSON before it scans the characters
 * itself. `joined` quotes and escapes words in the form that this scan understands.
 */
#include "mcp/editor/ServerLine.h"

#include "base/Json.h"

#include <QJsonArray>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
/// The text may be only part of a file, without the outer brackets or with a comma at the end.
QJsonValue jsonIn(QString text, QChar opening, QChar closing)
{
    text = text.trimmed();
    if (text.endsWith(u','))
        text.chop(1);
    // A pasted `"command": "npx",` becomes `{"command": "npx"}`.
    if (!text.startsWith(opening))
        text = opening + text + closing;
    try {
        return Json::parse(text.toUtf8());
    } catch (const JsonError&) {
        return {};
    }
}

/// Finds the object with a "command" or a "url" at any level.
QJsonObject serverIn(const QJsonObject& json)
{
    if (json[u"command"].isString() || json[u"url"].isString())
        return json;
    // Goes down through names such as "mcpServers" to the first match. A value that isn't an
    // object becomes an empty one, which ends the descent.
    for (const QJsonValue value : json) {
        if (const QJsonObject server = serverIn(value.toObject()); !server.isEmpty())
            return server;
    }
    return {};
}

QMap<QString, QString> textsIn(const QJsonValue& json)
{
    QMap<QString, QString> texts;
    // Going through variants turns numbers into text as well, so 8080 becomes "8080".
    for (const auto& [name, value] : json.toObject().toVariantMap().asKeyValueRange())
        texts.insert(name, value.toString());
    return texts;
}
} // namespace

ServerLine ServerLine::read(const QString& text)
{
    if (const QJsonObject server = serverIn(jsonIn(text, u'{', u'}').toObject()); !server.isEmpty()) {
        return {.env = textsIn(server[u"env"]),
                .command = server[u"command"].toString(),
                .args = server[u"args"].toVariant().toStringList(),
                .url = server[u"url"].toString(),
                .headers = textsIn(server[u"headers"])};
    }

    static const QRegularExpression assignment(uR"(\A([A-Za-z_]\w*)=(.*)\z)"_s,
                                               QRegularExpression::DotMatchesEverythingOption);
    ServerLine line{.args = splitArguments(text)};
    // For "$ KEY=1 npx -y a", this skips "$", stores KEY, takes "npx" as the command and leaves
    // "-y a" as arguments.
    while (!line.args.isEmpty() && line.command.isEmpty()) {
        const QString word = line.args.takeFirst();
        if (const QRegularExpressionMatch match = assignment.match(word); match.hasMatch())
            line.env.insert(match.captured(1), match.captured(2));
        else if (word != u"$") // the shell prompt
            line.command = word;
    }
    static const QRegularExpression webAddress(uR"(\Ahttps?://)"_s, QRegularExpression::CaseInsensitiveOption);
    if (line.command.contains(webAddress))
        return {.url = line.command};
    return line;
}

QStringList ServerLine::splitArguments(QString text)
{
    static const QRegularExpression continuation(uR"(\\\r?\n)"_s);
    text.remove(continuation);
    static const QRegularExpression key(uR"(\A\s*"args"\s*:)"_s);
    if (const QJsonValue list = jsonIn(QString(text).remove(key), u'[', u']'); list.isArray() && text.contains(u'"')) {
        const QStringList arguments = list.toVariant().toStringList();
        // Converting back shows whether each item was a text. A list with a number in it, such as
        // `["a", 1]`, isn't taken as JSON.
        if (QJsonArray::fromStringList(arguments) == list.toArray())
            return arguments;
    }

    QStringList arguments;
    // An empty optional means that no word has begun, so `""` still yields an empty argument.
    std::optional<QString> word;
    QChar quote;
    for (qsizetype index = 0; index < text.size(); ++index) {
        const QChar character = text[index];
        const QChar next = index + 1 < text.size() ? text[index + 1] : QChar();
        // Any other backslash is an ordinary character, as in a Windows path.
        if (character == u'\\' && quote != u'\'' && u"\\\"' "_s.contains(next)) {
            word = word.value_or(QString()) + next;
            ++index;
        } else if (quote.isNull() ? character == u'"' || character == u'\'' : character == quote) {
            // A quote only opens or closes a section within a word: `a"b c"d` is the single
            // argument `ab cd`.
            quote = quote.isNull() ? character : QChar();
            word = word.value_or(QString());
        } else if (!quote.isNull() || !character.isSpace()) {
            word = word.value_or(QString()) + character;
        } else if (word) {
            arguments << *std::exchange(word, std::nullopt);
        }
    }
    return word ? arguments << *word : arguments;
}

QString ServerLine::joined(const QStringList& arguments)
{
    // The second alternative matches empty text, which needs quotes to survive as an argument.
    static const QRegularExpression special(uR"([\s"'\\]|\A\z)"_s);
    QStringList words;
    for (QString word : arguments) {
        const bool isPlain = !word.contains(special);
        // Backslashes have to be doubled before quotes are escaped, or the new ones would be
        // doubled too.
        words << (isPlain ? word : u'"' + word.replace(u'\\', u"\\\\"_s).replace(u'"', u"\\\""_s) + u'"');
    }
    return words.join(u' ');
}
