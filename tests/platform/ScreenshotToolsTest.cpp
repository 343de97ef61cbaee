/*
 * Checks which file names count as screenshots and which folders may contain them, on a desktop
 * whose screenshot tools are translated to German. The fixture writes small gettext catalogs and a
 * locale into the home folder once, before the tests, so that the real gettext functions find the
 * translations. The folder test then changes the tools' settings step by step, and each step
 * builds on the files of the one before.
 */
#include "platform/ScreenshotTools.h"
#include "base/Files.h"

#include <clocale>
#include <gtest/gtest.h>
#include <libintl.h>
#include <QDir>

using namespace Qt::StringLiterals;

/// The user's desktops are in German.
class ScreenshotToolsTest : public testing::Test
{
protected:
    /// Every translation follows its original.
    static void translate(const char* tool, const QByteArrayList& texts)
    {
        // A gettext catalog: a header, the length and offset of each text, and then the texts, starting with the
        // originals.
        const quint32 count = texts.size() / 2;
        // The seven numbers take 28 bytes, and each table needs 8 bytes per text. With one pair,
        // the originals' table is at 28, the translations' table at 36, and the texts start at 44.
        QList<quint32> numbers{0x950412DE, 0, count, 28, 28 + 8 * count, 0, 0};
        QByteArray strings;
        for (const int first : {0, 1}) {
            for (qsizetype text = first; text < texts.size(); text += 2) {
                // The length leaves out the final zero byte, but the next offset includes it:
                // after "Screenshot" at 44, with 10 characters, its translation starts at 55.
                numbers << texts[text].size() << 28 + 16 * count + strings.size();
                strings += texts[text] + '\0';
            }
        }
        writeFile(home(u"locale/de/LC_MESSAGES/%1.mo"_s.arg(QLatin1StringView(tool))),
                  QByteArray(reinterpret_cast<const char*>(numbers.constData()), numbers.size() * 4) + strings);
        bindtextdomain(tool, qPrintable(home(u"locale"_s)));
    }

    static void SetUpTestSuite()
    {
        // The catalogs have no hash table, so gettext searches the originals by bisection. They
        // have to be sorted by their bytes.
        translate("gnome-shell", {"Screenshot from %s", "Bildschirmfoto vom %s", "Screenshots", "Bildschirmfotos"});
        // This translation puts the number before the word, so the order of the parts can't be
        // taken from the English name.
        translate("gnome-screenshot", {"Screenshot from %s - %d.%s", "%s-%d Bildschirmkopie.%s",
                                       "Screenshot from %s.%s", "Bildschirmkopie von %s.%s"});
        translate("mate-utils", {"Screenshot at %s.png", "Bildschirmfoto zu %s.png"});
        translate("xfce4-screenshooter", {"Screenshot", "Bildschirmfoto"});
        qputenv("LANGUAGE", "de");
        // Any locale except C makes gettext translate texts.
        QFile::link(u"/usr/lib/locale/C.utf8"_s, home(u"locale/de_DE.utf8"_s));
        // Has to be set before setlocale(), which looks there for the German locale.
        qputenv("LOCPATH", home(u"locale"_s).toUtf8());
        ASSERT_TRUE(std::setlocale(LC_ALL, "de_DE.UTF-8"));
    }

    static QString home(const QString& path) { return QDir::home().filePath(path); }
};

TEST_F(ScreenshotToolsTest, RecognizesScreenshotNames)
{
    // English names must be recognized on a German desktop too. The numbers at the end, as in
    // "-1", " - 1" and " 2", tell apart screenshots from the same second.
    for (const char* name : {"Screenshot from 2024-03-07 09-41-07.png", "Bildschirmfoto vom 2024-03-07 09-41-07-1.png",
                             "Bildschirmkopie von 2024-03-07 09-41-07.png", "2024-03-07 09-41-07-1 Bildschirmkopie.png",
                             "Screenshot at 2024-03-07 09-41-07.png", "Bildschirmfoto zu 2024-03-07 09-41-07 - 1.png",
                             "Screenshot_20240307_094107.png", "Bildschirmfoto_2024-03-07_09-41-07.png",
                             "Screenshot_2024-03-07_09-41-07.png", "Screenshot 2024-03-07 at 9.41.07 2.png"})
        EXPECT_TRUE(ScreenshotTools::isScreenshotName(QString::fromUtf8(name))) << name;
    // These fail because of a lowercase first letter, a word in front, and a missing time.
    for (const char* name :
         {"screenshot 2024-03-07 at 9.41.07.png", "Old Screenshot_20240307_094107.png", "Screenshot from Anna.png"})
        EXPECT_FALSE(ScreenshotTools::isScreenshotName(QString::fromUtf8(name))) << name;
}

TEST_F(ScreenshotToolsTest, FindsCustomScreenshotFolders)
{
    using Folders = QList<ScreenshotFolder>;
    const Folders defaultFolders{{home(u"Pictures/Bildschirmfotos"_s), false}, {home(u"Pictures"_s), true}};
    // This folder doesn't exist yet, so the setting has no effect at first. Later, %20 has to
    // become a space, the comma has to stay part of the name, and the last slash has to go.
    writeFile(home(u".config/spectaclerc"_s),
              "[Save]\ndefaultSaveLocation=file://" + home(u"Shots,%20mine/"_s).toUtf8());
    EXPECT_EQ(ScreenshotTools::folders(), defaultFolders);

    QDir::home().mkdir(u"Shots, mine"_s);
    QDir::home().mkdir(u"website"_s);
    // Here the address has no slashes of its own after the colon, unlike the one above.
    writeFile(home(u".config/xfce4/xfce4-screenshooter"_s),
              "app=none\nscreenshot_dir=file:" + home(u"website\n"_s).toUtf8());
    EXPECT_EQ(ScreenshotTools::folders(),
              defaultFolders + (Folders{{home(u"Shots, mine"_s), false}, {home(u"website"_s), true}}));

    // KDE marks values that contain variables with [$e], so $HOME has to be replaced. The new
    // setting takes the place of the old one, right after the two default folders.
    writeFile(home(u".config/spectaclerc"_s), "defaultSaveLocation[$e]=$HOME/");
    EXPECT_EQ(ScreenshotTools::folders()[2], (ScreenshotFolder{QDir::homePath(), true}));
}
