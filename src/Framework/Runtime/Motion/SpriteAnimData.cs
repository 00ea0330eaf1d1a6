using System;
using Brimhold.Engine;

namespace Quarn.Runtime.Driving.Motion;

/// <summary>The clips of a sprite that is drawn from several sides.</summary>
public class SpriteAnimData : DataAsset
{
    public string key = "null";
    public SpriteAnimInfo spriteAnimInfo = new();

    public class SpriteAnimInfo
    {
        public SpriteAnimClipInfo[] spriteAnimClips = [];
        public Material? mat_atk;
        public Material? mat_def;
    }

    public class SpriteAnimClipInfo
    {
        public string name = "";
        public bool loop;
        public int fps;

        /// <summary>One for each drawn direction, from the front over the side to the back.</summary>
        public SoldierDirection[] soldierDirection = [];
    }

    public class SoldierDirection
    {
        public Sprite?[] spriteList = [];
    }
}

/// <summary>Which drawn direction stands for a view direction: five drawn ones serve eight, three of them mirrored.</summary>
public static class MotionSpriteDirect
{
    public const int ANGLE_DIS = 45;
    public const int ANGLE_COUNT = 8;
    public static readonly int[] ANGLE_ANIM = [2, 3, 4, 3, 2, 1, 0, 1];
    public static readonly bool[] ANGLE_MIRROR = [false, false, false, true, true, true, false, false];

    /// <param name="angleOut">Degrees in the ground plane, from x towards z.</param>
    public static void CalSRDirAndMirror(float angleOut, out int dir, out bool mirror)
    {
        var yaw = Camera.Main is { } camera ? (int)MathF.Floor(camera.Transform.EulerAngles.y) : 0;
        var angle = ((int)MathF.Floor(angleOut) + yaw) % 360;
        if (angle < 0)
            angle += 360;
        var sector = (angle + ANGLE_DIS / 2) / ANGLE_DIS % ANGLE_COUNT;
        dir = ANGLE_ANIM[sector];
        mirror = ANGLE_MIRROR[sector];
    }
}
