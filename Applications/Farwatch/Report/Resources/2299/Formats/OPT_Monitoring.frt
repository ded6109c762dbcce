Point                   Easting       Northing         Height  Date and time
[Point]
{Id:-16}{Easting:15}{Northing:15}{Height:15}  {Date} {Time}
