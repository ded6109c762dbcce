/*
 * Fills a table with one row per measurement of the current position, comparing each measured
 * place with the design position. The table and its owner share one measurement list: the table is
 * driven by it, and FillRow reads the set, the position and the measurement from wherever that
 * list stands. Nothing is stored in between, so displacements and vectors are computed anew
 * whenever a row is filled. The page refreshes on activation, since the list may have changed
 * meanwhile.
 */
#include "FWT_PositionMeasuresTablePage.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "FWT_Calcs.h"
#include "FWT_DbPositionMeasureListIterator.h"
#include "FWT_MonitoringSet.h"
#include "FWT_PositionResults.h"
#include "FWT_Texts.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"
#include "GUI_ListRow.h"
#include "SDI_Position.h"

namespace FWT {
namespace {

// The order counts. FillPoint and FillDisplacements are given only their first column, so E, N and
// Ht, the three deltas, and the along and offset columns must each stay together in this sequence.
enum ColumnT {
    C_Time = 1,
    C_SetNumber,
    C_E,
    C_N,
    C_Ht,
    C_DeltaE,
    C_DeltaN,
    C_DeltaHt,
    C_DeltaDistAlong,
    C_DeltaOffset,
    C_VectorAz,
    C_VectorElevation,
    C_VectorLength2D,
    C_VectorLength3D,
};

class PositionMeasuresListDynCtrl : public ResultsTable {
public:
    explicit PositionMeasuresListDynCtrl(DbPositionMeasureListIterator* measurements) : m_pMeasurements(measurements)
    {
        const auto text = [](int token) { return StringC(AT_AppId, token); };
        AddColumns({{C_Time, StringC(0, MD_TIME_TOK)},
                    {C_SetNumber, text(MD_FWT_SET_NUMBER)},
                    {C_E, StringC(0, MD_EASTING_TOK)},
                    {C_N, StringC(0, MD_NORTHING_TOK)},
                    {C_Ht, StringC(0, MD_HEIGHT_TOK)},
                    {C_DeltaE, text(MD_FWT_DISP_E)},
                    {C_DeltaN, text(MD_FWT_DISP_N)},
                    {C_DeltaHt, text(MD_FWT_DISP_H)},
                    {C_DeltaDistAlong, text(MD_FWT_DISPL_LONG)},
                    {C_DeltaOffset, text(MD_FWT_DISPL_TRANS)},
                    {C_VectorAz, text(MD_FWT_VEC_AZ)},
                    {C_VectorElevation, text(MD_FWT_VEC_ELEVATION)},
                    {C_VectorLength2D, text(MD_FWT_VEC2D_L)},
                    {C_VectorLength3D, text(MD_FWT_VEC3D_L)}});
        // Four views share the columns: measured coordinates, differences to the design position,
        // displacement along and across, and the vector. Time is in every view, so that a row can
        // be recognised after switching; the vector view leaves out the set number.
        AddCoordinateView(C_Time, C_E, C_N, C_Ht, C_SetNumber);
        AddCoordinateView(C_Time, C_DeltaE, C_DeltaN, C_DeltaHt, C_SetNumber);
        VERIFY(AddColumnView({C_Time, C_DeltaDistAlong, C_DeltaOffset, C_DeltaHt, C_SetNumber}));
        VERIFY(AddColumnView({C_Time, C_VectorAz, C_VectorElevation, C_VectorLength2D, C_VectorLength3D}));
        SetIterator(measurements);
    }

    // Ignores the iterator passed in and uses m_pMeasurements, the same list that was given to
    // SetIterator, because the set and the position are needed as well. Returns false if either is
    // missing or the set is not a MonitoringSet.
    bool FillRow(GUI::ListIteratorC*, GUI::ListRowC* row) override
    {
        const auto set = std::dynamic_pointer_cast<MonitoringSet>(m_pMeasurements->GetSet());
        if (!VERIFY(set != nullptr) || !VERIFY(m_pMeasurements->GetPosition() != nullptr)) {
            return false;
        }
        // Only the design position is filled in; the measured point goes to AlignmentDisplacement
        // as a separate argument.
        PositionResults position;
        position.DesignPos = m_pMeasurements->GetPosition();
        const Point nominal = position.DesignPos->GetCoordinates();
        const Point measured = m_pMeasurements->GetCurrentItem()->GetPosition().GetCoordinates();
        StringC number;
        // The index counts from zero and the user from one, so the first measurement shows 1.
        number.Format("%d", m_pMeasurements->GetCurrentIndex() + 1);
        row->SetItemText(C_Time, m_pMeasurements->GetElementStr());
        row->SetItemText(C_SetNumber, number);
        FillPoint(*row, C_E, measured);
        FillPoint(*row, C_DeltaE, Calcs::Deltas(nominal, measured));
        FillDisplacements(*row, C_DeltaDistAlong, Calcs::AlignmentDisplacement(position, *set, measured));
        // The vector runs from the design position to the measured one, so its azimuth is the
        // direction in which the point has moved.
        row->SetItemText(C_VectorAz, GUI::FormatValue(nominal.AzimuthTo(measured), GUI::IC_AngleHz));
        row->SetItemText(C_VectorElevation, GUI::FormatValue(nominal.ElevationAngleTo(measured), GUI::IC_AngleV));
        FillLength(*row, C_VectorLength2D, nominal.Distance2DTo(measured));
        FillLength(*row, C_VectorLength3D, nominal.Distance3DTo(measured));
        return true;
    }

private:
    DbPositionMeasureListIterator* m_pMeasurements;  ///< the model's
};

}  // namespace

PositionMeasuresTablePage::PositionMeasuresTablePage(DbPositionMeasureListIterator* measurements)
    : ResultsTablePage(new PositionMeasuresListDynCtrl(measurements), 111)
{
}

// Refreshes before the base class activates the page, so that rows from an earlier position are
// not the ones brought up.
void PositionMeasuresTablePage::OnControllerActivated()
{
    Refresh();
    ResultsTablePage::OnControllerActivated();
}

}  // namespace FWT
