#include "generators/backend/Administrator.h"

#include "base/Files.h"
#include "codegen/CodeGenerationError.h"
#include "generators/backend/BackendPlan.h"

#include <crypt.h>
#include <QDir>
#include <QJsonArray>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
constexpr int bcryptCost = 10;  // same as in the services
constexpr int bcryptBytes = 72; // bcrypt ignores the rest

/// Hashes the password with the cost and salt of `other`, or with new ones.
QString bcrypt(const QByteArray& password, const QString& other = {})
{
    char salt[CRYPT_GENSALT_OUTPUT_SIZE];
    const char* generated = crypt_gensalt_rn("$2b$", bcryptCost, nullptr, 0, salt, sizeof salt);
    const QByteArray setting = other.isEmpty() ? QByteArray(generated) : other.toLatin1();
    const auto state = std::make_unique<crypt_data>();
    const char* hash = setting.isEmpty() ? nullptr : crypt_r(password.constData(), setting.constData(), state.get());
    if (!hash || *hash != '$')
        throw Error(u"bcrypt: "_s + qt_error_string(errno));
    return QString::fromLatin1(hash);
}

/// The password hashes in a service that earlier requests left in the folder, in any language. The latest is first.
QStringList existingHashes(CodeGenerationRequest request, const QString& folder)
{
    static const QRegularExpression hash(uR"(["'](\$2b\$\d\d\$[./\w]{53})["'])"_s);
    QStringList hashes;
    for (size_t i = 0; i < std::size(optionNames<BackendFramework>) && hashes.isEmpty(); ++i) {
        request.backendFramework = BackendFramework(i);
        for (const PlannedFile& file : BackendPlan::fixedFiles({request})) {
            const std::optional<QByteArray> text = readFileIfPresent(QDir(folder).filePath(file.path));
            for (const auto& found : hash.globalMatch(QString::fromUtf8(text.value_or(QByteArray()))))
                hashes << found.captured(1);
        }
    }
    return hashes;
}

QStringList withPassword(QStringList hashes, const QByteArray& password)
{
    if (hashes.isEmpty() || bcrypt(password, hashes.first()) != hashes.first())
        hashes.prepend(bcrypt(password));
    return hashes;
}
} // namespace

Task<QJsonObject> Administrator::values(CodeGenerationRequest request, QString folder)
{
    using Kind = CodeGenerationError::Kind;
    static const QRegularExpression address(uR"(^[^\s@]+@[^\s@]+$)"_s);
    const QString email = request.adminEmail.trimmed().toLower();
    const QString username = request.adminUsername.trimmed();
    const QByteArray password = request.adminPassword.toUtf8();
    QStringList hashes = existingHashes(request, folder);
    if (!email.contains(address) || (password.isEmpty() && hashes.isEmpty()) || password.contains('\0'))
        throw CodeGenerationError(Kind::missingPrerequisite, qtTrId("generators.backend.noAdministrator"));
    if (password.size() > bcryptBytes)
        throw CodeGenerationError(Kind::missingPrerequisite, qtTrId("generators.backend.longPassword"));
    if (!password.isEmpty())
        hashes = co_await onWorker([hashes, password] { return withPassword(hashes, password); });
    co_return {{u"email"_s, email},
               {u"username"_s, username.isEmpty() ? u"admin"_s : username},
               {u"passwordHash"_s, hashes.first()},
               {u"replacedHashes"_s, QJsonArray::fromStringList(hashes.sliced(1))}};
}
