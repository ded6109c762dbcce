#pragma once

namespace ABL {

/// Entries of map menus that applications take from the host by CommandRegistryC::CreateMapCommand.
enum MapCommandIdT {
    CMD_IMPORT_CAD_ENTITY = 1004,
    CMD_HIDE_LAYERS = 1005,
    CMD_SHOW_ALL_HIDDEN = 1006,
    CMD_SHOW_CAD_ENTITY_INFORMATION = 1007,
    CMD_MANAGE_CAD_LAYERS = 1008,
    CMD_CLEAR_SELECTED_OBJECT = 1021,
    CMD_CLEAR_SELECTED_OBJECTS = 1022,
    CMD_IMPORT_IFC_GEOMETRY = 4100,
    CMD_IMPORT_IFC_POI = 4101,
    CMD_HIDE_IFC_OBJECTS = 4102,
    CMD_HIDE_UNSELECTED_IFC_OBJECTS = 4103,
    CMD_OPEN_IFC_TREE_VIEW = 4104,
};

}  // namespace ABL
