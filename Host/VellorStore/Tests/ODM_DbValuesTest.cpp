/*
 * Checks that values written into a job come back unchanged, down to the bits of the
 * floating-point numbers, and that references between records stay correct. The storage tests
 * write through records, call Reopen so that the values have to come from the job's file, find the
 * record again by name and compare. Further tests cover field records shared by several accessors,
 * deleted records and records of a second job. The conversions of a variant need no job and run
 * without the fixture.
 */
#include "GMP_Undefined.h"
#include "ODM_DbApplication.h"
#include "ODM_DbError.h"
#include "ODM_DbFeature.h"
#include "ODM_DbGenericResultAccessor.h"
#include "ODM_DbJob.h"
#include "ODM_DbOPTCalibration.h"
#include "ODM_DbOPTCorrection.h"
#include "ODM_DbOPTInstrumentSetup.h"
#include "ODM_DbOPTMeasurement.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "ODM_JobTest.h"
#include "ODM_PointInfo.h"
#include "SDI_GpsMeasData.h"
#include "SDI_OPTCalibration.h"
#include "SDI_OPTCorrection.h"
#include "SDI_OPTMeasData.h"
#include "SDI_OPTSetupData.h"
#include "TST_ExpectedReport.h"

#include <bit>
#include <cmath>
#include <cstring>
#include <limits>

namespace {

using ODM::DbVariantC;

// Comparing doubles with == would fail for a NaN that came back correctly and would accept 0.0 for
// -0.0. Comparing the bit patterns avoids both.
std::uint64_t Bits(double value)
{
    return std::bit_cast<std::uint64_t>(value);
}

class Values : public JobTestC {
protected:
    // The base class is constructed first, so the job is already open when this initialiser runs.
    ODM::DbApplicationRefC m_application = ODM::DbApplicationC::Create(m_pJob.get(), "Settings", 1, 10040);
};

TEST_F(Values, FieldsComeBackWithTypeUnitAndEveryBit)
{
    // The integers sit at the limits of their types, where a wrong width or sign would show. The
    // wide text has quotes, SQL and a character beyond 16 bits, and the narrow one has a byte that
    // is not valid UTF-8 there. Empty text and empty value are separate entries because their
    // types must stay distinct.
    const std::pair<const char*, DbVariantC> fields[] = {
        {"_Char", DbVariantC(static_cast<signed char>(-128))},
        {"_UChar", DbVariantC(static_cast<unsigned char>(255))},
        {"_Short", DbVariantC(static_cast<short>(-32768))},
        {"_UShort", DbVariantC(static_cast<unsigned short>(65535))},
        {"_Int", DbVariantC(std::numeric_limits<int>::min(), 77)},
        {"_UInt", DbVariantC(std::numeric_limits<unsigned>::max())},
        {"_Float", DbVariantC(0.1F, DbVariantC::VU_Length)},
        {"_NaN", DbVariantC(GMP::UNDEFINED, DbVariantC::VU_Angle)},
        {"_FloatNaN", DbVariantC(std::numeric_limits<float>::quiet_NaN())},
        {"_MinusZero", DbVariantC(-0.0)},
        {"_Whole", DbVariantC(3.0)},
        {"_Tiny", DbVariantC(std::numeric_limits<double>::denorm_min())},
        {"_Infinite", DbVariantC(-std::numeric_limits<double>::infinity())},
        {"_Bool", DbVariantC(true)},
        {"#Wide", DbVariantC(L"Größe \U0001F4CD '\"; DROP TABLE object")},
        {"Narrow", DbVariantC("\xE4 of Windows")},
        {"_Empty text", DbVariantC(L"")},
        {"_Empty value", DbVariantC()},
        {"_Application", DbVariantC(m_application)},
    };
    for (const auto& [key, value] : fields) {
        m_application->GetGenericResult()->SetField(key, value);
    }
    Reopen();
    const auto application = ODM::DbApplicationC::Find(m_pJob.get(), "Settings");
    const ODM::DbGenericResultC* stored = application->GetGenericResult();
    // This has to stop the test on a mismatch, because the loop runs to the stored count and uses
    // the same index for the array above. It also means that fields are expected back in the order
    // in which they were set.
    ASSERT_EQ(stored->GetFieldCount(), static_cast<int>(std::size(fields)));
    for (int i = 0; i < stored->GetFieldCount(); ++i) {
        const DbVariantC& written = fields[i].second;
        SCOPED_TRACE(fields[i].first);
        std::string key;
        DbVariantC value;
        ASSERT_TRUE(stored->GetField(i, key, value));
        EXPECT_EQ(key, fields[i].first);
        EXPECT_EQ(value.GetValueType(), written.GetValueType());
        EXPECT_EQ(value.GetUnit(), written.GetUnit());
        EXPECT_EQ(Bits(value.GetDoubleVal()), Bits(written.GetDoubleVal()));
        EXPECT_EQ(value.GetIntVal(), written.GetIntVal());
        EXPECT_STREQ(value.GetWStringVal(), written.GetWStringVal());
        EXPECT_STREQ(value.GetStringVal(), written.GetStringVal());
    }
    // Looking up a missing key must return false and leave the output argument as it was, here 5.
    DbVariantC untouched(5);
    EXPECT_FALSE(stored->GetField("_Never", untouched));
    EXPECT_EQ(untouched.GetIntVal(), 5);
}

TEST(Variant, EveryTypeConvertsToEveryOther)
{
    struct CaseT {
        DbVariantC m_value;
        int m_iInt;
        double m_dDouble;
        bool m_bBool;
        const char* m_szText;
    };
    // Fractions are cut towards zero, so -2.75 gives -2. As an int, 4294967298.0, which is 2^32 +
    // 2, gives 2, while 1e300 gives 0. Text yields the number it starts with, 12.5 for "12.5 m",
    // or 0 if there is none. An undefined number becomes 0, false and empty text, but keeps its
    // bits as a double.
    const CaseT cases[] = {
        {{}, 0, 0.0, false, ""},
        {-7, -7, -7.0, true, "-7"},
        {2.75, 2, 2.75, true, "2.75"},
        {-2.75, -2, -2.75, true, "-2.75"},
        {1e300, 0, 1e300, true, "1e+300"},
        {4294967298.0, 2, 4294967298.0, true, "4294967298"},
        {GMP::UNDEFINED, 0, GMP::UNDEFINED, false, ""},
        {L"12.5 m", 12, 12.5, true, "12.5 m"},
        {"x", 0, 0.0, false, "x"},
        {true, 1, 1.0, true, "1"},
        {DbVariantC(L"abcdef", 3), 0, 0.0, false, "abc"},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szText);
        EXPECT_EQ(c.m_value.GetIntVal(), c.m_iInt);
        EXPECT_EQ(Bits(c.m_value.GetDoubleVal()), Bits(c.m_dDouble));
        EXPECT_EQ(c.m_value.GetBooleanVal(), c.m_bBool);
        EXPECT_STREQ(c.m_value.GetStringVal(), c.m_szText);
    }
    // Only the low eight bits are left: 300 - 256 = 44.
    EXPECT_EQ(DbVariantC(300).GetUCharVal(), 44);
}

TEST_F(Values, PositionKeepsEveryBit)
{
    // A quiet NaN with extra bits set in its low part. Storage that replaced each NaN by a
    // standard one would still return a NaN, but not these bits.
    const double payload = std::bit_cast<double>(std::uint64_t{0x7FF8'0000'0000'1234});
    const double variances[6] = {1e-6, -0.0, 2e-6, payload, 0.1, 1e-300};
    // The negated UNDEFINED differs from the plain one in its sign bit alone, and so does -0.0
    // from 0.0. Both signs have to survive.
    SDI::PositionC position = MakePosition(5'200'000.123456789, -0.0, -GMP::UNDEFINED, SDI::PositionC::CC_Averaged);
    position.SetCoordinateSubClass(7);
    position.SetInstrumentGroup(4);
    // 130 is above 127, so it would come back negative if it passed through a signed byte.
    position.SetCoordinateSourcePos(130);
    position.SetCoordinateSourceHgt(91);
    position.SetQuality(SDI::QualityC(variances, 1.5, 7));
    Store("A", position);
    Reopen();

    const auto point = ODM::DbTechnicalPointC::Find(m_pJob.get(), "A");
    const SDI::PositionC stored = point->GetPosition();
    EXPECT_EQ(Bits(stored.GetNorthing()), Bits(position.GetNorthing()));
    EXPECT_EQ(Bits(stored.GetEasting()), Bits(-0.0));
    EXPECT_EQ(Bits(stored.GetHeight()), Bits(-GMP::UNDEFINED));
    for (int i = 0; i < 6; ++i) {
        EXPECT_EQ(Bits(stored.GetQuality().GetVariance(i)), Bits(variances[i])) << i;
    }
    EXPECT_EQ(stored.GetQuality().GetFactor(), 1.5);
    EXPECT_EQ(stored.GetQuality().GetFlags(), 7U);
    // The plain numbers here and below tie the enum constants to their values: the position was
    // made with CS_Grid and CC_Averaged, which must read back as 3 and 30. Changing a constant
    // would break this test.
    EXPECT_TRUE(stored.GetCRS() == SDI::CrsC(3, 1, 2));
    EXPECT_EQ(stored.GetCoordinateClass(), 30);
    EXPECT_EQ(stored.GetCoordinateSubClass(), 7);
    EXPECT_EQ(stored.GetInstrumentGroup(), 4);
    EXPECT_EQ(stored.GetCoordinateSourcePos(), 130);
    EXPECT_EQ(stored.GetCoordinateSourceHgt(), 91);
    // The point has to report the class of its position, without having been given one itself.
    EXPECT_EQ(point->GetCoordinateClass(), 30);
}

TEST_F(Values, WhatInstrumentsDeliver)
{
    SDI::OPTMeasDataC measured;
    measured.SetHz(1.25);
    measured.SetV(1.5);
    measured.SetSlopeDistance(100.0);
    measured.SetHorizontalDistance(99.0);
    measured.SetReflectorHeight(1.6F, SDI::OPTMeasDataC::DS_UserSpecified);
    measured.SetReflectorName("Prism 360°");
    measured.SetValidity(15);
    measured.SetOffsetUp(-0.5);
    SDI::OPTSetupDataC setupData;
    setupData.SetStationId("ST1");
    setupData.SetStationPosition(MakePosition(1, 2, 3));
    setupData.SetInstrumentHeight(1.234F);
    setupData.SetCentringHgtAccuracy(0.002);
    SDI::OPTCorrectionC corrected;
    corrected.SetPpm(SDI::OPTCorrectionC::PPM_Atmosphere, 12.5);
    corrected.SetTime(60000.25);
    SDI::OPTCalibrationC calibrated;
    calibrated.SetCameraV(1e-5);
    SDI::GpsMeasDataC received;
    received.SetDop(1, 2, 3, 4, 5);
    received.SetSatellites(SDI::GpsMeasDataC::GS_Galileo, 7, 9);
    received.GetAntenna().SetHeight(2.0F);
    received.GetAntenna().SetOffset(2.105);

    const auto station = Store("ST1", MakePosition(1, 2));
    const auto target = Store("T", MakePosition(3, 4));
    const auto instrument = ODM::DbInstrumentC::Create(m_pJob.get(), "TS 16");
    instrument->SetSerialNumber("123456");
    // The records are built in the order of their dependencies: a setup needs its station and
    // instrument, a measurement its target. Setup, calibration and correction are attached to the
    // measurement afterwards.
    const auto setup = ODM::DbOPTInstrumentSetupC::Create(station, setupData, instrument);
    const auto measurement = ODM::DbOPTMeasurementC::Create(target, measured);
    measurement->SetSetup(setup);
    measurement->SetCalibration(ODM::DbOPTCalibrationC::Create(instrument, calibrated));
    measurement->SetCorrection(ODM::DbOPTCorrectionC::Create(m_pJob.get(), corrected));
    // Checked before the data is set, so that HasGnssData can't simply be true for each point.
    EXPECT_FALSE(target->HasGnssData());
    target->SetGnssData(received);
    Reopen();

    const auto point = ODM::DbTechnicalPointC::Find(m_pJob.get(), "T");
    const auto stored = point->GetMeasurement();
    EXPECT_EQ(stored->GetTechnicalPoint(), point);
    // The measurement was never given the station itself. It was given the setup, which was
    // created with that point, so the name has to be reached through it.
    EXPECT_EQ(stored->GetStationPoint()->GetName(), "ST1");
    const SDI::OPTMeasDataC data = stored->GetMeasData();
    EXPECT_EQ(data.GetSlopeDistance(), measured.GetSlopeDistance());
    EXPECT_EQ(data.GetHorizontalDistance(), 99.0);
    EXPECT_EQ(data.GetReflectorHeight(), 1.6F);
    // DS_UserSpecified, read back as its number.
    EXPECT_EQ(data.GetReflectorHeightSource(), 3);
    // Set from narrow text and compared with wide text, so the degree sign has to survive the
    // conversion too.
    EXPECT_EQ(data.GetReflectorName(), L"Prism 360°");
    EXPECT_EQ(data.GetValidity(), 15U);
    EXPECT_EQ(data.GetOffsetUp(), -0.5);
    EXPECT_EQ(stored->GetSetup()->GetSetupData().GetStationId(), "ST1");
    EXPECT_EQ(stored->GetSetup()->GetSetupData().GetStationPosition().GetEasting(), 2.0);
    EXPECT_EQ(stored->GetSetup()->GetSetupData().GetInstrumentHeight(), 1.234F);
    EXPECT_EQ(stored->GetSetup()->GetSetupData().GetCentringHgtAccuracy(), 0.002);
    EXPECT_EQ(stored->GetSetup()->GetInstrument()->GetSerialNumber(), "123456");
    // Index 3 has to be the slot that was written as PPM_Atmosphere.
    EXPECT_EQ(stored->GetCorrection()->GetCorrection().GetPpm(3), 12.5);
    EXPECT_EQ(stored->GetCorrection()->GetCorrection().GetTime(), 60000.25);
    EXPECT_FALSE(stored->GetCorrection()->GetCorrection().IsEmpty());
    EXPECT_EQ(stored->GetCalibration()->GetCalibration().GetCameraV(), 1e-5);
    // Both were created with the same instrument, so after reopening the two references must still
    // compare equal.
    EXPECT_EQ(stored->GetCalibration()->GetInstrument(), stored->GetSetup()->GetInstrument());

    SDI::GpsMeasDataC gnss;
    ASSERT_TRUE(point->GetGnssData(gnss));
    double dop[5];
    int used = 0;
    int tracked = 0;
    ASSERT_TRUE(gnss.GetDop(dop[0], dop[1], dop[2], dop[3], dop[4]));
    EXPECT_EQ(dop[4], 5.0);
    ASSERT_TRUE(gnss.GetSatellites(SDI::GpsMeasDataC::GS_Galileo, used, tracked));
    EXPECT_EQ(tracked, 9);
    // Nothing was set for this system, so the answer must be false rather than counts of zero.
    EXPECT_FALSE(gnss.GetSatellites(SDI::GpsMeasDataC::GS_BeiDou, used, tracked));
    EXPECT_EQ(gnss.GetAntenna().GetOffset(), 2.105);
}

// Gives the accessor base a name to report. The inherited constructors leave it at "Header", and
// the one below replaces it. The pointer is kept without copying the text, so the text must
// outlive the accessor; the tests pass literals.
class NamedAccessorC : public ODM::DbGenericResultAccessorC {
public:
    using DbGenericResultAccessorC::DbGenericResultAccessorC;
    explicit NamedAccessorC(const char* name) : m_szName(name) {}
    const char* GetAccessorName() const override { return m_szName; }

private:
    const char* m_szName = "Header";
};

TEST_F(Values, AccessorsShareTheFieldsOfARecord)
{
    NamedAccessorC first;
    EXPECT_TRUE(first.Attach(m_application));
    first.SetValue("_Count", 3);
    NamedAccessorC second("Other");
    // The record already belongs to the first accessor's type, so attaching returns false here but
    // true above. The second accessor still works on the same fields, and the type name stays
    // "Header".
    EXPECT_FALSE(second.Attach(m_application->GetGenericResult()));
    second.SetValue("_Own", 4);
    // Copying an accessor doesn't copy the fields: the 5 written through second afterwards must
    // show up in copy as well.
    const NamedAccessorC copy = second;
    second.SetValue("_Own", 5);

    DbVariantC value;
    EXPECT_TRUE(first.GetValue("_Own", value));
    EXPECT_EQ(value.GetIntVal(), 5);
    EXPECT_TRUE(copy.GetValue("_Own", value));
    EXPECT_EQ(value.GetIntVal(), 5);
    EXPECT_STREQ(m_application->GetGenericResult()->GetTypeName(), "Header");

    // Fields made by hand are copied into the record; what they don't name stays.
    NamedAccessorC byHand("Hand");
    byHand.SetValue("_Own", 6);
    m_application->SetGenericResult(*byHand.GetResult());
    // Comes after the copying, so it changes only the fields made by hand. The record keeps 6.
    byHand.SetValue("_Own", 7);
    EXPECT_TRUE(first.GetValue("_Own", value));
    EXPECT_EQ(value.GetIntVal(), 6);
    EXPECT_TRUE(first.GetValue("_Count", value));
    EXPECT_STREQ(m_application->GetGenericResult()->GetTypeName(), "Header");

    // A second reference to the same record, so the assignment below copies the fields onto
    // themselves. An assignment that emptied its target first would lose both _Count and _Own.
    const ODM::DbApplicationRefC same(m_pJob.get(), m_application.GetUniqueId());
    *same->GetGenericResult() = *m_application->GetGenericResult();
    EXPECT_EQ(m_application->GetGenericResult()->GetFieldCount(), 2);

    // Covers fields in a record and fields made by hand. Removing a key that doesn't exist must do
    // no harm.
    for (ODM::DbGenericResultC* fields : {m_application->GetGenericResult(), byHand.GetResult()}) {
        fields->RemoveField("_Own");
        fields->RemoveField("_Never");
        EXPECT_FALSE(fields->GetField("_Own", value));
    }
    EXPECT_EQ(m_application->GetGenericResult()->GetFieldCount(), 1);

    m_application->GetGenericResult()->Clear();
    EXPECT_EQ(m_application->GetGenericResult()->GetFieldCount(), 0);
    // Clear empties the fields but must leave the application's own data alone.
    EXPECT_EQ(m_application->GetApplType(), 10040);
}

TEST_F(Values, AnnotationsAndRemark)
{
    const auto point = Store("A", MakePosition(1, 1));
    ODM::DbTechnicalPointGenResultAccessorC accessor(point);
    StringC text("before");
    // An annotation that was never set counts as success and empties the text, so "before" must
    // not remain.
    EXPECT_EQ(accessor.GetPointAnnotation(1, text), ODM::DbTechnicalPointGenResultAccessorC::RARC_OK);
    EXPECT_TRUE(text.IsEmpty());
    EXPECT_EQ(accessor.SetPointAnnotation(3, L"a text of more than sixteen characters"), 0);
    // Number 4 is refused with a code other than 0, while 3 is accepted and kept as the field
    // _an3.
    EXPECT_NE(accessor.SetPointAnnotation(4, L"x"), 0);
    DbVariantC field;
    EXPECT_TRUE(point->GetGenericResult()->GetField("_an3", field));
    EXPECT_STREQ(field.GetWStringVal(), L"a text of more than sixteen characters");

    EXPECT_TRUE(point->GetPointInfo().GetText().IsEmpty());
    ODM::PointInfoC info;
    info.SetText("loose");
    point->SetPointInfo(info);
    EXPECT_EQ(point->GetPointInfo().GetText(), "loose");
}

TEST_F(Values, ReferencesToWhatIsGoneAreNull)
{
    const auto point = Store("A", MakePosition(1, 1));
    const auto result = ODM::DbPointResultC::Create(m_pJob.get(), "Target 1", m_application, point);
    const auto other = Store("B", MakePosition(1, 1));
    other->SetApplication(m_application);
    // A reference inside a generic field, unlike the direct links that result and other have to
    // their application.
    other->GetGenericResult()->SetField("_Known", point);

    // Deleting the application clears the links to it; the records that had them live on.
    m_application->Delete();
    EXPECT_FALSE(m_application.IsInDB());
    EXPECT_TRUE(other->GetApplication().IsNull());
    EXPECT_TRUE(result.IsInDB());
    EXPECT_TRUE(result->GetApplication().IsNull());

    // Deleting the point takes its result along, whereas the field in other stays and its value
    // reads as null.
    point->Delete();
    EXPECT_FALSE(result.IsInDB());
    EXPECT_TRUE(ODM::DbAbstractPointC::Find(m_pJob.get(), "A").IsNull());
    DbVariantC known;
    EXPECT_TRUE(other->GetGenericResult()->GetField("_Known", known));
    EXPECT_TRUE(known.GetPointVal().IsNull());
    // Writing through a reference to a deleted record must throw and change nothing.
    EXPECT_THROW(result->GetGenericResult()->SetField("_Late", 1), ODM::DbErrorC);
    EXPECT_THROW(point->SetPosition(MakePosition(-5, -5)), ODM::DbErrorC);
    double extent[4] = {};
    ASSERT_TRUE(m_pJob->GetJob()->GetExtent(extent[0], extent[1], extent[2], extent[3]));
    // Only B at (1, 1) is left. Had the refused position at (-5, -5) counted, the extent would
    // reach down to it.
    EXPECT_EQ(extent[0], 1.0);
}

TEST_F(Values, NumbersOfAnotherJobAreNotMixedUp)
{
    const auto other = ODM::DbDatabaseC::Create(GetFolder(), ODM::DbDatabaseInfoC("Control"));
    const auto here = Store("A", MakePosition(1, 1));
    // Same point id as in the first job, so the name alone can't tell the two points apart.
    const auto there = Store("A", MakePosition(2, 2), other.get());
    EXPECT_TRUE(m_pJob->Holds(here));
    EXPECT_FALSE(m_pJob->Holds(there));
    {
        // Lives only as long as the one call that is expected to report, so the checks after it
        // run without it.
        const TST::ExpectedReportC report("RefersElsewhere");
        here->GetGenericResult()->SetField("_Known", there);
    }
    DbVariantC known;
    // The field is created all the same, but its reference has to be null rather than lead to some
    // record of this job.
    EXPECT_TRUE(here->GetGenericResult()->GetField("_Known", known));
    EXPECT_TRUE(known.GetPointVal().IsNull());
    EXPECT_THROW(ODM::DbPointResultC::Create(m_pJob.get(), "x", m_application, there), ODM::DbErrorC);
}

}  // namespace
