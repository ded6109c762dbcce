/*
 * Writes the header fields of a tunnel check's results, each under a fixed key. The public setters
 * pass a trace text, the key and the value to Write, which traces first and then stores, so texts
 * and the numeric shift take the same path as an ODM::DbVariantC.
 */
#pragma once

#include "WP_ACS_DbHeaderAccessor.h"

namespace WPT {

/// Jobs, lines and shift that the results of a tunnel check come from.
class HeaderAccessorC : public WP::ACS::DbHeaderAccessorC {
public:
    explicit HeaderAccessorC(ODM::DbGenericResultC* fields = nullptr) : DbHeaderAccessorC(fields) {}

    void SetStrLineProfBack(const StringC& text)
    {
        Write("HeaderAccessorC::SetStrLineProfBack()\n", "_StrLinProfBack", text);
    }
    void SetStrLineProfAhead(const StringC& text)
    {
        Write("HeaderAccessorC::SetStrLineProfAhead()\n", "_StrLinProfAhead", text);
    }
    void SetTunnelTask(const StringC& text)
    {
        Write("StakeHeaderAccessorC::SetTunnelTask()\n", "_TunnelTaskName", text);
    }
    void SetShiftTunnelTask(const StringC& text)
    {
        Write("HeaderAccessorC::SetShiftTunnelTask()\n", "_ShiftTunnelTask", text);
    }
    void SetShiftTunnel(double value) { Write("HeaderAccessorC::SetShiftTunnel()\n", "_ShiftTunnel", value); }

    // The list repeats the keys of the setters above; a setter with a new key needs its key here
    // too.
    void Clear()
    {
        DbHeaderAccessorC::Clear();
        Remove({"_StrLinProfBack", "_StrLinProfAhead", "_TunnelTaskName", "_ShiftTunnelTask", "_ShiftTunnel"});
    }

private:
    void Write(const char* operation, const char* key, const ODM::DbVariantC& value)
    {
        Trace(operation);
        SetValue(key, value);
    }
};

}  // namespace WPT
