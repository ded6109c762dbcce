/*
 * Offers the receiver and the survey model to the host: a helper that hands out positions, three
 * lines for survey pages, and a command that shows the satellites. Objects at namespace scope
 * announce them while the program starts, so nothing here is called by name. The lines take their
 * values from the model and redraw when its subjects notify. Helper and satellite screen go to the
 * receiver directly, and must pair Listen with StopListening because it counts its listeners.
 */
#include "ABL_BusinessFactory.h"
#include "ABL_CommandFactory.h"
#include "ABL_CommandRegistry.h"
#include "ABL_CreateCtrl.h"
#include "ABL_DefaultExecuteTester.h"
#include "ABL_GpsPositionHelper.h"
#include "ABL_RunApplication.h"
#include "API_HostTexts.h"
#include "GBL_Receiver.h"
#include "GBL_SurveyModel.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Controller.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_ModelHandler.h"
#include "GUI_SingleControllerApp.h"
#include "GUI_StandardDialog.h"
#include "OBS_Observer.h"
#include "TBL_MeasResults.h"
#include "UTL_Command.h"
#include "UTL_UtilitySettings.h"

namespace GBL {
namespace {

// Keeps no position of its own; it passes on the receiver's. Its flag makes it count as one
// listener at most, however often it is started.
class PositionHelperC : public ABL::GpsPositionHelperI {
public:
    // A helper that is dropped while started would otherwise keep the receiver's timer running.
    ~PositionHelperC() override { Stop(); }
    void Start() override
    {
        // The exchange sets the flag and tells what it was, so a second Start without a Stop
        // changes nothing.
        if (!std::exchange(m_bStarted, true)) {
            ReceiverC::Get().Listen();
        }
    }
    void Stop() override
    {
        // Without the flag, a Stop too many would take away the listener of somebody else.
        if (std::exchange(m_bStarted, false)) {
            ReceiverC::Get().StopListening();
        }
    }
    // May be attached to before Start, but it notifies only while somebody listens to the
    // receiver.
    OBS::SubjectC* GetSubject() override { return ReceiverC::Get().GetPositionSubject(); }
    // The two codes of the notification are not needed. Without a solution the caller's position
    // stays untouched.
    bool GetPosition(int, int, SDI::PositionC& position) override
    {
        if (ReceiverC::Get().GetPosition().IsEmpty()) {
            return false;
        }
        position = ReceiverC::Get().GetPosition();
        return true;
    }

private:
    bool m_bStarted = false;
};

class PositionHelperFactoryC : public ABL::BusinessFactoryC<PositionHelperC, 0> {
public:
    // Asked anew at each call, so the answer follows the connection.
    bool IsAvailable() override { return ReceiverC::Get().IsConnected(); }
};

PositionHelperFactoryC positionHelper;

/// A text about the model's position, written anew with each one.
class PositionTextLineC : public GUI::ComboLineCtrlC {
public:
    using GetterT = StringC (*)(SurveyModelC& model);

    PositionTextLineC(SurveyModelC* model, GetterT getText)
        : GUI::ComboLineCtrlC(GUI::IC_String), m_getText(getText), m_observer([this](int, int) { Refresh(); })
    {
        // The model has to be there before the observer is attached, since Refresh reads it.
        m_model.SetModel(model);
        m_observer.Attach(model->GetPositionSubject());
        // The line is for reading; the cursor passes over it.
        SetCtrlState(GUI::CS_FocusUnable);
    }
    // The cast needs no check: the constructor takes no other kind of model.
    void Refresh() override { SetText(m_getText(static_cast<SurveyModelC&>(*m_model.GetModel()))); }

private:
    GUI::ModelHandlerC m_model;
    GetterT m_getText;
    // Declared last and so destroyed first: no notification can reach Refresh when the model
    // handler is gone.
    OBS::ObserverC m_observer;
};

// Works both ways. A change in the model rewrites the line, and a height that is entered goes to
// the model, whose notification then refreshes this line and others on the same model.
class AntennaHeightLineC : public GUI::ComboLineCtrlC {
public:
    explicit AntennaHeightLineC(SurveyModelC* model)
        : GUI::ComboLineCtrlC(GUI::IC_Distance), m_observer([this](int, int) { Refresh(); })
    {
        constexpr double highest = 100.0;
        m_model.SetModel(model);
        // The model's own subject and not that of its positions, or a new position would overwrite
        // what is being typed.
        m_observer.Attach(model->GetSubject());
        m_input.Attach(GetInputCtrl()->GetSubject());
        GetDistanceInputCtrl()->SetRange(0.0, highest);
    }
    void Refresh() override { SetValue(static_cast<double>(GetSurveyModel().GetAntenna().GetHeight())); }

private:
    void TakeOver()
    {
        if (IsEmpty()) {
            Refresh();  // the one before still counts
            return;
        }
        // A changed copy is set, so whatever else the antenna holds is kept, and the model can
        // store it and notify.
        SDI::AntennaC antenna = GetSurveyModel().GetAntenna();
        antenna.SetHeight(static_cast<float>(GetDistanceInputCtrl()->GetValueStd()));
        GetSurveyModel().SetAntenna(antenna);
    }
    SurveyModelC& GetSurveyModel() const { return static_cast<SurveyModelC&>(*m_model.GetModel()); }

    GUI::ModelHandlerC m_model;
    OBS::ObserverC m_observer;
    OBS::ObserverC m_input{[this](int code, int) {
        // Other codes of the input are ignored, so a height that is half typed doesn't reach the
        // model.
        if (code == GUI::EV_Entered) {
            TakeOver();
        }
    }};
};

StringC GetPositionText(SurveyModelC& model)
{
    if (model.GetCurrentPosition().IsEmpty()) {
        return {};
    }
    // The result may still be geodetic, and then its values are angles and follow a different
    // setting for their order.
    const SDI::PositionC position = TBL::ToGrid(model.GetCurrentPosition());
    const bool isGeodetic = position.GetCRS().GetSystemKind() == SDI::CrsC::CS_Geodetic;
    const auto format = [isGeodetic](double value) {
        // In degrees, one unit of the eighth decimal is about 1.1 mm of latitude.
        constexpr int millimetres = 8;  // decimals of an angle
        return isGeodetic ? GUI::FormatValue(value, GUI::IC_Angle, 1, 0, millimetres) : GUI::FormatValue(value);
    };
    const UTL::UtilitySettingsC& settings = UTL::UtilitySettingsC::Get();
    // The two settings use 1 in opposite ways: for geodetic positions it puts the easting first,
    // for grid ones the northing.
    const bool northingFirst = isGeodetic ? settings.GetGeodeticOrder() != 1 : settings.GetCoordinateOrder() == 1;
    const StringC joint = L"\u00A0";  // lines break between the values only
    const StringC northing = L"N" + joint + format(position.GetNorthing());
    const StringC easting = L"E" + joint + format(position.GetEasting());
    // The parentheses matter: without them the height would be added to the second order alone.
    return (northingFirst ? northing + L"  " + easting : easting + L"  " + northing) + L"  H" + joint +
           GUI::FormatValue(position.GetHeight());
}

StringC GetQualityText(SurveyModelC& model)
{
    double quality = 0.0;
    // Without a position or a quality the line becomes empty rather than showing 0.
    return model.GetCurrentPosition().GetCoordinateQuality(SDI::PositionC::QK_Space, quality)
               ? GUI::FormatValue(quality)
               : StringC();
}

// The getter is a template argument, so each instance is a plain function with the signature that
// MakeAntennaLine has too.
template <PositionTextLineC::GetterT GET>
GUI::BaseCtrlC* MakeTextLine(GUI::ModelC* model)
{
    // Pages with another kind of model get no line, as the cast gives null for them.
    auto* const survey = dynamic_cast<SurveyModelC*>(model);
    return survey == nullptr ? nullptr : new PositionTextLineC(survey, GET);
}

GUI::BaseCtrlC* MakeAntennaLine(GUI::ModelC* model)
{
    auto* const survey = dynamic_cast<SurveyModelC*>(model);
    return survey == nullptr ? nullptr : new AntennaHeightLineC(survey);
}

// The lambda runs for its effect while the program starts; the constant merely gives it a place to
// be called from.
[[maybe_unused]] const bool isRegistered = [] {
    ABL::RegisterCtrl(ABL::SMC_TYP_AntennaHeight, MakeAntennaLine, HT_AntennaHeight);
    ABL::RegisterCtrl(ABL::SMC_TYP_Position, MakeTextLine<GetPositionText>, HT_Point);
    ABL::RegisterCtrl(ABL::SMC_TYP_Quality3D, MakeTextLine<GetQualityText>, HT_Quality3D);
    return true;
}();

/// Satellites and the precision that they allow.
class SkyPlotControllerC : public GUI::ControllerC {
public:
    SkyPlotControllerC() : m_observer([this](int, int) { Show(); })
    {
        auto* const dialog = new GUI::StandardDialogC(L"Satellites");
        // In the same order as the values in Show, since the id of a line is its index in both
        // arrays. The first two are whole numbers.
        constexpr const wchar_t* labels[] = {L"Used", L"Available", L"HDOP", L"VDOP", L"PDOP", L"GDOP"};
        for (int id = 0; id < 6; ++id) {
            auto* const line = new GUI::ComboLineCtrlC(id, labels[id], id < 2 ? GUI::IC_Int : GUI::IC_Float);
            line->SetCtrlState(GUI::CS_FocusUnable);
            dialog->AddCtrl(line);
        }
        AddDialog(1, dialog, true);
        SetKey(F1, StringC(0, HT_Continue));
        // Keeps positions coming while the dialog is open, even if no survey screen listens. The
        // destructor takes it back.
        ReceiverC::Get().Listen();
        m_observer.Attach(ReceiverC::Get().GetPositionSubject());
    }
    ~SkyPlotControllerC() override { ReceiverC::Get().StopListening(); }
    // Fills the lines at once; otherwise they would wait for the next position.
    void OnControllerActivated() override { Show(); }
    void OnF1Pressed() override { Close(EC_KEY_CONT); }

private:
    void Show()
    {
        const SDI::GpsMeasDataC& measurement = ReceiverC::Get().GetMeasurement();
        int used = 0, available = 0;
        // GetDop hands out five values, and the third has no line in the dialog.
        double h = 0.0, v = 0.0, t = 0.0, p = 0.0, g = 0.0;
        const bool hasSatellites = measurement.GetSatellites(used, available);
        const bool hasDop = measurement.GetDop(h, v, t, p, g);
        const double values[] = {double(used), double(available), h, v, p, g};
        for (int id = 0; id < 6; ++id) {
            // Satellites and DOP can be missing independently. Emptying a line keeps it from
            // showing the numbers of an earlier position.
            if (id < 2 ? hasSatellites : hasDop) {
                GetComboLine(id)->SetValue(values[id]);
            } else {
                GetComboLine(id)->SetEmpty();
            }
        }
    }

    OBS::ObserverC m_observer;
};

class SkyPlotCommandC : public UTL::CommandI {
public:
    static constexpr int ID = 411;

    bool Execute() override
    {
        auto* const application = new GUI::SingleControllerAppC(ID);
        application->SetController(new SkyPlotControllerC);
        return ABL::RunApplication(application, CreateTester(), ID, 0, 0) != 0;
    }
    // The connection may be lost after the command was created, so it is tested here as well as in
    // the factory.
    bool CanExecute() const override { return ReceiverC::Get().IsConnected(); }
    UTL::ExecuteTesterI* CreateTester() const override { return new ABL::DefaultExecuteTesterC(ID); }
};

class SkyPlotFactoryC : public ABL::CommandFactoryI {
public:
    // The registry is given a pointer to this object, which is why the destructor has to withdraw
    // it.
    SkyPlotFactoryC() : CommandFactoryI(SkyPlotCommandC::ID) { ABL::CommandRegistryC::Instance()->Register(this); }
    ~SkyPlotFactoryC() override { ABL::CommandRegistryC::Instance()->Withdraw(this); }
    bool IsAvailable() const override { return ReceiverC::Get().IsConnected(); }
    UTL::CommandI* Create() const override { return new SkyPlotCommandC; }
};

// Constructing it is what registers the command.
const SkyPlotFactoryC skyPlot;

}  // namespace
}  // namespace GBL
