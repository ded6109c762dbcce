#pragma once

#include "FWT_Witness.h"
#include "TST_WebServer.h"

#include <atomic>
#include <string>
#include <vector>

// The station as a program of its own, which is killed and started again: what it keeps lies in one folder.

constexpr const char* ROOT_VARIABLE = "FARWATCH_ROOT";
constexpr long long BEGIN = 1'750'000'000;  // seconds since 1970, when the station was started

constexpr int HOUR = 3600;
constexpr int DAY = 24 * HOUR;
constexpr int INTERVAL = 600;  // of the set; the station is set up every hour

/// A part of the station's life, in seconds since its start.
struct SpanT {
    int m_iFrom, m_iTo;
    bool Holds(int second) const { return second >= m_iFrom && second < m_iTo; }
};

struct PlacedT {
    const char* m_szName;
    double m_dEasting, m_dNorthing, m_dHeight;
};

/// Keeps the names of the files that it gets.
class ServiceC {
public:
    enum MoodT { SM_Well, SM_Refuses, SM_AnswersHalf, SM_Silent };

    explicit ServiceC(const std::string& folder);
    void SetMood(int mood);

private:
    std::string Answer(const std::string& request);

    WitnessC m_witness;
    std::atomic<int> m_iMood = SM_Well;
    TST::WebServerC m_server;
};

/// One of the disabled tests, as a program of its own; its exit status.
int RunTestProgram(const std::string& test, const std::vector<std::pair<std::string, std::string>>& variables);
int GetVariable(const char* name, int otherwise = 0);

void UseRoot(const std::string& root);
/// With the sets "Wall", which is watched, and "Ground", from which the station finds its own position.
void MakeJobWithSets(const std::vector<PlacedT>& wall, const std::vector<PlacedT>& ground);
/// Opens the application; the first time with the only keys of its life: the service, the station setup, the set, and
/// start.
void OpenStation(bool isFirst);
/// From now on no file grows any more.
void FillCard(bool full);
/// The one with the job.
void InsertCard(bool in);

struct MeasuredT {
    double m_dSecond;
    double m_dEasting, m_dNorthing, m_dHeight;
};
/// The measurements of a point in the order of storing.
std::vector<MeasuredT> GetMeasured(const char* name);
/// When the office was told that a position was measured. Each once, in the order in which it first came.
std::vector<double> GetTold(const std::string& name);
/// Of the files that the service has.
std::vector<double> GetSent();
/// When the station found its own position.
std::vector<double> GetSetups();
