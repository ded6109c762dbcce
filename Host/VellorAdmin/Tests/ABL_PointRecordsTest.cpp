/*
 * Checks how several records under one point id act as one point: which record says where it is,
 * which measurements are averaged, what is renamed or deleted together, and what is asked first.
 * The tests build records with the helpers of the fixture and then either call the ABL functions
 * or drive a screen with JSON key strokes. An answer to a message box has to be queued with
 * AnswerNext before the step that raises the box, and TakeText reads the message afterwards.
 * Points mostly differ in their easting alone, so distances can be read straight from the numbers.
 */
#include "ABL_DBCommonFunctions.h"
#include "ABL_DMPointEditController.h"
#include "ABL_DMPointNewController.h"
#include "ABL_DataManagementController.h"
#include "ABL_DataManagementPointCtrl.h"
#include "ABL_IdGenerator.h"
#include "ABL_JobSpaceController.h"
#include "ABL_PegTarget.h"
#include "ABL_PointCode.h"
#include "ABL_PointListIterator.h"
#include "ABL_PointMean.h"
#include "ABL_PointPlace.h"
#include "ABL_PointUse.h"
#include "ABL_SurveyModel.h"
#include "API_HostTexts.h"
#include "GMP_Undefined.h"
#include "GUI_Dialog.h"
#include "GUI_MessageDialog.h"
#include "ODM_DbEllipsoid.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "ODM_DbTransformationSet.h"
#include "TST_Screen.h"
#include "UTL_UtilitySettings.h"

namespace {

using ABL::AppSystemInfoC;
using GUI::MessageDialogC;
using SDI::PositionC;

/// What a point id can have been stored for, those first that say where the point is.
struct KindT {
    const char* m_szName;
    // Class, application type and result name together make up the kind; several kinds share
    // CC_Measured and differ in the application alone.
    int m_iClass;
    int m_iApplicationType;
    // Name of the point result that StoreKind attaches, or null for none.
    const char* m_szResult;
    // Whether StorePointMean counts such a record as a measurement of the point.
    bool m_bInMean;
};

// The order is the rank, from the strongest down, and a test compares addresses in this array to
// find the winner. Other tests take the station as KINDS[1] and the peg as KINDS[3], so a new
// entry in front of those would change what they store.
constexpr KindT KINDS[] = {
    {"typed", PositionC::CC_Control, 0, nullptr, false},
    {"station", PositionC::CC_Reference, 10073, nullptr, false},
    {"measured", PositionC::CC_Measured, 16020, nullptr, true},
    {"peg", PositionC::CC_Measured, 10005, "Stakeout", false},
    {"measured for the office", PositionC::CC_Measured, 15036, nullptr, false},
    {"round", PositionC::CC_Measured, 15030, nullptr, false},
};

/// One point id with several records: typed, measured, averaged, levelled.
class PointRecordsTest : public TST::ScreenTestC {
protected:
    // Adds a record and creates the id only if the job lacks it, so two calls with one id give two
    // records of one point. Northing 1000 and height 100 are fixed. No mean is formed here; a test
    // that needs one uses Measure or calls StorePointMean.
    static ODM::DbTechnicalPointRefC Store(const wchar_t* id, double easting, int coordinateClass,
                                           const ODM::DbApplicationRefC& application = {})
    {
        auto pointId = ODM::DbAbstractPointC::Find(GetJob(), id);
        if (pointId.IsNull()) {
            pointId = ODM::DbAbstractPointC::Create(GetJob(), id);
        }
        PositionC position;
        position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
        position.SetCoordinates({1000.0, easting, 100.0});
        position.SetCoordinateClass(coordinateClass);
        return ODM::DbTechnicalPointC::Create(GetJob(), pointId, position, application);
    }

    static ODM::DbTechnicalPointRefC StoreKind(const KindT& kind, const wchar_t* id, double easting)
    {
        // A new application for each call, so two records of one kind don't belong to the same
        // run.
        const auto application = ODM::DbApplicationC::Create(GetJob(), "Run", 2, kind.m_iApplicationType);
        const auto point = Store(id, easting, kind.m_iClass, application);
        if (kind.m_szResult != nullptr) {
            ODM::DbPointResultC::Create(GetJob(), kind.m_szResult, application, point);
        }
        return point;
    }

    // Stores a measurement as the survey would, with its mean. The note must be written before
    // StorePointMean, which carries it over to the mean.
    static ODM::DbTechnicalPointRefC Measure(const wchar_t* id, double easting, const wchar_t* note = L"")
    {
        const auto point = Store(id, easting, PositionC::CC_Measured);
        ODM::DbTechnicalPointGenResultAccessorC(point).SetPointAnnotation(1, note);
        ABL::StorePointMean(point);
        return point;
    }

    /// Nobody aimed at it.
    static ODM::DbTechnicalPointRefC StoreItemAt(const ODM::DbTechnicalPointRefC& base, const wchar_t* id)
    {
        // The items of one job share a single application, which is made with the first of them.
        auto application = ODM::DbApplicationC::Find(GetJob(), "OPT HiddenPoint");
        if (application.IsNull()) {
            application = ODM::DbApplicationC::Create(GetJob(), "OPT HiddenPoint", 2, 10162);
        }
        const auto item = Store(id, base->GetPosition().GetEasting(), PositionC::CC_Measured, application);
        // The reference in "_Aux_Point" ties the item to its base; the tests on what stands at a
        // point rely on it to see the item move along.
        ODM::DbPointResultC::Create(GetJob(), "OPT HiddenPoint", application, item)
            ->GetGenericResult()
            ->SetField("_Aux_Point", base);
        return item;
    }

    static StringC GetNote(const ODM::DbTechnicalPointRefC& point)
    {
        StringC note;
        ODM::DbTechnicalPointGenResultAccessorC(point).GetPointAnnotation(1, note);
        return note;
    }

    // The point must be selected before the controller is built on the model. An answer that the
    // calls will need has to be queued before this.
    static void Edit(ABL::DataManagementModelC* model, const ODM::DbTechnicalPointRefC& point, const char* calls)
    {
        model->SetSelectedPoint(point);
        Run(new ABL::DMPointEditControllerC(model));
        Act(calls);
    }

    // Takes the waiting messages and returns the text of the last one. An empty text means that
    // nothing was said.
    static StringC TakeText()
    {
        const auto messages = GUI::ScreenC::Instance()->TakeMessages();
        return messages.empty() ? StringC() : messages.back().m_strText;
    }
};

TEST_F(PointRecordsTest, OneKindOfRecordSaysWhereThePointIs)
{
    // Each pair of kinds is stored in both orders, 36 turns in all, so that the rank decides and
    // not the age.
    for (const KindT& first : KINDS) {
        for (const KindT& second : KINDS) {
            SCOPED_TRACE(std::string(first.m_szName) + ", then " + second.m_szName);
            const auto before = StoreKind(first, L"P1", 50.0);
            const auto after = StoreKind(second, L"P1", 51.0);
            const auto id = before->GetAbstractPoint();
            // Two records of one kind have the same rank, so no winner is expected for them here.
            if (&first != &second) {
                // The kind further ahead in KINDS wins. For a measured record followed by a
                // station, the station has the lower index and the expected record is the later
                // one.
                EXPECT_TRUE(ABL::FindPlace(id) == (&first < &second ? before : after));
                // Records in the second argument are left out of the search, so even the stronger
                // one doesn't count.
                EXPECT_TRUE(ABL::FindPlace(id, {before}) == after);
            }
            before->SetStatus(ODM::DbTechnicalPointC::TS_LogDeleted, 0);
            EXPECT_TRUE(ABL::FindPlace(id) == after);
            after->SetStatus(ODM::DbTechnicalPointC::TS_LogDeleted, 0);
            EXPECT_TRUE(ABL::FindPlace(id).IsNull()) << "what is hidden is gone for everybody";
            // Both records go, so that the next pair doesn't meet leftovers under the same id.
            before->Delete();
            after->Delete();
        }
    }
}

TEST_F(PointRecordsTest, ARowIsWhereItsThingIs)
{
    // The id is known at 50, and 30 m further on a lamp got the same one.
    const struct {
        int m_iKind;
        // The easting expected for a record at 50.03 and for one at 80. A station 30 mm from the
        // known point takes its 50.0 but stays at 80 when it is 30 m off. A peg keeps its own
        // place in both cases, and a round takes the known one in both.
        double m_dBeside, m_dElsewhere;
    } cases[] = {{1, 50.0, 80.0}, {2, 50.0, 80.0}, {3, 50.03, 80.0}, {4, 50.0, 80.0}, {5, 50.0, 50.0}};
    for (const auto& c : cases) {
        const KindT& kind = KINDS[c.m_iKind];
        SCOPED_TRACE(kind.m_szName);
        const auto known = Store(L"P1", 50.0, PositionC::CC_Control);
        for (const auto& [easting, expected] : {std::pair(50.03, c.m_dBeside), {80.0, c.m_dElsewhere}}) {
            const auto record = StoreKind(kind, L"P1", easting);
            // Makes the record clearly younger than the known point, as both were stored in the
            // same moment.
            record->SetTimeStamp(known->GetTimeStamp() + 1.0);
            EXPECT_EQ(ABL::FindPlaceOfRow(record)->GetPosition().GetEasting(), expected);
            record->Delete();
        }
        known->Delete();
    }
    // Who types coordinates for what he has measured means this thing, however often it is measured again.
    Measure(L"K7", 50.0);
    const auto typed = Store(L"K7", 50.5, PositionC::CC_Control);
    Measure(L"K7", 50.0)->SetTimeStamp(typed->GetTimeStamp() + 1.0);
    // The typed place is half a metre off, and the measurement came later, yet the mean leads to
    // what was typed.
    EXPECT_TRUE(ABL::FindPlaceOfRow(ABL::FindPointMean(typed->GetAbstractPoint())) == typed);
    // A station may get the number of a lamp, and is set up anew.
    const auto lamp = Measure(L"1", 50.0);
    // Stations at 90 and at 80 under the id of a lamp at 50. The time stamps below make the one at
    // 80 the latest.
    const auto former = StoreKind(KINDS[1], L"1", 90.0), station = StoreKind(KINDS[1], L"1", 80.0);
    former->SetTimeStamp(lamp->GetTimeStamp() + 1.0);
    station->SetTimeStamp(lamp->GetTimeStamp() + 2.0);
    EXPECT_TRUE(ABL::FindPlaceOfRow(lamp) == lamp);
    // The former station leads to the later one although they are 10 m apart, while the lamp stays
    // where it was measured.
    EXPECT_TRUE(ABL::FindPlaceOfRow(former) == station);
    // What was built at a peg, or beside it, stands there still when the peg is set anew.
    for (const auto& [id, easting] : {std::pair(L"L5", 50.3), {L"L6", 50.03}}) {
        const auto peg = StoreKind(KINDS[3], id, 50.0);
        const auto built = Measure(id, easting);
        // The new peg at 50.004 replaces the one at 50.0. What was measured at 50.3 or 50.03 must
        // not be drawn to it.
        ABL::TakePlaceOf({peg}, StoreKind(KINDS[3], id, 50.004));
        EXPECT_TRUE(ABL::FindPlaceOfRow(built) == built) << easting;
    }
}

/// Reads what was chosen as the applications do: when the list has just closed.
class ChoosingC : public GUI::ControllerC {
public:
    using AnswerT = std::function<ODM::DbTechnicalPointRefC()>;
    // Starts with the list as the active controller, so that closing it reaches
    // OnActiveControllerClosed.
    ChoosingC(GUI::ControllerC* list, AnswerT answer) : m_answer(std::move(answer))
    {
        AddDialog(1, new GUI::DialogC, true);
        AddController(1, list, true);
    }

    void OnActiveControllerClosed(int id, int exitCode) override
    {
        // The answer is fetched before the base class handles the close, since it reads through a
        // bare pointer to the list that is closing.
        m_chosen = m_answer();
        ControllerC::OnActiveControllerClosed(id, exitCode);
    }

    AnswerT m_answer;
    ODM::DbTechnicalPointRefC m_chosen;
};

TEST_F(PointRecordsTest, WhoChoosesARowOrADotMeansThePoint)
{
    const auto measured = Measure(L"K7", 50.0);
    // Typed 40 mm beside the measurement; the peg below lies 15 mm from it, and the peg at 90
    // about 40 m away.
    const auto typed = Store(L"K7", 50.04, PositionC::CC_Control);
    const KindT& peg = KINDS[3];
    const auto beside = StoreKind(peg, L"K7", 50.055);
    const auto ofOtherDesign = StoreKind(peg, L"K7", 90.0);
    const auto levelled = Store(L"K7", 0.0, PositionC::CC_Measured);
    // This status bit marks a record as levelled; other tests here give it that name. Its easting
    // of 0 doesn't count as a place.
    levelled->SetStatus(2, 0);
    // Each row with the record that it stands for. Those close to the typed point lead to it; the
    // far peg and the levelled record stand for themselves.
    const std::pair<ODM::DbTechnicalPointRefC, ODM::DbTechnicalPointRefC> rows[] = {
        {measured, typed}, {typed, typed}, {beside, typed}, {ofOtherDesign, ofOtherDesign}, {levelled, levelled}};
    for (const auto& [row, meant] : rows) {
        EXPECT_TRUE(ABL::FindPlaceOfTap(row) == meant) << row->GetPosition().GetEasting();
    }

    // Each list answers with it.
    Activate("Site", ABL::AppSystemInfoC::JM_DataJob);
    // The bare pointers are kept for the answers, which have to ask the list itself after it was
    // handed to the screen.
    auto* const ofJob = new ABL::DataManagementControllerC(GetJob());
    auto* const ofJobs = new ABL::CdatPointSelectionListC(ABL::DMPointFilterSettingC());
    for (auto* const screen : {new ChoosingC(ofJob, [ofJob] { return ofJob->GetModel()->GetSelectedPoint(); }),
                               new ChoosingC(ofJobs, [ofJobs] { return ofJobs->GetSelectedPoint(); })}) {
        Run(screen);
        Act(R"([["Choose", "#0", 0], ["Key", 0]])");
        EXPECT_TRUE(screen->m_chosen == typed);
    }
    ABL::CdatPointSelectionCtrlC box;
    ASSERT_TRUE(box.SelectPoint(measured));
    // The box was given the measurement and must still answer with the typed point, as the two
    // lists do.
    EXPECT_TRUE(box.GetSelectedPoint() == typed);
}

TEST_F(PointRecordsTest, AHeightMayHaveItsOwnRecord)
{
    constexpr unsigned levelled = 2;
    // Store gives a full position first, which one with nothing but a height then replaces.
    const auto storeHeight = [](const wchar_t* id, double height, int coordinateClass, unsigned status) {
        const auto point = Store(id, 0.0, coordinateClass);
        PositionC position;
        position.SetHeight(height);
        point->SetPosition(position);
        point->SetStatus(status, 0);
    };
    const auto measured = Measure(L"BM7", 50.0);
    storeHeight(L"BM7", 99.0, PositionC::CC_Control, levelled);  // a line began there, maybe with an assumed one
    storeHeight(L"BM7", 99.1, PositionC::CC_Measured, levelled);
    // Neither levelled height displaces the measured 100.0. The record after this has no such
    // status and was typed, so its 100.03 does.
    EXPECT_EQ(ABL::GetPlace(measured).GetHeight(), 100.0);
    storeHeight(L"BM7", 100.03, PositionC::CC_Control, 0);
    EXPECT_EQ(ABL::GetPlace(measured).GetHeight(), 100.03);

    const auto flat = Store(L"P2", 50.0, PositionC::CC_Control);
    PositionC position = flat->GetPosition();
    // An undefined height turns the typed point into one of two dimensions.
    position.SetHeight(GMP::UNDEFINED);
    flat->SetPosition(position);
    storeHeight(L"P2", 99.0, PositionC::CC_Control, levelled);
    // A levelled height of class control may be an assumed one, so the point rather stays without
    // a height than gets 99.0.
    EXPECT_EQ(ABL::GetPlace(flat).GetNumOfDimensions(), 2);
    // The second argument lends the missing height: 100 comes from the measurement, while the
    // easting stays the typed 50.0 and not 50.003.
    EXPECT_EQ(ABL::GetPlace(flat, Measure(L"P2", 50.003)).GetCoordinates(), SDI::CoordinatePointC(1000.0, 50.0, 100.0));
    storeHeight(L"P2", 101.2, PositionC::CC_Measured, levelled);
    // A height that was really levelled does fill the gap, and goes before the 100 that was
    // measured.
    EXPECT_EQ(ABL::GetPlace(flat).GetHeight(), 101.2);
}

TEST_F(PointRecordsTest, WhatWasMeasuredToKnowAPointIsAveraged)
{
    for (const KindT& kind : KINDS) {
        SCOPED_TRACE(kind.m_szName);
        Measure(L"P1", 50.0);
        const auto other = StoreKind(kind, L"P1", 50.03);
        // A kind that counts makes two measurements together with the first; any other kind is
        // told that it belongs to no mean.
        EXPECT_EQ(ABL::StorePointMean(other).m_iMeasurements, kind.m_bInMean ? 2 : 0);
        const auto last = Measure(L"P1", 50.0);
        // With the record at 50.03 the mean is (50.0 + 50.03 + 50.0) / 3 = 50.01. Without it both
        // measurements say 50.0.
        EXPECT_NEAR(ABL::FindMeanOrSelf(last)->GetPosition().GetEasting(), kind.m_bInMean ? 50.01 : 50.0, 1e-9);
        other->Delete();
        // Deleting the mean as a row takes its measurements along, which clears the id for the
        // next kind.
        ABL::DeleteRow(ABL::FindMeanOrSelf(last));
    }
}

TEST_F(PointRecordsTest, WhoChecksAPegDoesntMoveThePoint)
{
    const KindT& peg = KINDS[3];
    // Looks the place up anew on each call, since each step may make another record count.
    const auto getPlace = [](const wchar_t* id) {
        return ABL::FindPlace(ODM::DbAbstractPointC::Find(GetJob(), id))->GetPosition().GetEasting();
    };
    // Measured, staked 40 mm off, checked, staked anew.
    Measure(L"M1", 50.0);
    const auto wrong = StoreKind(peg, L"M1", 50.04);
    // The check at 50.04 fits the wrong peg and must not be averaged with the 50.0, which would
    // give 50.02.
    Measure(L"M1", 50.04);
    EXPECT_EQ(getPlace(L"M1"), 50.0);
    // The record in the list gives way to the new one, here the wrong peg to the one set anew.
    ABL::TakePlaceOf({wrong}, StoreKind(peg, L"M1", 50.0));
    EXPECT_EQ(getPlace(L"M1"), 50.0);

    // Known from the design alone: the checks of the peg that stands say where it is, and a lamp of that id is a lamp.
    const auto old = StoreKind(peg, L"D1", 50.04);
    Measure(L"D1", 50.041);
    // Without any other measurement, the check at 50.041 is what is known of the peg at 50.04.
    EXPECT_EQ(getPlace(L"D1"), 50.041);
    ABL::TakePlaceOf({old}, StoreKind(peg, L"D1", 50.0));
    // With the old peg its check loses its weight, too, and the new peg counts.
    EXPECT_EQ(getPlace(L"D1"), 50.0);
    Measure(L"D1", 80.0);
    // 30 m from the peg this can't be a check, so it is a thing of its own and goes before the
    // peg.
    EXPECT_EQ(getPlace(L"D1"), 80.0);
}

TEST_F(PointRecordsTest, WhatHangsOnAPointSurvivesItsMeasurements)
{
    const auto first = Measure(L"W1", 50.0, L"leak at the seam");
    const auto second = Measure(L"W1", 50.004);
    // The mean appears with the second measurement and takes over the note of the first, though
    // the second has none.
    const auto mean = ABL::FindMeanOrSelf(first);
    EXPECT_EQ(mean->GetCoordinateClass(), PositionC::CC_Averaged);
    EXPECT_EQ(GetNote(mean), "leak at the seam");
    const auto application = ODM::DbApplicationC::Create(GetJob(), "Welds", 2, 1);
    const auto result = ODM::DbPointResultC::Create(GetJob(), "Weld", application, mean);

    // The worse one is deleted.
    ASSERT_EQ(ABL::DBCommonFunctionsC::DeletePoint(GetJob(), first), ABL::OD_DeleteSuccess);
    // One measurement is left, so there is nothing to average and the mean goes. Its note and the
    // result that hung on it must move to the measurement that stays.
    EXPECT_FALSE(mean->IsInDB());
    EXPECT_EQ(GetNote(second), "leak at the seam");
    EXPECT_TRUE(result->GetTechnicalPoint() == second);

    // Measured once more, and now it is the mean that the user deletes.
    Measure(L"W1", 50.002);
    // Deleting the mean with DeletePoint leaves the measurements, unlike DeleteRow. The note then
    // belongs to the last of them.
    ASSERT_EQ(ABL::DBCommonFunctionsC::DeletePoint(GetJob(), ABL::FindMeanOrSelf(second)), ABL::OD_DeleteSuccess);
    EXPECT_EQ(GetNote(ABL::FindLastMeasurement(second->GetAbstractPoint())), "leak at the seam");
}

TEST_F(PointRecordsTest, AMeanOfFormerTimesLeavesItsNotes)
{
    for (const KindT& kind : KINDS) {
        SCOPED_TRACE(kind.m_szName);
        StoreKind(kind, L"P1", 50.0);
        const auto last = StoreKind(kind, L"P1", 50.01);
        // This mean is stored directly and not through StorePointMean, with a note that neither of
        // the two records has.
        const auto mean = Store(L"P1", 50.005, PositionC::CC_Averaged);
        ODM::DbTechnicalPointGenResultAccessorC(mean).SetPointAnnotation(1, L"crack");
        ABL::RenewReceiverMeans(GetJob());
        // Whether the mean survives depends on the kind. If it goes, its note must be found on the
        // later record.
        EXPECT_EQ(GetNote(mean->IsInDB() ? mean : last), StringC(L"crack"));
        // Deletes the id itself, so that the next kind starts afresh.
        ODM::DbAbstractPointC::Find(GetJob(), L"P1")->Delete();
    }
}

TEST_F(PointRecordsTest, ANewIdBelongsToTheRowThatItWasTypedFor)
{
    const auto typed = Store(L"H10", 0.0, PositionC::CC_Control);
    const auto staked = Store(L"H10", 0.004, PositionC::CC_Measured);
    ABL::StorePointCode(typed, "PEG", {});
    // The typed record lies 4 mm away under the same id and must keep its name: the edit concerns
    // the selected row.
    Edit(new ABL::DataManagementModelC(GetJob()), staked, R"([["Enter", 5480, "H10B "], ["Key", 0]])");
    EXPECT_EQ(typed->GetName(), "H10");
    EXPECT_EQ(staked->GetName(), "H10B") << "without the blank of the keyboard";
    EXPECT_EQ(ABL::GetPointCode(typed)->GetCode()->GetName(), "PEG");
    // The code was stored once, for the typed record. After the split both ids need it.
    EXPECT_EQ(ABL::GetPointCode(staked)->GetCode()->GetName(), "PEG");

    // The page that opens after a store shows the mean; the wrong id was that of the measurement.
    const auto right = Measure(L"K1", 10.0);
    const auto wrong = Measure(L"K1", 20.0);
    const auto mean = ABL::FindMeanOrSelf(right);
    // This model stands for the page after a store: the new id goes to the last measurement. One
    // is left under K1, so the mean disappears.
    Edit(new ABL::DMPointEditModelC(GetJob(), mean), mean, R"([["Enter", 5480, "K2"], ["Key", 0]])");
    EXPECT_EQ(right->GetName(), "K1");
    EXPECT_EQ(wrong->GetName(), "K2");
    EXPECT_FALSE(mean->IsInDB());

    // In a list the mean stands for the point.
    Measure(L"K1", 10.01);
    Store(L"K1", 10.0, PositionC::CC_Control);
    // Here the mean takes its measurements along: two of them and the mean make three records
    // under K3, and the typed one stays behind as the single record of K1.
    Edit(new ABL::DataManagementModelC(GetJob()), ABL::FindMeanOrSelf(right), R"([["Enter", 5480, "K3"], ["Key", 0]])");
    EXPECT_EQ(right->GetName(), "K3");
    EXPECT_EQ(ODM::DbAbstractPointC::Find(GetJob(), L"K3")->GetTechnicalPoints().Count(), 3);
    EXPECT_EQ(ODM::DbAbstractPointC::Find(GetJob(), L"K1")->GetTechnicalPoints().Count(), 1);
}

TEST_F(PointRecordsTest, WhatIsTypedIsKnownWhateverWasMeasured)
{
    // Opens the list for editing, where Key 1 leads to the page for a new point.
    const auto type = [](const char* calls) {
        auto* screen = new ABL::DataManagementControllerC(GetJob());
        screen->SetForEditing();
        Run(screen);
        Act(R"([["Key", 1]])");
        Act(calls);
    };
    const auto measured = Measure(L"K7", 1000.0);
    GUI::ScreenC::Instance()->AnswerNext(MessageDialogC::MBR_Yes);
    ABL::StorePointCode(measured, "LAMP", {});
    // Field 5480 takes the id, 5114 the easting and 5113 the northing.
    type(R"([["Enter", 5480, "K7"], ["Enter", 5114, "1000.5"], ["Enter", 5113, "1000"], ["Key", 0]])");
    const auto id = measured->GetAbstractPoint();
    EXPECT_EQ(TakeText(), "\"K7\" already exists. Replace it?");
    // Replacing adds a typed record that counts from now on. The measurement keeps its coordinates
    // and the point its code.
    EXPECT_EQ(measured->GetPosition().GetEasting(), 1000.0);
    EXPECT_EQ(ABL::GetPointCode(measured)->GetCode()->GetName(), "LAMP");
    Measure(L"K7", 1000.0);
    // A later measurement doesn't win the place back from what was typed.
    EXPECT_EQ(ABL::FindPlace(id)->GetPosition().GetEasting(), 1000.5);

    // A hidden point is gone: its id is free for a new one, and for another's new name.
    for (const wchar_t* hidden : {L"W1", L"W2"}) {
        Measure(hidden, 1000.0)->SetStatus(ODM::DbTechnicalPointC::TS_LogDeleted, 0);
    }
    type(R"([["Enter", 5480, "W1"], ["Enter", 5114, "1001"], ["Enter", 5113, "1000"], ["Key", 0]])");
    // A hidden record must not raise the question whether to replace it.
    EXPECT_EQ(TakeText(), "");
    EXPECT_EQ(ABL::FindPlace(ODM::DbAbstractPointC::Find(GetJob(), L"W1"))->GetPosition().GetEasting(), 1001.0);
    const auto other = Store(L"X", 1002.0, PositionC::CC_Control);
    Edit(new ABL::DataManagementModelC(GetJob()), other, R"([["Enter", 5480, "W2"], ["Key", 0]])");
    EXPECT_EQ(other->GetName(), "W2");
}

/// At its own peg a lamp is checked. At that of another lamp with its number, a new one was built.
TEST_F(PointRecordsTest, WhoMeasuresAtThePegOfAnotherThingIsAsked)
{
    constexpr const KindT& peg = KINDS[3];
    for (const auto& [id, place, isAsked] : {std::tuple(L"5", 1000.1, false), {L"6", 1036.0, true}}) {
        Measure(id, 1000.0);
        // Asks with the position of the peg itself, as if one had measured right on it. At 0.1 m
        // from the measured point nothing is asked, at 36 m it is.
        const SDI::PositionC position = StoreKind(peg, id, place)->GetPosition();
        EXPECT_EQ(ABL::FindPlaceQuestion(id, position, ODM::DbTechnicalPointC::PU_Point).has_value(), isAsked);
    }
}

TEST_F(PointRecordsTest, CorrectedCoordinatesCountLikeNewOnes)
{
    const auto typed = Store(L"K7", 50.0, PositionC::CC_Control);
    const auto measured = Measure(L"K7", 50.003);
    const auto lamp = Store(L"L1", 80.0, PositionC::CC_Control);
    const auto otherLamp = Measure(L"L1", 90.0);
    for (const auto& [point, later] : {std::pair(typed, measured), {lamp, otherLamp}}) {
        // Sets the stamps back so that the edited point is older than the measurement at first, by
        // about a second, and the edit is the latest event.
        point->SetTimeStamp(point->GetTimeStamp() - 2.0);
        later->SetTimeStamp(later->GetTimeStamp() - 1.0);
        Edit(new ABL::DataManagementModelC(GetJob()), point, R"([["Enter", 5114, "51"], ["Key", 0]])");
    }
    // The measurement now lies almost a metre from the corrected 51, but had been 3 mm from the
    // former place, so it still belongs to the typed point. Those of L1 were 10 m apart from the
    // start.
    EXPECT_TRUE(ABL::FindPlaceOfRow(measured) == typed);
    EXPECT_TRUE(ABL::FindPlaceOfRow(otherLamp) == otherLamp) << "another one of the same number";
    // A new measurement at the old place is nearly a metre off the corrected one, which has to be
    // asked about.
    EXPECT_TRUE(ABL::FindPlaceQuestion(L"K7", measured->GetPosition(), ODM::DbTechnicalPointC::PU_Point));
}

TEST_F(PointRecordsTest, WhatWasStakedIsStakedAgainOnceItLiesElsewhere)
{
    constexpr unsigned staked = ODM::DbTechnicalPointC::FL_Staked;
    // Shows as 50.000 with three decimals, so typing "50" later changes nothing that the user
    // could see.
    const auto typed = Store(L"K7", 50.0004, PositionC::CC_Control);
    const auto measured = Measure(L"M1", 60.0);
    Measure(L"M1", 60.002);
    const auto mean = ABL::FindMeanOrSelf(measured);
    // Marks the point as staked, makes the edit and returns the flags that are left: 0 means that
    // it has to be staked again.
    const auto edit = [](const ODM::DbTechnicalPointRefC& point, const char* calls) {
        point->SetFlags(staked);
        Edit(new ABL::DataManagementModelC(GetJob()), point, calls);
        return point->GetFlags();
    };
    // The same by way of the page for a new point, where the existing id brings the question that
    // is answered with Yes.
    const auto typeAnew = [&typed](const char* calls) {
        typed->SetFlags(staked);
        Run(new ABL::DMPointNewControllerC(1));
        GUI::ScreenC::Instance()->AnswerNext(MessageDialogC::MBR_Yes);
        Act(calls);
        return typed->GetFlags();
    };
    EXPECT_EQ(edit(typed, R"([["Enter", 5480, "K8"], ["Key", 0]])"), staked) << "it stands where it did";
    EXPECT_EQ(typeAnew(R"([["Enter", 5480, "K8"], ["Enter", 5114, "50"], ["Enter", 5113, "1000"], ["Key", 0]])"),
              staked)
        << "as the screen shows it";
    EXPECT_EQ(typeAnew(R"([["Enter", 5480, "K8"], ["Enter", 5114, "50.5"], ["Enter", 5113, "1000"], ["Key", 0]])"), 0U);
    EXPECT_EQ(edit(typed, R"([["Enter", 5114, "51"], ["Key", 0]])"), 0U);

    mean->SetFlags(staked);
    Measure(L"M1", 60.004);
    // The third measurement moves the mean from 60.001 to 60.002, which is no reason to stake it
    // again.
    EXPECT_EQ(mean->GetFlags(), staked) << "the same place, known better";
    // Correcting one measurement to 60.5 moves the mean to about 60.169, so its flag, checked
    // below, has to go as well.
    EXPECT_EQ(edit(measured, R"([["Enter", 5114, "60.5"], ["Key", 0]])"), 0U);
    EXPECT_EQ(mean->GetFlags(), 0U);
}

/// The design has K1 at 50; the peg was meant for it.
TEST_F(PointRecordsTest, WhoseWrongPegIsGoneIsStakedAgain)
{
    constexpr unsigned staked = ODM::DbTechnicalPointC::FL_Staked;
    using ChangeT = std::function<void(const ODM::DbTechnicalPointRefC& peg)>;
    const auto rename = [](const wchar_t* id) {
        return [id](const ODM::DbTechnicalPointRefC& peg) { ABL::SetPointId(peg, id); };
    };
    const struct {
        const char* m_szName;
        double m_dSecond;  ///< K2
        // Easting of the peg that the change is made to. It is stored as K1 each time, whichever
        // point it really stood at.
        double m_dPeg;
        ChangeT m_change;
        // Flags expected afterwards on K1 and on K2 of the design. Where the peg is renamed to K2
        // and lies at its place, the mark passes from K1 to K2.
        unsigned m_uFirst, m_uSecond;
    } cases[] = {
        {"deleted", 80.0, 50.0, [](const auto& peg) { ABL::DBCommonFunctionsC::DeletePoint(GetJob(), peg); }, 0, 0},
        {"deleted as a row", 80.0, 80.0, [](const auto& peg) { ABL::DeleteRow(peg); }, 0, 0},
        {"it was the other point", 80.0, 80.0, rename(L"K2"), 0, staked},
        {"it was the one beside it", 50.6, 50.6, rename(L"K2"), 0, staked},
        {"it was none of them", 80.0, 80.0, rename(L"X"), 0, 0},
        {"only another name", 80.0, 50.0, rename(L"X"), staked, 0},
    };
    MakeJob("Design");
    Activate("Design", AppSystemInfoC::JM_DataJob);
    ODM::DbDatabaseC* const design = GetJob(AppSystemInfoC::JM_DataJob);
    const auto copy = [design](const ODM::DbTechnicalPointRefC& point) {
        return ABL::DBCommonFunctionsC::CopyPoint(GetJob(), design, point);
    };
    // The points are made in the working job, copied into the design, and their originals deleted
    // below, so the pegs are the only records of K1 in the working job.
    const auto first = copy(Store(L"K1", 50.0, PositionC::CC_Control));
    const auto second = copy(Store(L"K2", 80.0, PositionC::CC_Control));
    for (const wchar_t* id : {L"K1", L"K2"}) {
        ODM::DbAbstractPointC::Find(GetJob(), id)->Delete();
    }
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        first->SetFlags(staked);
        // The second argument names the flags to clear, so K2 starts each turn as not staked.
        second->SetFlags(0, staked);
        PositionC place = second->GetPosition();
        place.SetEasting(c.m_dSecond);
        second->SetPosition(place);
        // Stores a peg named K1 and writes into its result that K1 of the design was its target.
        // Without that entry, nothing would tie the peg to a record in another job.
        const auto setPeg = [&](double easting) {
            const auto peg = StoreKind(KINDS[3], L"K1", easting);
            ABL::WritePegTarget(*peg->GetPointResults().Query().Get()->GetGenericResult(),
                                {first, L"K1", first->GetPosition()}, peg->GetPosition());
            return peg;
        };
        const auto another = setPeg(50.0);
        // The peg at 50.1 is deleted while the one at 50.0 still stands, so K1 must stay staked.
        ABL::DeleteRow(setPeg(50.1));
        EXPECT_EQ(first->GetFlags(), staked) << "another peg stands there";
        // Deletes the bare record and not the row, which leaves the flag of K1 set for the change
        // that follows.
        another->Delete();
        const auto peg = setPeg(c.m_dPeg);
        // For example "it was the one beside it": the peg lies at 50.6, where K2 is, and gets that
        // name. K1 loses its mark and K2 gains it.
        c.m_change(peg);
        EXPECT_EQ(first->GetFlags(), c.m_uFirst);
        EXPECT_EQ(second->GetFlags(), c.m_uSecond);
        // A renamed peg is still there and is removed as a row, after which K2 must not be marked
        // any longer.
        if (peg->IsInDB()) {
            ABL::DeleteRow(peg);
        }
        EXPECT_EQ(second->GetFlags(), 0U);
    }
}

/// Its first record has the same number, too.
TEST_F(PointRecordsTest, TheNextDesignMayComeUnderTheSameName)
{
    std::vector<ABL::PegTargetT> targets;
    for (const double easting : {50.0, 80.0}) {
        // Lets time pass, so that the two jobs of one name aren't made at the same moment.
        m_clock.Pass(1000);
        MakeJob("Design");
        Activate("Design", AppSystemInfoC::JM_DataJob);
        const auto point = StorePoint(L"K1", GetJob(AppSystemInfoC::JM_DataJob), PositionC::CC_Control);
        PositionC place = point->GetPosition();
        place.SetEasting(easting);
        targets.emplace_back(point, L"K1", place);
        const auto folder = point.GetDatabase()->GetJobFolder();
        // The job is let go before its folder is removed, so that the next one can take the name.
        AppSystemInfoC::Instance()->ActivateJob({}, AppSystemInfoC::JM_DataJob);
        std::filesystem::remove_all(folder);
    }
    // Id and record number are the same in both designs, so IsSamePoint has to tell them apart by
    // more than these.
    EXPECT_EQ(targets[0].m_uRecord, targets[1].m_uRecord);
    EXPECT_FALSE(targets[0].IsSamePoint(targets[1]));
}

TEST_F(PointRecordsTest, APegCanBeDeletedWhileTheCardWithTheDesignIsOut)
{
    MakeJob("Design");
    Activate("Design", AppSystemInfoC::JM_DataJob);
    const auto point = StorePoint(L"K1", GetJob(AppSystemInfoC::JM_DataJob), PositionC::CC_Control);
    const auto peg = StoreKind(KINDS[3], L"K1", 50.0);
    ABL::WritePegTarget(*peg->GetPointResults().Query().Get()->GetGenericResult(), {point, L"K1", point->GetPosition()},
                        peg->GetPosition());
    // Removes the folder while the peg still refers to the point in it. Deleting the peg must
    // succeed even though its target can't be reached.
    std::filesystem::remove_all(point.GetDatabase()->GetJobFolder());
    EXPECT_TRUE(ABL::DeleteRow(peg));
    EXPECT_FALSE(peg->IsInDB());
}

TEST_F(PointRecordsTest, APointWithCorrectedCoordinatesStaysAMeasuredOneForWhoCountsOn)
{
    Store(L"A1", 50.0, PositionC::CC_Control);
    const auto measured = Store(L"B7", 60.0, PositionC::CC_Measured);
    Edit(new ABL::DataManagementModelC(GetJob()), measured, R"([["Enter", 5114, "61"], ["Key", 0]])");
    for (const auto& [kind, next] :
         {std::pair(ABL::PointIdModelC::IK_Measured, "B8"), {ABL::PointIdModelC::IK_Other, "A2"}}) {
        // Each kind of id has its own count. B7 still leads the measured ones after its easting
        // was corrected, which gives B8, and the others go on from A1.
        ABL::SurveyModelC model;
        ABL::IdGeneratorC(kind, &model).Start();
        EXPECT_EQ(model.GetPointId(), next);
    }
}

TEST_F(PointRecordsTest, WhatFollowsFromOtherThingsCantBeTypedOver)
{
    const auto first = Measure(L"L2", 50.0);
    ODM::DbTechnicalPointGenResultAccessorC(first).SetPointAnnotation(2, L"@TLY@N1");
    Measure(L"L2", 50.002);
    auto* model = new ABL::DataManagementModelC(GetJob());
    // The mean is selected, and its coordinates follow from the two measurements, so the easting
    // can't be typed.
    model->SetSelectedPoint(ABL::FindMeanOrSelf(first));
    Run(new ABL::DMPointEditControllerC(model));
    ActRefused(R"([["Enter", 5114, "40.9"]])");
    // The screen shows the annotation without its "@TLY@" mark, and the text behind that mark is
    // as closed to typing as the easting.
    EXPECT_EQ(GetText(HT_Annotation3), "N1");
    ActRefused(R"([["Enter", )" + std::to_string(HT_Annotation3) + R"(, "N2"]])");
}

TEST_F(PointRecordsTest, TheCentreOfAColumnFollowsItsCornersUntilOneIsGone)
{
    const auto column = ODM::DbApplicationC::Create(GetJob(), "Column", 2, ODM::DbApplicationC::AT_Girderon);
    const auto centre = Store(L"C1", 50.0, PositionC::CC_Control, column);
    const auto result = ODM::DbPointResultC::Create(GetJob(), "ColCenterMeas", column, centre);
    const auto corner = Measure(L"2", 50.15);
    // The corners at 49.85 and 50.15 have the centre at 50.0 in their middle. The references to
    // them are what binds it.
    result->GetGenericResult()->SetField("Corner1", Measure(L"1", 49.85));
    result->GetGenericResult()->SetField("Corner2", corner);
    result->GetGenericResult()->SetField("StdDevX", 0.001);

    auto* const model = new ABL::DataManagementModelC(GetJob());
    model->SetSelectedPoint(centre);
    Run(new ABL::DMPointEditControllerC(model));
    ActRefused(R"([["Enter", 5114, "51"]])");
    Run(new ABL::DMPointNewControllerC(0));
    GUI::ScreenC::Instance()->AnswerNext(MessageDialogC::MBR_Ok);
    // Typing the id on the page for new points would be a way round the closed field. It ends in a
    // message that offers no replacement.
    Act(R"([["Enter", 5480, "C1"], ["Enter", 5114, "51"], ["Enter", 5113, "1000"], ["Key", 0]])");
    EXPECT_EQ(TakeText(), "\"C1\" already exists. Choose another name.");
    EXPECT_EQ(centre->GetPosition().GetEasting(), 50.0);

    // With one corner gone the centre can't be worked out any more, and typing becomes possible.
    ASSERT_TRUE(ABL::DeleteRow(corner));
    Edit(new ABL::DataManagementModelC(GetJob()), centre, R"([["Enter", 5114, "51"], ["Key", 0]])");
    EXPECT_EQ(centre->GetPosition().GetEasting(), 51.0);
}

TEST_F(PointRecordsTest, TypedCoordinatesHaveNoMeasuredQuality)
{
    // The screen shows 40.000, so the 0.04 mm are lost to the eye and would be lost to the record
    // if the shown text were stored.
    const auto point = Measure(L"1", 40.00004);
    PositionC position = point->GetPosition();
    const double covariance[6] = {1e-4, 0, 1e-4, 0, 0, 1e-4};
    // The quality has to be there first, so that the test can see when an edit drops it.
    position.SetQuality(SDI::QualityC(covariance, 1.0, 7));
    point->SetPosition(position);
    double sigma = 0.0;
    Edit(new ABL::DataManagementModelC(GetJob()), point,
         R"([["Enter", 5114, "40.9"], ["Enter", 5114, "40"], ["Key", 0]])");
    EXPECT_EQ(point->GetPosition().GetEasting(), 40.00004) << "put back as it was shown";
    EXPECT_TRUE(point->GetPosition().GetSigma(PositionC::AX_Easting, sigma));
    UTL::UtilitySettingsC::Get().SetDistanceDecimals(2);
    // With two decimals the screen shows 40.00. The typed 40.003 differs from the value by less
    // than what is shown but must be stored in full.
    Edit(new ABL::DataManagementModelC(GetJob()), point, R"([["Enter", 5114, "40.003"], ["Key", 0]])");
    // The setting is shared by the whole program, so it is put back at once.
    UTL::UtilitySettingsC::Get().SetDistanceDecimals(3);
    EXPECT_EQ(point->GetPosition().GetEasting(), 40.003) << "finer than it is shown";
    Edit(new ABL::DataManagementModelC(GetJob()), point, R"([["Enter", 5114, "40.9"], ["Key", 0]])");
    EXPECT_EQ(point->GetPosition().GetEasting(), 40.9);
    // A really new easting has no measured accuracy, so the sigma goes, while the class stays that
    // of a measured point.
    EXPECT_FALSE(point->GetPosition().GetSigma(PositionC::AX_Easting, sigma));
    EXPECT_EQ(point->GetCoordinateClass(), PositionC::CC_Measured);
}

TEST_F(PointRecordsTest, TheCopyOfASetIsTheSurveyorsOnceHeTypesIt)
{
    Measure(L"T1", 40.0);
    // Control by its class, but stored by an application. Such a copy doesn't go before the
    // measurement, as the check of FindPlace below shows.
    const KindT kind{"Copy", PositionC::CC_Control, ODM::DbApplicationC::AT_Farwatch, nullptr, false};
    const auto copy = StoreKind(kind, L"T1", 40.0);
    ASSERT_NE(ABL::FindPlace(copy->GetAbstractPoint()), copy);
    Edit(new ABL::DataManagementModelC(GetJob()), copy, R"([["Enter", 5114, "41"], ["Key", 0]])");
    EXPECT_EQ(ABL::FindPlace(copy->GetAbstractPoint()), copy);
    // The edit makes the record count as typed and cuts it loose from its application.
    EXPECT_TRUE(copy->GetApplication().IsNull()) << "it would go with the set";
}

TEST_F(PointRecordsTest, TheQuestionSaysWhatIsDeleted)
{
    const auto point = Store(L"H10", 40.0, PositionC::CC_Control);
    ODM::DbTechnicalPointGenResultAccessorC(point).SetPointAnnotation(2, L"@TLY@N1");
    const auto set = ODM::DbApplicationC::Create(GetJob(), "TM_Set", 2, 1);
    set->GetGenericResult()->SetField("Name", L"North");
    // The result is what ties the point to the set; the set's "Name" is what the question calls it
    // by.
    ODM::DbPointResultC::Create(GetJob(), "Target", set, point);
    GUI::ScreenC::Instance()->AnswerNext(MessageDialogC::MBR_No);
    EXPECT_FALSE(ABL::ConfirmDeletePoint(point));
    // The question gives class, easting, northing, height and the annotation without its mark,
    // then what would lose its footing.
    EXPECT_EQ(TakeText(),
              "Delete \"H10\" from the job \"Site\"? Control, 40.000 m, 1000.000 m, 100.000 m, N1. \"North\" stands on "
              "it.");

    ABL::PointUseAccessorC use;
    use.Attach(*set);
    use.SetText("The set \"North\" measures it.");
    // A use that keeps the point turns the question into a refusal with the text set above, so
    // even OK gives false.
    use.SetKeeping(true);
    GUI::ScreenC::Instance()->AnswerNext(MessageDialogC::MBR_Ok);
    EXPECT_FALSE(ABL::ConfirmDeletePoint(point));
    EXPECT_EQ(TakeText(), "\"H10\" cannot be deleted. The set \"North\" measures it.");
}

TEST_F(PointRecordsTest, ABenchMarkGetsNoOtherHeightUnseenWhileALineBeginsThere)
{
    const auto mark = Store(L"BM1", 40.0, PositionC::CC_Control);
    const auto record = ODM::DbApplicationC::Create(GetJob(), "Line", 2, ODM::DbApplicationC::AT_Heightrun);
    ODM::DbGenericResultAccessorC line;
    line.Attach(*record);
    line.SetValue(ODM::DbApplicationC::LINE_NAME, L"Road");
    line.SetValue(ODM::DbApplicationC::LINE_START, mark);
    // The line has a start but no sight yet, so a new height harms nothing and no question comes
    // up.
    EXPECT_TRUE(ABL::ConfirmMovePoint(mark)) << "the first station takes its height";
    // With the first backsight the line has heights that were worked out from the old one.
    ODM::DbPointResultC::Create(GetJob(), ODM::DbApplicationC::BACKSIGHT, record, Measure(L"TP1", 60.0));
    GUI::ScreenC::Instance()->AnswerNext(MessageDialogC::MBR_No);
    EXPECT_FALSE(ABL::ConfirmMovePoint(mark));
    EXPECT_EQ(TakeText(),
              "\"BM1\" gets other coordinates. The levelling line \"Road\" stays at the old height. Store them all the "
              "same?");
    // Deleting the mark is allowed all the same, in contrast to the point of a set that keeps it.
    EXPECT_TRUE(ABL::CanDeletePoint(mark));
}

TEST_F(PointRecordsTest, ARowGoesWithAllItsMeasurements)
{
    const auto typed = Store(L"L1", 50.0, PositionC::CC_Control);
    const auto first = Measure(L"L1", 50.0);
    const auto second = Measure(L"L1", 50.002);
    const auto set = ODM::DbApplicationC::Create(GetJob(), "TM_Set", 2, 1);
    set->GetGenericResult()->SetField("Name", L"North");
    // The set hangs on one measurement. The question about the mean must find it there.
    ODM::DbPointResultC::Create(GetJob(), "Target", set, first);
    const auto mean = ABL::FindMeanOrSelf(first);
    GUI::ScreenC::Instance()->AnswerNext(MessageDialogC::MBR_Yes);
    ASSERT_TRUE(ABL::ConfirmDeleteRow(mean));
    // 50.001 is the mean of 50.0 and 50.002.
    EXPECT_EQ(
        TakeText(),
        "Delete \"L1\" from the job \"Site\"? Averaged, 50.001 m, 1000.000 m, 100.000 m. \"North\" stands on it. Its "
        "2 measurements are deleted, too.");
    ASSERT_TRUE(ABL::DeleteRow(mean));
    EXPECT_FALSE(mean->IsInDB() || first->IsInDB() || second->IsInDB());
    // The typed record is a row of its own and stays.
    EXPECT_TRUE(typed->IsInDB());
}

TEST_F(PointRecordsTest, WhoTypesCoordinatesReadsWhatStandsOnThePoint)
{
    const auto point = Store(L"H10", 40.0, PositionC::CC_Control);
    // Nothing stands on the point yet, so the answer is yes without a question.
    EXPECT_TRUE(ABL::ConfirmMovePoint(point));
    const auto set = ODM::DbApplicationC::Create(GetJob(), "TM_Set", 2, 1);
    set->GetGenericResult()->SetField("Name", L"North");
    ODM::DbPointResultC::Create(GetJob(), "Target", set, point);
    // No comes first, because it leaves the point at 40.0 for the second turn, while Yes moves it.
    for (const auto answer : {MessageDialogC::MBR_No, MessageDialogC::MBR_Yes}) {
        GUI::ScreenC::Instance()->AnswerNext(answer);
        Edit(new ABL::DataManagementModelC(GetJob()), point, R"([["Enter", 5114, "40.9"], ["Key", 0]])");
        EXPECT_EQ(TakeText(), "\"H10\" gets other coordinates. \"North\" stands on it. Store them all the same?");
        EXPECT_EQ(point->GetPosition().GetEasting(), answer == MessageDialogC::MBR_Yes ? 40.9 : 40.0);
    }
}

TEST_F(PointRecordsTest, LevellingStandsInListsOnceAndStays)
{
    constexpr unsigned levelled = 2;
    const auto line = ODM::DbApplicationC::Create(GetJob(), "Heightrun", 2, 16061);
    line->GetGenericResult()->SetField("#LineID", L"AA");
    for (const double easting : {0.0, 0.001, 0.002}) {  // two faces and their mean
        Store(L"TP1", easting, PositionC::CC_Measured, line)->SetStatus(levelled, 0);
    }
    Store(L"STN1", 148.0, PositionC::CC_Adjusted, line)->SetStatus(levelled, 0);
    Store(L"T1", 1.0, PositionC::CC_Measured);
    Run(new ABL::DataManagementControllerC(GetJob()));
    // Three records of TP1 make one row, and the adjusted STN1 makes none.
    EXPECT_EQ(GetRows(), "TP1 T1");
    GUI::ScreenC::Instance()->AnswerNext(MessageDialogC::MBR_Ok);
    // Key 3 deletes in this list. For a levelled point it ends in a message, whatever is answered.
    Act(R"([["Choose", "#0", 0], ["Key", 3]])");
    EXPECT_EQ(TakeText(), "\"TP1\" cannot be deleted. The levelling line \"AA\" stands on it.");
    EXPECT_EQ(GetRows(), "TP1 T1");
    Act(R"([["Key", 2]])");
    ActRefused(R"([["Enter", "#4", "105"]])");  // its height
    Act(R"([["Escape"]])");
    // A bench mark of class control, unlike TP1, may get another height, but the line that sights
    // it has to be named first.
    const auto mark = Store(L"BM1", 0.0, PositionC::CC_Control, line);
    mark->SetStatus(levelled, 0);
    ODM::DbPointResultC::Create(GetJob(), ODM::DbApplicationC::BACKSIGHT, line, mark);
    Run(new ABL::DataManagementControllerC(GetJob()));
    GUI::ScreenC::Instance()->AnswerNext(MessageDialogC::MBR_Yes);
    Act(R"([["Choose", "#0", "BM1"], ["Key", 2], ["Enter", "#4", "105"], ["Key", 0]])");
    EXPECT_EQ(TakeText(),
              "\"BM1\" gets other coordinates. The levelling line \"AA\" stays at the old height. Store them all the "
              "same?");
}

TEST_F(PointRecordsTest, AKeyThatBouncesDeletesNothing)
{
    Store(L"S1", 0.0, PositionC::CC_Control);
    Run(new ABL::DataManagementControllerC(GetJob()));
    // Sends a key stroke later, out of the event loop, as it would come in while a question is
    // open. Its outcome is ignored, since the screen may refuse it.
    const auto press = [](int ms, const char* call) {
        OS::EventLoopC::Get().StartTimer(ms, 0, [call] {
            std::string ignored;
            GUI::ScreenC::Instance()->Act(call, ignored);
        });
    };
    press(100, R"([["Key", 3]])");
    press(200, R"([["Key", 3]])");
    press(300, R"([["Escape"]])");
    // Key 3 opens the question. The same key comes again after 100 and 200 ms and must not count
    // as consent; Escape closes the question after 300 ms.
    Act(R"([["Choose", "#0", 0], ["Key", 3]])");
    // Runs the clock past the three timers before the list is read.
    m_clock.Pass(1000);
    EXPECT_EQ(GetRows(), "S1");
}

TEST_F(PointRecordsTest, NobodyDeletesInAControlJob)
{
    MakeJob("Design");
    ASSERT_TRUE(Activate("Design", AppSystemInfoC::JM_DataJob));
    ODM::DbDatabaseC* const design = GetJob(AppSystemInfoC::JM_DataJob);
    StorePoint("S1", design);
    Run(new ABL::DataManagementControllerC(design));
    EXPECT_EQ(GetTitle(), "Points of \"Design\"");
    EXPECT_EQ(GetKeyLabel(GUI::F4), "");
    std::string ignored;
    // Any question would now be agreed to, so the row can stay only because the key does nothing
    // here. Act is called on the screen itself, as a refused key is no failure in this test.
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    GUI::ScreenC::Instance()->Act(R"([["Key", 3]])", ignored);
    EXPECT_EQ(GetRows(), "S1");
}

TEST_F(PointRecordsTest, AsksBeforeWhatIsMostlyATypingError)
{
    Store(L"1", 1000.0, PositionC::CC_Control);
    auto* screen = new ABL::DataManagementControllerC(GetJob());
    screen->SetForEditing();
    Run(screen);
    // Drops whatever the opening said, so that the checks below see their own messages.
    GUI::ScreenC::Instance()->TakeMessages();
    Act(R"([["Key", 1]])");
    GUI::ScreenC::Instance()->AnswerNext(MessageDialogC::MBR_No);
    // The easting is millions of metres from the point at 1000. After No the page stays open with
    // its entries, and the next step corrects the easting alone.
    Act(R"([["Enter", 5480, "2"], ["Enter", 5114, "5276221998"], ["Enter", 5113, "1000"], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{HT_ConfirmFarPoint});
    GUI::ScreenC::Instance()->AnswerNext(MessageDialogC::MBR_No);
    Act(R"([["Enter", 5114, "1010"], ["Enter", 5488, " KERB"], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{HT_ConfirmNewCode});
    // Both questions were answered with No, so not even the id may be in the job.
    EXPECT_TRUE(ODM::DbAbstractPointC::Find(GetJob(), L"2").IsNull());
    GUI::ScreenC::Instance()->AnswerNext(MessageDialogC::MBR_Yes);
    Act(R"([["Key", 0]])");
    // The code was typed with a blank in front and is stored without it.
    EXPECT_EQ(ABL::GetPointCode(ODM::DbTechnicalPointC::Find(GetJob(), L"2"))->GetCode()->GetName(), "KERB");

    // The next one has the same code, and a bench mark a height alone.
    Act(R"([["Key", 1]])");
    // With no easting and no northing, the point is stored with its height as the single
    // dimension.
    Act(R"([["Enter", 5480, "BM1"], ["Enter", 5110, "104.5"], ["Key", 0]])");
    const auto mark = ODM::DbTechnicalPointC::Find(GetJob(), L"BM1");
    ASSERT_FALSE(mark.IsNull());
    EXPECT_EQ(mark->GetPosition().GetNumOfDimensions(), 1);
    EXPECT_EQ(ABL::GetPointCode(mark)->GetCode()->GetName(), "KERB");
    Act(R"([["Choose", "#0", 0], ["Key", 0]])");
    EXPECT_EQ(GetText(5480), "1") << "Enter opens the point";
}

TEST_F(PointRecordsTest, AControlJobInAnotherGridIsAskedFor)
{
    MakeJob("Design");
    ASSERT_TRUE(Activate("Design", AppSystemInfoC::JM_DataJob));
    EXPECT_TRUE(ABL::DoesControlJobFit()) << "neither has a coordinate system";
    const auto system = ODM::DbTransformationSetC::Create(GetJob(), "UTM");
    // The ellipsoid is what makes this system differ from the one of the design, which gets the
    // same name but none.
    system->SetEllipsoid(ODM::DbEllipsoidC::Create(GetJob(), "Bessel"));
    GetJob()->GetJob()->SetCoordinateSystem(system);
    EXPECT_TRUE(ABL::DoesControlJobFit()) << "one without a system is in that of the other";
    ODM::DbDatabaseC* const design = GetJob(AppSystemInfoC::JM_DataJob);
    design->GetJob()->SetCoordinateSystem(ODM::DbTransformationSetC::Create(design, "UTM"));
    EXPECT_FALSE(ABL::DoesControlJobFit()) << "whatever they are called";

    // The number of an application that works with heights alone, for which the jobs may differ in
    // their grid.
    constexpr int levelling = 16007;
    Run(new ABL::JobSpaceControllerC(levelling));
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr) << "heights are the same in all grids";
    Run(new ABL::JobSpaceControllerC(0));
    GUI::ScreenC::Instance()->AnswerNext(MessageDialogC::MBR_Ok);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{HT_ControlJobUnfit});
    // After the message the user is back at the choice of jobs and not in the application.
    EXPECT_EQ(GetTitle(), "Jobs");
    End();

    // A bare controller is enough here, as AskForControlJob needs something to open its dialog on.
    auto* screen = new GUI::ControllerC;
    screen->AddDialog(1, new GUI::DialogC, true);
    Run(screen);
    ABL::AskForControlJob(*screen, 7, "Choose one that fits.");
    EXPECT_EQ(GetTitle(), "Control job");
    EXPECT_EQ(GetText(2), "Choose one that fits.");
    EXPECT_EQ(GetText(1), "Design");
    Act(R"([["Choose", 1, 0], ["Key", 0]])");
    // The first entry of the list stands for no control job, and without one there is nothing that
    // could fail to fit.
    EXPECT_FALSE(AppSystemInfoC::Instance()->IsJobAvailable(AppSystemInfoC::JM_DataJob));
    EXPECT_TRUE(ABL::DoesControlJobFit());
}

TEST_F(PointRecordsTest, WhatStoodAtAPointMayGetItsId)
{
    const auto first = Measure(L"1", 50.0);
    const auto item = StoreItemAt(first, L"2");
    // The item now has the same id as the point it was stored at, so it could be taken for one of
    // its measurements.
    ABL::SetPointId(item, L"1");
    const auto again = Measure(L"1", 50.02);
    // Deleting the measurements one by one must leave the item alone, which is then the one record
    // that says where the id is.
    EXPECT_TRUE(ABL::DeleteRow(first));
    EXPECT_TRUE(ABL::DeleteRow(again));
    EXPECT_TRUE(ABL::FindPlace(item->GetAbstractPoint()) == item);
}

TEST_F(PointRecordsTest, TheQuestionNamesWhatStaysAtThePlace)
{
    const auto pole = Measure(L"Y1", 50.0);
    const auto sign = StoreItemAt(pole, L"Y2");
    // Y3 hangs on Y2, which hangs on Y1, so the question has to follow the references over more
    // than one step.
    StoreItemAt(sign, L"Y3");
    const auto getQuestion = [&pole] {
        GUI::ScreenC::Instance()->AnswerNext(MessageDialogC::MBR_No);
        EXPECT_FALSE(ABL::ConfirmDeletePoint(pole));
        return TakeText();
    };
    EXPECT_TRUE(getQuestion().ToUtf8().ends_with("What stands at its place stays there: Y2, Y3."));
    Measure(L"Y1", 50.01);
    // With a second measurement the point doesn't vanish, so Y2 has a base to follow and isn't
    // mentioned.
    EXPECT_EQ(getQuestion().Find(L"Y2"), -1) << "it follows the measurement that is left";
}

TEST_F(PointRecordsTest, ANewPointHasNoCodeOfAnOldOneOfItsName)
{
    const auto hidden = Measure(L"P1", 50.0);
    const auto renamed = Store(L"P1", 60.0, PositionC::CC_Measured);
    ABL::StorePointCode(renamed, "LAMP", {});
    // The record with the code takes the place of the first, which remains under P1 as a hidden
    // one.
    ABL::TakePlaceOf({hidden}, renamed);
    // The code must go along to P2, and the hidden record must not keep a copy that a new P1 would
    // inherit.
    ABL::SetPointId(renamed, L"P2");
    EXPECT_EQ(ABL::GetPointCode(renamed)->GetCode()->GetName(), "LAMP");
    EXPECT_TRUE(ABL::GetPointCode(Measure(L"P1", 70.0)).IsNull());
}

TEST_F(PointRecordsTest, WhatStandsAtAPointFollowsWhateverCountsThere)
{
    const auto wrong = Measure(L"1", 50.0);
    const auto item = StoreItemAt(wrong, L"2");
    const auto getEasting = [&item] { return item->GetPosition().GetEasting(); };
    const auto right = Store(L"1", 60.0, PositionC::CC_Measured);
    ABL::TakePlaceOf({wrong}, right);
    // The new record was made with Store, which forms no mean, so this call belongs to it as it
    // does in Measure.
    ABL::StorePointMean(right);
    EXPECT_EQ(getEasting(), 60.0) << "measured again, in place of the first";

    // The typed point is deleted once as a row and once as a single record; both ways must bring
    // the item back to 60.
    for (const bool isRow : {true, false}) {
        Run(new ABL::DMPointNewControllerC(0));
        GUI::ScreenC::Instance()->AnswerNext(MessageDialogC::MBR_Yes);
        Act(R"([["Enter", 5480, "1"], ["Enter", 5114, "70"], ["Enter", 5113, "1000"], ["Key", 0]])");
        const auto typed = ABL::FindPlace(right->GetAbstractPoint());
        ASSERT_EQ(typed->GetPurpose(), ODM::DbTechnicalPointC::PU_Known);
        EXPECT_EQ(getEasting(), 70.0) << "typed";
        if (isRow) {
            ABL::DeleteRow(typed);
        } else {
            ABL::DBCommonFunctionsC::DeletePoint(GetJob(), typed);
        }
        EXPECT_EQ(getEasting(), 60.0) << "what was typed is deleted";
    }

    PositionC nowhere;
    nowhere.SetCoordinateClass(PositionC::CC_Measured);
    // A measurement without coordinates, as it comes from a station whose place isn't known yet.
    const auto withoutStation = ODM::DbTechnicalPointC::Create(GetJob(), right->GetAbstractPoint(), nowhere);
    ABL::StorePointMean(withoutStation);
    EXPECT_TRUE(ABL::DeleteRow(right));
    // The record that is left has no place, so the item keeps the last one instead of losing its
    // coordinates.
    EXPECT_EQ(getEasting(), 60.0) << "nobody knows yet where the point is";
}

TEST_F(PointRecordsTest, WhatStandsAtAPointFollowsWhateverIsDeletedFirst)
{
    const auto right = Measure(L"1", 50.0);
    const auto item = StoreItemAt(right, L"2");
    const auto getEasting = [&item] { return item->GetPosition().GetEasting(); };
    const auto wrong = Measure(L"1", 50.7);
    // (50.0 + 50.7) / 2 = 50.35: the item stands at the mean and not at the measurement it was
    // stored with.
    ASSERT_DOUBLE_EQ(getEasting(), 50.35);
    const auto deletePoint = [](const ODM::DbTechnicalPointRefC& point) {
        ABL::DBCommonFunctionsC::DeletePoint(GetJob(), point);
    };
    // Takes the mean away first, so the item must find its way to the measurement that remains
    // after the next deletion.
    deletePoint(ABL::FindPointMean(right->GetAbstractPoint()));
    deletePoint(wrong);
    EXPECT_EQ(getEasting(), 50.0) << "the mean was deleted before the wrong measurement";

    const auto typed = Store(L"1", 50.01, PositionC::CC_Control);
    // The item refers to a record that is going, and the typed one under the same id has to take
    // over.
    deletePoint(right);
    EXPECT_EQ(getEasting(), 50.01) << "typed coordinates are left";
    typed->SetPosition(Store(L"3", 60.0, PositionC::CC_Control)->GetPosition());
    // SetPosition changes the record alone; this call is what carries the new place on to the
    // item.
    ABL::RenewPointMean(typed->GetAbstractPoint());
    EXPECT_EQ(getEasting(), 60.0) << "typed anew";
    deletePoint(typed);
    // With the last record of its base gone, the item stays where it was.
    EXPECT_EQ(getEasting(), 60.0) << "nothing is left";
}

}  // namespace
