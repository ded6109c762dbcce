/*
 * Shows zones on two pages of one screen, a list and a map, which share the list iterator held in
 * the model. The list page makes that iterator in its constructor; the map page draws its rows
 * when it is activated with nothing drawn yet. Each drawn row remembers the id of its map item,
 * and through this id a tap on the map finds its row and the current row finds its drawing. F1 or
 * a row confirmed in the list closes the screen.
 */
#include "QKP_ZonesScreens.h"

#include "API_HostTexts.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewDialog.h"
#include "GUI_ExitCode.h"
#include "GUI_TableDialog.h"
#include "QKP_Texts.h"
#include "QKP_ZonesList.h"

namespace QKP {
namespace {

/// The list of the zones. A row that is chosen once more closes the screen as F1 does.
class ZonesDialogC : public GUI::TableDialogC {
public:
    ZonesDialogC(QuakepinModelC& model, GUI::ControllerC& screen)
    {
        // Stored in the model and not only in the list, because ZonesMapControllerC reads the rows
        // from there.
        model.m_poZonesListIter = new ZonesListIteratorC(&model, ZonesListIteratorC::ZL_Inside);
        auto* const list = new ZonesListCtrlC(model.m_poZonesListIter);
        AddCtrl(list);
        m_choice.Attach(list->GetSubject());
        m_pScreen = &screen;
    }

private:
    GUI::ControllerC* m_pScreen;
    OBS::ObserverC m_choice{[this](int event, int) {
        if (event == GUI::EV_RowConfirmed) {
            m_pScreen->OnF1Pressed();
        }
    }};
};

}  // namespace

ZonesMapControllerC::ZonesMapControllerC(QuakepinModelC* model)
    : m_pMap(new GSV::GeospatialViewDialogC), m_taps([this](int id, int type) { OnMapSelection(id, type); })
{
    constexpr int mapPage = 2;
    SetModel(model);
    AddDialog(mapPage, m_pMap, true);
    m_pMap->GetGsvCtrl()->SetJob(model->m_oControlJob);
    m_pMap->GetSelection()->SetSelectableTypes({GSV::OT_AppData});
    m_taps.Attach(m_pMap->GetSelection()->GetSubject());
}

QuakepinModelC& ZonesMapControllerC::GetSeismicModel() const
{
    return static_cast<QuakepinModelC&>(*GetModel());
}

void ZonesMapControllerC::OnPageActivated()
{
    ControllerC::OnPageActivated();
    // Drawn items mark that the work is done, so a later visit neither adds the zones twice nor
    // fits the view again.
    if (m_pMap->GetGsvCtrl()->GetAppDataManager()->GetItemIds().empty()) {
        DrawZones();
        m_pMap->GetGsvCtrl()->Fit();
    }
    ShowCurrentZone();
}

void ZonesMapControllerC::DrawZones()
{
    QuakepinModelC& model = GetSeismicModel();
    GSV::AppDataManagerC& drawing = *m_pMap->GetGsvCtrl()->GetAppDataManager();
    // The own position goes before the target, in the same order as in FindTitle; with neither
    // inside a zone no symbol is drawn.
    const bool isOwnPlace = !model.m_vecNavigationInsideZones.empty();
    if (isOwnPlace || !model.m_vecControlInsideZones.empty()) {
        const SDI::PositionC place = isOwnPlace ? model.m_oNavigationTestPos : model.GetTargetPosition();
        drawing.AddSymbol(place.GetCoordinates(), isOwnPlace ? GSV::SYM_Reflector : GSV::SYM_Target);
    }
    for (int i = 0; model.m_poZonesListIter != nullptr && i < model.m_poZonesListIter->GetItemCount(); ++i) {
        ZoneRowDataC& row = *model.m_poZonesListIter->GetZoneRow(i);
        row.m_lItemId = DrawZone(drawing, *row.m_pZone);
    }
}

void ZonesMapControllerC::OnMapSelection(int id, int)
{
    ZonesListIteratorC* const zones = GetSeismicModel().m_poZonesListIter;
    // An id that belongs to no row leaves text and selection as they are.
    if (zones != nullptr && zones->SearchItemId(id)) {
        ShowCurrentZone();
    }
}

void ZonesMapControllerC::ShowCurrentZone()
{
    GSV::GeospatialViewCtrlC& map = *m_pMap->GetGsvCtrl();
    ZonesListIteratorC* const zones = GetSeismicModel().m_poZonesListIter;
    const ZoneRowDataC* const row = zones != nullptr ? zones->GetCurrentZoneRow() : nullptr;
    map.ShowInfoText(row != nullptr);
    // Cleared even without a current row, else the zone shown before would stay marked.
    map.GetSelection()->Clear();
    if (row != nullptr) {
        map.SetInfoText(row->m_pZone->GetText());
        map.GetSelection()->Select({nullptr, GSV::OT_AppData, static_cast<unsigned>(row->m_lItemId)});
    }
}

ZoneSelectionControllerC::ZoneSelectionControllerC(QuakepinModelC* model)
{
    SetApplicationId(APP_ID);
    SetModel(model);
    SetTitle(FindTitle());
    AddPage(new ZonesDialogC(*model, *this), Text(TT_QKP_ZONES));
    AddPage(new ZonesMapControllerC(model), StringC(0, TT_MAP_TOK));
    SetKey(F1, StringC(0, HT_Continue));
}

StringC ZoneSelectionControllerC::FindTitle() const
{
    const auto& model = static_cast<const QuakepinModelC&>(*GetModel());
    if (!model.m_vecNavigationInsideZones.empty()) {
        return Text(T_QKP_ZONES_HERE);
    }
    return model.m_vecControlInsideZones.empty() ? model.m_strZoneSource : Text(T_QKP_TARGET_ZONES);
}

void ZoneSelectionControllerC::OnF1Pressed()
{
    Close(EC_KEY_CONT);
}

}  // namespace QKP
