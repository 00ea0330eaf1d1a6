/*
 * Blends a scene's look from the one on screen to the hour that GoTo picks. GoTo copies shown into
 * from and sets way to 0; Update then moves way up to 1, eases it and hands the mix to Show, which
 * applies it and keeps it in shown. A call in the middle of a change therefore sets out from the
 * half-blended look. The sky material is made in Awake, as OnEnable puts it into the scene.
 */
using System;
using Brimhold.Engine;

namespace Brimhold.Game.Samples;

/// <summary>Leads a scene from one time of the day to another: the sun, the air and the sky, the colours of the picture, the lights in the windows.</summary>
public sealed class DayTimes : Behaviour
{
    [Serializable]
    public struct Hour
    {
        /// <summary>Where the sun shines to, in degrees.</summary>
        public Vector3 sun;
        public Color sunColor;
        public Color ambient;
        public Color air;
        public float fogStart;
        public float fogEnd;
        public Color zenith;
        /// <summary>How bright lights are: 0 by day, 1 at night.</summary>
        public float lights;
        /// <summary>Colours the picture at this hour.</summary>
        public Volume? mood;
    }

    private static readonly int emission = Shader.PropertyId("_Emission"), fade = Shader.PropertyId("_AlphaFade");

    [Stored] private Hour[] hours = [];
    [Stored] private float seconds = 1.6f;
    [Stored] private Light? sun;
    [Stored] private Renderer? windows;
    [Stored] private Color windowLight = Color.White;
    /// <summary>Stars, fireflies and the like.</summary>
    [Stored] private Renderer[] nightly = [];

    private Material sky = null!;
    private Material? usualSky;
    private Hour from, shown;
    private int current;
    private float way = 1;

    public int Count => hours.Length;

    /// <summary>The number of the hour that is there or on its way.</summary>
    public int Current => current;

    public void GoTo(int hour)
    {
        // The cast turns a negative number into a huge one, -1 into 4294967295, so one comparison
        // rejects both ends. Asking again for the current hour doesn't restart its change.
        if (hour == current || (uint)hour >= (uint)hours.Length)
            return;
        (from, current, way) = (shown, hour, 0);
    }

    protected override void Awake() => sky = new Material("Sky/Gradient");

    protected override void OnEnable()
    {
        // Read before the next line replaces it, or OnDisable would put back this object's own
        // sky.
        usualSky = RenderSettings.SkyMaterial;
        RenderSettings.SkyMaterial = sky;
        if (hours.Length > 0)
            Show(hours[current], 1);
    }

    protected override void OnDisable() => RenderSettings.SkyMaterial = usualSky;

    protected override void OnDestroy() => Destroy(sky);

    protected override void Update()
    {
        if (way >= 1)
            return;
        way = MathF.Min(1, way + Time.UnscaledDeltaTime / seconds);
        // Eases in and out: a way of 0.25 gives 0.0625 * 2.5 = 0.156, 0.5 gives 0.5, and 1 gives
        // 1.
        var t = way * way * (3 - 2 * way);
        Show(Blend(from, hours[current], t), t);
    }

    /// <summary>
    /// The mix has no mood, as Show takes the volumes from hours.
    /// </summary>
    private static Hour Blend(in Hour a, in Hour b, float t) => new()
    {
        sun = Vector3.Lerp(a.sun, b.sun, t),
        sunColor = Color.Lerp(a.sunColor, b.sunColor, t),
        ambient = Color.Lerp(a.ambient, b.ambient, t),
        air = Color.Lerp(a.air, b.air, t),
        fogStart = Maths.Lerp(a.fogStart, b.fogStart, t),
        fogEnd = Maths.Lerp(a.fogEnd, b.fogEnd, t),
        zenith = Color.Lerp(a.zenith, b.zenith, t),
        lights = Maths.Lerp(a.lights, b.lights, t),
    };

    private void Show(in Hour hour, float t)
    {
        shown = hour;
        if (sun)
        {
            sun.Transform.LocalEulerAngles = hour.sun;
            sun.Color = hour.sunColor;
        }
        RenderSettings.Ambient = hour.ambient;
        (RenderSettings.FogColor, RenderSettings.FogStart, RenderSettings.FogEnd) = (hour.air, hour.fogStart, hour.fogEnd);
        sky.SetColor("_TopColor", hour.zenith);
        sky.SetColor("_HorizonColor", hour.air);
        sky.SetColor("_GroundColor", hour.air * 0.7f);
        windows?.Material?.SetColor(emission, windowLight * hour.lights);
        foreach (var renderer in nightly)
        {
            renderer.enabled = hour.lights > 0.01f;
            renderer.Material?.SetFloat(fade, hour.lights);
        }
        for (var i = 0; i < hours.Length; i++)
        {
            // The target's weight can only rise and the others only fall, so a change cut short
            // doesn't make them jump: a mood left at 0.4 stays there until 1 - t drops below that.
            if (hours[i].mood is { } mood)
                mood.Weight = i == current ? MathF.Max(mood.Weight, t) : MathF.Min(mood.Weight, 1 - t);
        }
    }
}
