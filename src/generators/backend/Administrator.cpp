#include "generators/backend/Administrator.h"

#include "codegen/CodeGenerationError.h"

#include <crypt.h>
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
} // namespace

Task<QJsonObject> Administrator::values(CodeGenerationRequest request)
{
    using Kind = CodeGenerationError::Kind;
    static const QRegularExpression address(uR"(^[^\s@]+@[^\s@]+$)"_s);
    const QString email = request.adminEmail.trimmed().toLower();
    const QString username = request.adminUsername.trimmed();
    const QByteArray password = request.adminPassword.toUtf8();
    if (!email.contains(address) || password.isEmpty() || password.contains('\0'))
        throw CodeGenerationError(Kind::missingPrerequisite, qtTrId("generators.backend.noAdministrator"));
    if (password.size() > bcryptBytes)
        throw CodeGenerationError(Kind::missingPrerequisite, qtTrId("generators.backend.longPassword"));
    const QString hash = co_await onWorker([password] { return bcrypt(password); });
    co_return {
        {u"email"_s, email}, {u"username"_s, username.isEmpty() ? u"admin"_s : username}, {u"passwordHash"_s, hash}};
}
