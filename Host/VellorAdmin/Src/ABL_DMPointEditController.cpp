/*
 * Edits a single point of a job and, with a smaller controller at the end, the code of a line or
 * area. The page shows the selected point and keeps the position as shown, against which it later
 * tells whether the user has moved the point. F1 first checks the inputs, then asks the user what
 * needs confirming, and only then writes id, place, code and annotations in one store. Until that
 * store the record stays untouched, so a refused check or question leaves the page open with all
 * that was typed.
 */
#include "ABL_DMPointEditController.h"

#include "ABL_CodeBox.h"
#include "ABL_DBCommonFunctions.h"
#include "ABL_DataManagementController.h"
#include "ABL_EditorInputs.h"
#include "ABL_PointCode.h"
#include "ABL_PointMean.h"
#include "ABL_PointPlace.h"
#include "ABL_PointRow.h"
#include "ABL_PointUse.h"
#include "API_HostTexts.h"
#include "GMAT_DateTime.h"
#include "GUI_CheckInputs.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbFeature.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "ODM_LevelledStation.h"
#include "ODM_StoreWhole.h"
#include "SDI_Position.h"

namespace ABL {
namespace {

// The ids of these lines are text ids as well, which lets AddLine take the label from the id.
enum LineT {
    LN_Code = HT_Code,
    LN_Easting = HT_Easting,
    LN_Northing = HT_Northing,
    LN_Height = HT_Height,
    LN_Class = MD_DM_CLASS_TOK,
    LN_Time = HT_Time,
    LN_SigmaEasting = HT_SigmaEasting,
    LN_SigmaNorthing = HT_SigmaNorthing,
};

// The position in this array is the index under which the record keeps the annotation.
constexpr int ANNOTATIONS[] = {HT_Annotation1, HT_Annotation2, HT_Annotation3, HT_Annotation4};

class PageC : public GUI::StandardDialogC {
public:
    explicit PageC(const ODM::DbTechnicalPointRefC& point) : m_point(point) {}

    void OnInitDialog() override
    {
        using EditorT = DMPointEditControllerC;
        GUI::EditStringCtrlC& id = *AddLine(EditorT::ID_PointId, GUI::IC_String).GetStringInputCtrl();
        id.SetCharsCountMax(ODM::DbAbstractPointC::MAX_POINT_ID_SIZE);
        id.SetAllowedCharsDef(GUI::AC_PointId);
        auto* code = new CodeLineC(LN_Code);
        // Fills the list before ShowPoint selects the code of the point in it.
        code->SetJob(m_point.GetDatabase());
        AddCtrl(code);
        // Which of the two comes first depends on the user's order, so the group below starts at
        // first and not at a fixed line.
        const auto [first, second] = InUserOrder(LN_Easting, LN_Northing);
        for (const int line : {first, second, int{LN_Height}}) {
            AddLine(line, GUI::IC_Distance);
        }
        for (const int line : {LN_Class, LN_Time}) {
            AddLine(line, GUI::IC_String).SetCtrlState(GUI::CS_FocusUnable);
        }
        for (const int line : InUserOrder(LN_SigmaEasting, LN_SigmaNorthing)) {
            AddLine(line, GUI::IC_Distance).SetCtrlState(GUI::CS_FocusUnable);
        }
        AddLine(EditorT::ID_LastQuality, GUI::IC_Distance, HT_SigmaHeight).SetCtrlState(GUI::CS_FocusUnable);
        for (const int line : ANNOTATIONS) {
            AddLine(line, GUI::IC_String).SetEmptyAllowed(true);
        }
        Group(EditorT::ID_PointId, LN_Code);
        Group(first, LN_Height);
        Group(LN_Class, EditorT::ID_LastQuality);
        // Needs all the lines above, since GetLine does not check whether a control exists.
        ShowPoint();
        StandardDialogC::OnInitDialog();
        GetLine(EditorT::ID_PointId).SetFocus();
    }

    StringC GetPointId() const
    {
        StringC id = GetLine(DMPointEditControllerC::ID_PointId).GetStringInputCtrl()->GetString();
        // An id that nobody has changed is not trimmed. Otherwise a stored id with a blank at its
        // end would count as renamed on every store.
        if (!(id == m_point->GetName())) {
            id.Trim();
        }
        return id;
    }

    /// As long as nobody edits them, measured latitudes and longitudes stay.
    SDI::PositionC GetPosition() const
    {
        // For a coordinate that was not edited GetCoordinate gives back the present value itself,
        // not the rounded one on the screen. IsMoved relies on this when it compares the whole
        // position.
        SDI::PositionC position = m_position;
        position.SetEasting(GetCoordinate(LN_Easting, m_position.GetEasting()));
        position.SetNorthing(GetCoordinate(LN_Northing, m_position.GetNorthing()));
        position.SetHeight(GetCoordinate(LN_Height, m_position.GetHeight()));
        return position;
    }
    StringC GetCode() const { return static_cast<CodeLineC&>(GetLine(LN_Code)).GetCode(); }
    bool IsMoved() const { return !(GetPosition() == m_position); }
    /// False after telling what is missing. What was measured without a station has none, and nobody has typed one.
    bool CheckPlace() const
    {
        const auto isTyped = [this](int line) { return GetLine(line).IsInputChanged(); };
        // Once one of the three lines was edited, the whole place is checked; otherwise a point
        // without coordinates can still get another code or annotation.
        return !(isTyped(LN_Easting) || isTyped(LN_Northing) || isTyped(LN_Height)) ||
               CheckCoordinates(GetPosition(), GetLine(LN_Easting), GetLine(LN_Northing));
    }

    /// What was typed for the point goes to this record. Inside the caller's transaction.
    void Store(const ODM::DbTechnicalPointRefC& record) const
    {
        // The record may be another one than the point shown: OnF1Pressed passes the last
        // measurement when a mean is renamed right after measuring. An unmoved place is not
        // written to it.
        if (IsMoved()) {
            Move(record);
        }
        StoreCode(record, GetCode());
        ODM::DbTechnicalPointGenResultAccessorC annotations(*record);
        for (int i = 0; i < 4; ++i) {
            // Only edited lines are written. ShowPoint takes a mark off the text it shows, and
            // writing that text back would lose the mark.
            if (GetLine(ANNOTATIONS[i]).IsInputChanged()) {
                annotations.SetPointAnnotation(i, GetLine(ANNOTATIONS[i]).GetStringInputCtrl()->GetString().c_str());
            }
        }
    }

    GUI::ComboLineCtrlC& GetLine(int id) const { return static_cast<GUI::ComboLineCtrlC&>(*GetCtrl(id)); }

private:
    /// Typed back as it was shown, it is still the measured one with all its digits.
    double GetCoordinate(int line, double present) const
    {
        // Sends the present value through the same text and input as the one on the screen, so
        // that both are rounded alike. If 12.34567 is shown as 12.346, finding 12.346 in the line
        // gives back 12.34567, while 12.347 counts as typed.
        GUI::EditValueCtrlC shown(GUI::IC_Distance);
        shown.ShowText(GUI::FormatValue(present, GUI::IC_Distance, 0));
        const double typed = GetLine(line).GetValueInputCtrl()->GetValueStd();
        return typed == shown.GetValueStd() ? present : typed;
    }

    void Move(const ODM::DbTechnicalPointRefC& record) const
    {
        using PositionT = SDI::PositionC;
        const int kind = record->GetCoordinateClass();
        const bool isKnown = kind == PositionT::CC_Control || kind == PositionT::CC_Estimated;
        // What was measured there follows, but no lamp of the same number.
        const bool takesAlong = isKnown && FindPlaceOfRow(FindLastMeasurement(record->GetAbstractPoint())) == record;
        PositionT position = GetPosition();
        // The position comes from the point shown, so the class is set from the record that is
        // really written.
        position.SetCoordinateClass(kind);
        position.SetQuality(SDI::QualityC());  // nobody has measured these
        if (kind == PositionT::CC_Measured) {
            MarkTypedOver(position);
        }
        MovePoint(record, position);
        if (isKnown && record->GetPurpose() == ODM::DbTechnicalPointC::PU_Series) {
            record->SetApplication({});  // was a set's copy: what is typed counts, and outlives the set
        }
        if (takesAlong) {
            record->SetTimeStamp(GMAT::Now());
        }
    }

    GUI::ComboLineCtrlC& AddLine(int id, int kind, int label = 0)
    {
        // A label of 0 means that the id is also the number of the text. The line is returned so
        // that the caller can set it up further.
        auto* line = new GUI::ComboLineCtrlC(id, StringC(0, label != 0 ? label : id), kind);
        AddCtrl(line);
        return *line;
    }

    void ShowPoint()
    {
        // Converted in place by ShowInGrid, so all later comparisons are made in the grid that the
        // user sees.
        m_position = m_point->GetPosition();
        const bool isShown = ShowInGrid(m_position);
        // A levelling line goes on from the heights that it has measured. Its bench mark is the user's. A mean follows
        // its measurements, and a column's centre its corners.
        const int kind = m_point->GetCoordinateClass();
        // All conditions have to hold. A levelled point can be edited as a control point but not
        // as a measured one, and a mean not at all.
        const bool canMove = isShown && kind != SDI::PositionC::CC_Averaged && !IsComputed(m_point) &&
                             (!ODM::IsLevelled(m_point->GetStatus()) || kind == SDI::PositionC::CC_Control);
        for (const int line : {LN_Easting, LN_Northing, LN_Height}) {
            GetLine(line).SetCtrlState(canMove ? GUI::CS_ReadWrite : GUI::CS_FocusUnable);
            // The height may always be left empty. Easting and northing may be empty only if the
            // point came without coordinates, so existing ones cannot be erased.
            GetLine(line).SetEmptyAllowed(line == LN_Height || m_position.GetCoordinates().IsEmpty());
        }
        if (!isShown) {
            ShowInfoText(StringC(0, HT_NotConverted));
        }
        const SDI::PositionC& position = m_position;
        GetLine(DMPointEditControllerC::ID_PointId).SetText(m_point->GetName());
        static_cast<CodeLineC&>(GetLine(LN_Code)).SelectCode(GetCodeName(m_point));
        GetLine(LN_Easting).SetValue(position.GetEasting());
        GetLine(LN_Northing).SetValue(position.GetNorthing());
        GetLine(LN_Height).SetValue(position.GetHeight());
        GetLine(LN_Class).SetText(GetClassText(m_point->GetCoordinateClass()));
        GetLine(LN_Time).SetText(GUI::Date2String(m_point->GetTimeStamp()) + L" " +
                                 GUI::Time2String(m_point->GetTimeStamp()));
        const std::pair<int, int> sigmas[] = {{LN_SigmaEasting, SDI::PositionC::AX_Easting},
                                              {LN_SigmaNorthing, SDI::PositionC::AX_Northing},
                                              {DMPointEditControllerC::ID_LastQuality, SDI::PositionC::AX_Height}};
        for (const auto& [line, axis] : sigmas) {
            double sigma = 0.0;
            // Without a sigma for the axis the line stays empty instead of showing 0.
            if (position.GetSigma(axis, sigma)) {
                GetLine(line).SetValue(sigma);
            }
        }
        const ODM::DbTechnicalPointGenResultAccessorC annotations(*m_point);
        for (int i = 0; i < 4; ++i) {
            StringC text;
            annotations.GetPointAnnotation(i, text);
            GetLine(ANNOTATIONS[i]).SetText(WithoutMark(text));
            // The text carried a mark that is not shown. Without focus the line cannot be edited,
            // so Store leaves the stored text alone.
            if (!(WithoutMark(text) == text)) {
                GetLine(ANNOTATIONS[i]).SetCtrlState(GUI::CS_FocusUnable);
            }
        }
    }

    ODM::DbTechnicalPointRefC m_point;
    SDI::PositionC m_position;  ///< as shown
};

/// The code of a line or area.
class FeatureCodeControllerC : public GUI::ControllerC {
public:
    FeatureCodeControllerC(const ODM::DbFeatureRefC& feature, const StringC& code) : m_feature(feature)
    {
        SetTitle(feature->GetName());
        SetKey(F1, StringC(0, HT_Store));
        auto* page = new GUI::StandardDialogC;
        m_pCode = new CodeLineC(LN_Code);
        // Decided before SetJob, which lists only codes of this kind.
        m_iKind = feature->IsClosed() ? ODM::DbCodeDescriptorC::CK_Area : ODM::DbCodeDescriptorC::CK_Line;
        m_pCode->SetJob(feature.GetDatabase(), m_iKind);
        // The code comes from the caller and is not read from the feature; it is added to the list
        // if the job does not offer it.
        m_pCode->SelectCode(code);
        page->AddCtrl(m_pCode);
        AddDialog(1, page, true);
    }

    void OnF1Pressed() override
    {
        // If the store fails the page stays open with the choice still in it.
        if (ODM::StoreWhole(m_feature.GetDatabase(), [this] { StoreCode(m_feature, m_pCode->GetCode(), m_iKind); })) {
            Close(EC_KEY_CONT);
        }
    }

private:
    ODM::DbFeatureRefC m_feature;
    CodeLineC* m_pCode;  ///< held by the page
    // Serves both the list and the store, so a newly typed code is created with the kind that was
    // offered.
    int m_iKind;
};

}  // namespace

DMPointEditControllerC::DMPointEditControllerC(DataManagementModelC* model)
{
    SetModel(model);
    SetTitle(StringC(0, HT_Point));
}

DataManagementModelC* DMPointEditControllerC::GetDataModel() const
{
    return dynamic_cast<DataManagementModelC*>(GetModel());
}

void DMPointEditControllerC::OnInitController()
{
    SetKey(F1, StringC(0, HT_Store));
    const ODM::DbTechnicalPointRefC point = GetDataModel()->GetSelectedPoint();
    // Without a selected point there is an empty page. It is no PageC, by which OnF1Pressed
    // recognises it. The cast gives both branches the same type.
    AddDialog(DLG_Point,
              point.IsNull() ? new GUI::StandardDialogC : static_cast<GUI::StandardDialogC*>(new PageC(point)), true);
}

void DMPointEditControllerC::OnF1Pressed()
{
    const auto* page = dynamic_cast<PageC*>(GetDialog(DLG_Point));
    const ODM::DbTechnicalPointRefC point = GetDataModel()->GetSelectedPoint();
    // Nothing can be stored here, so the controller closes as with Esc.
    if (page == nullptr || point.IsNull()) {
        Close(EC_KEY_ESC);
        return;
    }
    const StringC id = page->GetPointId();
    // Offices and other screens give ids that nobody could type here.
    const bool isRenamed = !(id == point->GetName());
    // The rules for typed ids apply only to a new id, so a point with an unusual one can still be
    // edited as long as it keeps it.
    if (!GUI::CheckInputs(*GetDialog(DLG_Point)) || !page->CheckPlace() ||
        (isRenamed && !DBCommonFunctionsC::IsPointIdUsable(id))) {
        return;
    }
    // The id is taken if a place is found under it. The question is skipped for an unchanged id,
    // which would find the point itself.
    if (isRenamed && !FindPlace(ODM::DbAbstractPointC::Find(point.GetDatabase(), id)).IsNull()) {
        GUI::ShowHostMessage(HT_AlreadyExists, {id});
        return;
    }
    // The questions come after all checks, so nobody confirms something that is then refused.
    // ConfirmMovePoint is reached only if ConfirmPlace agreed, and neither is asked for a point
    // that was not moved.
    if ((page->IsMoved() && !(ConfirmPlace(point.GetDatabase(), page->GetPosition()) && ConfirmMovePoint(point))) ||
        !ConfirmNewCode(point.GetDatabase(), page->GetCode())) {
        return;
    }
    // Renaming, storing and renewing the mean belong to one store, so a failure does not leave a
    // renamed point with its old place.
    const bool isStored = ODM::StoreWhole(point.GetDatabase(), [&] {
        // After a store the mean is shown, but a wrong id was typed for the measurement that has just joined it.
        const bool isJustMeasured = dynamic_cast<const DMPointEditModelC*>(GetDataModel()) != nullptr &&
                                    point->GetCoordinateClass() == SDI::PositionC::CC_Averaged;
        // Only the renaming of a mean in a DMPointEditModelC turns to the last measurement. In all
        // other cases the selected point itself is written.
        const auto record = isRenamed && isJustMeasured ? FindLastMeasurement(point->GetAbstractPoint()) : point;
        if (isRenamed) {
            SetPointId(record, id);
        }
        page->Store(record);
        if (page->IsMoved()) {
            // The abstract point is asked for after the renaming, so the mean is renewed for the
            // id that the record has now.
            RenewPointMean(record->GetAbstractPoint());  // and what stands there follows, also where there is none
        }
    });
    // After a failed store the model hears of no change and the page stays open, so that the user
    // can try again.
    if (isStored) {
        GetDataModel()->SetChanged(isRenamed, page->IsMoved());
        Close(EC_KEY_CONT);
    }
}

bool DMPointEditControllerC::ConfirmClose(bool leaving)
{
    // Only leaving can lead to a question; any other closing is agreed to at once.
    return !leaving || GUI::ConfirmLeaving(*GetDialog(DLG_Point));
}

GUI::ControllerC* CreateFeatureEditController(ODM::DbDatabaseC* job, const ODM::DbFeatureRefC& feature,
                                              const StringC& code)
{
    // The caller has to expect null, which comes without a job or feature and also for a feature
    // that is not in the database.
    return job == nullptr || feature.IsNull() || !feature.IsInDB() ? nullptr
                                                                   : new FeatureCodeControllerC(feature, code);
}

}  // namespace ABL
