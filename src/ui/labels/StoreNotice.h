#pragma once

#include "base/StoreState.h"
#include "ui/DynamicBackgroundView.h"

class Button;
class Label;

/// Explains that a store can't read or save its data, and what the user can do about it. Hidden while there's no
/// problem. Every window that lists a store's records has this notice above them.
class StoreNotice : public DynamicBackgroundView
{
    Q_OBJECT

public:
    /// Works with any `SealedTable`. It's a template because code in this folder can't depend on that class.
    template <typename Store> explicit StoreNotice(Store& store, QWidget* parent = nullptr) : StoreNotice(parent)
    {
        connect(&store, &Store::stateChanged, this, [this, &store] { setState(store.state()); });
        connect(this, &StoreNotice::retryRequested, &store, &Store::tryAgain);
        if constexpr (requires { &Store::discardMissing; })
            connect(this, &StoreNotice::discardRequested, &store, &Store::discardMissing);
        setState(store.state());
    }

Q_SIGNALS:
    void retryRequested();
    /// The user accepts that the missing entries are lost.
    void discardRequested();

private:
    explicit StoreNotice(QWidget* parent);
    void setState(StoreState state);

    Label* m_explanation;
    Button* m_retryButton;
    Button* m_discardButton;
};
