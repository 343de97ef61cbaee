#include "ui/labels/WaitReason.h"

#include "base/Task.h"

WaitReason& WaitReason::shared()
{
    static auto* const instance = new WaitReason;
    return *instance;
}

std::unique_ptr<QObject> WaitReason::hold(const QString& text, std::chrono::milliseconds delay)
{
    auto holder = std::make_unique<QObject>();
    callAfter(delay, holder.get(), [this, text, holder = holder.get()] {
        m_texts.append(text);
        connect(holder, &QObject::destroyed, this, [this, text] {
            m_texts.removeOne(text);
            Q_EMIT changed();
        });
        Q_EMIT changed();
    });
    return holder;
}
