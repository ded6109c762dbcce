#pragma once

#include "TPI_Correction.h"
