// A parametric document with a little of everything. Its part "bolt" has the equal instances "M6" and "M8", which share
// all they list, and "M10", which shares some of it.
#pragma once

#include "model/param/document.h"
#include "tests/model/core/shapes.h"

inline m3dParamDocumentC growParamDocument(const std::string& children) {
    return grow<m3dParamDocumentC>("PDOC(" + children + ")");
}

// A reference is a zero-based position in the matching container, and one that is left out reads
// as 0: the first PFEATI thus lies at location 0 and has vector 0. The tests rely on positions and
// counts, here 6 locations, 3 feature vectors, 6 feature instances and 2 annotation instances, so
// the first copy of a location gets position 6. An entry put in the middle of a container shifts
// the references behind it, and one at the end still changes the counts.
inline m3dParamDocumentC growCatalogue() {
    // "M6" and "M8" differ only in their names and PATTRIREFS. As these lists are equal, whatever
    // a change creates for the one must serve the other without new pool entries.
    const std::string shared = "PFEATIREFS(0 1 2 3 4 5) PANNOIREFS(1) PATTACHIREFS(1 0) PCLASSENTRYIREFS(0 1 2)";
    return growParamDocument(
        "PDOCPREFS(ROOTMODEL('bolt') SELECTEDINSTANCE('M8')) "
        "PMODELS(PASM(NAME('kit') PMODELIREFS(3)) PPART(NAME('bolt') PMODELIREFS(0 1 2) PFEATREFS(1 0) PATTRREFS(0 1) "
        "PANNOREFS(0 0) PATTACHREFS(1) PCLASSENTRYREFS(0 1 2))) "
        "PMODELIS(PPARTI(NAME('M6') PMODELREF(1) PATTRIREFS(0 1) " +
        shared +
        ") "
        "PPARTI(NAME('M8') PMODELREF(1) PATTRIREFS(2 1) " +
        shared +
        ") "
        "PMODELI(NAME('M10') PMODELREF(1) PFEATIREFS(1 1 2) PANNOIREFS(0 1)) PASMI(NAME('set') PFEATIREFS(0))) "
        "PFEATS(PFEAT(NAME('bore') TYPE('cut') PMODELREF(1) PFEATIREFS(0 1) PANNOREFS(0)) "
        "PFEAT(NAME('rib') PMODELREF(1) PFEATIREFS(2 3 4 5))) "
        "PFEATIS(PFEATI(PANNOIREFS(0)) PFEATI(PFEATUREREF(0) PLOCATIONREF(1) PFEATUREVECTORREF(0)) "
        "PFEATI(PFEATUREREF(1) PLOCATIONREF(4) PFEATUREVECTORREF(2) PANNOIREFS(0 1)) "
        "PFEATI(PFEATUREREF(1) PLOCATIONREF(3) PFEATUREVECTORREF(1)) "
        "PFEATI(PFEATUREREF(1) PLOCATIONREF(2) PFEATUREVECTORREF(2)) "
        "PFEATI(PFEATUREREF(1) PLOCATIONREF(5) PFEATUREVECTORREF(2))) "
        "PLOCS(PLOC(TYPE(0) PLOCVALS(1 2 3 10 20 30)) PLOC(TYPE(1) PLOCVALS(4 5 6 0 0 2)) PLOC(TYPE(2) PLOCVALS(7 8 "
        "9)) "
        "PLOC(TYPE(3) PLOCVALS(0 3 4)) PLOC(TYPE(4) PLOCVALS(30 40 50)) PLOC(TYPE(1) PLOCVALS(1 1 1))) "
        "PFEATVECS(PFEATVEC(TYPE('hole') PLELS(4) PDELS(6 118 20) PSELS('fine') PV2ELS(POINT(1 0) POINT(2 3)) "
        "PV3ELS(POINT3D(0 0 1) POINT3D(1 2 3) POINT3D(4 5 6))) "
        "PFEATVEC(TYPE('note') PDELS(5) PV3ELS(POINT3D(1 0 0))) PFEATVEC(TYPE('count') PLELS(3))) "
        "PFEATVECDESCS(PFEATVECDESC(TYPE('hole') PFEATELDESCSL('turns') PFEATELDESCSS('pitch') "
        "PFEATELDESCSD(PFEATVECDDESC(NAME('width')) OTHER PFEATVECDDESC(NAME('tip') SCALEINV(1))) "
        "PFEATELDESCSV2(PFEAETVECV2DESC(NAME('across') SCALEINV(1) TRANSINV(1))) "
        "PFEATELDESCSV3(PFEAETVECV3DESC(NAME('axis') SCALEINV(1) TRANSINV(1)) PFEAETVECV3DESC(NAME('label') "
        "ROTINV(1)))) "
        "PFEATVECDESC(TYPE('hole'))) "
        "PANNOS(PANNO(TYPE(7) PRCCREF(1) PANNOIREFS(0 1))) "
        "PANNOIS(PANNOI(PLOCATIONREF(2) PFEATUREVECTORREF(1)) PANNOI(PLOCATIONREF(0) PFEATUREVECTORREF(0))) "
        "PRCCS(C C(PNAME('thread') PRCCPREFS(2 0 1))) "
        "PRCCPS(P(PNAME('depth') PTYPE('D') PVALUE('12.5') PEXPR('2*d')) P(PNAME('bare')) "
        "P(PNAME('size') PTYPE('S') PVALUE('12.5'))) "
        "PATTRS(PATTR(NAME('MIDENT') PMODELREF(1) PATTRIREFS(0 2)) PATTR(NAME('mass') TYPE(6) PATTRIREFS(1))) "
        "PATTRIS(PATTRI(VALUE('B6')) PATTRI(PATTRIBUTEREF(1) VALUE('12')) PATTRI(VALUE('B8'))) "
        "PATTACHS(PATTACH(IDENT('photo') PATTACHIREFS(0)) PATTACH(IDENT('sheet') PMODELREF(1) PATTACHIREFS(1))) "
        "PATTACHIS(PATTACHI PATTACHI(PATTACHREF(1))) "
        "PCLASSES(PCLASS(NAME('shop') PCLASSENTRYREFS(2 0)) PCLASS(NAME('norm') PCLASSENTRYREFS(1))) "
        "PCLASSENTRIES(PCLASSENTRY(CLASSID('23') PCLASSVALUEREFS(0 1) PCLASSENTRYIREFS(0)) "
        "PCLASSENTRY(CLASSID('23') PCLASSREF(1)) PCLASSENTRY(CLASSID('24'))) "
        "PCLASSENTRYIS(PCLASSENTRYI(INSTANCEID('a') PCLASSVALUEIREFS(1 0)) "
        "PCLASSENTRYI(INSTANCEID('b') PCLASSENTRYREF(1)) PCLASSENTRYI(PCLASSENTRYREF(2))) "
        "PCLASSVALUES(PCLASSVALUE(VALUEID('L') VALUENAME('length') PCLASSVALUEIREFS(0)) PCLASSVALUE(VALUEID('N'))) "
        "PCLASSVALUEIS(PCLASSVALUEI(VALUE('40') UNIT('mm')) PCLASSVALUEI(PCLASSVALUEREF(1) VALUE('3')))");
}

// Setting the translation leaves the axes alone, so they come from the identity.
inline mMatrixT<4> shiftBy(double x, double y, double z) {
    return mMatrixT<4>().setIdentity().setTranslation({x, y, z});
}

// Wide enough for the rounding of a turn by 90 degrees, whose cosine is not exactly 0 in floating
// point.
MATCHER_P(isCloseTo, wanted, "") { return arg.isEqual(wanted, 1e-9); }
// Compares the nodes themselves, so an equal copy elsewhere in the tree fails. An unbound result
// fails too, even if an unbound object was wanted.
MATCHER_P(isSameAs, wanted, "") { return arg.isValid() && arg.getNode() == wanted.getNode(); }
// A search that finds nothing is expected to return such an object.
MATCHER(isUnbound, "") { return !arg.isValid(); }
