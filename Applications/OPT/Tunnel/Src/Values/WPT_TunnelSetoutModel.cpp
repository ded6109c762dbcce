/*
 * Holds the values of a tunnel stakeout and moves them to and from storage. The constructor
 * registers the data groups, and the other methods reach their values by MVI id. Application
 * settings and point results go into database records through accessors, while the way the point
 * to stake is defined goes into a CPI record. The tolerance check takes its limits from the tunnel
 * configuration model and may ask the user to decide.
 */
#include "WPT_TunnelSetoutModel.h"

#include "API_Assert.h"
#include "CPI_Record.h"
#include "GUI_Format.h"
#include "ODM_StoreWhole.h"
#include "WPT_HeaderAccessor.h"
#include "WPT_PointsAccessor.h"
#include "WPT_TunnelConfigModel.h"
#include "WPT_TunnelData.h"
#include "WPT_TunnelObjectWizardModel.h"
#include "WP_ConfigContainer.h"
#include "WP_Messages.h"
#include "WP_ModelManager.h"
#include "WP_SetoutBullseyeData.h"
#include "WP_SetoutCentrelineData.h"
#include "WP_SetoutCoordinateData.h"
#include "WP_SetoutErrorData.h"
#include "WP_SetoutInfoData.h"
#include "WP_SetoutLayerData.h"
#include "WP_SetoutStringlineData.h"
#include "WP_Tokens.h"

namespace WPT {

using namespace WP;

namespace {

constexpr int TUNNELS = ODM::DbApplicationC::AT_Tunneling;
// Loading and storing pass the same archive number and version, so both refer to the same record.
constexpr int DEFINITION_ARCHIVE = 10;
constexpr unsigned DEFINITION_VERSION = 0;

/// How the user gives the point to stake.
struct DefinitionT {
    bool m_bApply = false;
    short m_nPointType = 0;

    // Hands over the fields in a fixed order and stops at the first one the visitor rejects. The
    // same function serves loading and storing, so a change to the fields or their order changes
    // the record's layout for both.
    template <class VisitT>
    bool Visit(VisitT visit)
    {
        return visit(m_bApply) && visit(m_nPointType);
    }
};

}  // namespace

TunnelSetoutModelC::TunnelSetoutModelC()
    : m_pDefined(new CrossSectionC),
      m_pDefinedScaled(new CrossSectionC),
      m_pScaled(new CrossSectionC),
      m_pProfile(new GMP::Polyline3DC)
{
    AddSetoutData(new SetoutCentrelineDataC);
    AddSetoutData(new SetoutCoordinateDataC);
    AddSetoutData(new SetoutStringlineDataC);
    AddSetoutData(new SetoutBullseyeDataC);
    AddSetoutData(new SetoutErrorDataC);
    AddSetoutData(new SetoutLayerDataC);
    AddSetoutData(new TunnelDataC);
    AddSetoutData(new SetoutInfoDataC);
}

// Returns false without an application record. Otherwise the result is that of StoreWhole, whose
// lambda succeeds when the common settings are stored.
bool TunnelSetoutModelC::StoreApplSettings()
{
    enum MethodT { SM_Linear = 0, SM_Constant = 1 };

    const ODM::DbApplicationRefC application = GetDbApplication();
    if (application.IsNull()) {
        return false;
    }
    return ODM::StoreWhole(application.GetDatabase(), "WPT::TunnelSetoutModelC::StoreApplSettings", [&] {
        HeaderAccessorC header;
        header.Attach(*application);
        // Empties the header first, because empty names are skipped below and would otherwise
        // leave an earlier value standing.
        header.Clear();
        const auto storeText = [&](int id, void (HeaderAccessorC::*set)(const StringC&)) {
            if (const StringC text = GetStr(id); !text.IsEmpty()) {
                (header.*set)(text);
            }
        };
        storeText(MVI_NamStlProfBack, &HeaderAccessorC::SetStrLineProfBack);
        storeText(MVI_NamStlProfAhead, &HeaderAccessorC::SetStrLineProfAhead);
        storeText(MVI_NamTskStl, &HeaderAccessorC::SetTunnelTask);
        const auto* wizard =
            dynamic_cast<TunnelObjectWizardModelC*>(ConfigContainerC::Instance()->GetActiveObjectWizardModel());
        // Without a wizard neither branch runs, and only the shift entries are missing from the
        // header. With one, a shift that is not applied is recorded as "None" and no amount is
        // written.
        if (VERIFY(wizard != nullptr) && !wizard->GetApplyShiftTunnel()) {
            header.SetShiftTunnelTask("None");
        } else if (wizard != nullptr) {
            const int method = wizard->GetShiftTunnelMethod();
            if (VERIFY(method == SM_Linear || method == SM_Constant)) {
                header.SetShiftTunnelTask(method == SM_Linear ? "Linear" : "Constant");
            }
            header.SetShiftTunnel(wizard->GetShiftBeginTunnel());
        }
        return VERIFY(StoreCommonApplSettings(header));
    });
}

void TunnelSetoutModelC::StoreTunnelPointResult(PointsAccessorC& record) const
{
    // An invalid value is skipped, so its field in the record keeps what it had instead of
    // receiving a meaningless number.
    const auto store = [&](int id, void (PointsAccessorC::*set)(double)) {
        if (const RCL::DoubleC value = GetDouble(id); value.IsValid()) {
            (record.*set)(value.GetDbl());
        }
    };
    store(MVI_ActProfileOffset, &PointsAccessorC::SetDeltaTunnelSurf);
    store(MVI_ActDistAlongProfile, &PointsAccessorC::SetActDistAlogProf);
    store(MVI_ActHosRotPntCtl, &PointsAccessorC::SetActHosRotPntCtl);
    store(MVI_ActVosRotPntCtl, &PointsAccessorC::SetActVosRotPntCtl);
}

// True means that the user has refused the point, or that the base class reports it. With the
// check switched off the answer is false. Kinds other than QUAL_Other are left to SetoutModelC,
// and only QUAL_Other compares the profile offset with the two limits here.
bool TunnelSetoutModelC::IsOutOfTolerance() const
{
    const auto* settings =
        dynamic_cast<TunnelConfigModelC*>(ModelManagerC::Instance()->GetModel(MODEL_TunnelConfiguration));
    if (!VERIFY(settings != nullptr)) {
        return false;
    }
    bool isChecked = false;
    short kind = 0;
    VERIFY(settings->GetItemVal(TunnelConfigModelC::MI_bQualityCheck, isChecked));
    VERIFY(settings->GetItemVal(TunnelConfigModelC::MI_nQualityCheckType, kind));
    if (!isChecked) {
        return false;
    }
    if (kind != QUAL_Other) {
        return SetoutModelC::IsOutOfTolerance();
    }
    // Both limits start as undefined, and the IsNAN test below drops the check unless both hold a
    // number.
    double upper = GMP::UNDEFINED;
    double lower = GMP::UNDEFINED;
    settings->GetItemVal(TunnelConfigModelC::MI_dQualityProfileUpperLimit, upper);
    settings->GetItemVal(TunnelConfigModelC::MI_dQualityProfileLowerLimit, lower);
    const double offset = GetDouble(MVI_ActProfileOffset).GetDbl();
    // The limits themselves still pass. With limits of 0.05 and -0.05, an offset of 0.08 is above
    // and -0.10 is below, but 0.05 raises no message. A NaN offset fails both comparisons and also
    // returns false.
    const bool isAbove = offset > upper;
    if (GMP::IsNAN(upper) || GMP::IsNAN(lower) || (!isAbove && !(offset < lower))) {
        return false;
    }
    using MessageT = GUI::MessageDialogC;
    constexpr auto answers = static_cast<MessageT::MessageBoxResultT>(MessageT::MBR_Ok | MessageT::MBR_Refuse);
    const StringC what(TEXTS, isAbove ? M_WPT_UPPER_PROFILE_DIFFERENCE_TOK : M_WPT_LOWER_PROFILE_DIFFERENCE_TOK);
    // Choosing Ok accepts the point in spite of its offset, so the method then returns false.
    return GenericMessageBox2Args(6617, M_WPT_WARNING_PROFILEDIFF_OUT_OF_LIMIT_TOK, what, GUI::FormatValue(offset),
                                  answers, MessageT::MT_Warning) == MessageT::MBR_Refuse;
}

bool TunnelSetoutModelC::LoadCfgSetData()
{
    // Loaded into a local first, so the model's values stay as they are when no record can be
    // read.
    DefinitionT definition;
    if (ConfigContainerC::Instance()->IsCheckSetoutActive() ||
        !CPI::LoadRecord(TUNNELS, DEFINITION_ARCHIVE, DEFINITION_VERSION, definition)) {
        return false;
    }
    SetBool(MVI_ApplyDefOff, definition.m_bApply);
    SetLong(MVI_DefProfilePntType, definition.m_nPointType);
    return true;
}

// Mirrors LoadCfgSetData: during a check nothing is written and the result is false, so a check
// cannot replace the definition saved for staking.
bool TunnelSetoutModelC::StoreCfgSetData()
{
    return !ConfigContainerC::Instance()->IsCheckSetoutActive() &&
           CPI::StoreRecord(TUNNELS, DEFINITION_ARCHIVE, DEFINITION_VERSION,
                            DefinitionT{GetBool(MVI_ApplyDefOff), static_cast<short>(GetLong(MVI_DefProfilePntType))});
}

}  // namespace WPT
