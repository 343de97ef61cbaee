#include "mcp/MCPError.h"

#include <algorithm>

namespace {
using enum MCPError::Kind;

struct Sentence
{
    MCPError::Kind kind;
    const char* textId;
};

constexpr Sentence sentences[] = {
    {initializationFailed, QT_TRID_NOOP("mcp.error.initializationFailed")},
    {toolNotFound, QT_TRID_NOOP("mcp.error.toolNotFound")},
    {toolCallFailed, QT_TRID_NOOP("mcp.error.toolCallFailed")},
    {transportError, QT_TRID_NOOP("mcp.error.transportError")},
    {sessionLost, QT_TRID_NOOP("mcp.error.transportError")},
    {argumentTooLarge, QT_TRID_NOOP("mcp.error.argumentTooLarge")},
    {serverNotAllowed, QT_TRID_NOOP("mcp.error.serverNotAllowed")},
    {notConnected, QT_TRID_NOOP("mcp.error.notConnected")},
    {timeout, QT_TRID_NOOP("mcp.error.timeout")},
    {serverCrashed, QT_TRID_NOOP("mcp.error.serverCrashed")},
    {cancelled, QT_TRID_NOOP("mcp.error.cancelled")},
};
} // namespace

MCPError::MCPError(Kind kind, const QString& detail)
    : Error(qtTrId(std::ranges::find(sentences, kind, &Sentence::kind)->textId).replace(QStringLiteral("%1"), detail)),
      kind(kind)
{
}
