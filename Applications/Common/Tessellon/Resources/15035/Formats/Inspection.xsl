<?xml version="1.0" encoding="UTF-8"?>
<xsl:stylesheet version="1.0" xmlns:xsl="http://www.w3.org/1999/XSL/Transform" xmlns:t="urn:Tessellon-3.00" exclude-result-prefixes="t">
  <xsl:output method="html" encoding="UTF-8" indent="no"/>
  <xsl:variable name="fileExt" select="'html'"/>
  <xsl:variable name="fileDesc" select="'Page for the browser: design, settings, picture and largest deviations, or the cross sections'"/>
  <xsl:variable name="xmlVersion" select="'3.00'"/>
  <xsl:variable name="points" select="'named'"/>

  <!-- Lengths come in metres and are written in the unit that the screens have. -->
  <xsl:variable name="dist" select="/t:Tessellon/t:Instrument/t:Units/@dist"/>
  <xsl:variable name="unit">
    <xsl:choose><xsl:when test="$dist = 'usFoot'"><xsl:value-of select="1200 div 3937"/></xsl:when><xsl:when test="$dist = 'intFoot'">0.3048</xsl:when><xsl:otherwise>1</xsl:otherwise></xsl:choose>
  </xsl:variable>
  <xsl:variable name="unitName">
    <xsl:choose><xsl:when test="$dist = 'usFoot'">ftUS</xsl:when><xsl:when test="$dist = 'intFoot'">ft</xsl:when><xsl:otherwise>m</xsl:otherwise></xsl:choose>
  </xsl:variable>
  <xsl:variable name="length" select="'0.000'"/>
  <xsl:variable name="signed" select="'+0.000;-0.000'"/>
  <xsl:variable name="side" select="1000"/><!-- of each drawing -->
  <xsl:variable name="scale" select="/t:Tessellon/t:Settings/t:ColorScale"/>

  <xsl:template match="/t:Tessellon">
    <xsl:variable name="title"><xsl:value-of select="t:PointCloudInfo/@name"/><xsl:if test="t:PointCloudInfo/@name != t:ReferenceInfo/@name"> against <xsl:value-of select="t:ReferenceInfo/@name"/></xsl:if></xsl:variable>
    <html lang="en">
      <head>
        <meta name="viewport" content="width=device-width"/>
        <title><xsl:value-of select="$title"/></title>
        <style>
          body { font: 15px/1.45 sans-serif; margin: 2em auto; padding: 0 1em; max-width: 62em; color: #111 }
          h2 { margin: 2em 0 .5em }
          table { border-collapse: collapse }
          body > table, section > table { display: block; overflow-x: auto }
          @media (max-width: 40em) { body { font-size: 12px; padding: 0 .7em } th, td { padding-right: .5em } }
          th, td { padding: .25em .9em .25em 0; border-bottom: 1px solid #ccc; text-align: right; vertical-align: top }
          .facts th, .facts td, th:first-child, td:first-child { text-align: left }
          .facts th { font-weight: normal; color: #555; white-space: nowrap }
          .facts td td { border: 0; padding-top: 0 }
          .bar { display: inline-block; height: 1em; min-width: 1px; vertical-align: -2px }
          svg { display: block; width: 100%; max-height: 85vh; background: #f4f4f4; margin: .5em 0 }
          svg:has(+ table) { max-height: 60vh } /* both on one sheet */
          svg.scale { background: none; overflow: visible }
          text { font: 15px sans-serif; paint-order: stroke; stroke: #fff; stroke-width: 4px; stroke-linejoin: round }
          @media (max-width: 40em) { text { font-size: 30px } svg.scale { margin-bottom: 1.2em } } /* of 1000 across */
          figure, section { margin: 0; break-inside: avoid }
          figcaption { color: #555 }
        </style>
      </head>
      <body>
        <h1><xsl:value-of select="$title"/></h1>
        <table class="facts">
          <tr><th>Job</th><td><xsl:value-of select="t:Job/@name"/></td></tr>
          <tr><th>Design</th><td><xsl:apply-templates select="t:ReferenceInfo"/></td></tr>
          <xsl:if test="t:Alignment"><tr><th>Chainages</th><td>from <xsl:value-of select="t:Alignment/@name"/> in the job <xsl:value-of select="t:Alignment/@jvqJobName"/></td></tr></xsl:if>
          <xsl:variable name="count"><xsl:apply-templates select="." mode="count"/></xsl:variable>
          <tr><th>Compared</th><td><xsl:value-of select="t:PointCloudInfo/@name"/>, <xsl:value-of select="$count"/> point<xsl:if test="$count != 1">s</xsl:if><xsl:if test="t:PointCloudInfo/@thinnedFrom">, evenly chosen from <xsl:value-of select="t:PointCloudInfo/@thinnedFrom"/></xsl:if><xsl:apply-templates select="t:Statistics/@chainageMin"/></td></tr>
          <tr><th>Settings</th><td><xsl:apply-templates select="t:Settings"/></td></tr>
          <xsl:if test="t:Instrument/@name != ''"><tr><th>Instrument</th><td><xsl:value-of select="t:Instrument/@name"/>, serial number <xsl:value-of select="t:Instrument/@serial"/></td></tr></xsl:if>
          <tr><th>Written</th><td><xsl:value-of select="translate(substring(t:Instrument/t:DateTime/@timeStamp, 1, 16), 'T', ' ')"/></td></tr>
          <tr><th>Lengths</th><td>in <xsl:choose><xsl:when test="$dist = 'usFoot'">US survey feet</xsl:when><xsl:when test="$dist = 'intFoot'">international feet</xsl:when><xsl:otherwise>metres</xsl:otherwise></xsl:choose></td></tr>
        </table>
        <xsl:apply-templates select="t:Statistics"/>
        <xsl:apply-templates select="t:DeviationMap"/>
        <xsl:apply-templates select="t:Histogram[t:Bin/@count &gt; 0 or @below &gt; 0 or @above &gt; 0]"/>
        <xsl:variable name="named" select="(t:SurveyCloud | t:PointCloud)/t:Points/t:Point[@name]"/>
        <xsl:if test="$named">
          <h2>All points</h2>
          <xsl:call-template name="PointTable"><xsl:with-param name="points" select="$named"/></xsl:call-template>
          <xsl:if test="t:Statistics/@excludedPointCount &gt; 0"><p>Without those that are left out.</p></xsl:if>
        </xsl:if>
        <xsl:apply-templates select="t:Images"/>
        <xsl:apply-templates select="t:Sections"/>
      </body>
    </html>
  </xsl:template>

  <!-- The cloud's own number lacks the points measured one by one. -->
  <xsl:template match="t:Tessellon[t:Statistics]" mode="count"><xsl:value-of select="t:Statistics/@calculatedPointCount + t:Statistics/@excludedPointCount"/></xsl:template>
  <xsl:template match="t:Tessellon" mode="count"><xsl:value-of select="t:PointCloudInfo/@pointCount"/></xsl:template>

  <xsl:template match="t:ReferenceInfo">
    <xsl:value-of select="@name"/>
    <xsl:for-each select="t:Surface/t:MeshInfo">, a mesh with <xsl:value-of select="@triangles"/> triangles<xsl:if test="@largestDeviation">, which lie up to <xsl:value-of select="format-number(@largestDeviation div $unit, $length)"/> beside its points</xsl:if></xsl:for-each>
    <xsl:for-each select="t:RoadLayer | t:TunnelLayer">, from the job <xsl:value-of select="@jvqJobName"/></xsl:for-each>
    <xsl:if test="t:RoadLayer/@projectionType = 'vertical'">, compared vertically</xsl:if>
    <xsl:if test="t:RoadLayer/@projectionType = 'perpendicular'">, compared perpendicular to the layer</xsl:if>
    <xsl:for-each select="t:Cylinder">, radius <xsl:value-of select="format-number(@radio div $unit, $length)"/></xsl:for-each>
    <xsl:for-each select="t:Cone">, radii <xsl:value-of select="format-number(@radioA div $unit, $length)"/> and <xsl:value-of select="format-number(@radioB div $unit, $length)"/></xsl:for-each>
    <xsl:variable name="points" select="*/t:Point | */t:Axis/*"/>
    <xsl:if test="$points">
      <table>
        <tr><th>Defined by</th><th>Easting</th><th>Northing</th><th>Height</th></tr>
        <xsl:for-each select="$points">
          <tr>
            <td><xsl:value-of select="@name"/></td>
            <td><xsl:value-of select="format-number(@x div $unit, $length)"/></td>
            <td><xsl:value-of select="format-number(@y div $unit, $length)"/></td>
            <td><xsl:value-of select="format-number(@z div $unit, $length)"/></td>
          </tr>
        </xsl:for-each>
      </table>
    </xsl:if>
  </xsl:template>

  <xsl:template match="t:Settings">
    <xsl:text>Deviations from </xsl:text><xsl:value-of select="format-number(@deviationMin div $unit, $signed)"/>
    <xsl:text> to </xsl:text><xsl:value-of select="format-number(@deviationMax div $unit, $signed)"/><xsl:text> count, others are left out</xsl:text>
    <xsl:if test="../t:PointCloudInfo/@projectionOffset"><br/>The design is shifted by <xsl:value-of select="format-number(../t:PointCloudInfo/@projectionOffset div $unit, $signed)"/></xsl:if>
    <xsl:if test="@signInverted = 'true'"><br/>The sign of deviations is inverted</xsl:if>
  </xsl:template>

  <xsl:template match="t:Statistics">
    <h2>Deviations</h2>
    <table class="facts">
      <tr><th>Points compared</th><td><xsl:value-of select="@calculatedPointCount"/></td></tr>
      <tr><th>Points left out</th><td><xsl:value-of select="@excludedPointCount"/></td></tr>
      <xsl:if test="@calculatedPointCount &gt; 0">
        <tr><th>From</th><td><xsl:value-of select="format-number(@errorMin div $unit, $signed)"/> to <xsl:value-of select="format-number(@errorMax div $unit, $signed)"/></td></tr>
        <tr><th>Standard deviation</th><td><xsl:value-of select="format-number(@standardDeviation div $unit, '0.0000')"/></td></tr>
      </xsl:if>
    </table>
    <xsl:if test="@calculatedPointCount = 0"><p>None of the points lies near the design.</p></xsl:if>
  </xsl:template>

  <!-- Of all points, also of those that are left out. -->
  <xsl:template match="@chainageMin">, chainages <xsl:value-of select="format-number(. div $unit, $length)"/> to <xsl:value-of select="format-number(../@chainageMax div $unit, $length)"/></xsl:template>

  <!-- The colours with the deviations that they stand for. -->
  <xsl:template name="Legend">
    <xsl:variable name="step" select="($side - 60) div count($scale/t:Color)"/>
    <svg class="scale" xmlns="http://www.w3.org/2000/svg" viewBox="0 0 {$side} 42">
      <xsl:for-each select="$scale/t:Color">
        <rect x="{30 + $step * (position() - 1)}" width="{$step + .5}" height="16" fill="{@rgb}"/>
      </xsl:for-each>
      <xsl:call-template name="LegendValue"><xsl:with-param name="value" select="$scale/@low"/></xsl:call-template>
      <xsl:call-template name="LegendValue"><xsl:with-param name="value" select="$scale/@low * .5 + $scale/@high * .5"/></xsl:call-template>
      <xsl:call-template name="LegendValue"><xsl:with-param name="value" select="$scale/@low * .75 + $scale/@high * .25"/></xsl:call-template>
      <xsl:call-template name="LegendValue"><xsl:with-param name="value" select="$scale/@low * .25 + $scale/@high * .75"/></xsl:call-template>
      <xsl:call-template name="LegendValue"><xsl:with-param name="value" select="$scale/@high"/></xsl:call-template>
    </svg>
  </xsl:template>

  <xsl:template name="LegendValue">
    <xsl:param name="value"/>
    <xsl:variable name="x" select="30 + ($side - 60) * ($value - $scale/@low) div ($scale/@high - $scale/@low)"/>
    <path xmlns="http://www.w3.org/2000/svg" d="M{$x} 0v20" stroke="#111"/>
    <text xmlns="http://www.w3.org/2000/svg" x="{$x}" y="23" text-anchor="middle" dominant-baseline="hanging"><xsl:value-of select="format-number($value div $unit, $signed)"/></text>
  </xsl:template>

  <!-- A length that is easy to read, about an eighth of the drawing. -->
  <xsl:template name="ScaleBar">
    <xsl:param name="perMetre"/>
    <xsl:param name="bottom"/>
    <xsl:variable name="eighth" select="$side div 8 div $perMetre div $unit"/>
    <xsl:variable name="bar">
      <xsl:choose>
        <xsl:when test="$eighth &gt; 50">50</xsl:when><xsl:when test="$eighth &gt; 20">20</xsl:when>
        <xsl:when test="$eighth &gt; 10">10</xsl:when><xsl:when test="$eighth &gt; 5">5</xsl:when>
        <xsl:when test="$eighth &gt; 2">2</xsl:when><xsl:when test="$eighth &gt; 1">1</xsl:when>
        <xsl:when test="$eighth &gt; .5">0.5</xsl:when><xsl:when test="$eighth &gt; .2">0.2</xsl:when>
        <xsl:when test="$eighth &gt; .1">0.1</xsl:when><xsl:otherwise>0.05</xsl:otherwise>
      </xsl:choose>
    </xsl:variable>
    <path xmlns="http://www.w3.org/2000/svg" d="M12 {$bottom - 16}v6h{$bar * $unit * $perMetre}v-6" fill="none" stroke="#111" stroke-width="2"/>
    <text xmlns="http://www.w3.org/2000/svg" x="{18 + $bar * $unit * $perMetre}" y="{$bottom - 10}"><xsl:value-of select="concat($bar, ' ', $unitName)"/></text>
  </xsl:template>

  <xsl:template match="t:DeviationMap">
    <xsl:variable name="longest"><xsl:choose><xsl:when test="@width &gt; @height"><xsl:value-of select="@width"/></xsl:when><xsl:otherwise><xsl:value-of select="@height"/></xsl:otherwise></xsl:choose></xsl:variable>
    <xsl:variable name="perMetre" select="$side div $longest"/>
    <xsl:variable name="bottom" select="@height * $perMetre + 34"/>
    <h2>Where it deviates</h2>
    <figure>
      <svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 {@width * $perMetre} {$bottom}">
        <image width="{@width * $perMetre}" height="{@height * $perMetre}" preserveAspectRatio="none" href="data:image/png;base64,{@png}"/>
        <xsl:for-each select="t:Peak">
          <circle cx="{@mapX * $perMetre}" cy="{@mapY * $perMetre}" r="6" fill="none" stroke="#111" stroke-width="1.5"/>
          <text x="{@mapX * $perMetre + 8}" y="{@mapY * $perMetre - 5}">
            <xsl:if test="@mapX &gt; .95 * ../@width or (@name != '' and @mapX &gt; .5 * ../@width)"><xsl:attribute name="x"><xsl:value-of select="@mapX * $perMetre - 8"/></xsl:attribute><xsl:attribute name="text-anchor">end</xsl:attribute></xsl:if>
            <xsl:choose>
              <xsl:when test="@name != ''"><xsl:value-of select="@name"/></xsl:when>
              <xsl:otherwise><xsl:if test="../t:Peak/@name != ''">No. </xsl:if><xsl:value-of select="position()"/></xsl:otherwise>
            </xsl:choose>
          </text>
        </xsl:for-each>
        <xsl:call-template name="ScaleBar"><xsl:with-param name="perMetre" select="$perMetre"/><xsl:with-param name="bottom" select="$bottom"/></xsl:call-template>
      </svg>
      <xsl:call-template name="Legend"/>
      <figcaption>
        <xsl:choose>
          <xsl:when test="@seenFrom = 'above'">Seen from above, north is at the top.</xsl:when>
          <xsl:otherwise>Seen from the <xsl:value-of select="@seenFrom"/>.</xsl:otherwise>
        </xsl:choose>
        <xsl:if test="t:Peak/@name != ''"> Points of the job have their ids.</xsl:if>
        <xsl:if test="t:Peak[not(@name != '')]"> The numbers are those of the column "No."</xsl:if>
      </figcaption>
    </figure>
    <h2>The largest deviations</h2>
    <xsl:call-template name="PointTable"><xsl:with-param name="points" select="t:Peak"/></xsl:call-template>
    <p>One for each bulge and each dent.</p>
  </xsl:template>

  <xsl:template name="PointTable">
    <xsl:param name="points"/>
    <table>
      <tr>
        <th><xsl:if test="$points[@mapX and not(@name != '')]">No.</xsl:if></th><xsl:if test="$points/@name"><th>Point</th></xsl:if><th>Deviation</th>
        <xsl:if test="$points/@side"><th>The point lies</th></xsl:if>
        <th>Easting</th><th>Northing</th><th>Height</th><xsl:if test="$points/t:Projection/@chainage"><th>Chainage</th><th>Offset</th></xsl:if>
      </tr>
      <xsl:for-each select="$points">
        <tr>
          <td><xsl:if test="@mapX and not(@name != '')"><xsl:value-of select="position()"/></xsl:if></td>
          <xsl:if test="$points/@name"><td><xsl:value-of select="@name"/></td></xsl:if>
          <td><span class="bar" style="width:1em;background:{t:Projection/@color}"></span><xsl:text> </xsl:text><xsl:value-of select="format-number(t:Projection/@dist div $unit, $signed)"/></td>
          <xsl:if test="$points/@side"><td>
            <xsl:choose>
              <xsl:when test="@side = 'above' or @side = 'below'"><xsl:value-of select="@side"/> the design</xsl:when>
              <xsl:when test="@side"><xsl:value-of select="@side"/> of the design</xsl:when>
            </xsl:choose>
          </td></xsl:if>
          <td><xsl:value-of select="format-number(@x div $unit, $length)"/></td>
          <td><xsl:value-of select="format-number(@y div $unit, $length)"/></td>
          <td><xsl:value-of select="format-number(@z div $unit, $length)"/></td>
          <xsl:if test="$points/t:Projection/@chainage">
            <td><xsl:if test="t:Projection/@chainage"><xsl:value-of select="format-number(t:Projection/@chainage div $unit, $length)"/></xsl:if></td>
            <td><xsl:if test="t:Projection/@offsetHz"><xsl:value-of select="format-number(t:Projection/@offsetHz div $unit, $length)"/></xsl:if></td>
          </xsl:if>
        </tr>
      </xsl:for-each>
    </table>
  </xsl:template>

  <xsl:template match="t:Histogram">
    <xsl:variable name="all" select="sum(t:Bin/@count) + @below + @above"/>
    <h2>Distribution</h2>
    <table>
      <tr><th>Deviation</th><th>Points</th><th></th></tr>
      <xsl:if test="@below &gt; 0"><tr><td>below <xsl:value-of select="format-number(t:Bin[1]/@low div $unit, $signed)"/></td><td><xsl:value-of select="@below"/></td><td></td></tr></xsl:if>
      <xsl:for-each select="t:Bin">
        <tr>
          <td><xsl:value-of select="format-number(@low div $unit, $signed)"/> to <xsl:value-of select="format-number(@high div $unit, $signed)"/></td>
          <td><xsl:value-of select="@count"/></td>
          <td style="text-align:left;width:24em">
            <xsl:if test="@count &gt; 0"><span class="bar" style="width:{100 * @count div $all}%;background:{@color}"></span></xsl:if>
          </td>
        </tr>
      </xsl:for-each>
      <xsl:if test="@above &gt; 0"><tr><td>above <xsl:value-of select="format-number(t:Bin[last()]/@high div $unit, $signed)"/></td><td><xsl:value-of select="@above"/></td><td></td></tr></xsl:if>
    </table>
  </xsl:template>

  <xsl:template match="t:Images">
    <h2>Pictures</h2>
    <xsl:for-each select="t:Image">
      <xsl:variable name="source">
        <xsl:choose>
          <xsl:when test="@data">data:image/png;base64,<xsl:value-of select="@data"/></xsl:when>
          <xsl:otherwise><xsl:value-of select="concat(../@folder, '/', @filename)"/></xsl:otherwise>
        </xsl:choose>
      </xsl:variable>
      <p><img src="{$source}" style="max-width:100%" alt="{@desc}"/><br/><xsl:value-of select="@desc"/></p>
    </xsl:for-each>
  </xsl:template>

  <xsl:template match="t:Sections">
    <h2>Cross sections</h2>
    <p>Seen in the direction of the axis<xsl:if test="t:Section/t:Normal/@z &gt; .9">, from below: north is at the top and east on the left</xsl:if>.<xsl:apply-templates select="@reach"/></p>
    <xsl:call-template name="Legend"/>
    <xsl:apply-templates select="t:Section[t:Points/t:Point]"/>
  </xsl:template>

  <xsl:template match="t:Sections/@reach">
    <xsl:text> Points that were measured one by one are shown up to </xsl:text><xsl:value-of select="format-number(. div $unit, $length)"/><xsl:text> before and behind a section.</xsl:text>
    <xsl:if test="../@pointsInNone &gt; 0"> In none, because they lie farther away or are left out: <xsl:value-of select="../@pointsInNone"/>.</xsl:if>
  </xsl:template>

  <!-- One end of a list of numbers. -->
  <xsl:template name="End">
    <xsl:param name="values"/>
    <xsl:param name="order" select="'ascending'"/>
    <xsl:for-each select="$values"><xsl:sort data-type="number" order="{$order}"/><xsl:if test="position() = 1"><xsl:value-of select="."/></xsl:if></xsl:for-each>
  </xsl:template>

  <!-- The design as a line, each deviation as a stroke from there to the point, enlarged until it shows. -->
  <xsl:template match="t:Section">
    <xsl:variable name="points" select="t:Points/t:Point"/>
    <xsl:variable name="left"><xsl:call-template name="End"><xsl:with-param name="values" select="$points/@offsetX"/></xsl:call-template></xsl:variable>
    <xsl:variable name="right"><xsl:call-template name="End"><xsl:with-param name="values" select="$points/@offsetX"/><xsl:with-param name="order" select="'descending'"/></xsl:call-template></xsl:variable>
    <xsl:variable name="low"><xsl:call-template name="End"><xsl:with-param name="values" select="$points/@offsetY"/></xsl:call-template></xsl:variable>
    <xsl:variable name="high"><xsl:call-template name="End"><xsl:with-param name="values" select="$points/@offsetY"/><xsl:with-param name="order" select="'descending'"/></xsl:call-template></xsl:variable>
    <xsl:variable name="least"><xsl:call-template name="End"><xsl:with-param name="values" select="$points/t:Projection/@dist"/></xsl:call-template></xsl:variable>
    <xsl:variable name="most"><xsl:call-template name="End"><xsl:with-param name="values" select="$points/t:Projection/@dist"/><xsl:with-param name="order" select="'descending'"/></xsl:call-template></xsl:variable>
    <xsl:variable name="size"><xsl:choose><xsl:when test="$right - $left &gt; $high - $low"><xsl:value-of select="$right - $left"/></xsl:when><xsl:otherwise><xsl:value-of select="$high - $low"/></xsl:otherwise></xsl:choose></xsl:variable>
    <xsl:variable name="margin" select="$size * .12 + .01"/>
    <xsl:variable name="perMetre" select="$side div ($size + 2 * $margin)"/>
    <xsl:variable name="width" select="($right - $left + 2 * $margin) * $perMetre"/>
    <xsl:variable name="height" select="($high - $low + 2 * $margin) * $perMetre + 30"/>
    <xsl:variable name="largest"><xsl:choose><xsl:when test="$most &gt; -$least"><xsl:value-of select="$most"/></xsl:when><xsl:otherwise><xsl:value-of select="-$least"/></xsl:otherwise></xsl:choose></xsl:variable>
    <xsl:variable name="room" select="$size * .09 div ($largest + .000001)"/>
    <xsl:variable name="enlarged">
      <xsl:choose>
        <xsl:when test="$room &gt; 200">200</xsl:when><xsl:when test="$room &gt; 100">100</xsl:when><xsl:when test="$room &gt; 50">50</xsl:when>
        <xsl:when test="$room &gt; 20">20</xsl:when><xsl:when test="$room &gt; 10">10</xsl:when><xsl:when test="$room &gt; 5">5</xsl:when>
        <xsl:when test="$room &gt; 2">2</xsl:when><xsl:otherwise>1</xsl:otherwise>
      </xsl:choose>
    </xsl:variable>
    <xsl:variable name="x0" select="$left - $margin"/>
    <xsl:variable name="y0" select="$high + $margin"/>
    <xsl:variable name="c" select="t:Center"/>
    <xsl:variable name="r" select="t:Right"/>
    <xsl:variable name="u" select="t:Up"/>
    <section>
      <h3><xsl:value-of select="format-number(@chainage div $unit, $length)"/></h3>
      <p>
        <xsl:value-of select="count($points)"/> point<xsl:choose><xsl:when test="count($points) = 1">, deviation </xsl:when><xsl:otherwise>s, deviations from <xsl:value-of select="format-number($least div $unit, $signed)"/> to </xsl:otherwise></xsl:choose><xsl:value-of select="format-number($most div $unit, $signed)"/>
        <xsl:if test="$enlarged &gt; 1">, drawn <xsl:value-of select="$enlarged"/> times as large</xsl:if>
        <xsl:if test="t:ShiftedProfile">; the dotted line is the design before it was shifted</xsl:if>
      </p>
      <xsl:if test="$size &gt; .1 or not($points/@name)">
        <svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 {$width} {$height}">
          <xsl:for-each select="t:Profile//t:Polyline3D | t:ShiftedProfile/t:Polyline3D">
            <polyline fill="none" stroke="#111" stroke-width="1.5">
              <xsl:if test="ancestor::t:Section/t:ShiftedProfile and not(parent::t:ShiftedProfile)"><xsl:attribute name="stroke-dasharray">3 6</xsl:attribute></xsl:if>
              <xsl:attribute name="points">
                <xsl:for-each select="t:Pt">
                  <xsl:value-of select="(((@x - $c/@x) * $r/@x + (@y - $c/@y) * $r/@y + (@z - $c/@z) * $r/@z) - $x0) * $perMetre"/>
                  <xsl:text>,</xsl:text>
                  <xsl:value-of select="($y0 - ((@x - $c/@x) * $u/@x + (@y - $c/@y) * $u/@y + (@z - $c/@z) * $u/@z)) * $perMetre"/>
                  <xsl:text> </xsl:text>
                </xsl:for-each>
              </xsl:attribute>
            </polyline>
          </xsl:for-each>
          <xsl:for-each select="$points">
            <xsl:variable name="footX" select="t:Projection/@offsetX"/>
            <xsl:variable name="footY" select="t:Projection/@offsetY"/>
            <path stroke="{t:Projection/@color}" stroke-width="3" d="M{($footX - $x0) * $perMetre} {($y0 - $footY) * $perMetre}L{($footX + (@offsetX - $footX) * $enlarged - $x0) * $perMetre} {($y0 - $footY - (@offsetY - $footY) * $enlarged) * $perMetre}"/>
          </xsl:for-each>
          <xsl:for-each select="$points[@peak]">
            <xsl:variable name="footX" select="t:Projection/@offsetX"/>
            <xsl:variable name="footY" select="t:Projection/@offsetY"/>
            <text text-anchor="middle" x="{($footX + (@offsetX - $footX) * $enlarged - $x0) * $perMetre}" y="{($y0 - $footY - (@offsetY - $footY) * $enlarged) * $perMetre - 4}"><xsl:value-of select="format-number(t:Projection/@dist div $unit, $signed)"/></text>
          </xsl:for-each>
          <xsl:call-template name="ScaleBar"><xsl:with-param name="perMetre" select="$perMetre"/><xsl:with-param name="bottom" select="$height"/></xsl:call-template>
        </svg>
      </xsl:if>
      <xsl:if test="$points/@name"><xsl:call-template name="PointTable"><xsl:with-param name="points" select="$points[@name]"/></xsl:call-template></xsl:if>
    </section>
  </xsl:template>
</xsl:stylesheet>
