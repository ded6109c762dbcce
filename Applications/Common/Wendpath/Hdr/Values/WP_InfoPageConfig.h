#pragma once

#include "OBS_Subject.h"
#include "WP_Tokens.h"

#include <array>
#include <vector>

namespace CPI {
class ArchiveC;
}
namespace GUI {
class ComboLineCtrlC;
}

namespace WP {

/// Which values the information page of a setout shows, line by line. Derived pages offer their values in their
/// constructors.
class InfoPageConfigC {
public:
    static constexpr int LINE_COUNT = 16;
    static constexpr unsigned WP_CNF_VERSION_NR = 4;
    /// (IP_Stored, setout type) after the user has changed the page.
    enum NotificationT { IP_Stored = 5013 };

    InfoPageConfigC(int setoutType, int setoutNameToken);
    virtual ~InfoPageConfigC() = default;
    InfoPageConfigC(const InfoPageConfigC&) = delete;
    InfoPageConfigC& operator=(const InfoPageConfigC&) = delete;

    int GetMaximumNumberOfLines() const { return LINE_COUNT; }
    int GetSetoutType() const { return m_iSetoutType; }
    int GetSetoutNameTok() const { return m_iSetoutNameToken; }

    // A line id is a setout item, or an ABL::SurveyMaskCtrlT of application 0. Indices count from 0; false, and no
    // change, from 16 on.
    bool GetInfoLineId(unsigned short index, int& lineId) const;
    /// False also for a stored line that this page does not offer.
    bool GetInfoLineId(unsigned short index, int& lineId, unsigned& applicationId) const;
    bool GetDfltInfoLineId(unsigned short index, int& lineId) const;
    /// False for a value that is not offered.
    bool SetInfoLineId(unsigned short index, int lineId);

    /// What is stored, else the defaults.
    bool LoadInfoMask();
    bool StoreInfoMask();
    OBS::SubjectC* GetSubject() { return &m_subject; }

    /// Of the last line that shows a value, 0 without any.
    unsigned short GetLastUsedIndex() const;
    /// A choice among the values for the line, which counts from 1 here. The caller's.
    GUI::ComboLineCtrlC* CreateInfoMaskCtrl(unsigned short line);

protected:
    /// False for a value that is offered already. Without a token its name is looked up.
    bool AddInfoMaskItem(int lineId, unsigned applicationId = TEXTS, int token = NO_TOKEN);
    void AddStakeOutInfoMaskItems();
    bool SetDfltInfoLineId(unsigned short index, int lineId);

private:
    using LinesT = std::array<int, LINE_COUNT>;
    struct ItemT {
        int m_iLineId;
        int m_iToken;
        unsigned m_uApplicationId;
    };

    bool SetLine(LinesT& lines, unsigned short index, int lineId) const;

    int m_iSetoutType;
    int m_iSetoutNameToken;
    LinesT m_lines{};
    LinesT m_defaults{};
    std::vector<ItemT> m_items;
    OBS::SubjectC m_subject;
};

/// Of an info page that was stored.
bool IsConfigArchiveVersionValid(const CPI::ArchiveC& archive);

}  // namespace WP
