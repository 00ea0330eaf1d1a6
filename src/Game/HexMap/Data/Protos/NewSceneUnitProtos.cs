using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Framework.Serialize;

namespace HexTiles;

// The scene units as region files hold them, each under its create id. The files have the fields in the order of Serialize.

/// <summary>The create ids of the units that touch a tile.</summary>
public class NewSceneTileProto : ISerializable
{
    public int[] units = [];

    public void Serialize(CSerialize ar) => ar.ReadWriteValue(ref units!);
}

/// <summary>What all units have: where they are, and the box around them.</summary>
public abstract class NewUnitProto
{
    public Vector3 position;
    public Vector3 center;
    public Vector3 size;

    private protected void SerializePlace(CSerialize ar)
    {
        ar.ReadWriteValue(ref position);
        ar.ReadWriteValue(ref center);
        ar.ReadWriteValue(ref size);
    }
}

public class NewSceneUnitProto : NewUnitProto, ISerializable
{
    public Vector3 localScale;
    public Quaternion rotation;

    /// <summary>The template's number in the region's list of names.</summary>
    public short assetIdx;

    public void Serialize(CSerialize ar)
    {
        ar.ReadWriteValue(ref position);
        ar.ReadWriteValue(ref localScale);
        ar.ReadWriteValue(ref rotation);
        ar.ReadWriteValue(ref center);
        ar.ReadWriteValue(ref size);
        ar.ReadWriteValue(ref assetIdx);
    }
}

/// <summary>A unit along a spline. The fourth number of a control point is its width.</summary>
public class NewRoadUnitProto : NewUnitProto, ISerializable
{
    public Vector4[] controlPoints = [];
    public Quaternion[] controlPointsRotations = [];

    public void Serialize(CSerialize ar)
    {
        SerializePlace(ar);
        ar.SerializeArray(ref controlPoints!, CSerializeHelper.Vector4);
        ar.SerializeArray(ref controlPointsRotations!, CSerializeHelper.Quaternion);
    }
}

public class NewHoleSplineUnitProto : NewUnitProto, ISerializable
{
    public float width;
    public Vector4[] controlPoints = [];
    public Quaternion[] controlPointsRotations = [];

    public virtual void Serialize(CSerialize ar)
    {
        SerializePlace(ar);
        ar.ReadWriteValue(ref width);
        ar.SerializeArray(ref controlPoints!, CSerializeHelper.Vector4);
        ar.SerializeArray(ref controlPointsRotations!, CSerializeHelper.Quaternion);
    }
}

public class NewBankUnitProto : NewHoleSplineUnitProto
{
    public Vector3[] beginningVerticesOffset = [];
    public Vector3[] endingVerticesOffset = [];
    public Dictionary<short, Vector2> pointOffset = [];

    public override void Serialize(CSerialize ar)
    {
        base.Serialize(ar);
        ar.SerializeArray(ref beginningVerticesOffset!, CSerializeHelper.Vector3);
        ar.SerializeArray(ref endingVerticesOffset!, CSerializeHelper.Vector3);
        ar.SerializeDictionary(ref pointOffset!, CSerializeHelper.PointOffset);
    }
}

public class NewHolePolygonUnitProto : NewUnitProto, ISerializable
{
    public Vector3[] points = [];

    public void Serialize(CSerialize ar)
    {
        SerializePlace(ar);
        ar.SerializeArray(ref points!, CSerializeHelper.Vector3);
    }
}

/// <summary>Not in region files.</summary>
public class NewWaterUnitProto : NewUnitProto
{
    public float width;
    public List<Vector4> controlPoints = [];
    public List<Quaternion> controlPointsRotations = [];
    public List<Vector3> beginningVerticesOffset = [];
    public List<Vector3> endingVerticesOffset = [];
}

/// <summary>Not in region files.</summary>
public class NewLakeUnitProto : NewUnitProto
{
    public float traingleDensity;
    public float bankWidth;
    public float tiltWidth;
    public float lakeDepth;
    public List<Vector3> points = [];
    public List<int> verticesOffsetIdx = [];
    public List<Vector3> verticesOffsetList = [];
}
