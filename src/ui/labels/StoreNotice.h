#pragma once

#include "base/StoreState.h"
#include "ui/DynamicBackgroundView.h"

class Button;
class Label;

/// Tells that a store can't read or save, and what the user can do about it. Hidden while the store is fine. Every
/// window that shows a store's records has one above them.
class StoreNotice : public DynamicBackgroundView
{
    Q_OBJECT

public:
    /// Follows a `SealedTable`, which this area doesn't know by name.
    template <typename Store> explicit StoreNotice(Store& store, QWidget* parent = nullptr) : StoreNotice(parent)
    {
        connect(&store, &Store::stateChanged, this, [this, &store] { setState(store.state()); });
        connect(this, &StoreNotice::retryWanted, &store, &Store::tryAgain);
        if constexpr (requires { &Store::discardMissing; })
            connect(this, &StoreNotice::discardWanted, &store, &Store::discardMissing);
        setState(store.state());
    }

Q_SIGNALS:
    void retryWanted();
    /// The user does without the entries that are missing.
    void discardWanted();

private:
    explicit StoreNotice(QWidget* parent);
    void setState(StoreState state);

    Label* m_sentence;
    Button* m_retry;
    Button* m_discard;
};
