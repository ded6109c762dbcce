Point                   Easting       Northing         Height Unit Date and time       Code
[Point]
{Id:-16}{Easting:15}{Northing:15}{Height:15} {Unit:-4} {Date} {Time} {Code}
