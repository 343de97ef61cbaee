/*
 * Holds the fixed table of guide sections and loads a section's text on request. The sidebar makes
 * its rows from this table and the content view looks up the selected row in it, so a section is
 * added or moved here alone.
 */
#include "guide/UserGuideSection.h"

#include "base/Files.h"

using namespace Qt::StringLiterals;

namespace {
// `QT_TRID_NOOP` only marks an ID for the translation tools; the sidebar translates it when it's
// built.
constexpr UserGuideSection sections[] = {
    {QT_TRID_NOOP("userGuide.gettingStarted"), Symbol::star, u"getting-started"},
    {QT_TRID_NOOP("userGuide.aiChat"), Symbol::chat, u"ai-chat"},
    {QT_TRID_NOOP("userGuide.aiProviders"), Symbol::brain, u"ai-providers"},
    {QT_TRID_NOOP("userGuide.automation"), Symbol::automation, u"automation"},
    {QT_TRID_NOOP("userGuide.clipboardHistory"), Symbol::clipboard, u"clipboard-history"},
    {QT_TRID_NOOP("userGuide.commandsReference"), Symbol::book, u"commands-reference"},
    {QT_TRID_NOOP("userGuide.judgment"), Symbol::judge, u"judgment"},
    {QT_TRID_NOOP("userGuide.llmHost"), Symbol::broadcast, u"llm-host"},
    {QT_TRID_NOOP("userGuide.mcpServers"), Symbol::server, u"mcp-servers"},
    {QT_TRID_NOOP("userGuide.customCommands"), Symbol::command, u"custom-commands"},
    {QT_TRID_NOOP("userGuide.personalKnowledge"), Symbol::knowledge, u"personal-knowledge"},
    {QT_TRID_NOOP("userGuide.terminalIntegration"), Symbol::terminal, u"terminal-integration"},
    {QT_TRID_NOOP("userGuide.userMemory"), Symbol::person, u"user-memory"},
    {QT_TRID_NOOP("userGuide.voiceCommands"), Symbol::waveform, u"voice-commands"},
    {QT_TRID_NOOP("userGuide.voiceTextInput"), Symbol::microphone, u"voice-text-input"},
    {QT_TRID_NOOP("userGuide.worksEverywhere"), Symbol::windows, u"works-everywhere"},
    {QT_TRID_NOOP("userGuide.writingCoach"), Symbol::writing, u"writing-coach"},
};
} // namespace

QList<GuideBlock> UserGuideSection::blocks() const
{
    // The file is a compiled-in Qt resource: "ai-chat" is read from ":/guide/ai-chat.txt". Nothing
    // is cached, so each call reads and parses it again.
    return parseGuideBlocks(QString::fromUtf8(readFile(u":/guide/%1.txt"_s.arg(file))));
}

// The span points to a constant array that lasts as long as the program, so callers may keep
// references to its sections.
std::span<const UserGuideSection> userGuideSections()
{
    return sections;
}
