/*
 * Carries an error code beside the message, and keeps one reporter for the program, null until one
 * is set.
 */
#include "ODM_DbError.h"

namespace ODM {
namespace {

DbErrorC::ReporterT g_reporter = nullptr;

}  // namespace

DbErrorC::DbErrorC(int code, const std::string& text) : std::runtime_error(text), m_iCode(code) {}

void DbErrorC::SetReporter(ReporterT reporter)
{
    g_reporter = reporter;
}

DbErrorC::ReporterT DbErrorC::GetReporter()
{
    return g_reporter;
}

}  // namespace ODM
