#pragma once

namespace DCW {

/// What the codes of a job and their attributes stand for in a pipeline. Each attribute belongs to the code before it.
enum RoleT {
    CMI_JOINT = 0,
    CMI_JOINT_LENGTH = 1,
    CMI_WELD = 2,
    CMI_WELD_LOCATION = 3,
    CMI_WELD_JOINT_BEHIND = 4,
    CMI_WELD_JOINT_AHEAD = 5,
    CMI_WELD_DEPTH_OF_COVER = 6,
    CMI_FIELD_BEND = 7,
    CMI_MANUFACTURED_BEND = 8,
    CMI_BEND_POINT = 9,
    CMI_BEND_POINT_BEND_ID = 10,
    CMI_LOOSE_END = 11,
    CMI_LOOSE_END_LOCATION = 12,
    CMI_LOOSE_END_JOINT_ID = 13,
    CMI_PUP = 14,
    CMI_GROUND_POINT = 15,
    CMI_INTERSECTION = 16,
    CMI_INTERSECTION_ANGLE = 17,
    CMI_INTERSECTION_VERTICAL_SEPARATION = 18,
    CMI_LAST_PLUS_ONE = 19,
};

/// The attributes of welds and loose ends that hold the id of a joint.
constexpr RoleT JOINT_IDS[] = {CMI_WELD_JOINT_BEHIND, CMI_WELD_JOINT_AHEAD, CMI_LOOSE_END_JOINT_ID};

}  // namespace DCW
