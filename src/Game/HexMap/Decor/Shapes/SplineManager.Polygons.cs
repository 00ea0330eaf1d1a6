/*
 * Builds lakes, hole areas and their stencils by filling a CustomLakePolygon and then calling
 * EarsCutAlgorithmGeneratePolygon on it. The overloads for units first ask GetSplineGo for an
 * object given back earlier and make one only when there is none; the binary overload makes a new
 * one. Settings and points have to be in place before the polygon is generated. A stencil is
 * handed the lake's own points and vertex offsets, so those offsets are cleared only once the
 * stencil has been generated.
 */
using System;
using System.IO;
using Brimhold.Engine;

namespace HexTiles;

// Lakes and holes from outlines. A lake has its polygon on a child, so that a stencil can lie beside it.
public static partial class SplineManager
{
    /// <summary>
    /// Serves both to name a new stencil and to find it again under a reused lake, so the two uses
    /// have to agree.
    /// </summary>
    private const string PolygonStencilName = "PolygonStencil";

    /// <summary>A lake.</summary>
    /// <param name="createStencil">Also a flat copy that keeps the ground from covering it.</param>
    public static GameObject CreatePolygonFromProto(NewLakeUnitProto unitProto, bool createStencil, bool isEditior)
    {
        var lake = GetSplineGo(SceneUnit.SceneUnitType.Lake);
        if (lake is null)
        {
            lake = new GameObject("Lake");
            AttachPolygon(AddChild(lake, InnerName), new Material("URP/TerrainObject"));
        }
        // Holds for new and reused lakes alike, since a new one has just been given this child.
        var polygon = lake.Transform.Find(InnerName)!.GetComponent<CustomLakePolygon>()!;
        polygon.Transform.Position = unitProto.position;
        polygon.traingleDensity = unitProto.traingleDensity;
        polygon.bankWidth = unitProto.bankWidth;
        polygon.tiltWidth = unitProto.tiltWidth;
        polygon.lakeDepth = unitProto.lakeDepth;
        polygon.useOffset = true;
        // A lake from a unit gets this seed and offset range whatever the unit says; one from a
        // binary record brings its own.
        polygon.randomSeed = 1;
        (polygon.horizontalMinOffset, polygon.horizontalMaxOffset) = (0, 1.718266f);
        // Appends, so a reused polygon has to come without points. RecycleSplineGo calls Clear on
        // it when it is given back.
        polygon.points.AddRange(unitProto.points);
        // The two lists are read in pairs up to the end of the shorter: 3 indices and 2 offsets
        // give 2 entries. If an index comes twice, its first offset stays.
        for (var i = 0; i < Math.Min(unitProto.verticesOffsetIdx.Count, unitProto.verticesOffsetList.Count); i++)
            polygon.verticesOffsetListForRead.TryAdd(unitProto.verticesOffsetIdx[i], unitProto.verticesOffsetList[i]);
        polygon.EarsCutAlgorithmGeneratePolygon();
        if (createStencil)
        {
            // A reused lake may still have its stencil, which is then filled anew. Otherwise Find
            // gives null and a new one is made.
            var stencil = CreatePolygonStencil(polygon, lake.Transform.Find(PolygonStencilName)?.GameObject);
            stencil.Transform.SetParent(lake.Transform);
        }
        // Has to come after the stencil, which reads the same offsets while it is generated.
        polygon.verticesOffsetListForRead.Clear();
        return lake;
    }

    /// <summary>An area where the ground is cut out.</summary>
    public static GameObject CreatePolygonFromProto(NewHolePolygonUnitProto unitProto, bool isEditior)
    {
        var hole = GetSplineGo(SceneUnit.SceneUnitType.HolePolygon);
        if (hole is null)
            AttachPolygon(hole = new GameObject("HolePolygon"), HexTileMap.HoleMask);
        // A hole has its polygon on the object itself, not on a child as a lake has.
        var polygon = hole.GetComponent<CustomLakePolygon>()!;
        // Drops the height of the object only: (3, 5, 7) becomes (3, 0, 7), while the points keep
        // theirs.
        polygon.Transform.Position = OnGround(unitProto.position);
        polygon.traingleDensity = 1;
        polygon.useOffset = false;
        polygon.points.AddRange(unitProto.points);
        polygon.EarsCutAlgorithmGeneratePolygon();
        return hole;
    }

    /// <summary>A mask with the outline of a lake.</summary>
    /// <param name="existGo">One that was made before, to be used again.</param>
    public static GameObject CreatePolygonStencil(CustomLakePolygon generatePolygon, GameObject? existGo)
    {
        // An object that has ended counts as none, just like null.
        var stencil = existGo ? existGo : new GameObject(PolygonStencilName);
        var polygon = stencil.GetComponent<CustomLakePolygon>() ?? AttachPolygon(stencil, HexTileMap.HoleMask);
        polygon.Transform.Position = OnGround(generatePolygon.Transform.Position);
        polygon.traingleDensity = generatePolygon.traingleDensity;
        polygon.bankWidth = generatePolygon.bankWidth;
        polygon.tiltWidth = generatePolygon.tiltWidth;
        polygon.lakeDepth = generatePolygon.lakeDepth;
        polygon.useOffset = false;
        polygon.randomSeed = 1;
        polygon.horizontalMinOffset = polygon.horizontalMaxOffset = 0;
        // Assigned, not appended, so nothing is left of an outline that a reused stencil had
        // before.
        polygon.points = generatePolygon.points;
        polygon.verticesOffsetListForRead = generatePolygon.verticesOffsetListForRead;
        polygon.EarsCutAlgorithmGeneratePolygon();
        return stencil;
    }

    /// <summary>A lake from a record of <see cref="SavePolygonToBinaryFile"/>.</summary>
    public static GameObject CreatePolygonFromBinaryFile(BinaryReader reader, bool createStencil, bool isEditior)
    {
        var lake = new GameObject("LakePolygon");
        var polygon = AttachPolygon(lake, new Material("URP/TerrainObject"));
        // From here on the reads follow the order in which SavePolygonToBinaryFile writes. A field
        // added or moved there must be added or moved here too.
        polygon.Transform.Position = ReadVector(reader);
        polygon.traingleDensity = reader.ReadSingle();
        polygon.bankWidth = reader.ReadSingle();
        polygon.tiltWidth = reader.ReadSingle();
        polygon.lakeDepth = reader.ReadSingle();
        for (var count = reader.ReadInt32(); count > 0; count--)
            polygon.AddPoint(ReadVector(reader));
        polygon.useOffset = reader.ReadBoolean();
        polygon.randomSeed = reader.ReadInt32();
        polygon.horizontalMinOffset = reader.ReadSingle();
        polygon.horizontalMaxOffset = reader.ReadSingle();
        // Index and offset are read before TryAdd looks at them, so a repeated index is dropped
        // without putting the reader out of step.
        for (var count = reader.ReadInt32(); count > 0; count--)
            polygon.verticesOffsetListForRead.TryAdd(reader.ReadInt32(), ReadVector(reader));
        polygon.EarsCutAlgorithmGeneratePolygon();
        if (createStencil)
            CreatePolygonStencil(polygon, null);
        polygon.verticesOffsetListForRead.Clear();
        // Outside the editor only the component goes; the object keeps its filter and renderer.
        // Nothing may use the polygon after this, so the stencil is made earlier.
        if (!isEditior)
            EngineObject.DestroyNow(polygon);
        return lake;
    }

    /// <summary>
    /// Expects an object without a polygon. With a null material the renderer is left without one.
    /// </summary>
    private static CustomLakePolygon AttachPolygon(GameObject go, Material? material)
    {
        var polygon = go.AddComponent<CustomLakePolygon>();
        go.Layer = Layers.Water;
        AddRenderer(go, material);
        return polygon;
    }

    /// <summary>
    /// Arguments are evaluated from left to right, so x, y and z come in the order in which Write
    /// puts them.
    /// </summary>
    private static Vector3 ReadVector(BinaryReader reader) => new(reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle());
}
