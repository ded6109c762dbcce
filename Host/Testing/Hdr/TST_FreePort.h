#pragma once

namespace TST {

/// A port of this machine that the system gives to nobody else while this lives. Who listens on it sets SO_REUSEADDR.
class FreePortC {
public:
    FreePortC();
    ~FreePortC();

    FreePortC(const FreePortC&) = delete;
    FreePortC& operator=(const FreePortC&) = delete;

    int Get() const { return m_iPort; }

private:
    int m_iSocket;
    int m_iPort = 0;
};

}  // namespace TST
