/*
 * Helps passes find their way around scanned code, by names and by brackets. Names of design
 * fields are filtered and joined into a piece of a regular expression, which callers can build
 * into larger patterns. The functions that work with brackets read the blanked code, so a brace in
 * a string or comment doesn't mislead them.
 */
#include "generators/mobile/repair/CodeSearch.h"

#include <QCache>

using namespace Qt::StringLiterals;

namespace {
/// Leaves out the fields of views, because other code can't access them.
QStringList declaredFields(const ScannedCode& source)
{
    static const QRegularExpression type =
        CodeSearch::pattern(uR"(\b(class|struct|interface|object|enum|protocol|extension) (?!.*: View\b))"_s);
    QStringList names;
    for (const QRegularExpressionMatch& match : source.matches(CodeSearch::pattern(uR"(\b(?:va[lr]|let) (\w+))"_s))) {
        // The bracket can be a brace or the parenthesis of a Kotlin constructor. A local variable
        // in `fun load() {` has the head "fun load()", which names no type, so it's skipped.
        if (const qsizetype owner = source.enclosing(match.capturedStart());
            owner >= 0 && CodeSearch::headOf(source, owner).contains(type))
            names << match.captured(1);
    }
    return names;
}
} // namespace

QRegularExpression CodeSearch::pattern(const QString& text)
{
    // One cache per thread needs no lock. The result is returned by value, so it stays valid after
    // its entry is evicted.
    thread_local QCache<QString, QRegularExpression> compiled(500);
    if (!compiled.contains(text)) {
        compiled.insert(text, new QRegularExpression(text, QRegularExpression::MultilineOption |
                                                               QRegularExpression::UseUnicodePropertiesOption));
        Q_ASSERT_X(compiled[text]->isValid(), qPrintable(text), qPrintable(compiled[text]->errorString()));
    }
    return *compiled[text];
}

QString CodeSearch::anyOf(const QStringList& names)
{
    // An empty group would match everywhere, hence `(?!)`. The order of names doesn't matter: in
    // "taskList", the alternative "task" fails at `nameEnd`, and "taskList" is tried next.
    return names.isEmpty() ? u"(?!)"_s : u"(?:%1)"_s.arg(names.join(u'|')) + nameEnd;
}

QStringList CodeSearch::captures(const ScannedCode& source, const QString& text)
{
    QStringList found;
    for (const QRegularExpressionMatch& match : source.matches(pattern(text)))
        found << match.captured(1);
    found.removeDuplicates();
    return found;
}

QString CodeSearch::fieldsMatching(const ScannedCode& source, const QList<EntityDefinition>& models,
                                   const std::function<bool(const FieldDefinition&)>& test)
{
    QStringList passed;
    QStringList failed = declaredFields(source);
    for (const EntityDefinition& model : models) {
        for (const FieldDefinition& field : model.fields)
            (test(field) ? passed : failed) << field.name;
    }
    // Has to wait until all models are seen, because a later one can fail a name that an earlier
    // one passed.
    passed.removeIf([&](const QString& name) { return failed.contains(name); });
    return anyOf(passed);
}

QString CodeSearch::fieldsOf(const ScannedCode& source, const QList<EntityDefinition>& models, FieldType::Kind kind,
                             std::optional<bool> isRequired)
{
    return fieldsMatching(source, models, [&](const FieldDefinition& field) {
        // Without `isRequired`, the field is compared with itself, which is always true.
        return field.type.kind == kind && field.isRequired == isRequired.value_or(field.isRequired);
    });
}

QString CodeSearch::headOf(const ScannedCode& source, qsizetype position)
{
    QString head;
    // Walks backwards. At ")" or "]", it jumps to the partner, so line breaks in a parameter list
    // don't end the head. Before the brace of `func f(a: Int) {`, it collects "func f()".
    while (--position >= 0 && !u"\n;{}(["_s.contains(source.code().at(position))) {
        head.prepend(source.code().at(position));
        if (const qsizetype open = source.matchingBracket(position); open >= 0) {
            head.prepend(source.code().at(open));
            position = open;
        }
    }
    return head.trimmed();
}

qsizetype CodeSearch::enclosingBlock(const ScannedCode& source, qsizetype position)
{
    // Parentheses and square brackets are passed over on the way out.
    do
        position = source.enclosing(position);
    while (position >= 0 && source.code().at(position) != u'{');
    return position;
}

bool CodeSearch::isInScope(const ScannedCode& source, qsizetype declaration, qsizetype use)
{
    // At the top level, `enclosing` gives -1, which has no partner either, so the scope reaches to
    // the end of the source. The same goes for a bracket that's never closed.
    const qsizetype end = source.matchingBracket(source.enclosing(declaration));
    return declaration < use && (end < 0 || use < end);
}

qsizetype CodeSearch::skipWhitespace(const ScannedCode& source, qsizetype position)
{
    // Comments are blank in this text, so they are skipped too.
    while (position < source.code().size() && source.code().at(position).isSpace())
        ++position;
    return position;
}

QString CodeSearch::indentationAt(const ScannedCode& source, qsizetype position)
{
    const QString& text = source.text();
    // On the first line, `lastIndexOf` gives -1, and the start becomes 0.
    const qsizetype start = QStringView(text).first(position).lastIndexOf(u'\n') + 1;
    qsizetype end = start;
    while (end < position && text.at(end).isSpace())
        ++end;
    return text.sliced(start, end - start);
}
