<?xml version="1.0" encoding="UTF-8"?>
<xsl:stylesheet version="1.0" xmlns:xsl="http://www.w3.org/1999/XSL/Transform" xmlns:o="urn:OptMonitoring-1.00">
  <xsl:output method="text" encoding="UTF-8"/>
  <xsl:variable name="fileExt" select="'txt'"/>
  <xsl:variable name="fileDesc" select="'Table for the monitoring software in the office: each measurement on a line'"/>
  <xsl:variable name="xmlVersion" select="'1.00'"/>
  <xsl:variable name="readings" select="'none'"/>
  <xsl:variable name="measurements" select="'one by one'"/>

  <xsl:key name="point" match="o:Pnts/o:Pt" use="@id"/>

  <xsl:template match="/o:OptMonitoring">
    <xsl:if test="not(@continued)">
      <xsl:text>Set;Point;Time;Easting;Northing;Height&#13;&#10;</xsl:text>
    </xsl:if>
    <xsl:for-each select="o:MonitoringResults/o:MonPt/o:DataSet/o:M">
      <xsl:variable name="place" select="key('point', @ptId)"/>
      <xsl:value-of select="concat(translate(../../../@setName, ';', ','), ';', translate(../../@name, ';', ','), ';', $place/@timeStamp, ';', $place/@e, ';', $place/@n, ';', $place/@h, '&#13;&#10;')"/>
    </xsl:for-each>
  </xsl:template>
</xsl:stylesheet>
