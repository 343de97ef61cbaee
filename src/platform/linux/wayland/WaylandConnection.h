#pragma once

#include "base/Task.h"

#include <QHash>
#include <QSocketNotifier>

/// A connection to the compositor, for protocols that report what happens in Wayland programs. These protocols need
/// only a few messages, which this class writes and reads itself. A code generator would need descriptions that Debian
/// 12 doesn't have, and would create the same code twice for protocols that only differ in their names.
class WaylandConnection : public QObject
{
    Q_OBJECT

public:
    WaylandConnection();
    ~WaylandConnection() override;

    bool isOpen() const { return m_socket >= 0; }

    struct Object
    {
        quint32 id = 0; ///< 0 if the compositor doesn't have it
        quint32 version = 0;
    };
    /// Binds an object that the compositor offers to every program, in the newest version that both sides know. Only
    /// works after `ready`.
    Object bind(const QByteArray& interface, quint32 newestVersion = 1);
    /// The ID for an object that the next request creates.
    quint32 newId() { return ++m_lastId; }
    /// Asks for an answer to everything sent before. The answer is an event of the returned object.
    quint32 sync();
    /// Waits for the answer to `sync`, so that everything the compositor has reported is known. Returns false if
    /// there's no answer.
    Task<bool> caughtUp();
    /// `request` is the request's position in the description of its interface. The file descriptor stays open here.
    void send(quint32 object, quint16 request, const QByteArray& arguments = {}, int descriptor = -1);

    static QByteArray number(quint32 value);
    static QByteArray text(const QByteArray& value);
    static quint32 numberAt(const QByteArray& arguments, qsizetype position);
    static QByteArray textAt(const QByteArray& arguments, qsizetype position);

Q_SIGNALS:
    /// Also emitted when the compositor has closed the connection, and there's a new one. All objects are gone then.
    void ready();
    /// `event` is the event's position in the description of its interface.
    void received(quint32 object, quint16 event, const QByteArray& arguments);

private:
    void read();
    void handle(quint32 object, quint16 event, const QByteArray& arguments);
    void open();
    void close();
    /// Connects again after a pause.
    void reopen();

    int m_socket = -1;
    std::unique_ptr<QSocketNotifier> m_notifier;
    QByteArray m_unreadData;
    std::chrono::milliseconds m_reconnectDelay = 1s; ///< before the next attempt to connect again
    quint32 m_lastId = 0;
    quint32 m_listingSync = 0; ///< the `sync` object that answers when the compositor has listed all objects
    struct Offer
    {
        quint32 number = 0; ///< the compositor's number for the object
        quint32 version = 0;
    };
    QHash<QByteArray, Offer> m_offers; ///< by interface
};
