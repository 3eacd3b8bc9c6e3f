// A pattern stands for copies of one other feature of its list, one on each point of its sketch. It stores that recipe,
// FEATPATTERN(NAME FPBASEFEAT(NAME POINT3D) FPSKETCH(MAT SKETCHON FPSKETCHPOINTS(POINT ...) FPSKETCHROTCP)), and makes
// the copies, its HISTORY, when they are first asked for.
#pragma once

#include "model/3d/features/featureList.h"
#include "model/3d/features/sketch.h"
#include "model/core/geometry/points.h"

// The base's name, and the point of it that each copy has on its own point.
class m3dFeatPatternBaseFeatC : public m3dGeomOpBaseC {
public:
    using m3dGeomOpBaseC::m3dGeomOpBaseC;
    static constexpr const char* classKey = "FPBASEFEAT";

    mzComStringC getName(bool* found = nullptr) const { return getString<"NAME">(found); }
    void setName(const mzComStringC& name) { setString<"NAME">(name); }
    mObjPoint3dC getPoint() { return child<mObjPoint3dC>(); }
    void setPoint(const mVectorT<3>& point) { getPoint().set(point); }

    int scale(double factor) override {
        setPoint(getPoint().getVector() * factor);
        return 1;
    }
    int transform(const mMatrixT<4>& matrix) override {
        getPoint().transform(matrix);
        return 1;
    }
};

class m3dFeatPatternSketchPointsC : public metaObjListPoint2dContainerC {
public:
    using metaObjListPoint2dContainerC::metaObjListPoint2dContainerC;
    static constexpr const char* classKey = "FPSKETCHPOINTS";
};

// Where there is one, each copy is turned by the angle between the base and its point, as seen from here.
class m3dFeatPatternRotCenterPointC : public metaObjPoint2dC {
public:
    using metaObjPoint2dC::metaObjPoint2dC;
    static constexpr const char* classKey = "FPSKETCHROTCP";
};

class m3dFeatPatternSketchC : public m3dSketchBaseC {
public:
    using m3dSketchBaseC::m3dSketchBaseC;
    static constexpr const char* classKey = "FPSKETCH";

    m3dFeatPatternSketchPointsC getPoints() { return child<m3dFeatPatternSketchPointsC>(); }
    bool hasRotCenterPoint() const { return hasChild<m3dFeatPatternRotCenterPointC>(); }
    m3dFeatPatternRotCenterPointC getRotCenterPoint() { return child<m3dFeatPatternRotCenterPointC>(); }

    int scale(double factor) override;
    int transform(const mMatrixT<4>& matrix) override;
};

class m3dFeatPatternC : public m3dFeatGenC {
public:
    using m3dFeatGenC::m3dFeatGenC;
    static constexpr const char* classKey = "FEATPATTERN";

    static bool isPatternNode(metaTreePtrT node) { return carriesKey(node, classKeyOf<m3dFeatPatternC>()); }
    bool isPattern() const { return isPatternNode(getNode()); }

    m3dFeatPatternBaseFeatC getPatternBaseFeat() { return child<m3dFeatPatternBaseFeatC>(); }
    m3dFeatPatternSketchC getPatternSketch() { return child<m3dFeatPatternSketchC>(); }
    mzComStringC getBaseName() const { return findChild<m3dFeatPatternBaseFeatC>().getName(); }

    m3dFeatGenC getBaseFeature();
    // The feature at the end of a row of patterns of patterns; unbound when the row breaks off or is a circle.
    m3dFeatGenC getRepeatedFeature();
    m3dFeatGenC getRepeatedFeature(m3dFeatureNamesC& names);
    // That of a body, or the first section of a sweep.
    m3dSketchC getBaseSketch();

    // The base's sketch against the pattern's own.
    bool isBaseSketchParallel();
    bool isBaseSketchCoplanar();
    bool isBaseSketchPerpendicular();
    bool isBaseSketchCodirectional();
    bool isBasePointOnSketchPlane();
    bool isBaseFeatureAligned();
    // Its own, or else its base's.
    bool getFaceColor(mVectorT<3>& color);

    bool lacksExpansion() const { return isPattern() && !hasChild<m3dFeatAlternateHistoryC>(); }
    // An expansion is never compared with the recipe: whoever changes that, or the base, drops it.
    void dropExpansion() { removeChild<m3dFeatAlternateHistoryC>(); }

    int scale(double factor) override;
    int transform(const mMatrixT<4>& matrix) override;
    int collectCylinders(m3dCylinderListC& cylinders) override;
    int getSolidOperation() override;
    // Only in a list of a part. The view then owns the pattern's node. Before the first of several, `expandPatterns`.
    int explodeWith(m3dFeatureNamesC& names) override;
    int getReferencedNames(m3dNameListC& names) override;
    int renameReference(const mzComStringC& oldName, const mzComStringC& newName) override;
    m3dFeatAlternateHistoryC getAlternateHistory() override;
    bool hasAlternateHistory() override { return true; }
};
