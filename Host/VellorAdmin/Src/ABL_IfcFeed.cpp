/*
 * Supplies the map with the bodies of the IFC model found in the measurement job's folder. A
 * change of job makes it look for the file again, and the engine, once there is one, gives the
 * objects and keeps the set of hidden ids. Whatever changes the picture raises m_uRevision, by
 * which a map can tell that its objects are out of date.
 */
#include "ABL_IfcFeed.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_ApplicationManager.h"
#include "ABL_RunningApplications.h"
#include "API_HostTexts.h"
#include "GUI_ProgressDialog.h"
#include "IfcEngine.h"
#include "IfcObject.h"
#include "ODM_DbDatabase.h"

#include <algorithm>
#include <limits>

namespace ABL {
namespace {

/// Everything with a body, below this node.
template <class VisitT>
void ForEachBody(IfcNodeI& node, const VisitT& visit)
{
    IfcObjectApi* object = node.GetIfcObjectApi();
    if (object != nullptr && object->GetElement() != nullptr) {
        visit(*object);
    }
    // Children are visited even if the node has no body itself, so groups without geometry do not
    // cut off what is below them.
    for (int i = 0; i < node.GetChildCount(); ++i) {
        ForEachBody(*node.GetChildApi(i), visit);
    }
}

/// Shown while an application waits for the model.
IfcWaitT ShowReading()
{
    const auto dialog = std::make_shared<GUI::ProgressDialogC>();
    dialog->SetTitle(StringC(0, HT_ReadingModel));
    dialog->Show();
    // The callback shares ownership of the dialog, which therefore lives as long as the reading
    // holds the callback. False tells the reader that the user cancelled.
    return [dialog](int percent) {
        dialog->SetProgress(percent);
        return !dialog->IsCancelled();
    };
}

}  // namespace

IfcFeedC& IfcFeedC::Get()
{
    // Never destroyed: maps ask while the program ends.
    static auto& feed = *new IfcFeedC;
    return feed;
}

/// Made while the library loads, when no job may be asked for yet.
IfcFeedC::IfcFeedC()
    : m_jobObserver([this](int event, int mode) {
          if (event == AppSystemInfoC::EV_JobChanged && mode == AppSystemInfoC::JM_MeasJob) {
              FindFile();
          }
      }),
      m_startObserver([this](int, int) {
          // Under a second application the first one's screens show the model, and references are made of it.
          if (RunningApplicationsC::Get().GetJobUserCount() == 0) {
              FindFile();
          }
      })
{
    m_jobObserver.Attach(AppSystemInfoC::Instance()->GetSubject());
    m_startObserver.Attach(ApplicationManagerC::Instance()->GetStartedSubject());
    SetIfcWatcher(&ShowReading, [this] { ++m_uRevision; });
    MapFeedI::Register(this);
}

void IfcFeedC::LookAgain()
{
    if (RunningApplicationsC::Get().GetCount(1, std::numeric_limits<int>::max()) == 0) {
        FindFile();
    }
}

void IfcFeedC::FindFile()
{
    const ODM::DbDatabaseC* job = GetMeasurementJob();
    // Without a job the folder is set to an empty path. The revision rises in either case.
    SetIfcFolder(job != nullptr ? job->GetJobFolder() : std::filesystem::path());
    ++m_uRevision;
}

void IfcFeedC::GetObjects(ODM::DbDatabaseC* job, std::vector<GSV::MapObjectC>& objects)
{
    // The model belongs to no job, so only a request with a null job gets objects; for a real job
    // the vector is left as it was.
    IfcEngineI* engine = job == nullptr ? FindIfcEngine() : nullptr;
    if (engine == nullptr) {
        return;
    }
    ForEachBody(*engine->GetRoot(), [&](IfcObjectApi& object) {
        if (engine->GetHidden().contains(object.GetUniqueId())) {
            return;
        }
        const auto id = static_cast<unsigned>(object.GetUniqueId());
        const StringC name = object.GetName();
        // The reference is used up before the next body is added, as growing the vector could
        // invalidate it.
        GSV::MapObjectC& shown = objects.emplace_back(
            GSV::MapObjectC{{nullptr, GSV::OT_Ifc, id}, name.IsEmpty() ? object.GetClassName() : name, {}, {}});
        for (const auto& [east, north, height] : engine->GetOutline(&object)) {
            // The outline gives east before north, while the map point takes north first.
            shown.points.push_back(GSV::CoordPntC(north, east, height));
        }
    });
}

unsigned IfcFeedC::GetRevision(ODM::DbDatabaseC* job) const
{
    // Zero means that no search has been made yet, so the first request starts it despite being
    // const. A real job gets a constant 0, as it has no objects from here.
    if (m_uRevision == 0) {
        const_cast<IfcFeedC*>(this)->FindFile();
    }
    return job == nullptr ? m_uRevision : 0;
}

StringC IfcFeedC::GetNote() const
{
    return GetIfcProblem();
}

void IfcFeedC::Hide(const std::vector<unsigned>& ids)
{
    if (IfcEngineI* engine = FindIfcEngine()) {
        engine->GetHidden().insert(ids.begin(), ids.end());
        ++m_uRevision;
    }
}

// Only adds to the hidden set: with 5 already hidden, keeping 5 and 6 leaves 5 hidden until
// ShowAll.
void IfcFeedC::HideAllBut(const std::vector<unsigned>& ids)
{
    if (IfcEngineI* engine = FindIfcEngine()) {
        ForEachBody(*engine->GetRoot(), [&](IfcObjectApi& object) {
            if (std::ranges::find(ids, static_cast<unsigned>(object.GetUniqueId())) == ids.end()) {
                engine->GetHidden().insert(object.GetUniqueId());
            }
        });
        ++m_uRevision;
    }
}

void IfcFeedC::ShowAll()
{
    if (IfcEngineI* engine = FindIfcEngine()) {
        engine->GetHidden().clear();
        ++m_uRevision;
    }
}

bool IfcFeedC::HidesAny() const
{
    IfcEngineI* engine = FindIfcEngine();
    return engine != nullptr && !engine->GetHidden().empty();
}

}  // namespace ABL
