#include "ui/labels/WaitReason.h"

#include "base/Task.h"

#include <algorithm>

WaitReason& WaitReason::shared()
{
    static auto* const instance = new WaitReason;
    return *instance;
}

QString WaitReason::text(Where window) const
{
    const auto found = std::ranges::find_if(m_reasons, [window](const auto& reason) {
        return reason.second == Where::everywhere || reason.second == window;
    });
    return found == m_reasons.end() ? QString() : found->first;
}

std::unique_ptr<QObject> WaitReason::hold(const QString& text, std::chrono::milliseconds delay, Where where)
{
    auto holder = std::make_unique<QObject>();
    callAfter(delay, holder.get(), [this, reason = std::pair(text, where), holder = holder.get()] {
        m_reasons.append(reason);
        connect(holder, &QObject::destroyed, this, [this, reason] {
            m_reasons.removeOne(reason);
            Q_EMIT changed();
        });
        Q_EMIT changed();
    });
    return holder;
}
