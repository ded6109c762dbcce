/*
 * Joins the stakeout model to the survey model of the total station, and gives the configuration
 * an option number that starts at 0.
 */
#pragma once

#include "API_Export.h"
#include "STO_ConfigModel.h"
#include "STO_StakeoutModel.h"
#include "TBL_SurveyModel.h"

namespace STO::OPT {

class VELLOR_EXPORT OptConfigModelC : public ConfigModelC {
public:
    OptConfigModelC();
    ~OptConfigModelC() override;

    int GetOption() const { return m_iOption; }
    void SetOption(int option) { m_iOption = option; }

private:
    int m_iOption = 0;
};

class VELLOR_EXPORT OptStakeoutModelC : public StakeoutModelC, public TBL::SurveyModelC {
public:
    // Null makes it create a configuration of its own.
    explicit OptStakeoutModelC(OptConfigModelC* config = nullptr);
    ~OptStakeoutModelC() override;
};

}  // namespace STO::OPT
