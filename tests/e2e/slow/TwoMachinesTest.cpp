/*
 * Runs the program twice, as if on two computers with a cable between them, and lets the guest use
 * the host's model. `SetUp` creates the guest's network, the wire, and the host's screen, in that
 * order, and then boots both machines, which need them. The test pairs the two with the codes from
 * the host's window and dictates into a field on the guest's side. The text goes from the guest to
 * the host, and from there through `UsualPortOf` to the scripted Ollama. Restarts then show what
 * the pairing survives and what ends it.
 */
#include "e2e/Dictating.h"
#include "platform/Desktop.h"
#include "support/ScriptedOllama.h"

#include <csignal>
#include <QDBusConnectionInterface>
#include <QDir>
#include <QPlainTextEdit>
#include <QTcpSocket>

namespace {

/// The program with its own network, system bus, and Avahi daemon.
struct Machine
{
    /// `enter` is the command that runs others in its network.
    void boot(const QStringList& enter, const QString& name, QJsonObject settings)
    {
        const QString configuration = quorin.home() + u"/avahi.conf"_s;
        writeFile(configuration, "[server]\nhost-name=" + name.toUtf8() + "\n");
        QProcessEnvironment variables;
        // Avahi and the program have to meet on this machine's own bus. On a shared one, the host
        // and the guest would find the same daemon.
        variables.insert(u"DBUS_SYSTEM_BUS_ADDRESS"_s, systemBus.address());
        variables.insert(u"no_proxy"_s, u"*"_s);
        avahi.setProcessEnvironment(variables);
        // Avahi insists that its folder belongs to the user "avahi". Only root could change the owner, so give
        // ourselves that name instead.
        const QString daemon = uR"sh(mount -t tmpfs run /run
            echo "avahi:x:$(id -u):$(id -g)::/:" >/run/passwd; mount --bind /run/passwd /etc/passwd
            echo "avahi:x:$(id -g):" >/run/group; mount --bind /run/group /etc/group
            exec /usr/sbin/avahi-daemon --no-drop-root --no-chroot --no-rlimits --file "$0")sh"_s;
        // The path of the configuration becomes `$0` in the script. `unshare --mount` keeps the
        // script's mounts to itself, so the real /etc/passwd stays as it is for everyone else.
        avahi.launch(u"env"_s,
                     enter + QStringList{u"unshare"_s, u"--mount"_s, u"sh"_s, u"-ec"_s, daemon, configuration});
        // On a real computer, it's running before the user logs in.
        const QDBusConnection bus = QDBusConnection::connectToBus(systemBus.address(), name);
        EXPECT_TRUE(waitUntil([&] { return bus.interface()->isServiceRegistered(u"org.freedesktop.Avahi"_s); }))
            << "Avahi doesn't start";
        // Qt keeps connections by name until they're closed. Each machine uses its own name, so
        // the two don't get each other's bus.
        QDBusConnection::disconnectFromBus(name);

        // The settings, the environment, and the launching command only count for a program that
        // starts afterwards, so `start` comes last.
        quorin.writeSettings(settings);
        quorin.addToEnvironment(variables);
        quorin.launchThrough(enter);
        quorin.start();
    }

    // Ends only the program. Its home folder, bus, and Avahi daemon stay, so a later
    // `quorin.start()` continues with the same data.
    void quit()
    {
        kill(pid_t(quorin.processId()), SIGTERM);
        EXPECT_TRUE(quorin.hasEnded());
    }

    // Members are destroyed from the bottom up, so the bus outlives the daemon and the program
    // that are connected to it.
    MessageBus systemBus;
    ServerProcess avahi;
    Program quorin;
    User user{quorin};
};

/// Makes Ollama available on its usual port, because the relay doesn't use any other.
struct UsualPortOf : QTcpServer
{
    explicit UsualPortOf(const HttpServer& ollama)
    {
        EXPECT_TRUE(listen(QHostAddress::LocalHost, 11434));
        // Passes the bytes on in both directions without looking at them. What the client sends
        // before the second connection is ready waits in that socket's buffer.
        connect(this, &QTcpServer::newConnection, [this, port = quint16(QUrl(ollama.url()).port())] {
            QTcpSocket* client = nextPendingConnection();
            // As a child of the client's socket, this one is deleted together with it.
            auto* server = new QTcpSocket(client);
            server->connectToHost(QHostAddress::LocalHost, port);
            connect(client, &QTcpSocket::readyRead, server, [=] { server->write(client->readAll()); });
            connect(server, &QTcpSocket::readyRead, client, [=] { client->write(server->readAll()); });
        });
    }
};

// Waits until the process has written a whole line, and returns it without the line break. If the
// process ends or stays silent for Qt's 30 seconds, the result can be empty.
QString firstLine(QProcess& process)
{
    while (!process.canReadLine() && process.waitForReadyRead())
        ;
    return QString::fromUtf8(process.readLine().trimmed());
}

} // namespace

/// The host uses the test's network, but has its own screen. The guest uses the test's screen, but has its own network.
class TwoMachinesTest : public testing::Test
{
protected:
    void SetUp() override
    {
        // Tries it out with a command that does nothing. Systems can forbid this, and then nothing
        // below would work.
        if (QProcess::execute(u"unshare"_s, {u"--net"_s, u"--mount"_s, u"true"_s}) != 0)
            GTEST_SKIP() << "this system doesn't let the user create networks";
        // The shell prints its process ID, and `cat` then takes its place under the same ID. It
        // waits for input that doesn't come, which keeps the network alive. Others enter the
        // network through this ID.
        guestNetwork.launch(u"unshare"_s, {u"--net"_s, u"sh"_s, u"-c"_s, u"echo $$; exec cat"_s});
        const QString pid = firstLine(guestNetwork);
        const QString wire = uR"(PATH=$PATH:/usr/sbin; ip link add eth0 type veth peer name eth0 netns $0
            ip address add 192.168.77.1/24 dev eth0; ip link set eth0 up
            nsenter -n -t $0 sh -ec 'ip address add 192.168.77.2/24 dev eth0; ip link set eth0 up; ip link set lo up')"_s;
        ASSERT_EQ(QProcess::execute(u"sh"_s, {u"-ec"_s, wire, pid}), 0);

        // In this network, an X server can't see which display numbers are taken, so choose one that nobody else has.
        const int number = 1000 + qEnvironmentVariable("DISPLAY").mid(1).toInt();
        // For ":1", the number is 1000 + 1 = 1001. The shell reports the display and its runtime
        // folder, and `cat` keeps the screen open until `TearDown` closes its input.
        hostScreen.start(u"tests/support/with-x"_s,
                         {u":%1"_s.arg(number), u"sh"_s, u"-c"_s, u"echo $DISPLAY $XDG_RUNTIME_DIR; exec cat"_s});
        const QStringList screen = firstLine(hostScreen).split(u' ');
        ASSERT_EQ(screen.size(), 2);
        hostDisplay = screen[0].toUtf8();

        host.boot({u"env"_s, u"DISPLAY="_s + screen[0], u"XDG_RUNTIME_DIR="_s + screen[1]}, u"host"_s,
                  {{u"mobileCompanionEnabled"_s, true},
                   {u"aiProvider"_s, int(AIProvider::ollama)},
                   {u"ollamaBaseURL"_s, ollama.server.url()}});
        // `nsenter` puts the guest's program and its Avahi daemon into the network of that
        // process. The host needs no such step, only another screen.
        guest.boot({u"nsenter"_s, u"-n"_s, u"-t"_s, pid}, u"guest"_s,
                   {{u"aiProvider"_s, int(AIProvider::quorinRemote)}, {u"useEnglishSpeechRecognition"_s, true}});
    }

    void TearDown() override
    {
        // With its input closed, `cat` ends, and the screen with it. This also runs after a
        // skipped `SetUp`, when there's no process to wait for.
        hostScreen.closeWriteChannel();
        hostScreen.waitForFinished();
    }

    /// The values that the host's window shows for these labels.
    QStringList readCode(const QStringList& labels)
    {
        // DISPLAY applies to the whole test process. The guard sets it back however this method
        // ends, so that later steps reach the guest's screen again.
        const auto back = qScopeGuard([own = qgetenv("DISPLAY")] { qputenv("DISPLAY", own); });
        qputenv("DISPLAY", hostDisplay);
        // Each step needs the one before, and `&&` stops at the first that fails. The ASSERT
        // macros can't be used in a method that returns a value.
        EXPECT_TRUE(host.user.openSettings(u"LLM Host"_s) && host.user.click(u"Pair a New Device"_s) &&
                    host.user.click(u"Show details"_s));
        // Long values can be shown over several lines. The test types them into fields later,
        // where a line break would act as the Enter key.
        return host.user.valuesOf(labels).replaceInStrings(u"\n"_s, QString());
    }

    void dictate(QPlainTextEdit& field)
    {
        field.show();
        ASSERT_TRUE(waitUntil([&] {
            // Asks again in each round, because a window manager may ignore a request that comes
            // before the window is ready.
            field.activateWindow();
            const std::optional<Application> front = Workspace::shared().frontmostApplication();
            return front && front->window == field.winId();
        }));
        fingers.press({"Control_R", "Shift_L"});
        // Waits until the sound server lists the program as recording. Otherwise, the beginning of
        // the sentence could be lost.
        ASSERT_TRUE(waitUntil([] {
            return await(runProcess({u"pactl"_s, {u"list"_s, u"source-outputs"_s}})).output.contains("Quorin");
        }));
        await(sound.play(Recordings::goForward));
        // The keys stay down for the whole recording. Letting go ends the dictation.
        fingers.release();
        ASSERT_TRUE(waitUntil([&] { return field.toPlainText() == u"Go forward ten meters!"; }))
            << "The field contains: " << field.toPlainText().toStdString();
    }

    SoundServer sound;
    ScriptedOllama ollama;
    // Its constructor asks the scripted Ollama for its address, so it has to stay below `ollama`.
    UsualPortOf usualPort{ollama.server};
    ServerProcess guestNetwork;
    QProcess hostScreen;
    QByteArray hostDisplay;
    Machine host;
    Machine guest;
    Fingers fingers;
};

TEST_F(TwoMachinesTest, PairsAndDictatesUntilTheCertificateChanges)
{
    User& user = guest.user;
    ASSERT_TRUE(user.openSettings(u"AI Provider"_s));
    // Both machines really run on this computer, so the host appears in the guest's list under
    // this computer's name.
    for (const QString& name :
         {u"Pair a Remote Computer"_s, u"Discover or enter manually"_s, Desktop::shared().computerName()})
        ASSERT_TRUE(user.click(name));
    ASSERT_TRUE(user.sees(u"192.168.77.1"_s));
    // The labels are in the order of the guest's fields. The click goes to the first field, and
    // the tabs between the values lead to the next ones.
    const QStringList code = readCode({u"Pairing token"_s, u"Cert fingerprint"_s, u"Computer key fingerprint"_s});
    ASSERT_TRUE(user.click(u"Pairing token"_s));
    output(u"xdotool"_s, {u"type"_s, code.join(u'\t')});
    ASSERT_TRUE(user.click(u"Pair with This Computer"_s)) << qPrintable(code.join(u' '));
    ASSERT_TRUE(user.click(u"Done"_s)) << qPrintable(code.join(u' '));
    ASSERT_TRUE(user.sees(u"llama3.2:latest"_s)); // the only one
    QPlainTextEdit field;
    ASSERT_NO_FATAL_FAILURE(dictate(field));
    // Exactly one request has reached the scripted Ollama, with the host's model. So the dictated
    // text did take the way through the host.
    EXPECT_EQ(ollama.sent("/api/generate", u"model"), QStringList{u"llama3.2:latest"_s});

    // Runs `meanwhile` while the host is down. Afterwards, it asks the host's server until it
    // answers, because a started program isn't reachable at once. With `-k`, curl accepts the
    // host's own certificate.
    const auto restartHost = [&](const std::function<void()>& meanwhile) {
        host.quit();
        meanwhile();
        host.quorin.start();
        EXPECT_TRUE(waitUntil([&] {
            const QString health = u"https://192.168.77.1:%1/health"_s.arg(host.quorin.port());
            return await(runProcess({u"curl"_s, {u"-sk"_s, u"--noproxy"_s, u"*"_s, health}})).output.contains("ok");
        }));
    };
    // Both programs are down at the same time here, so the pairing can only come back from what
    // they have saved.
    restartHost([&] { guest.quit(); });
    guest.quorin.start();
    ASSERT_TRUE(user.openSettings(u"AI Provider"_s));
    ASSERT_TRUE(user.click(u"Test connection"_s));
    ASSERT_TRUE(user.sees(u"Working ✓"_s));
    // `dictate` compares the whole text, so the earlier sentence has to go.
    field.clear();
    ASSERT_NO_FATAL_FAILURE(dictate(field));

    // Without this folder, the host comes back with a new certificate. The guest keeps running and
    // still knows the old one, so it has to notice the difference.
    restartHost([&] { QDir(host.quorin.home() + u"/.local/share/Quorin/mobile-companion"_s).removeRecursively(); });
    ASSERT_TRUE(user.openSettings(u"AI Provider"_s));
    EXPECT_TRUE(user.sees(u"certificate has changed since you paired it"_s));

    ASSERT_TRUE(user.click(u"Unpair"_s));
    // The button on the page and the one in the question have the same name. Waiting for the
    // question keeps the second click from hitting the first button again.
    ASSERT_TRUE(user.sees(u"Unpair This Remote Computer?"_s));
    ASSERT_TRUE(user.click(u"Unpair"_s));
    EXPECT_TRUE(user.sees(u"No remote computer paired yet."_s));
}
