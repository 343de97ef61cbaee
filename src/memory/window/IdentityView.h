#pragma once

#include <QWidget>

/// The two names with which Quorin signs for the user.
class IdentityView : public QWidget
{
public:
    IdentityView();
};
