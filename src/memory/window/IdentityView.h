#pragma once

#include <QWidget>

/// The two names that Quorin uses to sign for the user.
class IdentityView : public QWidget
{
public:
    IdentityView();
};
