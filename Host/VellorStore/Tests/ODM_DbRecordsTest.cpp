/*
 * Checks that records written to a job through their handles come back the same by other routes:
 * finders, extents, links from the other side, freshly built accessors and, for the coordinate
 * system, a reopened job. The tests share the small helpers of the fixture and otherwise build
 * their own records. Within a test the order matters, because later counts rest on what was
 * created before, and deletions come late to show which dependent records go along and which stay
 * behind without their owner.
 */
#include "CVT_CoordinateSystem.h"
#include "GMP_Line.h"
#include "GMP_Polycurve.h"
#include "OBS_Observer.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbEllipsoid.h"
#include "ODM_DbError.h"
#include "ODM_DbFeature.h"
#include "ODM_DbFeatureTypeFilter.h"
#include "ODM_DbGeoidModel.h"
#include "ODM_DbImgImageInstance.h"
#include "ODM_DbImgInstOwnerFilter.h"
#include "ODM_DbLayerLink.h"
#include "ODM_DbProjection.h"
#include "ODM_DbResectionResultAccessor.h"
#include "ODM_DbRoadSuperElevation.h"
#include "ODM_DbScan.h"
#include "ODM_DbSelectedLayerAccessor.h"
#include "ODM_DbTransaction.h"
#include "ODM_DbTransformation.h"
#include "ODM_DbTransformationParam.h"
#include "ODM_DbTransformationSet.h"
#include "ODM_JobTest.h"
#include "SDI_ImgImage.h"
#include "SDI_Scan.h"

namespace {

class Records : public JobTestC {
protected:
    // Builds a polyline of one segment that runs along the first axis from height 100 to height
    // 101. The vertex id goes onto the start point before the segment is made from it, which is
    // what lets a test find it again behind GetFromPoint.
    static GMP::RefCountPtrC<GMP::GeometryBaseC> MakeLine(double length, unsigned vertexId)
    {
        GMP::Point3DC from(0, 0, 100);
        from.SetVertexId(vertexId);
        const GMP::RefCountPtrC<GMP::Polyline3DC> line(new GMP::Polyline3DC);
        line->AddSegment(GMP::LineC(from, GMP::Point3DC(length, 0, 101)));
        return line;
    }

    // Ownership stays with m_pJob, so the pointer should be fetched anew rather than kept across a
    // replacement of m_pJob.
    ODM::DbDatabaseC* Job() const { return m_pJob.get(); }
};

TEST_F(Records, LinesAndLayers)
{
    // A feature created without geometry counts as a layer: the finder by name and the feature
    // count pass it over, while the layer extent returns it. That is why three features are
    // created here and two are counted.
    const auto layer = ODM::DbFeatureC::Create(Job(), "Carriageway", nullptr);
    const auto line = ODM::DbFeatureC::Create(Job(), "Axis", MakeLine(12.5, 77));
    const auto second = ODM::DbFeatureC::Create(Job(), "Kerb", MakeLine(3.0, 0));
    const auto link = ODM::DbLayerLinkC::Create(layer, line);
    link->SetFlags(ODM::DbLayerLinkC::LLF_Centreline);
    // The value lies far below the 32-bit range, so a station cut to an int anywhere on its way to
    // the store and back would show.
    line->SetStartStation(-1'234'567'890'123);
    line->SetStationEquations({{10'000, 9'000, 1}, {20'000, 21'000, 2}});

    EXPECT_EQ(ODM::DbFeatureC::Find(Job(), "Axis"), line);
    EXPECT_TRUE(ODM::DbFeatureC::Find(Job(), "Carriageway").IsNull());
    EXPECT_EQ(ODM::DbFeatureExtentC(Job()).Count(), 2);
    EXPECT_EQ(ODM::DbLayerExtentC(Job()).Query().Get(), layer);
    // Looking up by id does reach the layer, although the same extent leaves it out of its count.
    EXPECT_EQ(ODM::DbFeatureExtentC(Job()).Find(layer.GetUniqueId()), layer);
    // The masks select by feature type: 0x20 matches both polylines, 0x40 matches neither, and a
    // mask with further bits set still matches both.
    const ODM::DbFeatureTypeFilterC polylines(0x20);
    const ODM::DbFeatureTypeFilterC areas(0x40);
    const ODM::DbFeatureTypeFilterC any(0xFFFF);
    EXPECT_EQ(ODM::DbFeatureExtentC(Job()).Count(&polylines), 2);
    EXPECT_EQ(ODM::DbFeatureExtentC(Job()).Count(&areas), 0);
    EXPECT_EQ(ODM::DbFeatureExtentC(Job()).Count(&any), 2);
    // A first argument of zero means no restriction, not an empty result, so both lines are
    // counted.
    const ODM::DbFeatureTypeFilterC unrestricted(0, 128);
    EXPECT_EQ(ODM::DbFeatureExtentC(Job()).Count(&unrestricted), 2);

    const auto stored = line->GetGeometry().Cast<GMP::Polyline3DC>();
    ASSERT_FALSE(stored.IsNull());
    // The length is measured in plan: with the height difference of 1 it would be about 12.54
    // instead of 12.5.
    EXPECT_EQ(stored->GetLength(), 12.5);
    EXPECT_EQ(stored->GetFromPoint()->GetVertexId(), 77U);
    EXPECT_FALSE(line->IsClosed());
    EXPECT_FALSE(layer->HasGeometry());
    EXPECT_TRUE(layer->GetGeometry().IsNull());
    long long station = 0;
    EXPECT_TRUE(line->GetStartStation(station));
    EXPECT_EQ(station, -1'234'567'890'123);
    // A line that was never given a start station reports so by the return value, which keeps it
    // apart from a station of zero.
    EXPECT_FALSE(second->GetStartStation(station));
    EXPECT_EQ(line->GetStationEquations().at(1).back, 21'000);

    ASSERT_EQ(layer->GetLayerLinks().size(), 1U);
    EXPECT_EQ(layer->GetLayerLinks()[0]->GetLine(), line);
    EXPECT_EQ(line->GetLayerLinks()[0]->GetLayer(), layer);
    // The literal pins the stored number of LLF_Centreline, so renumbering the enum would fail
    // here instead of changing the meaning of existing jobs.
    EXPECT_EQ(line->GetLayerLinks()[0]->GetFlags(), 4U);
    EXPECT_TRUE(second->GetLayerLinks().empty());

    ODM::DbSelectedLayerAccessorC selected(Job());
    StringC name("before");
    EXPECT_FALSE(selected.LoadSelectedLayerName(name));
    selected.Store(layer);
    EXPECT_TRUE(selected.LoadSelectedLayerName(name));
    EXPECT_EQ(name, "Carriageway");

    // Validity hangs on the feature: the record is invalid while empty, valid once stored with a
    // line, and invalid again after that line is deleted.
    ODM::DbRoadSuperElevationC elevation;
    EXPECT_FALSE(elevation.IsValid());
    elevation.SetFeature(line);
    elevation.SetChainage(100.0);
    elevation.SetCrossFall(-0.025);
    elevation.Store(Job());
    ASSERT_EQ(ODM::DbRoadSuperElevationC::GetAll(Job()).size(), 1U);
    EXPECT_TRUE(ODM::DbRoadSuperElevationC::GetAll(Job())[0].IsValid());
    EXPECT_EQ(ODM::DbRoadSuperElevationC::GetAll(Job())[0].GetCrossFall(), -0.025);

    // Deleting the line takes its layer link along, seen from both the link and the layer. The
    // superelevation stays in the list, so readers of GetAll have to ask IsValid.
    line->Delete();
    EXPECT_FALSE(link.IsInDB());
    EXPECT_TRUE(layer->GetLayerLinks().empty());
    EXPECT_FALSE(ODM::DbRoadSuperElevationC::GetAll(Job())[0].IsValid());
}

TEST_F(Records, CodesOfPointsLinesAndNothing)
{
    const auto code = ODM::DbCodeDescriptorC::Create(Job(), "Pipe", ODM::DbCodeGroupC::Create(Job(), "Water"));
    // The first "Pipe" is in a group and this one is in none, yet it is refused: a group does not
    // open a name space of its own.
    EXPECT_THROW(ODM::DbCodeDescriptorC::Create(Job(), "Pipe", ODM::DbCodeGroupC()), ODM::DbErrorC);
    // The kind is part of a code's identity, so a line code may carry the name of a point code.
    // With false as the last argument a missing code is created; with true the result is null, and
    // "pipe" does not match "Pipe".
    const auto line = ODM::DbCodeDescriptorC::FindOrCreate(Job(), "Pipe", ODM::DbCodeDescriptorC::CK_Line, false);
    EXPECT_NE(line, code);
    EXPECT_EQ(ODM::DbCodeDescriptorC::FindOrCreate(Job(), "Pipe", ODM::DbCodeDescriptorC::CK_Point, true), code);
    EXPECT_TRUE(ODM::DbCodeDescriptorC::FindOrCreate(Job(), "pipe", ODM::DbCodeDescriptorC::CK_Point, true).IsNull());

    const auto diameter = ODM::DbCodeAttributeDescriptorC::Create(code, "Diameter", API::VT_Long);
    const auto material = ODM::DbCodeAttributeDescriptorC::Create(code, "Material", API::VT_WString);
    material->SetChoices({L"steel", L"clay", L"concrete"});
    // The second call replaces the list: two choices are expected afterwards, not five.
    material->SetChoices({L"steel", L"clay"});
    material->SetStatus(ODM::DbCodeAttributeDescriptorC::CAS_HasChoiceList, 0);
    ASSERT_EQ(code->GetAttributeDescriptors().size(), 2U);
    EXPECT_EQ(code->GetAttributeDescriptors()[1]->GetChoices().size(), 2U);
    EXPECT_EQ(code->GetAttributeDescriptors()[1]->GetStatus(), 1U);
    EXPECT_EQ(code->GetGroup()->GetName(), "Water");

    // Both points carry the name "A" and share its codes, so a code given to the first is also
    // found through the second.
    const auto point = Store("A", MakePosition(1, 1));
    const auto again = Store("A", MakePosition(1, 1));
    const auto onPoint = ODM::DbCodeInstanceC::Create(code, point);
    // An empty owner is allowed and gives a free code. The kinds that come out are 1 on a point, 2
    // for the free one and 3 on a line.
    const auto free = ODM::DbCodeInstanceC::Create(code, ODM::DbObjectC());
    const auto onLine = ODM::DbCodeInstanceC::Create(line, ODM::DbFeatureC::Create(Job(), "L", MakeLine(1, 0)));
    EXPECT_EQ(onPoint->GetKind(), 1);
    EXPECT_EQ(free->GetKind(), 2);
    EXPECT_EQ(onLine->GetKind(), 3);
    EXPECT_EQ(again->GetCodeInstances().Query().Get(), onPoint);
    // Three instances exist by now, but this extent counts one, so it must not be used as a total.
    EXPECT_EQ(ODM::DbCodeInstanceExtentC(Job()).Count(), 1);

    // Material is written first and diameter is expected first: the list does not follow the order
    // in which the values were created.
    onPoint->CreateAttributeInstance(material, L"clay");
    const auto value = onPoint->CreateAttributeInstance(diameter, 300);
    ASSERT_EQ(onPoint->GetAttributeInstances().size(), 2U);
    EXPECT_EQ(onPoint->GetAttributeInstances()[0]->GetDescriptor(), diameter);
    EXPECT_EQ(onPoint->GetAttributeInstances()[0]->GetValue().GetIntVal(), 300);
    // An empty value does not remove the attribute; that takes Delete, after which one of the two
    // is left.
    value->SetValue(ODM::DbVariantC());
    EXPECT_TRUE(value->IsInDB());
    value->Delete();
    EXPECT_EQ(onPoint->GetAttributeInstances().size(), 1U);
    // The code outlives the point it was created on as long as another point of that name remains.
    // It follows that point to "B", "A" vanishes with its last point, and deleting the last holder
    // finally deletes the code.
    point->Delete();
    EXPECT_TRUE(onPoint.IsInDB());
    again->SetAbstractPoint(ODM::DbAbstractPointC::Create(Job(), "B"));
    EXPECT_TRUE(ODM::DbAbstractPointC::Find(Job(), "A").IsNull());
    EXPECT_EQ(again->GetCodeInstances().Query().Get(), onPoint);
    again->Delete();
    EXPECT_FALSE(onPoint.IsInDB());
}

TEST_F(Records, CoordinateSystemAndItsObservers)
{
    // The counter is declared before the observer whose callback refers to it, so it is destroyed
    // after it.
    int notified = 0;
    OBS::ObserverC observer([&notified](int, int) { ++notified; });
    observer.Attach(m_pJob->GetSystemSubject());
    // Returns the count and sets it back to zero, so each expectation covers just the steps since
    // the previous one.
    const auto changes = [&notified] { return std::exchange(notified, 0); };

    const auto set = ODM::DbTransformationSetC::Create(Job(), "Ground 2026, site west");
    EXPECT_THROW(ODM::DbTransformationSetC::Create(Job(), set->GetName()), ODM::DbErrorC);
    const auto ellipsoid = ODM::DbEllipsoidC::Create(Job(), "GRS80");
    ellipsoid->SetSemiMajorAxis(6378137.0);
    ellipsoid->SetFlattening(1.0 / 298.257222101);
    const auto projection = ODM::DbProjectionC::Create(Job(), "UTM 32");
    CVT::ProjectionC utm;
    utm.kind = CVT::ProjectionC::PK_Utm;
    utm.zoneNumber = 32;
    utm.rectify = true;
    utm.scale0 = 0.9996;
    projection->SetProjection(utm);
    const auto plane = ODM::DbTransformationC::Create(Job(), "Ground~2d");
    plane->SetParameters(ODM::DbTransformationParamC(2, {0, 0, 0, 12.0, 34.0, 1.0004}));
    const auto heights = ODM::DbTransformationC::Create(Job(), "Ground~1d");
    heights->SetParameters(ODM::DbTransformationParamC(4, {0.5, 0, 0, 0, 0}));
    const auto local = ODM::DbTransformationC::Create(Job(), "Ground");
    // The hybrid refers to its two parts instead of taking over their numbers: a later change to
    // the plane part reaches the job, and the scale read at the end is 1.0005, not 1.0004.
    local->SetParameters(ODM::DbHybrid3dTrfParamC(1, plane, heights));
    const auto datum = ODM::DbTransformationC::Create(Job(), "_NULL");
    // The arguments are told apart by their values when read back: rotations 1 to 3, shifts 4 to
    // 6, scale 1.5 and origin 7 to 9, so rotation[2] is 3 and origin[1] is 8.
    datum->SetParameters(ODM::DbHelmert3dTrfParamC(1, 2, 1, 2, 3, 4, 5, 6, 1.5, 7, 8, 9));
    set->SetKind(3);
    set->SetEllipsoid(ellipsoid);
    set->SetProjection(projection);
    set->SetDatumTransformation(datum);
    set->SetLocalTransformation(local);
    // Nothing is reported while the job does not use the set, however much of it is changed.
    EXPECT_EQ(changes(), 0);

    m_pJob->GetJob()->SetCoordinateSystem(set);
    EXPECT_EQ(changes(), 1);
    // The plane part is reached from the job through the set and its local transformation, and a
    // change that deep still notifies once. The unused ellipsoid below does not.
    plane->SetParameters(ODM::DbTransformationParamC(2, {0, 0, 0, 12.0, 34.0, 1.0005}));
    EXPECT_EQ(changes(), 1);
    ODM::DbEllipsoidC::Create(Job(), "Bessel")->SetFlattening(0.0033);
    EXPECT_EQ(changes(), 0);
    {
        ODM::DbTransactionC transaction;
        transaction.Begin();
        // The inner transaction is undone and the outer one committed, so no change remains to be
        // reported. The next round makes two changes in one transaction: silence until the commit,
        // then a single notification.
        ODM::DbTransactionC undone;
        undone.Begin();
        ellipsoid->SetFlattening(0.1);
        undone.Abort();
        transaction.Commit();
        EXPECT_EQ(changes(), 0);
        transaction.Begin();
        ellipsoid->SetTimeStamp(1.0);
        set->SetResidualDistribution(1);
        EXPECT_EQ(changes(), 0);
        transaction.Commit();
        EXPECT_EQ(changes(), 1);
    }
    // From here on the values are fetched through the reopened job. The original flattening also
    // confirms that the aborted 0.1 left no trace.
    Reopen();

    const CVT::CoordinateSystemC system = m_pJob->GetJob()->GetCoordinateSystem()->GetCoordinateSystem("G", "C");
    EXPECT_EQ(system.GetName(), "Ground 2026, site west");
    EXPECT_EQ(system.GetEllipsoid()->m_dFlattening, 1.0 / 298.257222101);
    EXPECT_EQ(system.GetProjection()->zoneNumber, 32);
    EXPECT_TRUE(system.GetProjection()->rectify);
    EXPECT_EQ(system.GetProjection()->name, "UTM 32");
    EXPECT_EQ(system.GetDatumTransformation()->rotation[2], 3.0);
    EXPECT_EQ(system.GetDatumTransformation()->shift[0], 4.0);
    EXPECT_EQ(system.GetDatumTransformation()->origin[1], 8.0);
    EXPECT_EQ(system.GetDatumTransformation()->scale, 1.5);
    EXPECT_EQ(system.GetDatumTransformation()->model, 2);
    EXPECT_EQ(system.GetLocalTransformation()->kind, CVT::TransformationC::TK_Hybrid);
    EXPECT_EQ(system.GetLocalTransformation()->shift[1], 34.0);
    EXPECT_EQ(system.GetLocalTransformation()->scale, 1.0005);
    EXPECT_EQ(system.GetLocalTransformation()->a, 0.5);
    EXPECT_EQ(system.GetGeoidModel(), nullptr);
}

TEST_F(Records, PicturesAndScans)
{
    SDI::ImgImageC picture;
    picture.SetName("IMG_001");
    picture.SetExtension("JPG");
    // The largest unsigned 16-bit number, which would come back as -1 from a signed field of that
    // size.
    picture.SetWidth(65535);
    picture.SetTimeStamp(60000.5);
    const auto image = ODM::DbImgImageC::Create(Job(), picture);
    picture.SetTimeStamp(50000.5);
    const auto older = ODM::DbImgImageC::Create(Job(), picture);
    // A name with path steps in it is refused with an exception, and the later count of four shows
    // that no instance came from it.
    picture.SetName("../../IMG_002");
    EXPECT_THROW(ODM::DbImgImageC::Create(Job(), picture), ODM::DbErrorC);
    EXPECT_EQ(image->GetType(), ODM::DbImgImageC::IT_Jpg);
    EXPECT_EQ(image->GetImage().GetWidth(), 65535);

    const auto point = Store("A", MakePosition(1, 1));
    const auto line = ODM::DbFeatureC::Create(Job(), "L", MakeLine(1, 0));
    const auto onPoint = ODM::DbImgImageInstanceC::Create(image, point);
    const auto onLine = ODM::DbImgImageInstanceC::Create(image, line);
    EXPECT_EQ(onPoint->GetOwnerKind(), ODM::DbImgImageInstanceC::IOT_POINT);
    EXPECT_EQ(onLine->GetOwnerKind(), 2);
    const ODM::DbImgImageInstanceExtentC instances(Job());
    // Creating an image also creates an instance of it: two images plus the two attached here make
    // four.
    EXPECT_EQ(instances.Count(), 4);
    // The default order begins with the earlier time stamp, 50000.5, although that image was
    // created second.
    EXPECT_EQ(instances.Query().Get()->GetImage(), older);
    EXPECT_EQ(instances.Query(nullptr, ODM::DbSortCriterionC(1)).Get()->GetImage(), image);
    const ODM::DbImgInstOwnerFilterC ofPoint(ODM::DbImgImageInstanceC::IOT_POINT, point.GetUniqueId());
    EXPECT_EQ(instances.Count(&ofPoint), 1);
    // Deleting the owner keeps the picture's instance and clears owner id and kind. Deleting the
    // image removes its three instances, and the same extent object then counts one, as it asks
    // the job each time.
    point->Delete();
    EXPECT_EQ(onPoint->GetOwnerId(), 0U);
    EXPECT_EQ(onPoint->GetOwnerKind(), 0);
    image->Delete();
    EXPECT_EQ(instances.Count(), 1);

    SDI::ScanC measured;
    measured.SetName("Scan 2");
    measured.SetTimeStamp(2.0);
    measured.SetScanDataFileName("S2");
    const auto later = ODM::DbScanC::Create(Job(), measured);
    measured.SetTimeStamp(1.0);
    // The name is repeated on purpose: scans may share one. This scan is created second but comes
    // first in the query, because its time stamp is earlier.
    ODM::DbScanC::Create(Job(), measured);
    later->SetSelected(true);
    auto scan = ODM::DbScanExtentC(Job()).Query();
    EXPECT_EQ(scan.Get()->GetScan().GetTimeStamp(), 1.0);
    scan.Next();
    EXPECT_EQ(scan.Get()->GetScan().GetScanDataFileName(), "S2");
    EXPECT_TRUE(scan.Get()->IsSelected());
}

TEST_F(Records, ResectionResult)
{
    const auto application = ODM::DbApplicationC::Create(Job(), "TM_Setup", 2, 10073);
    const auto point = Store("A", MakePosition(1, 1));
    ODM::DbResectionResultAccessorC result(application->GetGenericResult());
    result.SetTarget(10, point, ODM::DbTechnicalPointC(), 3);
    // The point is passed for both roles, yet the source of target 11 reads back as null, unlike
    // that of target 10, whose last argument is 3.
    result.SetTarget(11, point, point, 1);
    result.SetSigmas(0.1, 0.2, 0.3, GMP::UNDEFINED);
    result.SetControlJob("Control");
    // A second accessor on the same generic result shows that the values went into the record and
    // not just into the first accessor.
    const ODM::DbResectionResultAccessorC stored(application->GetGenericResult());
    EXPECT_EQ(stored.GetControlJobName(), "Control");
    EXPECT_EQ(stored.GetTargetSource(10), point);
    EXPECT_TRUE(stored.GetTargetComputed(10).IsNull());
    EXPECT_TRUE(stored.GetTargetSource(11).IsNull());
    EXPECT_EQ(stored.GetNorthSigma(), 0.3);
    // A sigma stored as undefined and a scale that was never set both read as NaN, so a caller
    // cannot tell them apart.
    EXPECT_TRUE(GMP::IsNAN(stored.GetHeightSigma()));
    EXPECT_TRUE(GMP::IsNAN(stored.GetScale()));
}

}  // namespace
