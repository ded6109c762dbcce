#include "IfcReader.h"

#include "IfcBodies.h"
#include "IfcCurves.h"
#include "IfcTree.h"

#include <algorithm>
#include <fstream>
#include <map>
#include <span>

#include <ifcpp/IFC4/EntityFactory.h>
#include <ifcpp/IFC4/include/IfcProduct.h>
#include <ifcpp/model/BuildingModel.h>
#include <ifcpp/reader/ReaderSTEP.h>

namespace {

constexpr int PERCENT_OF_TEXT = 40;

/// The newer editions may name the points of a list, behind their coordinates; the foreign reader then takes none.
void DropPointNames(std::string& text)
{
    constexpr std::string_view keyword = "IFCCARTESIANPOINTLIST";
    for (std::size_t place = text.find(keyword); place != std::string::npos; place = text.find(keyword, place + 1)) {
        const std::size_t name = text.find_first_of("$';", place);
        if (name == std::string::npos || text[name] == ';') {
            continue;
        }
        std::size_t end = name;
        for (bool isQuoted = false; end < text.size() && (isQuoted || text[end] != ';'); ++end) {
            isQuoted ^= text[end] == '\'';
        }
        const std::size_t names = text.rfind(',', name);
        text.replace(names, end - names, end - names, ' ');
        text[names] = ')';
    }
}

/// They say before the normals of triangles whether these are closed, not behind them; nobody asks for it here.
void DropClosed(std::string& text)
{
    constexpr std::string_view keyword = "IFCTRIANGULATEDFACESET";
    for (std::size_t place = text.find(keyword); place != std::string::npos; place = text.find(keyword, place + 1)) {
        const std::size_t second = text.find_first_not_of(" \r\n", text.find(',', place) + 1);
        if (second != std::string::npos && text[second] == '.') {
            text.replace(second, 3, "$  ");
        }
    }
}

/// The foreign reader drops a list that names something of a class that it doesn't know: a storey with a pavement, or
/// in older editions with a fuse box, would lose its walls. As a loop it stays, and nobody looks at it.
void RenameUnknown(std::string& text)
{
    constexpr std::string_view loop = "IFCLOOP";
    std::map<std::string, bool, std::less<>> known = {{"IFC2DCOMPOSITECURVE", true}};  // the reader renames this one
    for (std::size_t place = text.find('='); place != std::string::npos; place = text.find('=', place + 1)) {
        std::string_view name(text);
        name.remove_prefix(std::min(text.find_first_not_of(" \r\n", place + 1), text.size()));
        name = name.substr(0, name.find_first_of(" (;'"));
        if (!name.starts_with("IFC") || name.size() < loop.size()) {
            continue;
        }
        auto found = known.find(name);
        if (found == known.end()) {
            const std::unique_ptr<BuildingEntity> made(EntityFactory::createEntityObject(std::string(name)));
            found = known.emplace(name, made != nullptr).first;
        }
        if (!found->second) {
            const std::size_t start = name.data() - text.data();
            text.replace(start, name.size(), name.size(), ' ').replace(start, loop.size(), loop);
        }
    }
}

/// Bridges and roads of the newer editions have classes of their own; buildings are written as before.
void TakeForIfc4(std::string& text)
{
    const std::size_t header = text.find("FILE_SCHEMA");
    const std::size_t start = text.find("'IFC4", header);
    const std::size_t end = text.find('\'', start + 1);
    if (header != std::string::npos && end != std::string::npos && start < text.find(';', header)) {
        text.replace(start, end - start, "'IFC4");
        DropPointNames(text);
        DropClosed(text);
    }
}

std::shared_ptr<BuildingModel> Load(std::string& text, IfcProgressT& progress)
{
    const auto onMessage = [](void* shown, std::shared_ptr<StatusCallback::Message> message) {
        if (message->m_message_type == StatusCallback::MESSAGE_TYPE_PROGRESS_VALUE) {
            static_cast<IfcProgressT*>(shown)->m_iPercent =
                static_cast<int>(message->m_progress_value * PERCENT_OF_TEXT);
        }
    };
    // Never destroyed, the process ends with it: that would take as long again, and a chain of 100,000 placements
    // crash.
    auto& file = *new std::shared_ptr<BuildingModel>(std::make_shared<BuildingModel>());
    ReaderSTEP reader;
    reader.setMessageCallBack(&progress, onMessage);
    reader.loadModelFromString(text, file);
    return file;
}

void SendRecord(const IfcWriterC& writer, const OS::ApartC::SendT& send)
{
    const std::size_t size = writer.GetBytes().size();
    send({reinterpret_cast<const char*>(&size), sizeof size});
    send(writer.GetBytes());
}

void SendBodies(IfcBodiesC& bodies, std::span<const std::shared_ptr<IfcProduct>> products, IfcProgressT& progress,
                const OS::ApartC::SendT& send)
{
    for (const auto& product : products) {
        if (auto body = bodies.Make(product)) {
            body->ComputeOutline();
            IfcWriterC writer;
            writer.Add(product->m_entity_id);
            writer.Add(body->m_vertices);
            writer.Add(body->m_faces);
            writer.Add(body->m_outline);
            SendRecord(writer, send);
        }
        ++progress.m_uBody;
    }
}

/// One that crashes the foreign reader, or never ends, is left out: the next process goes on behind it.
void SendBodiesApart(IfcBodiesC& bodies, const std::vector<std::shared_ptr<IfcProduct>>& products,
                     IfcProgressT& progress, const OS::ApartC::SendT& send)
{
    constexpr std::chrono::milliseconds pause(50);
    constexpr std::chrono::seconds patience(30);
    constexpr unsigned long long mostRoom = 2ULL << 30;

    bool isStarved = false;
    while (progress.m_uBody < products.size()) {
        const std::size_t first = progress.m_uBody;
        OS::ApartC process(
            [&](const auto& sendOn) { SendBodies(bodies, std::span(products).subspan(first), progress, sendOn); },
            std::min(OS::GetRoomApart(), mostRoom));
        std::size_t body = first;
        auto begin = process.GetWorkTime();
        auto state = OS::ApartC::AS_Running;
        while (state == OS::ApartC::AS_Running && process.GetWorkTime() - begin < patience) {
            state = process.Update(pause);
            TakeIfcRecords(process.GetAnswer(), [&](std::string_view record) {
                const std::size_t size = record.size();
                send({reinterpret_cast<const char*>(&size), sizeof size});
                send(record);
            });
            if (body != progress.m_uBody) {
                body = progress.m_uBody;
                begin = process.GetWorkTime();
                progress.m_iPercent =
                    PERCENT_OF_TEXT + static_cast<int>((100 - PERCENT_OF_TEXT) * body / products.size());
            }
        }
        // One that takes all the memory is broken; after two in a row there is too little.
        const bool wasStarved = std::exchange(isStarved, state == OS::ApartC::AS_NoMemory && progress.m_uBody == first);
        if (wasStarved && isStarved) {
            throw std::bad_alloc();
        }
        if (state != OS::ApartC::AS_Done) {
            ++progress.m_uBody;
        }
    }
}

}  // namespace

void TakeIfcRecords(std::string& bytes, const std::function<void(std::string_view record)>& take)
{
    std::string_view left = bytes;
    std::size_t size = 0;
    while (left.size() >= sizeof size) {
        std::memcpy(&size, left.data(), sizeof size);
        if (left.size() - sizeof size < size) {
            break;
        }
        take(left.substr(sizeof size, size));
        left.remove_prefix(sizeof size + size);
    }
    bytes.erase(0, bytes.size() - left.size());
}

void ReadIfcFile(const std::string& path, IfcProgressT& progress, const OS::ApartC::SendT& send)
{
    std::ifstream stream(path, std::ios::binary);
    std::string text{std::istreambuf_iterator<char>(stream), {}};
    if (text.rfind("END-ISO-10303-21") == std::string::npos) {
        throw std::runtime_error("no building model, or only a part of one");
    }
    TakeForIfc4(text);
    RenameUnknown(text);
    IfcCurvesC curves(text);
    const std::shared_ptr<BuildingModel> file = Load(text, progress);
    std::string().swap(text);
    IfcModelC model;
    const IfcTreeT tree = ReadIfcTree(file, model);
    if (model.m_objects.empty()) {
        throw std::runtime_error("no project");
    }
    IfcWriterC writer;
    model.Write(writer);
    SendRecord(writer, send);
    curves.SetUnits(tree.m_dMetres, tree.m_dRadians);
    IfcBodiesC bodies(file, curves, tree.m_toJob);
    SendBodiesApart(bodies, tree.m_products, progress, send);
}
