/*
 * Provides the lines of the survey mask and registers most of them by kind, so that
 * ABL::CreateCtrl can make them for a model. Lines that show values observe the model and read it
 * again when told of a change. Input takes the opposite path: TakeOver copies the model's
 * configuration, changes the copy and sets it back. Reflectors are listed by ReflectorListC, which
 * works on a fixed table and reports a choice through its ReflectorBoxC. DistanceModeLineC is not
 * registered here and has to be created directly.
 */
#include "TBL_Registrations.h"

#include "ABL_CreateCtrl.h"
#include "API_HostTexts.h"
#include "GMP_Undefined.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_ListIterator.h"
#include "TBL_SurveyModelState.h"
#include "TPI_ReflectorConfig.h"
#include "TPI_Sensor.h"

#include <cmath>

namespace TBL {
namespace {

struct ReflectorNameT {
    int m_iType;
    int m_iToken;
};

// ReflectorListC uses its row as an index into this table, so the order here is the order in the
// list. The texts must differ from each other, as Search takes the first row that matches.
constexpr ReflectorNameT REFLECTOR_NAMES[] = {
    {TPI::ReflectorConfigC::RT_None, HT_Reflectorless},  {TPI::ReflectorConfigC::RT_Round, HT_PrismRound},
    {TPI::ReflectorConfigC::RT_360, HT_Prism360},        {TPI::ReflectorConfigC::RT_Mini, HT_PrismMini},
    {TPI::ReflectorConfigC::RT_MiniZero, HT_PrismMini0}, {TPI::ReflectorConfigC::RT_Mini360, HT_PrismMini360},
    {TPI::ReflectorConfigC::RT_Foil, HT_Foil},           {TPI::ReflectorConfigC::RT_HDS, HT_ScanTarget},
};

StringC GetReflectorName(int type)
{
    const auto* found = std::ranges::find(REFLECTOR_NAMES, type, &ReflectorNameT::m_iType);
    // A type that is not in the table gives an empty string rather than a wrong name.
    return found == std::end(REFLECTOR_NAMES) ? StringC() : StringC(0, found->m_iToken);
}

class ReflectorListC : public GUI::ListIteratorC {
public:
    explicit ReflectorListC(ReflectorBoxC* box) : m_pBox(box) {}

    // The end is the last row, not the place behind it. With eight entries, Advance moves from row
    // 6 to 7 and then returns false without moving, so m_uRow stays a valid index.
    bool Advance() override { return !IsAtEnd() && ++m_uRow < std::size(REFLECTOR_NAMES); }
    bool StepBack() override
    {
        if (m_uRow == 0) {
            return false;
        }
        --m_uRow;
        return true;
    }
    void Reset(bool toEnd) override { m_uRow = toEnd ? std::size(REFLECTOR_NAMES) - 1 : 0; }
    bool IsAtBegin() override { return m_uRow == 0; }
    bool IsAtEnd() override { return m_uRow + 1 >= std::size(REFLECTOR_NAMES); }
    int GetItemCount() override { return static_cast<int>(std::size(REFLECTOR_NAMES)); }
    const StringC& GetElementStr() override
    {
        // Kept in a member because a reference is returned. The next call overwrites the text.
        m_strText = StringC(0, REFLECTOR_NAMES[m_uRow].m_iToken);
        return m_strText;
    }
    bool Search(const StringC& text, bool) override
    {
        // Without a match the row stays where it was and the model is not touched.
        for (std::size_t row = 0; row < std::size(REFLECTOR_NAMES); ++row) {
            if (StringC(0, REFLECTOR_NAMES[row].m_iToken) == text) {
                m_uRow = row;
                EndNone();
                m_pBox->TakeOver(REFLECTOR_NAMES[row].m_iType);  // applications choose by text and tell nobody
                return true;
            }
        }
        return false;
    }
    int GetType() const { return REFLECTOR_NAMES[m_uRow].m_iType; }

private:
    ReflectorBoxC* m_pBox;
    std::size_t m_uRow = 0;
    StringC m_strText;
};

// The three distance getters ask this and give UNDEFINED without a slope distance, which MeasLineC
// shows as an empty line instead of a number. The angle getters do not depend on it.
bool HasDistance(SurveyModelC& model)
{
    return (model.GetCurrentMeasurement().GetValidity() & SDI::OPTMeasDataC::VF_SlopeDistance) != 0;
}

// GetterT is a plain function pointer and can carry no data, so the coordinate to read is a
// template argument and each one gets a function of its own.
template <double (SDI::PositionC::*GET)() const>
double GetCoordinate(SurveyModelC& model)
{
    const SDI::PositionC position = model.GetCurrentPosition();
    return position.IsEmpty() ? GMP::UNDEFINED : (position.*GET)();
}

double GetHz(SurveyModelC& model)
{
    return model.GetCurrentMeasurement().GetHz();
}

double GetV(SurveyModelC& model)
{
    return model.GetCurrentMeasurement().GetV();
}

double GetSlopeDistance(SurveyModelC& model)
{
    return HasDistance(model) ? model.GetCurrentMeasurement().GetSlopeDistance() : GMP::UNDEFINED;
}

double GetHorizontalDistance(SurveyModelC& model)
{
    return HasDistance(model) ? model.GetCurrentMeasurement().GetHorizontalDistance() : GMP::UNDEFINED;
}

double GetHeightDifference(SurveyModelC& model)
{
    return HasDistance(model) ? model.GetCurrentMeasurement().GetHeightDifference() : GMP::UNDEFINED;
}

// Kind and getter are template arguments for the same reason: what is registered takes nothing but
// the model. A model of another type gives null, which callers have to expect.
template <int KIND, MeasLineC::GetterT GET>
GUI::BaseCtrlC* MakeLine(GUI::ModelC* model)
{
    auto* const survey = dynamic_cast<SurveyModelC*>(model);
    return survey == nullptr ? nullptr : new MeasLineC(survey, KIND, GET);
}

template <class LineT>
GUI::BaseCtrlC* Make(GUI::ModelC* model)
{
    auto* const survey = dynamic_cast<SurveyModelC*>(model);
    return survey == nullptr ? nullptr : new LineT(survey);
}

// The lambda runs while the statics of this unit are initialised. The constant exists just to have
// it called.
[[maybe_unused]] const bool isRegistered = [] {
    using SDI::PositionC;
    using enum ABL::SurveyMaskCtrlT;
    ABL::RegisterCtrl(SMC_TYP_Easting, MakeLine<GUI::IC_Distance, GetCoordinate<&PositionC::GetEasting>>, HT_Easting);
    ABL::RegisterCtrl(SMC_TYP_Northing, MakeLine<GUI::IC_Distance, GetCoordinate<&PositionC::GetNorthing>>,
                      HT_Northing);
    ABL::RegisterCtrl(SMC_TYP_Height, MakeLine<GUI::IC_Distance, GetCoordinate<&PositionC::GetHeight>>, HT_Height);
    ABL::RegisterCtrl(SMC_TYP_HzAngle, MakeLine<GUI::IC_Azimuth, GetHz>, HT_HzAngle);
    ABL::RegisterCtrl(SMC_TYP_ZenithAngle, MakeLine<GUI::IC_AngleV, GetV>, HT_ZenithAngle);
    ABL::RegisterCtrl(SMC_TYP_SlopeDistance, MakeLine<GUI::IC_Distance, GetSlopeDistance>, HT_SlopeDistance);
    ABL::RegisterCtrl(SMC_TYP_HorizontalDistance, MakeLine<GUI::IC_Distance, GetHorizontalDistance>,
                      HT_HorizontalDistance);
    ABL::RegisterCtrl(SMC_TYP_HeightDifference, MakeLine<GUI::IC_Distance, GetHeightDifference>, HT_HeightDifference);
    ABL::RegisterCtrl(SMC_TYP_ReflectorHeight, Make<ReflectorHeightLineC>, HT_ReflectorHeight);
    ABL::RegisterCtrl(SMC_TYP_Reflector, Make<ReflectorLineC>, HT_Reflector);
    return true;
}();

}  // namespace

MeasLineC::MeasLineC(SurveyModelC* model, int kind, GetterT getValue)
    : GUI::ComboLineCtrlC(kind), m_getValue(getValue), m_observer([this](int, int) { Follow(); })
{
    m_angles.Start();
    m_model.SetModel(model);
    // One callback serves all three subjects. Follow need not know which of them called, because
    // it compares the value itself.
    m_observer.Attach(model->GetMeasSubject());
    m_observer.Attach(model->GetPositionSubject());
    m_observer.Attach(TPI::Sensor()->GetMeasSubject(1));
    SetCtrlState(GUI::CS_FocusUnable);
}

/// Ten times a second, and mostly nothing has moved.
void MeasLineC::Follow()
{
    auto& model = static_cast<SurveyModelC&>(*m_model.GetModel());
    const double value = m_getValue(model);
    // NaN does not equal NaN, so without the second test a line with no value would be refreshed
    // at every call.
    const bool isShown = value == m_dShown || (GMP::IsNAN(value) && GMP::IsNAN(m_dShown));
    // The state counts as well as the value. If 12.5 stays 12.5 but now belongs to the point
    // before, the values agree, yet the line still has to be disabled.
    if (!isShown || model.IsOfPointBefore() != (GetCtrlState() == GUI::CS_Disabled)) {
        Refresh();
    }
}

void MeasLineC::Refresh()
{
    auto& model = static_cast<SurveyModelC&>(*m_model.GetModel());
    // Keeps the exact number rather than the displayed text, so Follow notices changes too small
    // to be seen.
    const double value = m_dShown = m_getValue(model);
    SetCtrlState(model.IsOfPointBefore() ? GUI::CS_Disabled : GUI::CS_FocusUnable);
    if (GMP::IsNAN(value)) {
        SetEmpty();
    } else {
        SetValue(value);
    }
}

ReflectorHeightLineC::ReflectorHeightLineC(SurveyModelC* model)
    : GUI::ComboLineCtrlC(GUI::IC_Distance), m_observer([this](int, int) { Refresh(); })
{
    constexpr double highest = 100.0;
    m_model.SetModel(model);
    m_observer.Attach(model->GetConfigSubject());
    m_input.Attach(GetInputCtrl()->GetSubject());
    GetDistanceInputCtrl()->SetRange(-highest, highest);
    // Asked once, at creation; Refresh does not look at it again. A line that cannot take the
    // focus still follows the configuration.
    if (model->IsReflectorHeightFixed()) {
        SetCtrlState(GUI::CS_FocusUnable);
    }
}

void ReflectorHeightLineC::Refresh()
{
    SetValue(static_cast<double>(static_cast<SurveyModelC&>(*m_model.GetModel()).GetMeasConfig().GetReflectorHeight()));
}

/// The height that the surveyor corrects before he stores counts for the measured point, too.
void ReflectorHeightLineC::ChangeMeasurement(SurveyModelC& model, float height)
{
    // With nothing measured, the new height counts just for the configuration, which TakeOver has
    // set before.
    if (model.m_pState->IsMeasured()) {
        // Not set as a new one: the telescope may have turned since, and what it read belongs to where it stood.
        TPI::MeasDataC& measurement = model.m_pState->m_measurement;
        measurement.SetReflectorHeight(height, SDI::OPTMeasDataC::DS_UserSpecified);
        // The slope distance goes back in unchanged, but after the new height. ComputePosition
        // works from this measurement, so both must be in place before the position is computed.
        SetDistance(measurement, measurement.GetSlopeDistance());
        model.m_pState->m_setup.Get();
        model.SetCurrentPosition(ComputePosition(measurement));
    }
}

void ReflectorHeightLineC::TakeOver()
{
    if (IsEmpty()) {
        Refresh();  // the one before still counts
    } else {
        auto& model = static_cast<SurveyModelC&>(*m_model.GetModel());
        TPI::MeasDataC config = model.GetMeasConfig();
        config.SetReflectorHeight(static_cast<float>(GetDistanceInputCtrl()->GetValueStd()),
                                  SDI::OPTMeasDataC::DS_UserSpecified);
        model.SetMeasConfig(config, model.HasOwnMeasConfig(), true);
        // The height is read back from the configuration, so the measurement gets the same float
        // and not the double that was entered.
        ChangeMeasurement(model, config.GetReflectorHeight());
    }
}

DistanceModeLineC::DistanceModeLineC(SurveyModelC* model)
    : GUI::ComboLineCtrlC(HT_DistanceMode, StringC(0, HT_DistanceMode), GUI::IC_ComboBox),
      m_observer([this](int, int) { Refresh(); })
{
    // Each entry has its distance mode as ID, so Refresh can select by mode and TakeOver can read
    // the mode back without a table. The list is filled before m_input is attached, so filling it
    // cannot run TakeOver.
    GetComboBoxInputCtrl()->AddItem(StringC(0, HT_StandardDistance), SDI::OPTMeasDataC::EM_Standard);
    GetComboBoxInputCtrl()->AddItem(StringC(0, HT_Tracking), SDI::OPTMeasDataC::EM_Tracking);
    GetComboBoxInputCtrl()->AddItem(StringC(0, HT_ClassAveraged), SDI::OPTMeasDataC::EM_Averaging);
    m_model.SetModel(model);
    m_observer.Attach(model->GetConfigSubject());
    m_input.Attach(GetInputCtrl()->GetSubject());
}

void DistanceModeLineC::Refresh()
{
    const int mode = static_cast<SurveyModelC&>(*m_model.GetModel()).GetMeasConfig().GetEDMMode();
    if (!GetComboBoxInputCtrl()->SetSelectedId(mode)) {
        SetEmpty();  // a mode that other screens set
    }
}

void DistanceModeLineC::TakeOver()
{
    auto& model = static_cast<SurveyModelC&>(*m_model.GetModel());
    TPI::MeasDataC config = model.GetMeasConfig();
    // The mode was set in a copy: if it is refused, the model's configuration remains as it was.
    if (config.SetEDMMode(GetComboBoxInputCtrl()->GetSelectedId())) {
        model.SetMeasConfig(config, model.HasOwnMeasConfig(), true);
    }
}

ReflectorBoxC::ReflectorBoxC(SurveyModelC* model) : m_pModel(model), m_observer([this](int, int) { Refresh(); })
{
    m_observer.Attach(model->GetConfigSubject());
}

GUI::ListIteratorC* ReflectorBoxC::CreateListIterator()
{
    // The list keeps a pointer to this box for Search and must not outlive it.
    return new ReflectorListC(this);
}

void ReflectorBoxC::Refresh()
{
    SetSelectedStr(GetReflectorName(m_pModel->GetMeasConfig().GetReflectorType()));
}

void ReflectorBoxC::TakeOver(int type)
{
    TPI::MeasDataC config = m_pModel->GetMeasConfig();
    // Choosing the type that is already set changes nothing. This keeps the present reflector
    // where several share a type, and it ends the round trip when showing the model's value leads
    // back here.
    if (config.GetReflectorType() == type) {
        return;
    }
    TPI::ReflectorConfigC reflectors;
    reflectors.First();
    do {
        // The user chooses a type, but the configuration takes a reflector by name. The first one
        // of that type whose name is accepted wins; if there is none, the model is left alone.
        if (reflectors.GetType() == type && config.SetReflector(reflectors.GetName().c_str())) {
            m_pModel->SetMeasConfig(config, m_pModel->HasOwnMeasConfig(), true);
            return;
        }
    } while (reflectors.Next());
}

void ReflectorBoxC::RaiseEvent(int code)
{
    if (code == GUI::EV_Chosen) {
        // The cast is unchecked and relies on CreateListIterator returning a ReflectorListC. The
        // model is changed before the base class handles the event, so whatever that sets off
        // finds the new reflector.
        TakeOver(static_cast<ReflectorListC*>(GetListIterator())->GetType());
        SetInputChanged();  // the model has shown it anew
    }
    ComboBoxDynCtrlC::RaiseEvent(code);
}

ReflectorLineC::ReflectorLineC(SurveyModelC* model) : GUI::ComboLineCtrlC(GUI::IC_ComboBoxDyn)
{
    ModelHandlerC::SetModel(model);
    SetInputCtrl(new ReflectorBoxC(model), GUI::IC_ComboBoxDyn);
}

}  // namespace TBL
