/*
 * Describes the Python backend as constant data: which files a project has and under which
 * conditions, which files belong to an entity, and how people install, run, and open the service.
 * `pythonTraits` at the end ties the tables together. The roles link them to PythonStack, which
 * applies its stricter checks to the manifest and the routes.
 */
#include "generators/backend/python/PythonTraits.h"

using When = BackendFile::When;

namespace {
// Folders that exist only with logins have their `__init__.py` under the same condition as their
// modules, so a project without logins gets no empty packages. A new module in app/auth or
// app/scripts needs that condition, too. requirements.txt is also the name that
// `PythonStack::install` gives to pip, so both have to change together.
constexpr BackendFile files[] = {
    {u"requirements.txt", FileRole::manifest},
    {u".gitignore"},
    {u".env.example"},
    {u"main.py", FileRole::entry},
    {u"app/__init__.py"},
    {u"app/responses.py"},
    {u"app/config.py"},
    {u"app/database.py"},
    {u"app/db/schema.sql", FileRole::schema, When::withSql},
    {u"app/records.py", FileRole::other, When::withEntities},
    {u"app/storage.py", FileRole::other, When::withEntities},
    {u"app/validation.py", FileRole::other, When::withEntities},
    {u"app/models/__init__.py"},
    {u"app/routes/__init__.py"},
    {u"app/schemas/__init__.py"},
    {u"app/auth/__init__.py", FileRole::other, When::withLogins},
    {u"app/auth/accounts.py", FileRole::other, When::withLogins},
    {u"app/auth/config.py", FileRole::other, When::withLogins},
    {u"app/auth/dependencies.py", FileRole::other, When::withLogins},
    {u"app/auth/mail.py", FileRole::other, When::withLogins},
    {u"app/auth/schemas.py", FileRole::other, When::withLogins},
    {u"app/auth/sessions.py", FileRole::other, When::withLogins},
    {u"app/auth/utils.py", FileRole::other, When::withLogins},
    {u"app/routes/auth.py", FileRole::other, When::withLogins},
    {u"app/routes/users.py", FileRole::other, When::withLogins},
    {u"app/scripts/__init__.py", FileRole::other, When::withLogins},
    {u"app/scripts/seed_admin.py", FileRole::other, When::withLogins},
};

// Python has a third file for an entity, the payload in app/schemas, next to the model and the
// route that Node.js has as well. Only the route has to assign `router` to be accepted.
constexpr EntityFile entityFiles[] = {
    {FileRole::model, u"app/models/%1.py", true, u"model.py"},
    {FileRole::payload, u"app/schemas/%1.py", true, u"schema.py"},
    {FileRole::route, u"app/routes/%1.py", true, u"route.py"},
};
} // namespace

// Long texts are split into literals that the compiler joins without anything between them. The
// space after "from" in `reservedWords` is therefore needed, or it would run into "global" and
// both words would be lost. `codePatterns` is separated by "|" instead, since its entries have
// spaces of their own.
constexpr BackendTraits pythonTraits = {
    .framework = BackendFramework::python,
    .folder = u"python",
    .name = u"Python/FastAPI",
    .port = 8000,
    .prerequisites = u"Python 3.10+, pip",
    .installCommands = u"python3 -m venv venv\nsource venv/bin/activate  # Linux/macOS\n"
                       u"# venv\\Scripts\\activate  # Windows\npip install -r requirements.txt",
    .installLabel = u"pip install",
    .runCommand = u"python main.py", // uvicorn's own command listens on one address, but "localhost" has two
    .reloadCommand = u"uvicorn main:app --reload",
    .swaggerPath = u"/docs",
    .openApiPath = u"/openapi.json",
    .redocPath = u"/redoc",
    .tools = u"python3",
    .codePatterns = u"#!/usr/bin/env python|#!/usr/bin/python|import |from |def |class |#|\"\"\"",
    .reservedWords = u"and as assert async await break class continue def del elif else except finally for from "
                     u"global if import in is lambda nonlocal not or pass raise return try while with yield",
    .hasSnakeCaseKeys = true,
    .files = files,
    .entityFiles = entityFiles,
};
