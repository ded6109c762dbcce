#pragma once

#include "API_Export.h"
#include "BSS_TSK_MsgObject.h"
#include "OBS_Subject.h"

#include <memory>

namespace ATH {

class VELLOR_EXPORT AutoHeightMsgT : public BSS::TSK::MsgObjectI {
public:
    AutoHeightMsgT(double metres, short errorCode) : m_dHeight(metres), m_nErrorCode(errorCode) {}

    /// CPI::RC_OK when measured.
    int GetHeight(double& metres) const;
    /// 252, 253, 255 to 258 or 274.
    short GetErrorCode() const { return m_nErrorCode; }

private:
    double m_dHeight;
    short m_nErrorCode;
};

}  // namespace ATH

namespace TBL {

/// The instrument measures its own height above the ground mark. One ATH::AutoHeightMsgT for each start, later; nothing
/// arrives after this object's end.
class VELLOR_EXPORT MeasureAutoHeightC {
public:
    bool SetPlummetIntensity(unsigned short percent);
    /// CPI::RC_OK when started.
    int StartAutoheightMeasurement();
    OBS::SubjectC* GetSubject() { return &m_subject; }

private:
    OBS::SubjectC m_subject;
    std::shared_ptr<bool> m_pAlive = std::make_shared<bool>(true);
};

}  // namespace TBL
