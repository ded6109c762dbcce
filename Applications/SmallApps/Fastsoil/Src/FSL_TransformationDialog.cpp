/*
 * Lays out the lines of the scale page and shows those that suit the model's present state. The
 * constructor creates every line once, in the order of the user's coordinate settings, and
 * ShowLines later only shows, hides or locks them. ShowLines reads its state from the model, so it
 * has to be called again after a change of method, coordinate type or switch. Changes of focus are
 * passed to the owner through the callback given to the constructor. Angles are held in radians in
 * the model and converted to degrees only in the input control.
 */
#include "FSL_TransformationDialog.h"
#include "FSL_Texts.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "FSL_Model.h"
#include "GMAT_Angle.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "UTL_UtilitySettings.h"

namespace FSL {
namespace {

using M = FastsoilModelC;

StringC Text(int number)
{
    return StringC(APP_ID, number);
}

/// Latitude or longitude. Maps and receivers give them in degrees, whatever unit the surveyor measures angles in.
class DegreesCtrlC : public GUI::EditValueCtrlC {
public:
    DegreesCtrlC() : EditValueCtrlC(GUI::IC_Float)
    {
        // One degree of latitude is about 111 km, so the eighth decimal stands for about 1.1 mm on
        // the ground.
        constexpr int millimetres = 8;
        SetDecimalPlaces(millimetres);
        SetUnitText(L"°");
    }

    // The model's value of 0.5 appears as 28.64788976°. StoreItem does the reverse, and the two
    // have to stay a pair.
    void ShowNumber(double radians) override { SetValueStd(GMAT::FromRadians(radians, GMAT::AU_Degrees)); }

    void StoreItem(GUI::GModelC& model, int itemId) const override
    {
        // An empty line must not become 0, which would be a point on the equator or the prime
        // meridian.
        if (IsEmpty()) {
            model.SetItemEmpty(itemId);
        } else {
            model.SetItemVal(itemId, GMAT::ToRadians(GetValueStd(), GMAT::AU_Degrees));
        }
    }
};

}  // namespace

TransformationDialogC::TransformationDialogC(const FastsoilModelC& model, std::function<void(int)> onFocus)
    : m_model(model), m_onFocus(std::move(onFocus))
{
    // With a geoid model the heights are orthometric, without one ellipsoidal; the labels tell the
    // user which kind to enter.
    const bool isOrthometric = !model.m_base.m_geoidModel.IsNull();
    AddChoice(M::MI_SCALE_METHOD, P_FSL_METHOD,
              {{V_FSL_TYPED_IN, M::SM_Entered},
               {V_FSL_POINT_HEIGHT, M::SM_PointHeight},
               {V_FSL_MEAN_HEIGHT, M::SM_MeanHeight}});
    AddChoice(M::MI_COORD_TYPE, P_FSL_POINT_IN, {{V_FSL_GRID, M::CT_Grid}, {V_FSL_GEODETIC, M::CT_Geodetic}});
    AddPoint(M::MI_EASTING, M::MI_NORTHING, M::MI_LONGITUDE, M::MI_LATITUDE);
    AddNumber(M::MI_HEIGHT, isOrthometric ? StringC(0, HT_HeightLabel) : Text(P_FSL_ELLIPSOIDAL_HEIGHT),
              GUI::IC_Distance);
    AddNumber(M::MI_PROJECT_MEAN_HEIGHT, Text(isOrthometric ? P_FSL_MEAN_HEIGHT : P_FSL_MEAN_ELLIPSOIDAL_HEIGHT),
              GUI::IC_Distance);
    AddFactor(M::MI_GROUND_SCALE_FACTOR, P_FSL_GROUND_SCALE, false);
    AddFactor(M::MI_GROUND_PPM_FACTOR, P_FSL_GROUND_SCALE, true);
    AddFactor(M::MI_COMBINED_SCALE_FACTOR, P_FSL_GRID_SCALE, false);
    AddFactor(M::MI_COMBINED_PPM_FACTOR, P_FSL_GRID_SCALE, true);
    AddBox(M::MI_HOLD_SCALE_POINT, P_FSL_HOLD_POINT);
    AddBox(M::MI_HOLD_LOCAL_SITE, P_FSL_HOLD_SITE);
    AddChoice(M::MI_SITE_COORD_TYPE, P_FSL_POINT_IN, {{V_FSL_GRID, M::CT_Grid}, {V_FSL_GEODETIC, M::CT_Geodetic}});
    AddPoint(M::MI_SITE_EASTING, M::MI_SITE_NORTHING, M::MI_SITE_LONGITUDE, M::MI_SITE_LATITUDE);
    AddBox(M::MI_SHIFT_GROUND_COORD, P_FSL_SHIFT);
    const bool northingFirst = UTL::UtilitySettingsC::Get().GetCoordinateOrder() == 1;
    // The offsets follow the same setting as the coordinates, so both pairs are read in one order.
    for (const int item : northingFirst ? std::array{M::MI_NORTHING_OFFSET, M::MI_EASTING_OFFSET}
                                        : std::array{M::MI_EASTING_OFFSET, M::MI_NORTHING_OFFSET}) {
        AddNumber(item, Text(item == M::MI_EASTING_OFFSET ? P_FSL_EASTING_OFFSET : P_FSL_NORTHING_OFFSET),
                  GUI::IC_Distance);
    }
    const bool longitudeFirst = UTL::UtilitySettingsC::Get().GetGeodeticOrder() == 1;
    // A group is named by its first and last line. As the order of coordinates varies, the last
    // one is chosen to match: with longitude first, the site group ends with latitude.
    VERIFY(Group(M::MI_SCALE_METHOD, M::MI_COMBINED_PPM_FACTOR));
    VERIFY(Group(M::MI_HOLD_LOCAL_SITE, longitudeFirst ? M::MI_SITE_LATITUDE : M::MI_SITE_LONGITUDE));
    VERIFY(Group(M::MI_SHIFT_GROUND_COORD, northingFirst ? M::MI_EASTING_OFFSET : M::MI_NORTHING_OFFSET));
}

/// In the user's order.
void TransformationDialogC::AddPoint(int easting, int northing, int longitude, int latitude)
{
    const UTL::UtilitySettingsC& settings = UTL::UtilitySettingsC::Get();
    // The value 1 puts northing first here, but longitude first in the geodetic setting below, so
    // the two conditions have opposite results for similar-looking code.
    for (const bool isNorthing :
         settings.GetCoordinateOrder() == 1 ? std::array{true, false} : std::array{false, true}) {
        AddNumber(isNorthing ? northing : easting, StringC(0, isNorthing ? HT_Northing : HT_Easting), GUI::IC_Distance);
    }
    for (const bool isLatitude : settings.GetGeodeticOrder() == 1 ? std::array{false, true} : std::array{true, false}) {
        GUI::ComboLineCtrlC* line = AddNumber(isLatitude ? latitude : longitude,
                                              StringC(0, isLatitude ? HT_Latitude : HT_Longitude), GUI::IC_Float);
        line->SetInputCtrl(new DegreesCtrlC, GUI::IC_Float);
        // Allowed again here, as AddNumber did it while the line still had its former input
        // control.
        line->SetEmptyAllowed(true);
    }
}

void TransformationDialogC::AddChoice(int item, int label, std::initializer_list<std::pair<int, int>> texts)
{
    auto* line = new GUI::ComboLineCtrlC(item, Text(label), GUI::IC_ComboBox);
    for (const auto& [text, value] : texts) {
        // The second number of the pair is what the model stores and what ShowLines compares, so
        // the texts can be reordered freely.
        line->GetComboBoxInputCtrl()->AddItem(Text(text), value);
    }
    AddCtrl(line);
}

GUI::ComboLineCtrlC* TransformationDialogC::AddNumber(int item, const StringC& label, int kind)
{
    auto* line = new GUI::ComboLineCtrlC(item, label, kind);
    // An unknown number stays empty instead of becoming 0; whether it is needed is decided in the
    // calculation.
    line->SetEmptyAllowed(true);
    AddCtrl(line);
    return line;
}

void TransformationDialogC::AddFactor(int item, int label, bool isPpm)
{
    constexpr int decimals = 10;
    constexpr int ppmDecimals = 4;
    GUI::EditValueCtrlC* input = AddNumber(item, Text(label), isPpm ? GUI::IC_Ppm : GUI::IC_Float)->GetValueInputCtrl();
    // Both forms have the same resolution: 0.0001 ppm is 0.0000000001, the tenth decimal of the
    // factor.
    input->SetDecimalPlaces(isPpm ? ppmDecimals : decimals);
    // The PPM line works on the difference from 1, so a scale of 1.0004 is 0.0004 here and 400 ppm
    // for the user. A limit just below 1 keeps the scale belonging to it above zero: 1 -
    // 0.9999999999 is still 0.0000000001.
    const double limit = isPpm ? 0.9999999999 : 10.0;
    input->SetRangeStd(-limit, limit);
}

void TransformationDialogC::AddBox(int item, int label)
{
    auto* box = new GUI::CheckBoxCtrlC(Text(label));
    // The box itself gets only a text, so the item id that connects it to the model is given here.
    AddCtrl(box, item);
}

void TransformationDialogC::OnFocusedCtrlChanged(int ctrlId)
{
    StandardDialogC::OnFocusedCtrlChanged(ctrlId);
    // Comes after the base class, so the owner sets its keys when the dialog has already dealt
    // with the new focus.
    m_onFocus(ctrlId);
}

void TransformationDialogC::ShowLines(bool showCombinedScale)
{
    const int method = m_model.GetChoice(M::MI_SCALE_METHOD);
    const bool isEntered = method == M::SM_Entered;
    const bool isGrid = m_model.GetChoice(M::MI_COORD_TYPE) == M::CT_Grid;
    // The site point belongs to a typed scale only. The switch keeps its value under the other
    // methods, so the method has to be tested as well.
    const bool hasSite = isEntered && m_model.IsOn(M::MI_HOLD_LOCAL_SITE);
    const bool isSiteGrid = m_model.GetChoice(M::MI_SITE_COORD_TYPE) == M::CT_Grid;
    // Each item is passed in just one of the calls below, so their order does not matter. An item
    // in two calls would get the state of the last.
    const auto show = [this](bool on, std::initializer_list<int> items) {
        for (const int item : items) {
            GetCtrl(item)->Show(on);
        }
    };
    // For example, with the mean height method, grid coordinates and PPM off, the user sees the
    // coordinate type, the hold box, easting, northing, the mean height and the ground scale
    // factor, plus the combined factor if the settings ask for it.
    show(!isEntered, {M::MI_COORD_TYPE, M::MI_HOLD_SCALE_POINT});
    show(!isEntered && isGrid, {M::MI_EASTING, M::MI_NORTHING});
    show(!isEntered && !isGrid, {M::MI_LONGITUDE, M::MI_LATITUDE});
    show(method == M::SM_PointHeight, {M::MI_HEIGHT});
    show(method == M::SM_MeanHeight, {M::MI_PROJECT_MEAN_HEIGHT});
    show(isEntered, {M::MI_HOLD_LOCAL_SITE});
    show(hasSite, {M::MI_SITE_COORD_TYPE});
    show(hasSite && isSiteGrid, {M::MI_SITE_EASTING, M::MI_SITE_NORTHING});
    show(hasSite && !isSiteGrid, {M::MI_SITE_LONGITUDE, M::MI_SITE_LATITUDE});

    const bool isPpm = m_model.IsOn(M::MI_SHOW_PPM);
    show(!isPpm, {M::MI_GROUND_SCALE_FACTOR});
    show(isPpm, {M::MI_GROUND_PPM_FACTOR});
    show(!isPpm && showCombinedScale, {M::MI_COMBINED_SCALE_FACTOR});
    show(isPpm && showCombinedScale, {M::MI_COMBINED_PPM_FACTOR});
    for (const int item : {M::MI_GROUND_SCALE_FACTOR, M::MI_GROUND_PPM_FACTOR}) {
        // Marked as a result while the scale is calculated, and as an input when it is typed in.
        GetCtrl(item)->SetAnswer(!isEntered);
    }
    // The hidden factors are locked or released, too, so the forms for factor and PPM agree when
    // the user switches between them.
    for (const int item :
         {M::MI_GROUND_SCALE_FACTOR, M::MI_GROUND_PPM_FACTOR, M::MI_COMBINED_SCALE_FACTOR, M::MI_COMBINED_PPM_FACTOR}) {
        static_cast<GUI::ComboLineCtrlC*>(GetCtrl(item))
            ->SetCtrlState(isEntered ? GUI::CS_ReadWrite : GUI::CS_ReadOnly);
    }
    show(m_model.IsOn(M::MI_SHIFT_GROUND_COORD), {M::MI_EASTING_OFFSET, M::MI_NORTHING_OFFSET});
}

}  // namespace FSL
