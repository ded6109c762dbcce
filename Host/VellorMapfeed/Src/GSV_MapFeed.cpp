#include "GSV_MapFeed.h"

#include "GSV_JobFeed.h"

#include <algorithm>

namespace GSV {
namespace {

std::vector<MapFeedI*>& Feeds()
{
    // Never destroyed: feeds of other libraries withdraw while the program ends.
    static auto& feeds = *new std::vector<MapFeedI*>{new JobFeedC};
    return feeds;
}

}  // namespace

void MapFeedI::Register(MapFeedI* feed)
{
    if (std::ranges::find(Feeds(), feed) == Feeds().end()) {
        Feeds().push_back(feed);
    }
}

void MapFeedI::Withdraw(MapFeedI* feed)
{
    std::erase(Feeds(), feed);
}

const std::vector<MapFeedI*>& MapFeedI::GetFeeds()
{
    return Feeds();
}

}  // namespace GSV
