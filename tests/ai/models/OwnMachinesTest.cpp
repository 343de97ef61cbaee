#include "ai/models/OwnMachines.h"

#include <gtest/gtest.h>
#include <QJsonObject>

using namespace Qt::StringLiterals;

TEST(OwnMachinesTest, RecognizesOllamaCloudModels)
{
    using enum AIProvider;
    OwnMachines::shared().note(u"team/writer:latest"_s, QJsonObject{{u"remote_host"_s, u"https://ollama.com:443"_s}});
    OwnMachines::shared().note(u"llama3.2:latest"_s, QJsonObject{});
    EXPECT_TRUE(OwnMachines::read(ollama, u"llama3.2:latest"_s));
    EXPECT_TRUE(OwnMachines::read(ollama, u"cloudwriter:7b"_s));
    EXPECT_FALSE(OwnMachines::read(ollama, u"gpt-oss:120b-cloud"_s));
    EXPECT_FALSE(OwnMachines::read(ollama, u"glm-4.6:cloud"_s));
    EXPECT_FALSE(OwnMachines::read(ollama, u"team/writer:latest"_s));
    EXPECT_FALSE(OwnMachines::read(ollama, u"Team/Writer"_s));
    EXPECT_FALSE(OwnMachines::read(groq, u"llama3.2"_s));
}
