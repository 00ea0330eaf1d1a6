using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime.Collections;

namespace HexTiles;

// What a region's authoring file holds, unit by unit. The game reads the compact records of NewSceneUnitProtos.cs.

[Serializable]
public class SceneTileProto
{
    public short tileX;
    public short tileY;

    /// <summary>The create ids of the units that touch the tile.</summary>
    public List<int> units = [];
}

/// <summary>What all units have: where they are, and the box around them.</summary>
[Serializable]
public abstract class UnitProto
{
    public int createId;
    public Vector3 position;
    public Vector3 center;
    public Vector3 size;
}

[Serializable]
public class SceneUnitProto : UnitProto
{
    public Vector3 localScale;
    public Quaternion rotation;
    public string assetInfo = "";
}

/// <summary>A unit along a spline. The fourth number of a control point is its width.</summary>
[Serializable]
public class RoadUnitProto : UnitProto
{
    public List<Vector4> controlPoints = [];
    public List<Quaternion> controlPointsRotations = [];
}

[Serializable]
public class HoleSplineUnitProto : RoadUnitProto
{
    public float width;
}

[Serializable]
public class WaterUnitProto : HoleSplineUnitProto
{
    public List<Vector3> beginningVerticesOffset = [];
    public List<Vector3> endingVerticesOffset = [];
}

[Serializable]
public class BankUnitProto : WaterUnitProto
{
    public Vector2Dictionary pointOffset = [];
}

[Serializable]
public class HolePolygonUnitProto : UnitProto
{
    public List<Vector3> points = [];
}

[Serializable]
public class LakeUnitProto : HolePolygonUnitProto
{
    public float traingleDensity;
    public float bankWidth;
    public float tiltWidth;
    public float lakeDepth;
    public List<int> verticesOffsetIdx = [];
    public List<Vector3> verticesOffsetList = [];
}

/// <summary>The scene units of one region, as they were placed.</summary>
public class SceneRegionAsset : DataAsset
{
    public List<SceneTileProto> lstSceneTileProto = [];
    public List<SceneUnitProto> lstSceneUnitProto = [];
    public List<WaterUnitProto> lstWaterUnitProto = [];
    public List<RoadUnitProto> lstRoadUnitProto = [];
    public List<LakeUnitProto> lstLakeUnitProto = [];
    public List<BankUnitProto> lstBankUnitProto = [];
    public List<HoleSplineUnitProto> lstHoleSplineUnitProto = [];
    public List<HolePolygonUnitProto> lstHolePolygonUnitProtos = [];
}
