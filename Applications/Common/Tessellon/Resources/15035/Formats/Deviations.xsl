<?xml version="1.0" encoding="UTF-8"?>
<xsl:stylesheet version="1.0" xmlns:xsl="http://www.w3.org/1999/XSL/Transform" xmlns:t="urn:Tessellon-3.00" exclude-result-prefixes="t">
  <xsl:output method="html" encoding="UTF-8" indent="yes"/>
  <xsl:variable name="fileExt" select="'html'"/>
  <xsl:variable name="fileDesc" select="'Page for the browser: figures, distribution, the largest deviations and the sections'"/>
  <xsl:variable name="xmlVersion" select="'3.00'"/>

  <xsl:variable name="metres" select="'0.000'"/>
  <xsl:variable name="shown" select="20"/>

  <xsl:template match="/t:Tessellon">
    <html lang="en">
      <head>
        <title><xsl:value-of select="t:PointCloudInfo/@name"/> against <xsl:value-of select="t:ReferenceInfo/@name"/></title>
        <style>
          body { font: 15px sans-serif; margin: 2em auto; padding: 0 1em; max-width: 60em; color: #111 }
          table { border-collapse: collapse; margin: 0 0 2em }
          th, td { padding: .3em .9em; border-bottom: 1px solid #ccc; text-align: right }
          th:first-child, td:first-child { text-align: left }
          .bar { display: inline-block; height: 1em; min-width: 1px }
          svg { width: 100%; height: 16em; background: #f6f6f6 }
          section { break-inside: avoid }
        </style>
      </head>
      <body>
        <h1><xsl:value-of select="t:PointCloudInfo/@name"/> against <xsl:value-of select="t:ReferenceInfo/@name"/></h1>
        <p>
          <xsl:if test="t:Instrument/@name != ''">
            Measured with <xsl:value-of select="t:Instrument/@name"/>, serial number <xsl:value-of select="t:Instrument/@serial"/>.
          </xsl:if>
          Written <xsl:value-of select="translate(substring(t:Instrument/t:DateTime/@timeStamp, 1, 16), 'T', ' ')"/>.
          All lengths in metres.
        </p>
        <xsl:apply-templates select="t:Statistics | t:Histogram"/>
        <xsl:if test="//t:PointCloud/t:Points/t:Point">
          <h2>The largest deviations</h2>
          <table>
            <tr><th>Deviation</th><th>Easting</th><th>Northing</th><th>Height</th><th>Chainage</th></tr>
            <xsl:for-each select="//t:PointCloud/t:Points/t:Point">
              <xsl:sort select="t:Projection/@dist * (1 - 2 * (t:Projection/@dist &lt; 0))" data-type="number" order="descending"/>
              <xsl:if test="position() &lt;= $shown">
                <tr>
                  <td><span class="bar" style="width:1em;background:{t:Projection/@color}"></span>
                    <xsl:text> </xsl:text><xsl:value-of select="format-number(t:Projection/@dist, $metres)"/>
                    <xsl:text> </xsl:text><xsl:value-of select="@name"/></td>
                  <td><xsl:value-of select="format-number(@x, $metres)"/></td>
                  <td><xsl:value-of select="format-number(@y, $metres)"/></td>
                  <td><xsl:value-of select="format-number(@z, $metres)"/></td>
                  <td><xsl:if test="t:Projection/@chainage"><xsl:value-of select="format-number(t:Projection/@chainage, $metres)"/></xsl:if></td>
                </tr>
              </xsl:if>
            </xsl:for-each>
          </table>
        </xsl:if>
        <xsl:apply-templates select="t:Images"/>
        <xsl:apply-templates select="//t:Sections/t:Section"/>
      </body>
    </html>
  </xsl:template>

  <xsl:template match="t:Statistics">
    <table>
      <tr><td>Points compared</td><td><xsl:value-of select="@calculatedPointCount"/></td></tr>
      <tr><td>Points left out</td><td><xsl:value-of select="@excludedPointCount"/></td></tr>
      <tr><td>Smallest deviation</td><td><xsl:value-of select="format-number(@errorMin, $metres)"/></td></tr>
      <tr><td>Largest deviation</td><td><xsl:value-of select="format-number(@errorMax, $metres)"/></td></tr>
      <tr><td>Standard deviation</td><td><xsl:value-of select="format-number(@standardDeviation, '0.0000')"/></td></tr>
    </table>
  </xsl:template>

  <xsl:template match="t:Histogram">
    <xsl:variable name="all" select="sum(t:Bin/@count)"/>
    <h2>Distribution</h2>
    <table>
      <tr><th>Deviation</th><th>Points</th><th></th></tr>
      <xsl:for-each select="t:Bin">
        <tr>
          <td><xsl:value-of select="format-number(@low, $metres)"/> to <xsl:value-of select="format-number(@high, $metres)"/></td>
          <td><xsl:value-of select="@count"/></td>
          <td style="text-align:left;width:24em">
            <xsl:if test="@count &gt; 0"><span class="bar" style="width:{100 * @count div $all}%;background:{@color}"></span></xsl:if>
          </td>
        </tr>
      </xsl:for-each>
    </table>
  </xsl:template>

  <xsl:template match="t:Images">
    <h2>Pictures</h2>
    <xsl:for-each select="t:Image">
      <p><img src="{../@folder}/{@filename}" style="max-width:100%" alt="{@desc}"/><br/><xsl:value-of select="@desc"/></p>
    </xsl:for-each>
  </xsl:template>

  <!-- Each point as a dot in its colour, seen along the axis. -->
  <xsl:template match="t:Section">
    <section>
      <h2>Section at <xsl:value-of select="format-number(@chainage, $metres)"/></h2>
      <xsl:variable name="left"><xsl:for-each select="t:Points/t:Point/@offsetX"><xsl:sort data-type="number"/><xsl:if test="position() = 1"><xsl:value-of select="."/></xsl:if></xsl:for-each></xsl:variable>
      <xsl:variable name="right"><xsl:for-each select="t:Points/t:Point/@offsetX"><xsl:sort data-type="number"/><xsl:if test="position() = last()"><xsl:value-of select="."/></xsl:if></xsl:for-each></xsl:variable>
      <xsl:variable name="bottom"><xsl:for-each select="t:Points/t:Point/@offsetY"><xsl:sort data-type="number"/><xsl:if test="position() = 1"><xsl:value-of select="."/></xsl:if></xsl:for-each></xsl:variable>
      <xsl:variable name="top"><xsl:for-each select="t:Points/t:Point/@offsetY"><xsl:sort data-type="number"/><xsl:if test="position() = last()"><xsl:value-of select="."/></xsl:if></xsl:for-each></xsl:variable>
      <xsl:variable name="dot" select="($right - $left + $top - $bottom) div 250 + 0.001"/>
      <svg xmlns="http://www.w3.org/2000/svg" viewBox="{$left - 2 * $dot} {-$top - 2 * $dot} {$right - $left + 4 * $dot} {$top - $bottom + 4 * $dot}">
        <xsl:for-each select="t:Points/t:Point">
          <circle cx="{@offsetX}" cy="{-@offsetY}" r="{$dot}" fill="{t:Projection/@color}"/>
        </xsl:for-each>
      </svg>
    </section>
  </xsl:template>
</xsl:stylesheet>
