// One step of a part's construction history. Features know each other by their NAME. Any of them may carry
// ANNOTATIONSETS, and a HISTORY of simpler features that can stand in its place.
#pragma once

#include "model/3d/annotations/annotationSets.h"
#include "model/3d/base/cylinderInfo.h"

class m3dFeatAlternateHistoryC;
class m3dFeatPatternC;
class m3dFeatureBaseCollectionC;
class m3dFeatureNamesC;

using m3dNameListC = metaBlockArrayT<mzComStringC>;

class m3dFeatGenC : public m3dGeomOpBaseC {
public:
    using m3dGeomOpBaseC::m3dGeomOpBaseC;

    enum solidOperationE : int { addsMaterial, removesMaterial, noSolidOperation };

    mzComStringC getName(bool* found = nullptr) const { return getString<"NAME">(found); }
    // The references to it stay behind; the list's `renameFeature` takes them along.
    void setName(const mzComStringC& name) { setString<"NAME">(name); }
    m3dFeatureBaseCollectionC getOwningList() const;
    // The first pattern of its list that repeats it; unbound when there is none.
    m3dFeatPatternC getReferencingPattern() const;
    // The features of its history take its place, and what led to it leads to the last of them. It is deleted, with the
    // sketches and planes that nothing else uses. 0, with nothing changed, when there is no such feature.
    int explodeIntoAlternateHistory();
    int explodeIntoAlternateHistory(m3dFeatureNamesC& names);
    // Has simpler features take its place. 0 when that fails, 1 also when there is nothing to do.
    int explode();

    bool hasAnnotationSets() const { return hasChild<m3dAnnotationSetsC>(); }
    m3dAnnotationSetsC getAnnotationSets() { return child<m3dAnnotationSetsC>(); }
    // Unbound for a feature without annotation sets.
    m3dAnnotationSetThreadC getThreadAnnotationSet() {
        return findChild<m3dAnnotationSetsC>().child<m3dAnnotationSetThreadC>();
    }

    // The colour of its faces, as red, green and blue, is an annotation. It is read from whichever set holds the only
    // one, and written and removed in the set of feature annotations.
    bool getFaceColor(mVectorT<3>& color) const;
    void setFaceColor(const mVectorT<3>& color);
    bool removeFaceColor();

    // These two reach only the annotation sets and the history, and are not handed on by tag: code that moves a feature
    // of any class holds it as a `m3dGeomOpBaseC`.
    int scale(double factor) override;
    int transform(const mMatrixT<4>& matrix) override;

    // The others are answered by the class that is registered for the tag.

    // Appends, and answers with the length of the list; with 0 for a class that has no cylinders.
    virtual int collectCylinders(m3dCylinderListC& cylinders);
    virtual int getSolidOperation();
    // What `explode` does, for one of many features in the list that `names` knows.
    virtual int explodeWith(m3dFeatureNamesC& names);
    // Appends the names of the features that it is built on.
    virtual int getReferencedNames(m3dNameListC& names);
    // Answers how many references it has changed, those in its history included.
    virtual int renameReference(const mzComStringC& oldName, const mzComStringC& newName);
    // Whether its axis is parallel to the direction, in either sense.
    virtual bool isAlignedWith(const mVectorT<3>& direction);
    // Created when it is missing.
    virtual m3dFeatAlternateHistoryC getAlternateHistory();
    virtual bool hasAlternateHistory();

protected:
    // What every `renameReference` ends with.
    int renameInHistory(const mzComStringC& oldName, const mzComStringC& newName);
};
