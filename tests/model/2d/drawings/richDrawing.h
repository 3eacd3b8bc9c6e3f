// A drawing with a little of everything, as a shape to grow.
#pragma once

#include <string>

// Every length in it is `n`, but for the text's height, which is `n` written twice; every other number is 7.
inline std::string richDrawing(const std::string& n) {
    const std::string point = "POINT(" + n + " " + n + ")", line = "LINE(POINT(0 0) " + point + ")";
    const std::string dimensions = "EXPLDIMS(" + line + ") DIMS(ANY(" + point + " DIMARSZ(" + n + ") DIMFNTSZ(" + n +
                                   ") DIMREFS(DIMREF(" + point + " DIMRAD(" + n + ")) OTHER(POINT(7 7))) EXPLDIMS(" +
                                   line + ")))";
    const std::string ellipse = point + " ANGLE(7) RAD1(" + n + ") RAD2(" + n + ")";
    const std::string items = "FIGURITEMS(SHAPEATTR(SHAPETYP(7)) " + line + " SPOINT(" + point + ") ARC(POINT(0 0) " +
                              point + " POINT(" + n + " 0)) CIRCLE(" + point + " RAD(" + n + ")) ELLIPSE(" + ellipse +
                              ") ELLIPSEARC(" + ellipse + " ANGLE1(0) ANGLE2(7)) ICRV2D(POINT(0 0) " + point +
                              ") TEXT(" + point + " TEXTBH(" + n + ") HEIGHT(" + n + n + ")))";
    const std::string hatches = "M2DHATCHES(M2DHATCH(M2DHATCHLINES(" + line +
                                " SPOINT(POINT(7 7))) M2DHATCHLOOPS(M2DHATCHLOOP(M2DHATCHLOOPGEOM(" + line + ")))))";
    return "DRAWING(DRAWINGITEMS(FIGURE(FIGUREPREFS(UNITBASE(7)) " + items + " " + dimensions + " " + hatches +
           " CONNPOINTS2D(CONNPOINT2D(POINT3D(" + n + " 0 " + n + ") VEC3D(7 0 0))) INSERTPOINT(" + point + "))) " +
           dimensions + " DRAWINGPREFS(UNITBASE(" + (n == "4" ? "1" : "4") + ")))";
}
