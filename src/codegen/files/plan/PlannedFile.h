#pragma once

#include <QString>

/// What a file is for. `readme` means only the README of the whole project, which the run plans itself. A `payload`
/// describes the bodies of requests.
enum class FileRole { other, manifest, schema, model, payload, repository, route, service, screen, entry, readme };

struct PlannedFile
{
    QString path; ///< relative to the folder of its part
    FileRole role = FileRole::other;
    QString subject = {}; ///< the name of the file's entity or screen

    bool operator==(const PlannedFile&) const = default;
};
