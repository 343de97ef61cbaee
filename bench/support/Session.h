#pragma once

#include "support/ReservedPort.h"
#include "support/ScriptedOllama.h"
#include "support/SessionBus.h"
#include "support/TemporaryHome.h"

#include <QApplication>

/// A user's session for the programs that this process starts. It has its own home folder and bus, an unlocked keyring,
/// and a scripted Ollama. Use it in place of a `BenchApplication`.
class Session
{
public:
    Session(int& argc, char* argv[]);

    /// Creates the home folder of a user who has turned on every feature, with email, a calendar, notes in the
    /// knowledge base, a policy, and an MCP server. The working directory must be the root of the repository.
    void switchEverythingOn();

    const HttpServer& model() const { return m_ollama.server; }

private:
    const TemporaryHome m_home;
    SessionBus m_bus; // must exist before Qt, which looks for a bus
    const QApplication m_application;
    ScriptedOllama m_ollama;
    ReservedPort m_companionPort;
};
