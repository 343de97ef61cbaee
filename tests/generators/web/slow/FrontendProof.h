#pragma once

#include <functional>
#include <QJsonObject>
#include <QStringList>

struct ProgramRun;
class WebProject;

/// What every family must stand with the real tools. Its suite fills this in and makes the calls.
struct FrontendProof
{
    QString example;  ///< a full-stack job with the bookshop's entities, logins and dashboard
    QString packages; ///< the folder of its lock file; empty without npm
    QString startCommand = QStringLiteral("npm run dev");
    /// Serves what was built, on the same port. Its pages load much faster than those of a development server.
    QString previewCommand = QStringLiteral("npm run preview -- --port 5173");
    quint16 port = 5173;
    QJsonObject walk = {};           ///< where it departs from the DEFAULTS of walk.py
    QStringList unplannedFiles = {}; ///< that have a template but stand in no plan; "{Name}" is each entity
    bool buildChecksTypes = true;    ///< so that the steps before it needn't run as well
    /// Below the folder of walk.py: is run in its place, and also in the projects of `passesItsChecks`.
    QString script = {};
    /// Adds to the folder of `passesItsChecks` what the unplanned files need.
    std::function<void(const WebProject&, const QString& folder)> beforeChecks = {};

    /// The example is installed from nothing, built and walked through, and it starts as its README says.
    void worksWithEverythingOn() const;
    /// The same in two halves, for a family whose tools would bring one suite near its time limit.
    void isInstalledAndBuilt() const;
    void worksAsStarted() const;
    /// A web app without logins and dashboard calls port 8080, and keeps what was typed when that answers badly.
    void worksAlone() const;
    /// The checks find nothing in a project with awkward names, nor in one without entities.
    void passesItsChecks() const;

    /// Its records are in snake_case. Once for each naming module is enough.
    void worksAgainstPython() const;
    /// The program ends with 1 when the backend is sound and the frontend is not. The same for all families.
    void failsWithItsFrontend() const;

private:
    void lendPackages(const ProgramRun& run) const;
    void installAndValidate(const ProgramRun& run) const;
    void validate(const ProgramRun& run, bool isBuilt = true) const;
    void walkThrough(const ProgramRun& run, const QString& command, QJsonObject setting) const;
};
