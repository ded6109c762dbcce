/*
 * Lays out the result page as lines that take no focus and fills them from the rod that the model
 * gives as its result. BuildCtrls makes the lines in the coordinate order of the user's settings,
 * and RefreshControls puts in the values and marks what is beyond the tolerance. An observer runs
 * both again when that order changes while the page is open, so the refresh must work on freshly
 * made lines.
 */
#include "OCL_ResultGui.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_CreateCtrl.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "OCL_Model.h"
#include "UTL_UtilitySettings.h"

namespace OCL {

HptResultPageDialogC::HptResultPageDialogC(OCLModelC& model)
    : m_model(model), m_settingsObserver([this](int, int) {
          // A message about other settings leaves the lines alone: only a changed coordinate order
          // needs them built anew, and new lines have no values until the refresh.
          if (m_bNorthingFirst != (UTL::UtilitySettingsC::Get().GetCoordinateOrder() != 0)) {
              BuildCtrls();
              RefreshControls();
          }
      })
{
    constexpr int helpId = 380;
    SetHelpId(helpId);
}

void HptResultPageDialogC::OnInitDialog()
{
    // The lines are built before the observer is attached, because its comparison reads
    // m_bNorthingFirst, which BuildCtrls sets.
    BuildCtrls();
    m_settingsObserver.Attach(ABL::AppSystemInfoC::Instance()->GetSubject());
    StandardDialogC::OnInitDialog();
}

void HptResultPageDialogC::BuildCtrls()
{
    constexpr int heightDifference = 5417;
    // On a second run the old lines have to go first, or each id would be there twice.
    RemoveAllCtrls();
    const auto add = [this](int id, const StringC& label, int kind = GUI::IC_Distance) {
        auto* line = new GUI::ComboLineCtrlC(id, label, kind);
        line->SetCtrlState(GUI::CS_FocusUnable);
        AddCtrl(line);
        return line;
    };
    const auto host = [](int token) { return StringC(0, token); };
    const auto own = [](int token) { return StringC(APP_ID, token); };

    VERIFY(AddCtrl(ABL::CreateCtrl(ABL::SMC_TYP_PointId, &m_model)));
    m_bNorthingFirst = UTL::UtilitySettingsC::Get().GetCoordinateOrder() != 0;
    // Adds both lines of a pair in the order of the settings. With northing first, LN_Northing
    // stands above LN_Easting, otherwise below it; the ids keep their meaning, so RefreshControls
    // needs no case for the order.
    const auto addPair = [&](int northing, const StringC& northingLabel, int easting, const StringC& eastingLabel) {
        add(m_bNorthingFirst ? northing : easting, m_bNorthingFirst ? northingLabel : eastingLabel);
        add(m_bNorthingFirst ? easting : northing, m_bNorthingFirst ? eastingLabel : northingLabel);
    };
    addPair(LN_Northing, host(HT_Northing), LN_Easting, host(HT_Easting));
    GetCtrl(LN_Northing)->SetAnswer();
    GetCtrl(LN_Easting)->SetAnswer();
    add(LN_Height, host(HT_HeightLabel));
    addPair(LN_QualityNorthing, own(P_OCL_QUALITY_X), LN_QualityEasting, own(P_OCL_QUALITY_Y));
    add(LN_QualityHeight, own(P_OCL_QUALITY_Z));
    const bool isAuxiliary = m_model.GetMode() == OCLModelC::MD_AuxiliaryRod;
    add(LN_DistanceError, own(isAuxiliary ? P_OCL_AUX_ROD_DISTANCE_ERROR : P_OCL_ROD_DISTANCE_ERROR));
    constexpr int scaleDecimals = 6;
    add(LN_Scale, own(isAuxiliary ? P_OCL_AUX_ROD_SCALE : P_OCL_ROD_SCALE), GUI::IC_Float)
        ->GetFloatInputCtrl()
        ->SetDecimalPlaces(scaleDecimals);
    add(LN_Hz, host(HT_HzAngle), GUI::IC_Azimuth);
    add(LN_V, host(HT_ZenithAngle), GUI::IC_AngleV);
    add(LN_SlopeDistance, host(HT_SlopeDistance));
    add(LN_HeightDifference, host(heightDifference));
    // A group runs from its first line to its last, so it has to begin with whichever coordinate
    // came first.
    Group(m_bNorthingFirst ? LN_Northing : LN_Easting, LN_Height);
    Group(m_bNorthingFirst ? LN_QualityNorthing : LN_QualityEasting, LN_QualityHeight);
    Group(LN_DistanceError, LN_Scale);
    Group(LN_Hz, LN_HeightDifference);
}

void HptResultPageDialogC::RefreshControls()
{
    const auto show = [this](int id, double value) { static_cast<GUI::ComboLineCtrlC*>(GetCtrl(id))->SetValue(value); };
    // Without a hidden point nothing may stand for one.
    const TipC none{{}, {}, GMP::UNDEFINED, GMP::UNDEFINED, GMP::UNDEFINED, GMP::UNDEFINED, GMP::UNDEFINED, 0.0};
    const auto& found = m_model.GetResultRod().m_tip;
    const TipC& tip = found ? *found : none;
    const RodPointC& point = tip.m_point;
    show(LN_Northing, point.m_place.GetNorthing());
    show(LN_Easting, point.m_place.GetEasting());
    show(LN_Height, m_model.GetPlaceInJob(point).GetHeight());
    show(LN_QualityNorthing, tip.m_quality.GetNorthing());
    show(LN_QualityEasting, tip.m_quality.GetEasting());
    show(LN_QualityHeight, tip.m_quality.GetHeight());
    show(LN_DistanceError, tip.m_dError);
    show(LN_Scale, tip.m_dScale);
    // The point in none gives no values for these four, so each is replaced here.
    show(LN_Hz, found ? point.m_dHz : GMP::UNDEFINED);
    show(LN_V, found ? point.m_dV : GMP::UNDEFINED);
    show(LN_SlopeDistance, found ? point.m_dSlopeDistance : GMP::UNDEFINED);
    show(LN_HeightDifference, found ? point.m_dHeightDifference : GMP::UNDEFINED);

    const auto mark = [this](int id, bool isBeyond) {
        static_cast<GUI::ComboLineCtrlC*>(GetCtrl(id))->GetDistanceInputCtrl()->SetBeyondLimit(isBeyond);
    };
    // As the user was asked: the tolerance is that of all three coordinates together, and of each distance alone.
    const double tolerance = m_model.GetSettings().m_dTolerance;
    // GetQuality is the length of all three together: 0.006 in each coordinate makes about 0.0104,
    // which at a tolerance of 0.01 marks all three lines although none exceeds it alone.
    for (const int id : {LN_QualityNorthing, LN_QualityEasting, LN_QualityHeight}) {
        mark(id, tip.GetQuality() > tolerance);
    }
    // Without a tip CheckRodLength finds no fault, and the line stays unmarked.
    mark(LN_DistanceError, CheckRodLength(m_model.GetResultRod(), tolerance).has_value());
    StandardDialogC::RefreshControls();
}

}  // namespace OCL
