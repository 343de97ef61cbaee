#pragma once

#include <functional>
#include <QJsonObject>
#include <QStringList>

struct ProgramRun;
class WebProject;

/// What must be true for every web framework, checked with the real tools. A framework's suite fills in the members and
/// calls the functions.
struct FrontendProof
{
    QString example;  ///< a full-stack job with the bookshop's entities, logins, and a dashboard
    QString packages; ///< the folder with its lock file, or empty if it doesn't use npm
    QString startCommand = QStringLiteral("npm run dev");
    /// Serves the finished build on the same port. Its pages load much faster than those of a development server.
    QString previewCommand = QStringLiteral("npm run preview -- --port 5173");
    quint16 port = 5173;
    QJsonObject walk = {};           ///< differences from the DEFAULTS in walk.py
    QStringList unplannedFiles = {}; ///< files with a template that aren't in any plan. "{Name}" stands for each entity
    bool buildChecksTypes = true;    ///< if so, the steps before the build aren't needed
    /// A script next to walk.py that takes its place. It also runs in the projects of
    /// `acceptsUnusualAndEmptyDataModels`.
    QString script = {};
    /// Adds what the unplanned files need to the folder of `acceptsUnusualAndEmptyDataModels`.
    std::function<void(const WebProject&, const QString& folder)> beforeChecks = {};

    /// Installs, builds, and walks through the example, starting with nothing, and then starts it as its README says.
    void worksWithAllFeaturesEnabled() const;
    /// The same in two halves, for frameworks whose tools are so slow that one suite would almost exceed its time
    /// limit.
    void isInstalledAndBuilt() const;
    void worksAsStarted() const;
    /// A web app without logins and a dashboard uses a backend on port 8080. If the backend's response is invalid, the
    /// user's input isn't lost.
    void worksWithAnExternalBackend() const;
    /// The checks don't find errors in a project with unusual names, or in one without entities.
    void acceptsUnusualAndEmptyDataModels() const;

    /// The Python backend's records have snake_case keys. Every module that converts names needs this check only once.
    void worksAgainstPython() const;
    /// If the backend is fine but the frontend isn't, the program's exit status is 1. This is the same for all
    /// frameworks.
    void failsWithItsFrontend() const;

private:
    void lendPackages(const ProgramRun& run) const;
    void installAndValidate(const ProgramRun& run) const;
    void validate(const ProgramRun& run, bool isBuilt = true) const;
    void walkThrough(const ProgramRun& run, const QString& command, QJsonObject setting) const;
};
