#include "generators/backend/Administrator.h"

#include "base/Files.h"
#include "codegen/CodeGenerationError.h"
#include "generators/backend/BackendPlan.h"

#include <crypt.h>
#include <QDir>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {
constexpr int bcryptCost = 10;  // as in the services
constexpr int bcryptBytes = 72; // it ignores what follows

QString bcrypt(const QByteArray& password)
{
    char salt[CRYPT_GENSALT_OUTPUT_SIZE];
    const auto state = std::make_unique<crypt_data>();
    const char* hash = crypt_gensalt_rn("$2b$", bcryptCost, nullptr, 0, salt, sizeof salt)
                           ? crypt_r(password.constData(), salt, state.get())
                           : nullptr;
    if (!hash || *hash != '$')
        throw Error(u"bcrypt: "_s + qt_error_string(errno));
    return QString::fromLatin1(hash);
}

/// That of the service which earlier orders have left in the folder, in any language; empty without one.
QString standingHash(CodeGenerationRequest request, const QString& folder)
{
    static const QRegularExpression hash(uR"(["'](\$2b\$\d\d\$[./\w]{53})["'])"_s);
    for (size_t i = 0; i < std::size(optionNames<BackendFramework>); ++i) {
        request.backendFramework = BackendFramework(i);
        for (const PlannedFile& file : BackendPlan::fixedFiles({request})) {
            const std::optional<QByteArray> text = readFileIfPresent(QDir(folder).filePath(file.path));
            if (const auto found = hash.match(QString::fromUtf8(text.value_or(QByteArray()))); found.hasMatch())
                return found.captured(1);
        }
    }
    return {};
}
} // namespace

Task<QJsonObject> Administrator::values(CodeGenerationRequest request, QString folder)
{
    using Kind = CodeGenerationError::Kind;
    static const QRegularExpression address(uR"(^[^\s@]+@[^\s@]+$)"_s);
    const QString email = request.adminEmail.trimmed().toLower();
    const QString username = request.adminUsername.trimmed();
    const QByteArray password = request.adminPassword.toUtf8();
    QString hash = password.isEmpty() ? standingHash(request, folder) : QString();
    if (!email.contains(address) || (password.isEmpty() && hash.isEmpty()) || password.contains('\0'))
        throw CodeGenerationError(Kind::missingPrerequisite, qtTrId("generators.backend.noAdministrator"));
    if (password.size() > bcryptBytes)
        throw CodeGenerationError(Kind::missingPrerequisite, qtTrId("generators.backend.longPassword"));
    if (hash.isEmpty())
        hash = co_await onWorker([password] { return bcrypt(password); });
    co_return {
        {u"email"_s, email}, {u"username"_s, username.isEmpty() ? u"admin"_s : username}, {u"passwordHash"_s, hash}};
}
