/*
 * Keeps the annotations and the code that go with a surveyed point, on top of the point id model.
 * The code is held by name and looked up in the measurement job at each GetCode, so no reference
 * to a job is stored here. Changes to either notify the model's subject.
 */
#include "ABL_SurveyModel.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_SystemState.h"
#include "API_Assert.h"
#include "API_HostTexts.h"

namespace ABL {

void SurveyModelC::GoOnFrom(const SurveyModelC& former)
{
    m_annotations = former.m_annotations;
    m_strCode = former.m_strCode;
    PointIdModelC::GoOnFrom(former);
}

StringC SurveyModelC::GetAnnotation(int index) const
{
    return VERIFY(index >= 0 && index < ANNOTATION_COUNT) ? m_annotations[index] : StringC();
}

void SurveyModelC::SetAnnotation(int index, const StringC& text)
{
    if (VERIFY(index >= 0 && index < ANNOTATION_COUNT)) {
        m_annotations[index] = text;
        GetSubject()->Notify(0, 0);
    }
}

void SurveyModelC::SetCode(const StringC& name)
{
    // The text shown for "none" is stored as an empty name, for which GetCode does no lookup.
    m_strCode = name == StringC(0, HT_None) ? StringC() : name;
    GetSubject()->Notify(0, 0);
}

ODM::DbCodeDescriptorRefC SurveyModelC::GetCode() const
{
    using CodeT = ODM::DbCodeDescriptorC;

    ODM::DbCodeDescriptorRefC code;
    ODM::DbDatabaseC* job = GetMeasurementJob();
    if (job != nullptr && !m_strCode.IsEmpty()) {
        // The first kind that knows the name wins: a name used for both a line and an area gives
        // the line.
        for (const int kind : {CodeT::CK_Point, CodeT::CK_Line, CodeT::CK_Area, CodeT::CK_Free}) {
            if (code.IsNull()) {
                code = CodeT::Find(job, m_strCode, kind);
            }
        }
    }
    return code;
}

void SurveyModelC::SetResult(const StringC& name, int, int)
{
    m_pResult = std::make_unique<ODM::DbGenericResultC>();
    m_pResult->SetTypeName(name.ToUtf8().c_str());
}

int SurveyModelC::GetDisplayMaskKey() const
{
    // A sensor kind of 0 means that the model has none of its own, and the system's current one
    // counts.
    return m_iSensorKind != 0 ? m_iSensorKind : ABL_SystemState()->GetSensorKind();
}

}  // namespace ABL
