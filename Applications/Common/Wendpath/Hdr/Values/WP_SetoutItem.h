#pragma once

#include "WP_SetoutType.h"

namespace WP {

// Notation. A name says whose value it is, which quantity, and from what to what: MVI_ActHosPntCtl is the measured
// (Act) horizontal offset (Hos) of the point (Pnt) from the centreline (Ctl).
//
//   Act  measured, or at the measured point          Hos  horizontal offset, positive to the right
//   Def  defined by the user: the point to stake     Vos  vertical offset, positive above
//   Des  of the design at the measured point         Sos  square offset, at right angles to the layer
//   Stk  to be staked, all offsets and shifts in it  Sta  chainage; StaInc its step
//   Del  difference, defined minus measured          Hgt  height; HgtDif height difference
//   Cat  of a catch point that was stored            Est, Nor  easting and northing
//   Man  typed by the user in place of the design    Dir, Dst  direction and distance
//   Prv  of the point measured before                Rat  slope, as angle from the vertical
//   Knw  of the point that guidance is oriented to   Flw  steepest descent; its Rat is height over distance
//
//   Ctl  centreline      Lay  design layer     Slp  slope             Stl  stringline; Lft, Rht  left, right
//   Tng  tangent         Dtm  terrain model    Hng  hinge of a slope  Xsl  cross slope; XslCtl  centreline's grade
//   Prj  projection      Ref  reference line   Crn  crown             Hz, Vt  in plan, in profile
//   Bul  guidance        Tsk  task             Err  for messages      Vtl, Prp  of upright, of perpendicular profiles
//
// Where a sign differs the value says so. Some values have a number for a name: without a comment nothing here computes
// them, but what is stored may name them.

/// Every value of a setout. Information pages and configurations store the numbers. Metres, radians; offsets are
/// positive to the right of travel.
enum SetoutItemT : int {
    MVI_Bul0 = 0,
    MVI_Bul1 = 1,         ///< way to the defined point along the orientation, positive ahead
    MVI_BulHz = 2,        ///< and across it, positive to the right
    MVI_Bul3 = 3,         ///< direction to the defined point seen from the orientation, [-π, π]
    MVI_Bul4 = 4,         ///< distance to the defined point
    MVI_Bul5 = 5,         ///< bearing to the defined point
    MVI_BulVt = 6,        ///< height of the defined point over the point: from 0 fill, below cut
    MVI_Bul7 = 7,         ///< bearing of the orientation
    MVI_Bul8 = 8,         ///< MVI_ActDirPntDefPnt minus MVI_Bul7, not reduced
    MVI_Bul9 = 9,         ///< how far to go across
    MVI_Bul10 = 10,       ///< how far to go along
    MVI_ActPntTime = 11,  ///< seconds of the day of MVI_ActPnt
    MVI_Bul12 = 12,       ///< text: name of the orientation point
    MVI_PrvPntTime = 13,  ///< seconds of the day of MVI_PrvPnt
    MVI_StkOutGoInOut = 14,
    MVI_StkOutGoLftRgt = 15,
    MVI_StkOutGoDist = 16,
    MVI_StkOutTurnLftRgt = 17,
    MVI_NamTskDtm = 20,        ///< name of the task, as the other five
    MVI_NamSelDtm = 21,        ///< name of the DTM selected in the active task
    MVI_ActHgtDtm = 22,        ///< height of the DTM at the point
    MVI_ActVosPntDtm = 23,     ///< vertical offset of the point from the DTM
    MVI_ActDirFlwDtm = 24,     ///< its direction of steepest descent at the point
    MVI_ActRatFlwDtm = 25,     ///< and that slope
    MVI_Nam2ndDtm = 26,        ///< name of the second DTM
    MVI_Hgt2ndDtm = 27,        ///< height of the second DTM at the point
    MVI_DelHgt2ndDtm = 28,     ///< vertical offset of the point from the second DTM
    MVI_ActDirFlw2ndDtm = 29,  ///< its direction of steepest descent at the point
    MVI_ActRatFlw2ndDtm = 30,  ///< and that slope
    MVI_2ndDtmId = 31,         ///< 16 bits
    MVI_NamDtm = 32,           ///< name of the manual DTM
    MVI_HgtDtm = 33,           ///< height of the manual DTM at the point
    MVI_DelHgtDtm = 34,        ///< point height minus manual-DTM height minus MVI_DefHgtDif
    MVI_ActDirFlwManDtm = 35,  ///< its direction of steepest descent at the point
    MVI_ActRatFlwManDtm = 36,  ///< and that slope
    MVI_DtmId = 37,            ///< 16 bits
    MVI_DefSta = 45,           ///< chainage at which a point is to be staked
    MVI_DefStaShown = 46,      ///< MVI_DefSta on pages that do not change it
    MVI_Sta47 = 47,            ///< member of the series that the defined chainage steps through
    MVI_Sta48 = 48,            ///< last defined chainage that could be computed
    MVI_ActSta = 49,           ///< chainage of the point
    MVI_DefStaInc = 50,        ///< increment of the defined chainage
    MVI_StkOff = 51,           ///< offset to stake
    MVI_StkHgtDif = 52,        ///< stake height difference of the tunnel stakeout
    MVI_ActHosPntCtl = 53,     ///< offset of the point from the centreline, positive right
    MVI_ActVosPntCtl = 54,     ///< height of the point above the centreline
    MVI_DelSta = 55,           ///< chainage difference to the defined chainage
    MVI_ActTngCtl = 56,        ///< bearing of the centreline at the point
    MVI_ActHgtCtl = 57,        ///< centreline height at the point
    MVI_ActRadCtl = 58,        ///< centreline radius at the point
    MVI_DelStaNeaHzTng = 59,   ///< distance to the nearest horizontal tangent point
    MVI_DelStaNeaVtTng = 60,   ///< distance to the nearest vertical tangent point
    MVI_HzWrkCor = 61,         ///< always that of the configuration, whatever is written
    MVI_ActRatXslCtl = 62,     ///< grade of the centreline as angle from the vertical, level = π/2
    MVI_ActTypCtl = 63,        ///< an RCL::ElementTypeT
    MVI_ActPrjPntCtl = 64,     ///< projection of the position on the centreline
    MVI_BasPnt = 65,           ///< point whose basic point results are computed
    MVI_ActOffLineCtl = 66,    ///< offset line at the centreline projection
    MVI_ActSqrVosPntCtl = 67,  ///< height above the centreline, at right angles to it
    MVI_ActVtlLenPntCtl = 68,  ///< length of the vertical element at the point
    MVI_HgtNeaVtTng = 69,      ///< height of the nearer vertical tangent point
    MVI_DelHgtNeaVtTng = 70,   ///< that height minus the measured one
    MVI_DefDirOff = 71,        ///< mathematical direction of the offset line at the defined chainage
    MVI_DefPntCtl = 72,        ///< centreline point at the defined chainage, shifted
    MVI_ActVosPntCtlCF = 73,   ///< MVI_ActVosPntCtl with the sign of cut and fill
    MVI_DefEst = 80,           ///< easting of the defined point
    MVI_DefNor = 81,           ///< northing of the defined point
    MVI_DefHgt = 82,           ///< height of the defined point
    MVI_ManHgt = 83,           ///< manual design height
    MVI_KnwEst = 84,           ///< point that the guidance is oriented to
    MVI_KnwNor = 85,
    MVI_KnwHgt = 86,
    MVI_ActDirPntDefPnt = 87,  ///< direction from the measured point to the defined point
    MVI_ActDstPntDefPnt = 88,  ///< distance from the measured point to the defined point
    MVI_RefSideRht = 89,       ///< the reference side is the right one
    MVI_DesEst = 90,           ///< easting of the design point at the measured position
    MVI_DesNor = 91,           ///< northing of the design point
    MVI_DesHgt = 92,           ///< height of the design point
    MVI_ActPnt = 93,           ///< measured point
    MVI_ActEst = 94,           ///< read from and written into MVI_ActPnt
    MVI_ActNor = 95,
    MVI_ActHgt = 96,
    MVI_PrvPnt = 97,  ///< the point measured before
    MVI_NamTskCrn = 110,
    MVI_ActLirPntCrn = 111,
    MVI_NamCrnStlMid = 112,        ///< name of the middle crown line
    MVI_ActRatXslCrnLft = 113,     ///< cross-slope ratio left of the crown
    MVI_ActRatXslCrnRht = 114,     ///< cross-slope ratio right of the crown
    MVI_ActRatXslCrn = 115,        ///< cross-slope ratio at the crown
    MVI_DelVosPntXslLft = 116,     ///< vertical offset difference of the point to the left cross slope
    MVI_DelVosPntXslRht = 117,     ///< vertical offset difference of the point to the right cross slope
    MVI_ActVosPntXslLft = 118,     ///< vertical offset of the point from the left cross slope
    MVI_ActVosPntXslRht = 119,     ///< vertical offset of the point from the right cross slope
    MVI_ActVosPntCrn = 120,        ///< vertical offset of the point from the crown
    MVI_ActHosPntCrnStlMid = 121,  ///< horizontal offset of the point from the middle crown line
    MVI_ActVosPntCrnStlMid = 122,  ///< vertical offset of the point from the middle crown line
    MVI_ActWidXslLft = 123,        ///< width of the left cross slope
    MVI_ActWidXslRht = 124,        ///< width of the right cross slope
    MVI_NamLay = 130,              ///< name of the layer selected in the active task
    MVI_NamTskLay = 131,
    MVI_ActHosPntLay = 132,  ///< from the point to the layer at its height, positive when that lies to the right
    MVI_ActVosPntLay = 133,  ///< height of the point above the layer
    MVI_NamTskSlp = 137,
    MVI_NamHng = 138,           ///< name of the hinge line
    MVI_Nam2nd = 139,           ///< name of the second line
    MVI_ActHosPntSlp = 140,     ///< horizontal offset of the point from the slope
    MVI_ActVosPntSlp = 141,     ///< vertical offset of the point from the slope
    MVI_ActVosPntSlpRai = 142,  ///< vertical offset of the point from the slope, second form
    MVI_ActHosPntHng = 143,     ///< horizontal offset of the point from the hinge point
    MVI_ActVosPntHng = 144,     ///< vertical offset of the point from the hinge point
    MVI_ActHosPnt2nd = 145,     ///< horizontal offset of the point from the second line
    MVI_ActVosPnt2nd = 146,     ///< vertical offset of the point from the second line
    MVI_ActRatSlp = 147,        ///< actual slope ratio
    MVI_Slp148 = 148,
    MVI_ActSlpDstPntHng = 149,  ///< slope distance from the hinge point to the point
    MVI_ActRatSlpGon = 150,     ///< in gon
    MVI_ActRatSlpDeg = 151,     ///< in degrees
    MVI_ActRatSlpPct = 152,     ///< in percent
    MVI_ActRatSlpPntHng = 153,  ///< slope ratio from the hinge point to the point
    MVI_DefHgtTrv = 154,        ///< a defined height of the slope data
    MVI_Slp155 = 155,           ///< read by the menu of slope staking
    MVI_Slp156 = 156,
    MVI_Slp157 = 157,
    MVI_Slp158 = 158,  ///< the defined chainage can't be changed now
    MVI_Slp159 = 159,
    MVI_ManSlpDir = 160,        ///< manual slope direction
    MVI_Slp161 = 161,           ///< flag beside MVI_ManSlpCutRatio
    MVI_ManSlpCutRatio = 162,   ///< manual slope ratio in cut
    MVI_Slp163 = 163,           ///< flag beside MVI_ManSlpFillRatio
    MVI_ManSlpFillRatio = 164,  ///< manual slope ratio in fill
    MVI_Slp165 = 165,           ///< as MVI_Slp158, set by the measuring screen
    MVI_ManSlpHngOff = 166,     ///< manual hinge offset
    MVI_ManSlpHngHgt = 167,     ///< manual hinge height
    MVI_ManSlpHngHgtDif = 168,  ///< manual hinge height difference
    MVI_ManSlpHngType = 169,    ///< manual hinge type
    MVI_Slp170 = 170,
    MVI_Slp171 = 171,
    MVI_ManSlpHngApply = 172,   ///< apply the manual hinge offsets
    MVI_DesOffShf = 177,        ///< design offset plus horizontal shift
    MVI_HgtStlLftCtl = 178,     ///< height of the left layer node above the centreline height
    MVI_DesHgtStk = 179,        ///< design height at the offset to stake
    MVI_DelHosPntStk = 180,     ///< horizontal offset difference to the stake point
    MVI_DelVosPntStk = 181,     ///< height difference to the stake point
    MVI_StlActHosPntRef = 182,  ///< horizontal offset of the point from the reference line
    MVI_StlActVosPntRef = 183,  ///< height difference of the point to the reference line
    MVI_DefOff = 184,           ///< counts as 0 unless MVI_ApplyDefOff
    MVI_DefHgtDif = 185,        ///< counts as 0 unless MVI_ApplyDefOff
    MVI_ShiftHorz = 186,        ///< horizontal design shift at the current chainage
    MVI_ShiftVert = 187,        ///< vertical design shift at the current chainage
    MVI_StlNamRef = 188,        ///< name of the line selected as the middle line of the active task
    MVI_NamTskStl = 189,
    MVI_DefDirOffAng = 190,     ///< angle between alignment and offset line, π/2 = square
    MVI_ActDirPntDefTng = 191,  ///< current offset angle to the alignment
    MVI_ApplyDefOff = 192,      ///< apply the defined offset
    MVI_UseDefDirOff = 193,     ///< use the defined offset direction
    MVI_UseDefOff = 194,
    MVI_ApplyTogHos = 195,  ///< MVI_RefSideRht tells the side, not the task
    MVI_Int3DColl = 196,    ///< collection of 3-D intersection results
    MVI_Stl197 = 197,
    MVI_StlActVosPntRefCF = 198,  ///< MVI_StlActVosPntRef for the cut/fill display
    MVI_NamTskXsl = 203,
    MVI_NamStlLft = 204,        ///< left line of the task
    MVI_NamStlRht = 205,        ///< right line of the task
    MVI_ActRatXsl = 206,        ///< actual cross-slope ratio
    MVI_ActRefXsl = 207,        ///< reference side as a word
    MVI_XslActHosPntRef = 208,  ///< offset of the point from the reference line
    MVI_ActHosPntXsl = 209,     ///< horizontal distance from the point to the layer's edge
    MVI_XslActVosPntRef = 210,  ///< height of the point over the reference line
    MVI_ActVosPntXsl = 211,     ///< layer-edge height at the measured offset minus the measured height
    MVI_ActHosPntStlLft = 212,  ///< offset of the point from the left stringline
    MVI_ActHosPntStlRht = 213,  ///< offset from the right stringline
    MVI_ActVosPntStlLft = 214,  ///< height difference to the left stringline
    MVI_ActVosPntStlRht = 215,  ///< height difference to the right stringline
    MVI_ActSosPnt = 216,        ///< positive below the layer; in comparisons with a design above it
    MVI_SquareSlopeDist = 217,  ///< square slope distance
    MVI_WidXsl = 218,           ///< horizontal width of the layer edge under check
    MVI_Xsl219 = 219,
    MVI_Xsl220 = 220,
    MVI_Xsl221 = 221,
    MVI_Xsl222 = 222,
    MVI_Xsl223 = 223,
    MVI_ActXslHgtDif = 224,  ///< height difference across the cross slope
    MVI_ErrNam = 230,        ///< line that an error is about
    MVI_ErrNamLft = 231,     ///< left line that has no node there
    MVI_ErrNamRht = 232,     ///< right line that has no node there
    MVI_Box237 = 237,
    MVI_Box238 = 238,
    MVI_Box239 = 239,
    MVI_Box240 = 240,
    MVI_Box241 = 241,
    MVI_Box242 = 242,
    MVI_Box243 = 243,
    MVI_Box244 = 244,
    MVI_Box245 = 245,
    MVI_DefTngCtl = 250,       ///< mathematical direction of the centreline at the defined chainage
    MVI_3DCoordQuality = 251,  ///< shown on information pages, held by the host
    MVI_Xsl255 = 255,
    MVI_Xsl256 = 256,
    MVI_Xsl257 = 257,
    MVI_Xsl258 = 258,
    MVI_Nam2ndLine = 265,              ///< name of the second line
    MVI_ActSta2ndLine = 266,           ///< chainage of the measured position along the second line
    MVI_ActHosPnt2ndLine = 267,        ///< offset of the measured position from the second line
    MVI_ActVosPnt2ndLine = 268,        ///< height difference to the second line
    MVI_ActPrjPnt2ndLine = 269,        ///< projection point of the measured position on the second line
    MVI_DefOff2ndLine = 270,           ///< counts as 0 unless MVI_ApplyDefOff2ndLine
    MVI_DefHgtDif2ndLine = 271,        ///< counts as 0 unless MVI_ApplyDefOff2ndLine
    MVI_ApplyDefOff2ndLine = 272,      ///< apply the defined offsets of the second line
    MVI_CatPnt = 280,                  ///< stored catch point
    MVI_NamCatPnt = 281,               ///< name of the stored catch point
    MVI_CatSta = 282,                  ///< chainage at the catch point
    MVI_CatDelVos = 283,               ///< from the catch point up to the slope
    MVI_CatDelHos = 284,               ///< MVI_ActHosPntSlp at the catch point
    MVI_CatVosPntHng = 285,            ///< MVI_ActVosPntHng at the catch point
    MVI_CatHosPntHng = 286,            ///< MVI_ActHosPntHng at the catch point
    MVI_CatRatSlp = 287,               ///< MVI_ActRatSlp at the catch point
    MVI_CatSta2 = 288,                 ///< chainage of the second catch-point story record
    MVI_CatDelVos2 = 289,              ///< MVI_DelVosPntStk of the second record
    MVI_CatDelHos2 = 290,              ///< MVI_DelHosPntStk of the second record
    MVI_CatSta3 = 291,                 ///< chainage of the third catch-point story record
    MVI_CatDelVos3 = 292,              ///< MVI_DelVosPntStk of the third record
    MVI_CatDelHos3 = 293,              ///< MVI_DelHosPntStk of the third record
    MVI_DefDistAlongProfile = 320,     ///< tunnel definition of the defined point
    MVI_DefProfileOffset = 321,        ///< tunnel definition of the defined point
    MVI_DefTunnelElement = 322,        ///< tunnel definition of the defined point
    MVI_DefPercentAlongElement = 323,  ///< tunnel definition of the defined point
    MVI_DefProfilePntType = 324,       ///< kind of tunnel definition of the defined point
    MVI_NamStlProfBack = 325,          ///< name of the stringline of the profile behind
    MVI_NamStlProfAhead = 326,         ///< name of the stringline of the profile ahead
    MVI_ActDistAlongProfile = 327,     ///< distance along the design profile
    MVI_ActProfileOffset = 328,        ///< distance from the profile, negative inside
    MVI_ActTunnelElement = 329,        ///< number of the design-profile element
    MVI_ActPercentAlongElement = 330,  ///< position along the element
    MVI_ActHgtCtlPrp = 332,            ///< centreline height of the perpendicular projection
    MVI_ActProfilePntSec = 333,        ///< foot point on the design profile in section coordinates
    MVI_DefDistFromTop = 334,          ///< defined distance from the top of the profile
    MVI_ActDistFromTop = 335,          ///< distance along the profile from its top
    MVI_DefProfileRot = 336,           ///< profile rotation at the defined chainage
    MVI_ActProfileRot = 337,           ///< profile rotation at the current chainage
    MVI_JumboSta = 338,
    MVI_ActHosRotPntCtl = 342,  ///< horizontal offset from the centreline in the rotated profile
    MVI_ActVosRotPntCtl = 343,  ///< vertical offset from the centreline in the rotated profile
    MVI_JumboHzAngCorr = 346,
    MVI_JumboVtAngCorr = 347,
    MVI_JumboHosPntCtl = 348,
    MVI_ActProfilePnt = 362,  ///< nearest point on the design profile
    MVI_ActStaVtl = 363,      ///< chainage of the point for vertical profiles
    MVI_ActStaPrp = 364,      ///< chainage of the point for perpendicular profiles
    MVI_DelDistVtl = 365,     ///< defined minus measured distance along the centreline
    MVI_DelDistPrp = 366,     ///< defined minus measured distance along the centreline
};

}  // namespace WP
