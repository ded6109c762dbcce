<?xml version="1.0" encoding="UTF-8"?>
<xsl:stylesheet version="1.0" xmlns:xsl="http://www.w3.org/1999/XSL/Transform" xmlns:o="urn:OptMonitoring-1.00" exclude-result-prefixes="o">
  <xsl:output method="html" encoding="UTF-8" indent="no"/>
  <xsl:variable name="fileExt" select="'html'"/>
  <xsl:variable name="fileDesc" select="'Page for the browser: how far each point has moved, in tables and over time'"/>
  <xsl:variable name="xmlVersion" select="'1.00'"/>
  <xsl:variable name="readings" select="'none'"/>
  <xsl:variable name="measurements" select="'400'"/><!-- on each line: more than anybody sees -->

  <xsl:key name="point" match="o:Pnts/o:Pt" use="@id"/>
  <xsl:key name="nominal" match="o:PntsRes/o:PtRes" use="@id"/>

  <xsl:variable name="mm" select="'+0.0;-0.0'"/>
  <xsl:variable name="width" select="1000"/><!-- of each drawing -->
  <xsl:variable name="half" select="90"/><!-- its height above zero and below -->

  <xsl:template match="/o:OptMonitoring">
    <html lang="en">
      <head>
        <meta name="viewport" content="width=device-width"/>
        <title>Monitoring <xsl:value-of select="o:MonitoringResults[1]/@setName"/></title>
        <style>
          body { font: 15px/1.45 sans-serif; margin: 2em auto; padding: 0 1em; max-width: 66em; color: #111 }
          h2 { margin: 2em 0 .5em }
          h3 { margin: 1.5em 0 0 }
          table { border-collapse: collapse }
          body > table { display: block; overflow-x: auto }
          th, td { padding: .25em .8em .25em 0; border-bottom: 1px solid #ccc; text-align: right; vertical-align: top; white-space: nowrap }
          thead tr:first-child th { border: 0; padding-bottom: 0; text-align: left; font-weight: normal; color: #555 }
          .facts td { white-space: normal }
          .facts th, .facts td, th:first-child, td:first-child { text-align: left }
          .facts th { font-weight: normal; color: #555 }
          .first { padding-left: 1em }
          .note { color: #555 }
          svg { display: block; width: 100%; background: #f4f4f4; margin: .3em 0 }
          text { font: 15px sans-serif; fill: #333 }
          section { break-inside: avoid }
          .a { color: #d1495b; stroke: #d1495b } .b { color: #00798c; stroke: #00798c } .c { color: #6a4c93; stroke: #6a4c93 }
          b.a, b.b, b.c { stroke: none }
          @media print { body { margin: 0; padding: 0 } body > table { display: table } table:not(.facts) { font-size: 11px } th, td { padding-right: .6em } }
          @media (max-width: 40em) { body { font-size: 13px; padding: 0 .7em } text { font-size: 26px } }
        </style>
      </head>
      <body>
        <xsl:apply-templates select="o:MonitoringResults"/>
      </body>
    </html>
  </xsl:template>

  <xsl:template match="o:MonitoringResults">
    <h1>Monitoring <xsl:value-of select="@setName"/></h1>
    <table class="facts">
      <tr><th>Job</th><td><xsl:value-of select="../o:Job/@name"/></td></tr>
      <tr><th>From</th><td><xsl:call-template name="Time"><xsl:with-param name="time" select="@startTime"/></xsl:call-template></td></tr>
      <tr><th>To</th><td><xsl:call-template name="Time"><xsl:with-param name="time" select="@endTime"/></xsl:call-template></td></tr>
      <tr><th>Rounds</th><td><xsl:value-of select="@setCount"/></td></tr>
      <tr><th>Points</th><td><xsl:value-of select="count(o:MonPt)"/> of <xsl:value-of select="count(../o:MonitoringSet[@appId = current()/@appId]/o:SetPnts/o:SetPt)"/></td></tr>
      <xsl:for-each select="../o:Instruments/o:Instrument[@name != '']">
        <tr><th>Instrument</th><td><xsl:value-of select="@name"/><xsl:if test="@serial != ''">, serial number <xsl:value-of select="@serial"/></xsl:if></td></tr>
      </xsl:for-each>
    </table>
    <xsl:choose>
      <xsl:when test="o:MonPt">
        <h2>Moved, in millimetres</h2>
        <p class="note">From where each point belongs. Mean and spread are those of the whole time.</p>
        <table>
          <thead>
            <tr><th/><th class="first" colspan="{4 + 2 * boolean(o:MonPt/o:DisplAlg) + 1}">Last</th><th class="first" colspan="3">Mean</th><th class="first" colspan="3">Spread</th><th/></tr>
            <tr>
              <th>Point</th>
              <th class="first">East</th><th>North</th><th>Up</th><th>In space</th>
              <xsl:if test="o:MonPt/o:DisplAlg"><th>Along</th><th>To the right</th></xsl:if>
              <th>Measured</th>
              <th class="first">East</th><th>North</th><th>Up</th>
              <th class="first">East</th><th>North</th><th>Up</th>
              <th class="first">Rounds</th>
            </tr>
          </thead>
          <xsl:apply-templates select="o:MonPt" mode="row"/>
        </table>
        <h2>Over time, in millimetres</h2>
        <xsl:apply-templates select="o:MonPt" mode="drawing"/>
        <xsl:if test="count(../o:Setups/o:Setup) &gt; 1"><xsl:apply-templates select="../o:Setups"/></xsl:if>
      </xsl:when>
      <xsl:otherwise><p>Nothing was measured in this time.</p></xsl:otherwise>
    </xsl:choose>
  </xsl:template>

  <!-- The first, the last, and some in between. -->
  <xsl:template match="o:Setups">
    <xsl:variable name="step" select="ceiling(count(o:Setup) div 24)"/>
    <xsl:variable name="first">
      <xsl:for-each select="o:Setup"><xsl:sort select="@timeStamp"/><xsl:if test="position() = 1"><xsl:value-of select="@ptId"/></xsl:if></xsl:for-each>
    </xsl:variable>
    <xsl:variable name="from" select="key('point', $first)"/>
    <h2>The station itself, in millimetres</h2>
    <p class="note">From where it stood at first. It was set up <xsl:value-of select="count(o:Setup)"/> times.</p>
    <table>
      <thead><tr><th/></tr><tr><th>Station</th><th class="first">East</th><th>North</th><th>Up</th><th>Set up</th></tr></thead>
      <xsl:for-each select="o:Setup">
        <xsl:sort select="@timeStamp"/>
        <xsl:if test="position() mod $step = 0 or position() = 1 or position() = last()">
          <xsl:variable name="place" select="key('point', @ptId)"/>
          <tr>
            <td><xsl:value-of select="$place/@name"/></td>
            <td class="first"><xsl:value-of select="format-number(1000 * ($place/@e - $from/@e), $mm)"/></td>
            <td><xsl:value-of select="format-number(1000 * ($place/@n - $from/@n), $mm)"/></td>
            <td><xsl:value-of select="format-number(1000 * ($place/@h - $from/@h), $mm)"/></td>
            <td><xsl:call-template name="Time"><xsl:with-param name="time" select="@timeStamp"/></xsl:call-template></td>
          </tr>
        </xsl:if>
      </xsl:for-each>
    </table>
  </xsl:template>

  <xsl:template match="o:MonPt" mode="row">
    <xsl:variable name="nominal" select="key('nominal', @ptResId)/o:Results"/>
    <xsl:variable name="e" select="$nominal/o:V[@n = 'E']/@v"/>
    <xsl:variable name="n" select="$nominal/o:V[@n = 'N']/@v"/>
    <xsl:variable name="h" select="$nominal/o:V[@n = 'H']/@v"/>
    <xsl:variable name="last" select="o:DataSet/o:M[last()]"/>
    <xsl:variable name="place" select="key('point', $last/@ptId)"/>
    <tr>
      <td><xsl:value-of select="@name"/></td>
      <td class="first"><xsl:value-of select="format-number(1000 * ($place/@e - $e), $mm)"/></td>
      <td><xsl:value-of select="format-number(1000 * ($place/@n - $n), $mm)"/></td>
      <td><xsl:value-of select="format-number(1000 * ($place/@h - $h), $mm)"/></td>
      <td><xsl:value-of select="format-number(1000 * $last/@vecL3D, '0.0')"/></td>
      <xsl:if test="../o:MonPt/o:DisplAlg">
        <td><xsl:if test="$last/@along"><xsl:value-of select="format-number(1000 * $last/@along, $mm)"/></xsl:if></td>
        <td><xsl:if test="$last/@along"><xsl:value-of select="format-number(1000 * $last/@offset, $mm)"/></xsl:if></td>
      </xsl:if>
      <td><xsl:call-template name="Time"><xsl:with-param name="time" select="$place/@timeStamp"/></xsl:call-template></td>
      <td class="first"><xsl:value-of select="format-number(1000 * (o:Mean/@e - $e), $mm)"/></td>
      <td><xsl:value-of select="format-number(1000 * (o:Mean/@n - $n), $mm)"/></td>
      <td><xsl:value-of select="format-number(1000 * (o:Mean/@h - $h), $mm)"/></td>
      <td class="first"><xsl:value-of select="format-number(1000 * o:Std/@e, '0.0')"/></td>
      <td><xsl:value-of select="format-number(1000 * o:Std/@n, '0.0')"/></td>
      <td><xsl:value-of select="format-number(1000 * o:Std/@h, '0.0')"/></td>
      <td class="first"><xsl:value-of select="@setCount"/></td>
    </tr>
  </xsl:template>

  <!-- East, north and up over time; zero is where the point belongs. -->
  <xsl:template match="o:MonPt" mode="drawing">
    <xsl:variable name="nominal" select="key('nominal', @ptResId)/o:Results"/>
    <xsl:variable name="all" select="o:DataSet/o:M"/>
    <xsl:variable name="step" select="ceiling(count($all) div $measurements)"/>
    <xsl:variable name="largest">
      <xsl:for-each select="$all">
        <xsl:sort select="@vecL3D" data-type="number" order="descending"/>
        <xsl:if test="position() = 1"><xsl:value-of select="@ptId"/></xsl:if>
      </xsl:for-each>
    </xsl:variable>
    <xsl:variable name="millimetres" select="1000 * $all[@ptId = $largest]/@vecL3D"/>
    <!-- Noise must not look like a movement. -->
    <xsl:variable name="range">
      <xsl:choose>
        <xsl:when test="$millimetres &lt;= 5">5</xsl:when><xsl:when test="$millimetres &lt;= 10">10</xsl:when>
        <xsl:when test="$millimetres &lt;= 20">20</xsl:when><xsl:when test="$millimetres &lt;= 50">50</xsl:when>
        <xsl:when test="$millimetres &lt;= 100">100</xsl:when><xsl:when test="$millimetres &lt;= 200">200</xsl:when>
        <xsl:when test="$millimetres &lt;= 500">500</xsl:when><xsl:otherwise><xsl:value-of select="ceiling($millimetres div 1000) * 1000"/></xsl:otherwise>
      </xsl:choose>
    </xsl:variable>
    <xsl:variable name="from"><xsl:call-template name="Days"><xsl:with-param name="time" select="key('point', $all[1]/@ptId)/@timeStamp"/></xsl:call-template></xsl:variable>
    <xsl:variable name="to"><xsl:call-template name="Days"><xsl:with-param name="time" select="key('point', $all[last()]/@ptId)/@timeStamp"/></xsl:call-template></xsl:variable>
    <xsl:variable name="perDay">
      <xsl:choose><xsl:when test="$to &gt; $from"><xsl:value-of select="$width div ($to - $from)"/></xsl:when><xsl:otherwise>0</xsl:otherwise></xsl:choose>
    </xsl:variable>
    <!-- Some of them over the whole time, the last one, and the one that moved furthest. -->
    <xsl:variable name="shown" select="$all[../@step or position() mod $step = 0 or position() = 1 or position() = last() or @ptId = $largest]"/>
    <section>
      <h3><xsl:value-of select="@name"/></h3>
      <div class="note"><b class="a">east</b>, <b class="b">north</b>, <b class="c">up</b>; furthest <xsl:value-of select="format-number($millimetres, '0.0')"/> mm on <xsl:call-template name="Time"><xsl:with-param name="time" select="key('point', $largest)/@timeStamp"/></xsl:call-template></div>
      <svg xmlns="http://www.w3.org/2000/svg" viewBox="-75 -22 {$width + 95} {2 * $half + 64}">
        <path d="M0 0H{$width}M0 {$half}H{$width}M0 {2 * $half}H{$width}" stroke="#bbb"/>
        <text x="-8" y="5" text-anchor="end">+<xsl:value-of select="$range"/></text>
        <text x="-8" y="{$half + 5}" text-anchor="end">0</text>
        <text x="-8" y="{2 * $half + 5}" text-anchor="end">-<xsl:value-of select="$range"/></text>
        <text x="0" y="{2 * $half + 30}"><xsl:call-template name="Time"><xsl:with-param name="time" select="key('point', $all[1]/@ptId)/@timeStamp"/></xsl:call-template></text>
        <text x="{$width}" y="{2 * $half + 30}" text-anchor="end"><xsl:call-template name="Time"><xsl:with-param name="time" select="key('point', $all[last()]/@ptId)/@timeStamp"/></xsl:call-template></text>
        <xsl:call-template name="Line"><xsl:with-param name="class" select="'a'"/><xsl:with-param name="axis" select="'e'"/><xsl:with-param name="zero" select="$nominal/o:V[@n = 'E']/@v"/><xsl:with-param name="shown" select="$shown"/><xsl:with-param name="from" select="$from"/><xsl:with-param name="perDay" select="$perDay"/><xsl:with-param name="range" select="$range"/></xsl:call-template>
        <xsl:call-template name="Line"><xsl:with-param name="class" select="'b'"/><xsl:with-param name="axis" select="'n'"/><xsl:with-param name="zero" select="$nominal/o:V[@n = 'N']/@v"/><xsl:with-param name="shown" select="$shown"/><xsl:with-param name="from" select="$from"/><xsl:with-param name="perDay" select="$perDay"/><xsl:with-param name="range" select="$range"/></xsl:call-template>
        <xsl:call-template name="Line"><xsl:with-param name="class" select="'c'"/><xsl:with-param name="axis" select="'h'"/><xsl:with-param name="zero" select="$nominal/o:V[@n = 'H']/@v"/><xsl:with-param name="shown" select="$shown"/><xsl:with-param name="from" select="$from"/><xsl:with-param name="perDay" select="$perDay"/><xsl:with-param name="range" select="$range"/></xsl:call-template>
      </svg>
    </section>
  </xsl:template>

  <xsl:template name="Line">
    <xsl:param name="class"/>
    <xsl:param name="axis"/>
    <xsl:param name="zero"/>
    <xsl:param name="shown"/>
    <xsl:param name="from"/>
    <xsl:param name="perDay"/>
    <xsl:param name="range"/>
    <polyline xmlns="http://www.w3.org/2000/svg" class="{$class}" fill="none" stroke-width="2" stroke-linejoin="round" stroke-linecap="round">
      <xsl:attribute name="points">
        <xsl:for-each select="$shown">
          <xsl:variable name="place" select="key('point', @ptId)"/>
          <xsl:variable name="day"><xsl:call-template name="Days"><xsl:with-param name="time" select="$place/@timeStamp"/></xsl:call-template></xsl:variable>
          <xsl:value-of select="format-number(($day - $from) * $perDay, '0.0')"/>
          <xsl:text>,</xsl:text>
          <xsl:value-of select="format-number($half - $half * 1000 * ($place/@*[name() = $axis] - $zero) div $range, '0.0')"/>
          <xsl:text> </xsl:text>
        </xsl:for-each>
      </xsl:attribute>
    </polyline>
  </xsl:template>

  <!-- "2026-05-04 09:08" -->
  <xsl:template name="Time">
    <xsl:param name="time"/>
    <xsl:value-of select="translate(substring($time, 1, 16), 'T', ' ')"/>
  </xsl:template>

  <!-- Since a day long ago, with the time as a fraction. -->
  <xsl:template name="Days">
    <xsl:param name="time"/>
    <xsl:variable name="early" select="number(substring($time, 6, 2) &lt; 3)"/><!-- the year begins in March here -->
    <xsl:variable name="year" select="substring($time, 1, 4) - $early"/>
    <xsl:variable name="month" select="substring($time, 6, 2) + 12 * $early - 3"/>
    <xsl:value-of select="365 * $year + floor($year div 4) - floor($year div 100) + floor($year div 400) + floor((153 * $month + 2) div 5) + substring($time, 9, 2) + substring($time, 12, 2) div 24 + substring($time, 15, 2) div 1440 + substring($time, 18, 5) div 86400"/>
  </xsl:template>
</xsl:stylesheet>
