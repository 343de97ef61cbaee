#include "ui/labels/WaitReason.h"

#include "base/Task.h"

WaitReason& WaitReason::shared()
{
    static auto* const instance = new WaitReason;
    return *instance;
}

std::unique_ptr<QObject> WaitReason::hold(const QString& words, std::chrono::milliseconds delay)
{
    auto holder = std::make_unique<QObject>();
    callAfter(delay, holder.get(), [this, words, holder = holder.get()] {
        m_words.append(words);
        connect(holder, &QObject::destroyed, this, [this, words] {
            m_words.removeOne(words);
            Q_EMIT changed();
        });
        Q_EMIT changed();
    });
    return holder;
}
