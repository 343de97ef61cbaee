#pragma once

#include "mcp/MCPServerConfig.h"

#include <QFileInfo>

/// The scripted server in tool-server.py, which describes the arguments.
inline MCPServerConfig toolServer(const QStringList& arguments = {})
{
    const QString script = QFileInfo(QStringLiteral("tests/support/tool-server.py")).absoluteFilePath();
    return {.name = QStringLiteral("scripted"),
            .command = QStringLiteral("python3"),
            .args = QStringList{script} + arguments};
}
