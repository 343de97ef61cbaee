#pragma once

#include "codegen/request/CodeGenerationRequest.h"

/// What the names of the project's database and database user begin with: "rowing_club" for rowing_club_db and
/// rowing_club_user. Two services on one server must not share them, and a project that already has a database keeps
/// its prefix.
QString databasePrefix(const CodeGenerationRequest& request);
