using Brimhold.Engine;
using GameApp.Battle;

namespace Brimhold.Game.Battle;

/// <summary>
/// Marks a skill's area on the ground. Sizes are in thousandths of a grid step; the meshes are 10 units wide.
/// </summary>
public class SkillIndicator : Behaviour
{
    /// <summary>The length of a grid step.</summary>
    public static float GridSize = BattleRoleEntity.GridSize;

    private protected static float ScaleOf(float size) => size / 1000 * (GridSize / 10);
}

public class CircleSkillIndicator : SkillIndicator
{
    private float _circleRadius;

    public void ShowCircle(float radius, Vector3 center)
    {
        if (System.MathF.Abs(radius - _circleRadius) > 0.1f)
        {
            _circleRadius = radius;
            var scale = ScaleOf(radius);
            Transform.LocalScale = new Vector3(2 * scale, 1, 2 * scale);
        }
        Transform.LocalPosition = center;
    }
}

public class RectSkillIndicator : SkillIndicator
{
    public void Show(float len, float wid, Vector3 pos)
    {
        Transform.LocalScale = new Vector3(ScaleOf(len), 1, ScaleOf(wid));
        Transform.LocalPosition = pos;
    }
}

/// <summary>A sector with an edge line on each side.</summary>
public class SectorSkillIndicator : SkillIndicator
{
    private const float LineWidth = 0.003f;

    public Transform? sector;
    public Material? sectorMat;

    /// <summary>The lines' pivots, which turn.</summary>
    public Transform? Line1R, Line2R;

    public Transform? Line1, Line2;

    private float _sectorAngle = 60, _sectorRadius;

    /// <param name="angle">The whole opening, in degrees.</param>
    public void Show(float radius, float angle, Vector3 pos, Vector3 target)
    {
        if (System.MathF.Abs(angle - _sectorAngle) > 0.1f)
        {
            _sectorAngle = angle;
            SectorParts.Open(sectorMat, Line1R, Line2R, angle);
        }
        if (System.MathF.Abs(radius - _sectorRadius) > 0.1f)
        {
            _sectorRadius = radius;
            SectorParts.Resize(sector, Line1, Line2, ScaleOf(radius), LineWidth);
        }
        Transform.LocalPosition = pos;
        Transform.Forward = target - pos;
    }

    protected override void Awake() => sectorMat = SectorParts.OwnMaterial(sector, sectorMat);
}

/// <inheritdoc/>
public class OpenCircleSkillIndicator : CircleSkillIndicator;

/// <inheritdoc/>
public class OpenRectSkillIndicator : RectSkillIndicator;

/// <inheritdoc/>
public class OpenSectorSkillIndicator : SectorSkillIndicator;
