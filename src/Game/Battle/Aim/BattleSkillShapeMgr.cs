using System;
using Brimhold.Engine;
using Brimhold.Game.Battle;

namespace GameApp.Battle;

public enum SkillShapeType
{
    None = 0,
    Circle = 1,
    Rect = 2,
    Sector = 3,
    Ray = 4,
}

/// <summary>
/// Shows where the skill that is being aimed will land, and knows who stands in it. Sizes are in thousandths of a grid step; the meshes
/// are 10 units wide.
/// </summary>
public class BattleSkillShapeMgr : Behaviour
{
    /// <summary>The length of a grid step.</summary>
    public const float GridSize = BattleRoleEntity.GridSize;

    private const float LineWidth = 0.03f, Endless = 10000;

    // The ray's test looks down from above a point.
    private const float LookFrom = 10, LookDown = 20;

    public Transform? sectorCenter, sector;
    public Material? sectorMat;
    public Transform? Line1R, Line1, Line2R, Line2;
    public Transform? rect, circle;

    /// <summary>The ray's pivot, and its strip below that.</summary>
    public Transform? ray, rayRage;

    /// <summary>Covers the strip.</summary>
    public MeshCollider? rayCollider;

    private SkillShapeType _type;
    private float _sectorAngle = 60, _sectorRadius, _circleRadius, _rectL, _rectW;
    private Vector3 _center, _target;

    public void Hide() => Show(SkillShapeType.None);

    public void ShowCircle(float radius, Vector3 center)
    {
        Show(SkillShapeType.Circle);
        if (MathF.Abs(radius - _circleRadius) > 0.1f)
        {
            _circleRadius = radius;
            var scale = ScaleOf(radius);
            if (circle)
                circle.LocalScale = new Vector3(2 * scale, 1, 2 * scale);
        }
        Place(circle, center);
    }

    /// <param name="angle">The whole opening, in degrees.</param>
    public void ShowSector(float radius, float angle, Vector3 center, Vector3 target)
    {
        Show(SkillShapeType.Sector);
        if (MathF.Abs(angle - _sectorAngle) > 0.1f)
        {
            _sectorAngle = angle;
            SectorParts.Open(sectorMat, Line1R, Line2R, angle);
        }
        if (MathF.Abs(radius - _sectorRadius) > 0.1f)
        {
            _sectorRadius = radius;
            SectorParts.Resize(sector, Line1, Line2, ScaleOf(radius), LineWidth);
        }
        Place(sectorCenter, center);
        Aim(sectorCenter, target);
    }

    public void ShowRect(float len, float wid, Vector3 center)
    {
        Show(SkillShapeType.Rect);
        (_rectL, _rectW) = (len, wid);
        if (rect)
            rect.LocalScale = new Vector3(ScaleOf(len), 1, ScaleOf(wid));
        Place(rect, center);
    }

    /// <param name="len">Without one it has no end.</param>
    /// <param name="startOffset">How far from the centre it begins.</param>
    public void ShowRay(float len, float wid, Vector3 center, Vector3 target, float startOffset)
    {
        Show(SkillShapeType.Ray);
        if (len <= 0)
            len = Endless;
        (_rectL, _rectW) = (len, wid);
        if (rayRage)
        {
            var length = ScaleOf(len);
            rayRage.LocalScale = new Vector3(ScaleOf(wid), 1, length);
            rayRage.LocalPosition = new Vector3(5 * length + startOffset / 1000 * GridSize, 0, 0);
        }
        Place(ray, center);
        Aim(ray, target);
    }

    /// <summary>Circles and rectangles move there, the others turn.</summary>
    public void SetTarget(Vector3 target)
    {
        switch (_type)
        {
            case SkillShapeType.None:
                _target = target;
                break;
            case SkillShapeType.Circle:
                Place(circle, target);
                break;
            case SkillShapeType.Rect:
                Place(rect, target);
                break;
            case SkillShapeType.Sector:
                Aim(sectorCenter, target);
                break;
            case SkillShapeType.Ray:
                Aim(ray, target);
                break;
        }
    }

    public bool CheckInside(Vector3 point) => _type switch
    {
        SkillShapeType.None => Steps(_target, point) <= 1,
        SkillShapeType.Circle => Steps(_center, point) <= _circleRadius,
        SkillShapeType.Rect => MathF.Abs(point.x - _center.x) <= _rectL / 1000 * GridSize * 0.5f
            && MathF.Abs(point.z - _center.z) <= _rectW / 1000 * GridSize * 0.5f,
        SkillShapeType.Sector => Steps(_center, point) <= _sectorRadius && AngleTo(point) <= _sectorAngle / 2,
        _ => CheckInsideRay(point),
    };

    /// <summary>What else can be hit there, such as a fighter's own click box, doesn't count.</summary>
    public bool CheckInsideRay(Vector3 point)
    {
        if (!rayCollider)
            return false;
        PhysicsWorld.RaycastAll(new Ray(point + new Vector3(0, LookFrom, 0), Vector3.Down), hits, LookDown, 1 << rayCollider.GameObject.Layer);
        var found = false;
        foreach (var hit in hits)
            found |= ReferenceEquals(hit.Collider, rayCollider);
        hits.Clear();
        return found;
    }

    protected override void Awake()
    {
        sectorMat = SectorParts.OwnMaterial(sector, sectorMat);
        Hide();
    }

    private static readonly System.Collections.Generic.List<RayHit> hits = [];

    private static float ScaleOf(float size) => size / 1000 * (GridSize / 10);

    /// <summary>The distance in thousandths of a grid step.</summary>
    private static float Steps(Vector3 a, Vector3 b) => Vector3.Distance(a, b) / GridSize * 1000;

    /// <summary>Degrees between the aim and the point, seen from above.</summary>
    private float AngleTo(Vector3 point) => Vector3.Angle((point - _center) with { y = 0 }, (_target - _center) with { y = 0 });

    private void Show(SkillShapeType type)
    {
        _type = type;
        sectorCenter.CustomSetActive(type == SkillShapeType.Sector);
        rect.CustomSetActive(type == SkillShapeType.Rect);
        circle.CustomSetActive(type == SkillShapeType.Circle);
        ray.CustomSetActive(type == SkillShapeType.Ray);
    }

    private void Place(Transform? shape, Vector3 center)
    {
        _center = center;
        if (shape)
            shape.LocalPosition = center;
    }

    private void Aim(Transform? shape, Vector3 target)
    {
        _target = target;
        if (shape)
            shape.Forward = target - _center;
    }
}

/// <inheritdoc/>
public class OpenBattleSkillShapeMgr : BattleSkillShapeMgr;
