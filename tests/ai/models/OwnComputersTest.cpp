#include "ai/models/OwnComputers.h"

#include <gtest/gtest.h>
#include <QJsonObject>

using namespace Qt::StringLiterals;

TEST(OwnComputersTest, RecognizesOllamaCloudModels)
{
    using enum AIProvider;
    OwnComputers::shared().noteDescription(u"team/writer:latest"_s,
                                           QJsonObject{{u"remote_host"_s, u"https://ollama.com:443"_s}});
    OwnComputers::shared().noteDescription(u"llama3.2:latest"_s, QJsonObject{});
    EXPECT_TRUE(OwnComputers::isOwnModel(ollama, u"llama3.2:latest"_s));
    EXPECT_TRUE(OwnComputers::isOwnModel(ollama, u"cloudwriter:7b"_s));
    EXPECT_FALSE(OwnComputers::isOwnModel(ollama, u"gpt-oss:120b-cloud"_s));
    EXPECT_FALSE(OwnComputers::isOwnModel(ollama, u"glm-4.6:cloud"_s));
    EXPECT_FALSE(OwnComputers::isOwnModel(ollama, u"team/writer:latest"_s));
    EXPECT_FALSE(OwnComputers::isOwnModel(ollama, u"Team/Writer"_s));
    EXPECT_FALSE(OwnComputers::isOwnModel(groq, u"llama3.2"_s));
}
