#pragma once

#include "API_Export.h"

#include <string>

namespace CPI {

/// Something that an application changes only for a while and that outlives it: a setting of the instrument, the filter
/// of a job. What was there before lies on disk until it is given back: by the application when it closes, else by the
/// next start of the program, whichever application comes first then.
class VELLOR_EXPORT BorrowedC {
public:
    /// Puts back what was there before. False: not possible now, its card is out, and it stays owed.
    using PutBackT = bool (*)(const std::string& before);
    /// By a library of the host, since the application that borrowed may not be loaded at the next start.
    static bool Register(const std::string& kind, PutBackT putBack);

    /// @param kind a registered one
    explicit BorrowedC(std::string kind) : m_strKind(std::move(kind)) {}
    ~BorrowedC() { GiveBack(); }
    BorrowedC(const BorrowedC&) = delete;
    BorrowedC& operator=(const BorrowedC&) = delete;

    /// To be called before the change. What is borrowed already keeps its value.
    /// @param before never empty
    /// @param afterPowerCut what the next start puts back in its place
    void Borrow(const std::string& before, const std::string& afterPowerCut);
    void Borrow(const std::string& before) { Borrow(before, before); }
    bool IsBorrowed() const { return !m_strFile.empty(); }
    /// Harmless when nothing is borrowed. False: not possible now, and still borrowed.
    bool GiveBack();
    /// What is there now stays.
    void Keep();

    /// What an interrupted program has left, the newest first.
    static void GiveBackAll();

private:
    std::string m_strKind;
    std::string m_strBefore;
    std::string m_strFile;  ///< empty when nothing is borrowed
};

}  // namespace CPI
