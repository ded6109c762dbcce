#pragma once

#include "SDI_Position.h"
