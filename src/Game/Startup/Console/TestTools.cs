using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Media;

namespace Brimhold.Game.Startup;

/// <summary>Writes to the log what colours become in linear light.</summary>
public class GammaToLinearTest : Behaviour
{
    private static readonly Color32[] colors =
    [
        new(0, 0, 0), new(16, 16, 16), new(32, 32, 32), new(64, 64, 64), new(96, 96, 96), new(128, 128, 128), new(160, 160, 160), new(192, 192, 192),
        new(224, 224, 224), new(255, 255, 255), new(255, 0, 0), new(0, 255, 0), new(0, 0, 255), new(255, 226, 160), new(42, 27, 36), new(11, 17, 40),
    ];

    protected override void Awake()
    {
        for (var i = 0; i < colors.Length; i++)
        {
            var (r, g, b) = (getString(colors[i].r), getString(colors[i].g), getString(colors[i].b));
            EngineLog.Write($"{i} :  r = {r} g = {g} b = {b} rgb = {r}{g}{b}");
        }
    }

    /// <summary>Three digits.</summary>
    private static string getString(byte channel)
    {
        var gamma = channel / 255f;
        var linear = gamma <= 0.04045f ? gamma / 12.92f : MathF.Pow((gamma + 0.055f) / 1.055f, 2.4f);
        return ((int)(linear * 255)).ToString("000", System.Globalization.CultureInfo.InvariantCulture);
    }
}

/// <summary>Plays test films on the element of its object.</summary>
public class TestUIVideo : Behaviour
{
    public UIVideo? video;

    public void TestVideoFromAB(int id)
    {
        EngineLog.Write("[TestUIVideo] ab begin");
        Video?.PlayWithVideoName("ByteVideo" + id, true, 0, null);
        EngineLog.Write("[TestUIVideo] ab end");
    }

    public void TestVideoFromStream(int id)
    {
        EngineLog.Write("[TestUIVideo] stream begin");
        Video?.Play(id == 1 ? "Video/pptpart01.mp4" : "Video/output.mp4", false, true, 0, null);
        EngineLog.Write("[TestUIVideo] stream end");
    }

    private UIVideo? Video => video ? video : video = GetComponent<UIVideo>();
}

/// <summary>Shows the animation of a test object, or its first frame.</summary>
public class PlayAnimInEditor : Behaviour
{
    public float speed = 1;
    public bool bIsEnable = true;
    public float totalTime;
    public float curTime;

    private Animator? animator;

    public void Stop()
    {
        if (!animator)
            return;
        animator.Play("full", 0, 0);
        animator.Speed = 0;
        animator.Advance(0);
    }

    protected override void Awake()
    {
        animator = GetComponentInChildren<Animator>();
        if (!animator)
            return;
        var clips = animator.GetCurrentClips();
        bIsEnable = clips.Length > 0;
        if (bIsEnable)
            (totalTime, curTime) = (clips[0].Length, 0);
    }
}
