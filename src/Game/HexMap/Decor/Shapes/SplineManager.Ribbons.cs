/*
 * Builds rivers, roads, banks, hole strips and plain strips by filling a RamSpline and then
 * calling GenerateSpline. The overloads for units reuse an object that was given back, through
 * GetSplineGo or TakeInner, and append to its emptied lists. The overloads for points make new
 * objects and, outside the editor, remove the RamSpline at the end. Rivers and banks can get a
 * stencil through PutStencil, which copies from the finished ribbon and so has to run after it is
 * filled and before it is removed.
 */
using System.Collections.Generic;
using Brimhold.Engine;

namespace HexTiles;

// Ribbons. Rivers and banks have theirs on a child, so that a stencil can lie beside it.
public static partial class SplineManager
{
    /// <summary>The child that has the ribbon.</summary>
    internal const string InnerName = "RamSpline";

    /// <summary>
    /// PutStencil looks for an earlier stencil by this name, so a new one has to carry it.
    /// </summary>
    private const string StencilName = "StencilSpline";

    /// <summary>A river.</summary>
    /// <param name="createStencil">Also a flat strip that keeps the ground from covering it.</param>
    public static GameObject CreateSplineFromProto(NewWaterUnitProto unitProto, bool createStencil, bool isEditior)
    {
        // Curve 0 is the river bed. It is set only on a new ribbon, as a reused one still has it.
        var spline = TakeInner(SceneUnit.SceneUnitType.River, "River", curve: 0, out var river);
        spline.Transform.Position = unitProto.position;
        Shape(spline, vertsInShape: 7, unitProto.width, density: 0.125f, uvScale: 1);
        (spline.minVal, spline.maxVal) = (0.34f, 0.68f);
        Roughen(spline, 0, 1.718266f);
        // Appends, so old points would run on into the new river. RecycleSplineGo calls Clear on
        // each ribbon under an object that is given back.
        spline.controlPoints.AddRange(unitProto.controlPoints);
        spline.controlPointsRotations.AddRange(unitProto.controlPointsRotations);
        spline.GenerateSpline(null, clearOffset: true);
        // The stencil takes width, density, points and rotations from the ribbon, so these have to
        // be set by now.
        if (createStencil)
            PutStencil(river, spline);
        return river;
    }

    public static GameObject CreateRoadSplineFromProto(NewRoadUnitProto unitProto, Material? splineMaterial, bool isEditior)
    {
        var road = GetSplineGo(SceneUnit.SceneUnitType.Road);
        // The material counts only for a new road; a reused one keeps what it has.
        if (road is null)
            AttachSpline(road = new GameObject("Road"), null, splineMaterial);
        var spline = road.GetComponent<RamSpline>()!;
        spline.Transform.Position = unitProto.position;
        // The width is fixed because SaveRoadSplineToProto stores none in a road's unit.
        Shape(spline, vertsInShape: 2, width: 4, density: 0.25f, uvScale: 1);
        spline.controlPoints.AddRange(unitProto.controlPoints);
        spline.controlPointsRotations.AddRange(unitProto.controlPointsRotations);
        spline.GenerateSpline(null, clearOffset: true);
        return road;
    }

    /// <summary>A river's bank, which falls to the left of its direction.</summary>
    /// <inheritdoc cref="CreateSplineFromProto(NewWaterUnitProto, bool, bool)"/>
    public static GameObject CreateSplineFromProto(NewBankUnitProto unitProto, bool createStencil, bool isEditior)
    {
        var spline = TakeInner(SceneUnit.SceneUnitType.RBank, "RBank", curve: 1, out var bank);
        spline.Transform.Position = unitProto.position;
        ShapeBank(spline, unitProto.width);
        spline.controlPoints.AddRange(unitProto.controlPoints);
        spline.controlPointsRotations.AddRange(unitProto.controlPointsRotations);
        // A reused bank may still hold offsets for samples that this unit doesn't name, so they go
        // before the new ones are set.
        spline.pointOffset.Clear();
        foreach (var (sample, offset) in unitProto.pointOffset)
            spline.pointOffset[sample] = offset;
        // Here clearOffset is false, unlike for the other ribbons, since the offsets set just
        // above are meant to shape this bank.
        spline.GenerateSpline(null, clearOffset: false);
        if (createStencil)
            PutStencil(bank, spline);
        return bank;
    }

    /// <summary>A strip where the ground is cut out.</summary>
    public static GameObject CreateSplineFromProto(NewHoleSplineUnitProto unitProto, bool isEditior)
    {
        var hole = GetSplineGo(SceneUnit.SceneUnitType.HoleSpline);
        if (hole is null)
            AttachSpline(hole = new GameObject("HoleSpline"), null, HexTileMap.HoleMask);
        // The ribbon is on the object itself, whether it is new or reused.
        var spline = hole.GetComponent<RamSpline>()!;
        // The object goes to height 0, while the points keep their own heights.
        spline.Transform.Position = OnGround(unitProto.position);
        Shape(spline, vertsInShape: 2, unitProto.width, density: 1, uvScale: 1);
        spline.useOffset = false;
        spline.controlPoints.AddRange(unitProto.controlPoints);
        spline.controlPointsRotations.AddRange(unitProto.controlPointsRotations);
        spline.GenerateSpline(null, clearOffset: true);
        return hole;
    }

    /// <summary>
    /// Takes the same width and density as a road from a unit. A null or empty name becomes "Road".
    /// </summary>
    public static GameObject CreateRoadSplineFromPoints(string? strName, List<Vector3> points, Material? splineMaterial, bool isEditior) =>
        CreateStrip(string.IsNullOrEmpty(strName) ? "Road" : strName, points, splineMaterial, width: 4, density: 0.25f, isEditior);

    /// <summary>
    /// Twice as wide as a road, with four times its density value.
    /// </summary>
    public static GameObject CreateSimpleSplineFromPoints(string? strName, List<Vector3> points, Material? splineMaterial, bool isEditior) =>
        CreateStrip(string.IsNullOrEmpty(strName) ? "Spline" : strName, points, splineMaterial, width: 8, density: 1, isEditior);

    public static GameObject CreateRiverBankFromPoints(string? strName, List<Vector3> points, Material? splineMaterial, bool isEditior)
    {
        var bank = new GameObject(string.IsNullOrEmpty(strName) ? "RBank" : strName);
        // The shader is used only when no material is given; AttachSpline then makes a new
        // material from it.
        var spline = AttachSpline(AddChild(bank, InnerName), Shader.Find("URP/TerrainObject"), splineMaterial);
        // Has to come before AddPoints, which copies the width, here 12, into each point.
        ShapeBank(spline, width: 12);
        AddPoints(spline, points);
        spline.GenerateSpline(null, clearOffset: true);
        // With no points there is nothing for a stencil to follow, so the bank is returned without
        // one.
        if (points.Count > 0)
            PutStencil(bank, spline);
        // Comes last because PutStencil still reads from the ribbon.
        if (!isEditior)
            EngineObject.DestroyNow(spline);
        return bank;
    }

    /// <summary>A flat strip below a river or bank that keeps the ground from covering it. Follows its rotations.</summary>
    /// <param name="existGo">One that was made before, to be used again.</param>
    public static GameObject CreateStencilSpline(RamSpline generatedSpline, GameObject? existGo)
    {
        var stencil = existGo ? existGo : new GameObject(StencilName);
        // A new object has no ribbon yet, so one is attached with the hole mask; a reused one
        // keeps its ribbon and material.
        var spline = stencil.GetComponent<RamSpline>() ?? AttachSpline(stencil, null, HexTileMap.HoleMask);
        spline.Transform.Position = OnGround(generatedSpline.Transform.Position);
        spline.vertsInShape = 2;
        spline.traingleDensity = generatedSpline.traingleDensity;
        spline.width = generatedSpline.width;
        // Heights are dropped but each point's own width in w stays: (2, 5, 9, 4) becomes (2, 0,
        // 9, 4). The points are appended, so a reused stencil has to arrive without any.
        foreach (var point in generatedSpline.controlPoints)
            spline.controlPoints.Add(new Vector4(point.x, 0, point.z, point.w));
        // Hands over the ribbon's own list, so there is one rotation for each copied point as long
        // as the ribbon has that.
        spline.controlPointsRotations = generatedSpline.controlPointsRotations;
        spline.GenerateSpline(null, clearOffset: true);
        return stencil;
    }

    /// <summary>
    /// Gives two things: top is the object that callers return and hang the stencil on, the result
    /// is the ribbon on its child. The name, curve and material matter only when nothing can be
    /// reused.
    /// </summary>
    private static RamSpline TakeInner(SceneUnit.SceneUnitType type, string name, int curve, out GameObject top)
    {
        if (GetSplineGo(type) is { } reused)
        {
            top = reused;
            return reused.Transform.Find(InnerName)!.GetComponent<RamSpline>()!;
        }
        top = new GameObject(name);
        var spline = AttachSpline(AddChild(top, InnerName), null, CopyOfTerrainObject());
        spline.meshCurve = GetAnimationCurve(curve);
        return spline;
    }

    /// <summary>
    /// For a new river or bank Find gives null and a stencil is made; for a reused one the old
    /// stencil is filled again.
    /// </summary>
    private static void PutStencil(GameObject top, RamSpline spline) =>
        CreateStencilSpline(spline, top.Transform.Find(StencilName)?.GameObject).Transform.SetParent(top.Transform);

    /// <summary>
    /// Call it before AddPoints and GenerateSpline, as the width set here goes into each added
    /// point.
    /// </summary>
    private static void Shape(RamSpline spline, int vertsInShape, float width, float density, float uvScale)
    {
        spline.vertsInShape = vertsInShape;
        spline.width = width;
        spline.traingleDensity = density;
        spline.uvScale = uvScale;
    }

    /// <summary>
    /// Shared by banks from units and from points, so that they differ only in width.
    /// </summary>
    private static void ShapeBank(RamSpline spline, float width)
    {
        Shape(spline, vertsInShape: 5, width, density: 0.125f, uvScale: 0.9f);
        (spline.minVal, spline.maxVal) = (0.5f, 0.55f);
        Roughen(spline, 0.430131f, 1.430131f);
    }

    /// <summary>Edges that wander a little look grown, not drawn. The same seed makes the same edge each time.</summary>
    private static void Roughen(RamSpline spline, float least, float most)
    {
        spline.useOffset = true;
        spline.randomSeed = 1;
        (spline.horizontalMinOffset, spline.horizontalMaxOffset) = (least, most);
    }

    /// <summary>
    /// The ribbon is on the object itself, without child or stencil.
    /// </summary>
    private static GameObject CreateStrip(string name, List<Vector3> points, Material? material, float width, float density, bool isEditior)
    {
        var strip = new GameObject(name);
        var spline = AttachSpline(strip, null, material);
        // The height of 0.03 is put on the object, so the points stay as the caller gave them.
        strip.Transform.Position = new Vector3(0, 0.03f, 0);
        Shape(spline, vertsInShape: 2, width, density, uvScale: 1);
        AddPoints(spline, points);
        spline.GenerateSpline(null, clearOffset: true);
        // The ribbon is needed only to make the strip, so outside the editor it goes once that is
        // done.
        if (!isEditior)
            EngineObject.DestroyNow(spline);
        return strip;
    }

    private static void AddPoints(RamSpline spline, List<Vector3> points)
    {
        foreach (var point in points)
        {
            // The fourth number is the width at that point: (1, 2, 3) on a ribbon of width 4
            // becomes (1, 2, 3, 4).
            spline.controlPoints.Add(new Vector4(point.x, point.y, point.z, spline.width));
            // One rotation is added with each point, so both lists grow in step and share their
            // indices.
            spline.controlPointsRotations.Add(Quaternion.Identity);
        }
    }
}
