#pragma once

#include "CPI_ConfigSetArchive.h"
