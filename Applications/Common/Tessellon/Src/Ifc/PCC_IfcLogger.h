#pragma once

#include "IO_XmlStreamWriter.h"

class IfcEngineI;
class IfcNodeI;
class IfcObjectApi;
class ProfileDescriptionApiI;

namespace PCC {

/// Writes all that is known about objects of the building model, for those who look for a fault in it. Trouble with the
/// file is an IO::IOException.
class IfcLogger {
public:
    explicit IfcLogger(const StringC& path);

    /// An object without a body is left out.
    void WriteObject(IfcEngineI* engine, IfcObjectApi* ifcObject);
    /// All below a node, usually the root.
    void WriteContainer(IfcEngineI* engine, IfcNodeI* container);
    /// The file is complete only then; the destructor does it too, but can't tell when it fails.
    void Close() { m_writer.Close(); }

private:
    void WriteNode(IfcNodeI& node);
    void WriteIfcObject(IfcObjectApi& object);
    void WriteAttributes(IfcObjectApi& object);
    void WriteElement(IfcObjectApi& object);
    void WriteProfile(IfcObjectApi& object);
    void WriteDescription(ProfileDescriptionApiI& description);

    IO::XmlStreamWriterC m_writer;
    IfcEngineI* m_pEngine = nullptr;
};

}  // namespace PCC
