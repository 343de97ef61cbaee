#pragma once

#include "support/ReservedPort.h"
#include "support/ScriptedOllama.h"
#include "support/SessionBus.h"
#include "support/TemporaryHome.h"

#include <QApplication>

/// A user's session for the programs that this process starts: a home and a bus of their own, an open keyring and a
/// scripted Ollama. It takes the place of a `BenchApplication`.
class Session
{
public:
    Session(int& argc, char* argv[]);

    /// Leaves the home of somebody who uses every feature: with mail, a calendar, notes in the knowledge base, a policy
    /// and a tool server. Needs the root of the repository as the working folder.
    void switchEverythingOn();

    const HttpServer& model() const { return m_ollama.server; }

private:
    const TemporaryHome m_home;
    SessionBus m_bus; // before Qt, which looks for one
    const QApplication m_application;
    ScriptedOllama m_ollama;
    ReservedPort m_companionPort;
};
