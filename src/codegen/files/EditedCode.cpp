#include "codegen/files/EditedCode.h"

#include <QCryptographicHash>
#include <QRegularExpression>
#include <vector>

using namespace Qt::StringLiterals;

namespace {
/// A line, or a comment on lines of its own.
struct Piece
{
    QString code; ///< without the comment at the end of the line; just a line break if the whole piece is a comment
    QString text;
    bool isCode; ///< neither a comment nor an empty line
};

std::vector<Piece> piecesOf(const QString& text)
{
    static const QRegularExpression piece(
        uR"((?:^[ \t]*(?://(?:[ /].*)?|(?:#|--)(?: .*)?|/\*[\s\S]*?\*/|<!--[\s\S]*?-->|"""\w[\s\S]*?""")\n)+|^(?<code>.*?)(?:[ \t]+(?://|#) .*)?\n)"_s,
        QRegularExpression::MultilineOption);
    std::vector<Piece> pieces;
    for (const QRegularExpressionMatch& match : piece.globalMatch(text)) {
        const QString code = match.hasCaptured(u"code") ? match.captured(u"code") : u"\n"_s;
        pieces.push_back({code, match.captured(), !code.trimmed().isEmpty()});
    }
    return pieces;
}

/// For each position in both texts, how much they have in common from there on. Code counts more than the rest.
std::vector<std::vector<int>> commonParts(const std::vector<Piece>& first, const std::vector<Piece>& second)
{
    std::vector common(first.size() + 1, std::vector<int>(second.size() + 1));
    for (size_t i = first.size(); i-- > 0;) {
        for (size_t j = second.size(); j-- > 0;)
            common[i][j] = first[i].code == second[j].code ? common[i + 1][j + 1] + (first[i].isCode ? 4 : 1)
                                                           : std::max(common[i + 1][j], common[i][j + 1]);
    }
    return common;
}
} // namespace

bool hasOnlyNewComments(const QString& edited, const QString& generated, const QByteArray& earlierHash)
{
    const auto isEarlier = [&](const QString& text) {
        return QCryptographicHash::hash(text.toUtf8(), QCryptographicHash::Sha256).toHex() == earlierHash;
    };
    if (isEarlier(generated))
        return true;
    const std::vector<Piece> editedPieces = piecesOf(edited), generatedPieces = piecesOf(generated);
    const std::vector<std::vector<int>> common = commonParts(editedPieces, generatedPieces);
    // `certain` was in the earlier version. `doubtful` has the comments and empty lines in between that only one of the
    // files has: either somebody added them, or the template changed.
    QStringList certain = {{}}, doubtful;
    const auto add = [&](const Piece& piece, bool isCertain) {
        if (isCertain) {
            certain.last() += piece.text;
        } else if (!piece.isCode) {
            doubtful << piece.text;
            certain << QString();
        }
    };
    for (size_t i = 0, j = 0; i < editedPieces.size() || j < generatedPieces.size();) {
        if (i < editedPieces.size() && j < generatedPieces.size() && editedPieces[i].code == generatedPieces[j].code) {
            add(editedPieces[i], true);
            ++i, ++j;
        } else if (j == generatedPieces.size() || (i < editedPieces.size() && common[i + 1][j] >= common[i][j + 1])) {
            add(editedPieces[i++], false);
        } else {
            add(generatedPieces[j], generatedPieces[j].isCode);
            ++j;
        }
    }
    constexpr int mostDoubtful = 12;
    if (doubtful.size() > mostDoubtful)
        return false;
    for (int choice = 0; choice < 1 << doubtful.size(); ++choice) {
        QString text = certain.first();
        for (int index = 0; index < doubtful.size(); ++index)
            text += (choice >> index & 1 ? doubtful[index] : QString()) + certain[index + 1];
        if (isEarlier(text))
            return true;
    }
    return false;
}
