#pragma once

#include "ABL_PointIdModel.h"
#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbGenericResult.h"
#include "ODM_PointInfo.h"

#include <array>
#include <memory>
#include <optional>

namespace ABL {

/// What the next measured point gets, whatever the sensor. Recognised by type among other models.
class VELLOR_EXPORT SurveyModelC : public PointIdModelC {
public:
    static constexpr int ANNOTATION_COUNT = 4;
    enum OptionT {
        SO_CloseAfterStore = 2,  ///< the point survey closes with EC_KEY_CONT after one store
    };

    /// @param sensorKind whose display masks belong to the model; 0 = those of the active sensor
    explicit SurveyModelC(int sensorKind = 0) : m_iSensorKind(sensorKind) {}

    /// The next point keeps its code and its notes, too.
    void GoOnFrom(const SurveyModelC& former);
    using PointIdModelC::GoOnFrom;

    /// 0 to 3. Written to the next stored point and then emptied.
    StringC GetAnnotation(int index) const;
    void SetAnnotation(int index, const StringC& text);

    /// Empty = none.
    void SetCode(const StringC& name);
    StringC GetCodeName() const { return m_strCode; }
    /// Its record in the measurement job; null when the job lacks it.
    ODM::DbCodeDescriptorRefC GetCode() const;

    unsigned GetOptions() const { return m_uOptions; }
    void SetOptions(unsigned options) { m_uOptions = options; }

    /// Remark that stored points get; null until set.
    const ODM::PointInfoC* GetPointInfo() const { return m_pointInfo ? &*m_pointInfo : nullptr; }
    void SetPointInfo(const ODM::PointInfoC& info) { m_pointInfo = info; }

    /// The generic result that stored points get; none until set.
    ODM::DbGenericResultC* GetResult() const { return m_pResult.get(); }
    void SetResult(const StringC& name, int = 0, int = 0);

    /// For DisplayMasksC.
    int GetDisplayMaskKey() const;

private:
    int m_iSensorKind;
    std::array<StringC, ANNOTATION_COUNT> m_annotations;
    StringC m_strCode;
    unsigned m_uOptions = 0;
    std::optional<ODM::PointInfoC> m_pointInfo;
    std::unique_ptr<ODM::DbGenericResultC> m_pResult;
};

}  // namespace ABL
