/*
 * Holds one counted reference to the loaded settings from construction until the model is
 * destroyed.
 */
#include "FDC_Model.h"

namespace FDC {

FeedcastModelC::FeedcastModelC(TBL::SurveyModelC* survey) : m_pConfig(new FDCConfigC(AT_Feedcast))
{
    m_survey.SetModel(survey);
    m_pConfig->IncrementRefCount();
    m_pConfig->Load();
}

FeedcastModelC::~FeedcastModelC()
{
    m_pConfig->DecrementRefCount();
}

}  // namespace FDC
