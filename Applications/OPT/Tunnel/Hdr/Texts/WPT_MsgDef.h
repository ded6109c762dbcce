#pragma once

#include "API_String.h"

namespace WPT {

/// A numbered message of the tunnel setout.
class MsgDefC {
public:
    MsgDefC(int message, int applicationId, const StringC& first = {}, const StringC& second = {});

    static void Show(const MsgDefC& message);

private:
    int m_iType = 0;
    int m_iMessage;
    int m_iButtons = 0;
    StringC m_strText;
};

}  // namespace WPT
