/*
 * Shows the attempts of one event in a sortable table and, on F5, a ranking of the athletes. Both
 * tables read their rows through EventListIterator, which walks a vector of marks that it does not
 * own: the model's for the results, the controller's m_ranking for the ranking. Sorting the
 * results therefore reorders the model's marks themselves. The chosen order is kept in an archive
 * for the next opening, while the ranking is computed when its controller is initialised.
 */
#include "ATH_LogViewer.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "ATH_BaseController.h"
#include "CPI_ConfigSetArchive.h"
#include "GUIEx_VectorListIterator.h"
#include "GUI_Format.h"
#include "GUI_ListDynCtrl.h"
#include "GUI_ListRow.h"
#include "GUI_Message.h"
#include "GUI_Resource.h"
#include "GUI_TableDialog.h"

#include <algorithm>
#include <cmath>
#include <functional>

namespace ATH {
namespace {

using MarkData = AppModelC::MarkData;

// The numbers are stored in the archive and, less one, index the titles and notices. They have to
// stay consecutive from 1, with SO_Athlete as the last, for the cycling and the clamping to work.
enum SortOrderT { SO_Time = 1, SO_Distance = 2, SO_Athlete = 3 };

struct AthleteName {
    explicit AthleteName(const MarkData& mark) : m_strId(mark.m_strAthleteId) {}
    operator StringC() const { return m_strId; }

    StringC m_strId;
};

// A foul has no distance to show and appears as "X" in both tables.
StringC ShowMark(const AppModelC& model, const MarkData& mark)
{
    return mark.IsValid() ? model.ShowMark(mark.m_dMark) : StringC("X");
}

class EventListIterator : public GUIEx::VectorListIterator<MarkData, AthleteName> {
public:
    explicit EventListIterator(AppModelC::MarksT& marks) : VectorListIterator(&marks), m_marks(marks) {}

    void Sort(int order)
    {
        if (order == SO_Time) {
            // Newest first. The sort is not stable, so marks with the same time may change places.
            std::ranges::sort(m_marks, std::greater(), &MarkData::m_dTime);
        } else if (order == SO_Distance) {
            std::ranges::sort(m_marks, CompareByDistance);
        } else if (order == SO_Athlete) {
            std::ranges::sort(m_marks, CompareByAthlete);
        }
        // After sorting, another mark may stand at the old position, so the iterator starts
        // afresh.
        Reset();
    }

    bool GetIcon(StringC& icon) override
    {
        // Static, so the two addresses are composed once and not again for each row.
        static const StringC valid = GUI::GetAppResourceUrl(APP_ID, "EventValid_1X.png");
        static const StringC foul = GUI::GetAppResourceUrl(APP_ID, "EventFoul_1X.png");
        icon = GetCurrentItem().IsValid() ? valid : foul;
        return true;
    }

private:
    AppModelC::MarksT& m_marks;
};

class EventListDynCtrl : public GUI::ListDynCtrlC {
public:
    explicit EventListDynCtrl(const AppModelC& model) : m_model(model)
    {
        using ViewerT = LogViewerTableController;
        AddCol(Text(MD_ATH_ATHLETE), ViewerT::COL_Name);
        AddCol(Text(MD_ATH_MARK), ViewerT::COL_Distance);
        AddCol(StringC(0, MD_DATE_TOK), ViewerT::COL_Date);
        AddCol(StringC(0, MD_TIME_TOK), ViewerT::COL_Time);
        AddColumnView({ViewerT::COL_Name, ViewerT::COL_Distance, ViewerT::COL_Time, ViewerT::COL_Date});
    }

    bool FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row) override
    {
        using ViewerT = LogViewerTableController;
        // The cast relies on both tables being given an EventListIterator; a list with another
        // iterator must not use this code.
        const MarkData& mark = static_cast<EventListIterator*>(list)->GetCurrentItem();
        row->SetItemText(ViewerT::COL_Name, mark.m_strAthleteId);
        row->SetItemText(ViewerT::COL_Distance, ShowMark(m_model, mark));
        row->SetItemText(ViewerT::COL_Date, GUI::Date2String(mark.m_dTime));
        row->SetItemText(ViewerT::COL_Time, GUI::Time2String(mark.m_dTime));
        return true;
    }

private:
    const AppModelC& m_model;  ///< held by the controller
};

class LogViewerTableDialog : public GUI::TableDialogC {
public:
    // Makes the list first and delegates, so that the same object can go to the base class and be
    // kept as m_list.
    explicit LogViewerTableDialog(AppModelC& model) : LogViewerTableDialog(model, new EventListDynCtrl(model)) {}

    void OnInitDialog() override
    {
        CPI::ConfigSetArchiveC archive(APP_ID, ORDER_ARCHIVE);
        unsigned version = 0;
        short order = SO_Time;
        // A missing archive or another version leaves the order by time. A number out of range
        // does no harm either, since Sort clamps it: 0 becomes 1 and 7 becomes 3.
        if (archive.Load() && archive.GetVersionNumber(&version) && version == 0) {
            archive.Read(order);
        }
        Sort(order);
        SetKey(SHIFT_F5, StringC(0, HT_Sort));
        TableDialogC::OnInitDialog();
    }

    void OnSHF5Pressed() override
    {
        constexpr int notices[] = {I_ATH_SORT_BY_TIME, I_ATH_SORT_BY_DISTANCE, I_ATH_SORT_BY_ID};
        // Steps through the orders in a circle: 1 % 3 + 1 is 2, then 3, and 3 % 3 + 1 leads back
        // to 1.
        Sort(m_iOrder % SO_Athlete + 1);
        GUI::ShowInfoText(Text(notices[m_iOrder - 1]));
        m_list.Refresh(true);
    }

    void OnDialogClosed(int exitCode) override
    {
        CPI::ConfigSetArchiveC archive(APP_ID, ORDER_ARCHIVE);
        archive.SetVersionNumber(0);
        // Written whatever the exit code, so the order is remembered even when the table is left
        // without F1.
        archive.Write(static_cast<short>(m_iOrder));
        VERIFY(archive.Store());
        TableDialogC::OnDialogClosed(exitCode);
    }

private:
    static constexpr int ORDER_ARCHIVE = 3;

    LogViewerTableDialog(AppModelC& model, EventListDynCtrl* list)
        : TableDialogC(list),
          m_list(*list),
          m_marks(model.GetMarks()),
          m_strEvent(Text(GetEventInfo(model.GetEventNumber()).m_eTitle))
    {
        // The iterator is a member of this dialog and exists only after the base class has been
        // constructed with the list, so it is set here and not in the list's constructor.
        m_list.SetIterator(&m_marks);
    }

    void Sort(int order)
    {
        constexpr int titles[] = {T_ATH_RESULTS_BY_TIME, T_ATH_RESULTS_BY_DISTANCE, T_ATH_RESULTS_BY_ID};
        m_iOrder = std::clamp<int>(order, SO_Time, SO_Athlete);
        m_marks.Sort(m_iOrder);
        SetTitle(GUI::FormatText(APP_ID, titles[m_iOrder - 1], m_strEvent));
    }

    EventListDynCtrl& m_list;  ///< held by the dialog
    EventListIterator m_marks;
    StringC m_strEvent;
    int m_iOrder = SO_Time;
};

class RankingListCtrl : public GUI::ListDynCtrlC {
public:
    RankingListCtrl(const AppModelC& model, RankingT& ranking) : m_model(model), m_ranking(ranking)
    {
        using ScreenT = RankingTableController;
        AddCol(Text(MD_ATH_ATHLETE), ScreenT::COL_Name);  // the column that a search looks in
        AddCol(Text(MD_ATH_POSITION), ScreenT::COL_Position);
        AddCol(Text(MD_ATH_MARK), ScreenT::COL_Mark);
        AddColumnView({ScreenT::COL_Position, ScreenT::COL_Name, ScreenT::COL_Mark});
        // The rows keep the order in which MakeRanking delivered them. Sorting m_marks here would
        // separate them from m_places, which is matched by index.
        SetIterator(new EventListIterator(ranking.m_marks), true);
    }

    bool FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row) override
    {
        using ScreenT = RankingTableController;
        const MarkData& mark = static_cast<EventListIterator*>(list)->GetCurrentItem();
        // The distance from the start of the vector gives the row: the third mark has index 2 and
        // takes m_places[2]. This holds only while GetCurrentItem refers to an element of
        // m_ranking.m_marks and not to a copy.
        const auto index = static_cast<std::size_t>(&mark - m_ranking.m_marks.data());
        row->SetItemText(ScreenT::COL_Position, std::to_string(m_ranking.m_places[index]).c_str());
        row->SetItemText(ScreenT::COL_Name, mark.m_strAthleteId);
        row->SetItemText(ScreenT::COL_Mark, ShowMark(m_model, mark));
        return true;
    }

private:
    const AppModelC& m_model;  ///< held by the controller, as the next one
    const RankingT& m_ranking;
};

}  // namespace

void LogViewerTableController::OnInitController()
{
    SetTitle(Text(T_ATH_RESULTS));
    auto* const model = dynamic_cast<AppModelC*>(GetModel());
    // With a model of another type the screen gets neither table nor keys, and the base class is
    // not initialised.
    if (!VERIFY(model != nullptr)) {
        return;
    }
    VERIFY(AddDialog(DLG_Table, new LogViewerTableDialog(*model), true));
    SetKey(F1, StringC(0, HT_Continue));
    SetKey(F5, Text(K_ATH_RANKING));
    ControllerC::OnInitController();
}

void LogViewerTableController::OnF1Pressed()
{
    Close(EC_KEY_CONT);
}

void LogViewerTableController::OnF5Pressed()
{
    Open(CTR_Podium, std::make_unique<RankingTableController>(GetModel()));
    const auto getDay = [](const MarkData& mark) { return std::floor(mark.m_dTime); };
    const AppModelC::MarksT& marks = static_cast<AppModelC&>(*GetModel()).GetMarks();
    // Works in whatever order the table has left the marks: if no two neighbours differ in their
    // day, all marks are of one day. The whole part of m_dTime is the day, so 100.3 and 100.9
    // count as the same, 101.1 as another. An empty list gives no notice.
    if (std::ranges::adjacent_find(marks, std::not_equal_to(), getDay) != marks.end()) {
        GUI::ShowInfoText(Text(I_ATH_SEVERAL_DAYS));  // last week another athlete may have had the same number
    }
}

void RankingTableController::OnInitController()
{
    auto* const model = dynamic_cast<AppModelC*>(GetModel());
    if (!VERIFY(model != nullptr)) {
        return;
    }
    SetTitle(Text(GetEventInfo(model->GetEventNumber()).m_eRankingTitle));
    // Filled before the table is made, because RankingListCtrl builds its iterator on
    // m_ranking.m_marks and keeps a reference to the ranking.
    m_ranking = MakeRanking(model->GetMarks(), model->GetDecimals(), model->GetEventNumber() == AE_PoleVault);
    VERIFY(AddDialog(DLG_Table, new GUI::TableDialogC(new RankingListCtrl(*model, m_ranking)), true));
    SetKey(F1, StringC(0, HT_Continue));
    ControllerC::OnInitController();
}

void RankingTableController::OnF1Pressed()
{
    Close(EC_KEY_CONT);
}

}  // namespace ATH
