/*
 * Draws depth of field, radial blur and a combined pass for glow, colours, tones and vignette onto
 * the camera's target. IsWantedBy blends the active volumes into the shared State, and Execute
 * later reads its settings from there, so the blend for a camera has to come before its drawing.
 * Each effect works on what the one before left in the target, by way of Replace, which draws from
 * a temporary copy. Materials are made on first use and kept, while render targets are borrowed
 * from TargetPool and given back within the same effect.
 */
using System;

namespace Brimhold.Engine;

/// <summary>Changes the finished picture as the volumes around the camera ask for it.</summary>
internal sealed class EffectsPass : RenderPass
{
    /// <summary>
    /// The glow chain stops at six levels or before a side falls under 8 pixels. A picture 1080
    /// high gives 540, 270, 135, 67, 33 and 16; one 200 high stops after 100, 50, 25 and 12.
    /// </summary>
    private const int MostGlowLevels = 6, SmallestGlow = 8;

    private static readonly int glowTexture = Shader.PropertyId("_Glow"), glowTint = Shader.PropertyId("_GlowTint"),
        threshold = Shader.PropertyId("_Threshold"), scatter = Shader.PropertyId("_Scatter"), wider = Shader.PropertyId("_Wider"),
        vignetteColor = Shader.PropertyId("_VignetteColor"), vignetteShape = Shader.PropertyId("_VignetteShape"),
        exposure = Shader.PropertyId("_Exposure"), colorTurn = Shader.PropertyId("_ColorTurn"),
        shadows = Shader.PropertyId("_Dark"), midtones = Shader.PropertyId("_Middle"), highlights = Shader.PropertyId("_Bright"), tones = Shader.PropertyId("_Tones"),
        center = Shader.PropertyId("_Center"), blurred = Shader.PropertyId("_Blurred"), focusRange = Shader.PropertyId("_Focus"), kernelPoints = Shader.PropertyId("_Kernel");

    /// <summary>
    /// Filled by MakeGlow and emptied by ReleaseLevels, so it holds borrowed targets only while
    /// ChangeLook runs.
    /// </summary>
    private readonly RenderTarget?[] levels = new RenderTarget?[MostGlowLevels];
    /// <summary>
    /// Has to match FillKernel's three rings: 6 + 12 + 18 = 36 points.
    /// </summary>
    private readonly Vector4[] kernel = new Vector4[36];
    private Material? look, glow, radial, focus;

    public EffectsPass() => Event = PassEvent.BeforePostProcessing;

    /// <summary>What holds for the present camera.</summary>
    public static VolumeState State { get; } = new();

    /// <summary>
    /// More than a question: it rewrites State for this camera, even when post-processing is off.
    /// </summary>
    public static bool IsWantedBy(Camera camera)
    {
        if (Volume.Active.Count == 0)
            return false;
        // For every camera, because the game's own components do more than change the picture.
        State.Blend(camera);
        return camera.PostProcessing && State.HasEffects;
    }

    public override void Execute(RenderContext context)
    {
        if (!context.HasEffects)
            return;
        // The order matters: the blurs come first, so that glow, colours and vignette are worked
        // out from the blurred picture and the vignette itself stays sharp.
        if (State.Find<DepthOfField>() is { } depthOfField && depthOfField.mode.Limited != DepthOfField.Off)
            BlurByDepth(context, depthOfField);
        if (State.Find<RadialBlur>() is { } radialBlur && radialBlur.blurRadius.value != 0)
            BlurFromCenter(context, radialBlur);
        ChangeLook(context);
    }

    /// <summary>Glow, colours and vignette in one go over the picture.</summary>
    private void ChangeLook(RenderContext context)
    {
        look ??= new Material("Hidden/Look");
        // Find already drops effects without overrides, but an override of another value, such as
        // the tint, can leave the intensity at 0. Such a bloom counts as absent, which saves the
        // whole glow chain.
        var bloom = State.Find<Bloom>() is { } b && b.intensity.Limited > 0 ? b : null;
        var vignette = State.Find<Vignette>() is { } v && v.intensity.Limited > 0 ? v : null;
        var adjustments = State.Find<ColorAdjustments>();
        var tones = State.Find<ShadowsMidtonesHighlights>();
        if (bloom is null && vignette is null && adjustments is null && tones is null)
            return;
        // The material is kept between cameras, so each keyword is also switched off when its
        // effect is missing; otherwise the last camera's effects would carry over.
        Switch("_GLOW", bloom is not null);
        Switch("_VIGNETTE", vignette is not null);
        Switch("_COLORS", adjustments is not null);
        Switch("_TONES", tones is not null);
        if (bloom is not null)
            look.SetTexture(glowTexture, MakeGlow(context, bloom));
        if (vignette is not null)
        {
            look.SetColor(vignetteColor, vignette.color.value);
            var center = vignette.center.value;
            // Scales the settings for the shader: intensity 0 to 1 becomes 0 to 3, smoothness 0.01
            // to 1 becomes 0.05 to 5.
            look.SetVector(vignetteShape, new Vector4(center.x, center.y, vignette.intensity.Limited * 3, vignette.smoothness.Limited * 5));
        }
        if (adjustments is not null)
            SetColors(look, adjustments);
        if (tones is not null)
        {
            look.SetVector(shadows, Weighted(tones.shadows.value));
            look.SetVector(midtones, Weighted(tones.midtones.value));
            look.SetVector(highlights, Weighted(tones.highlights.value));
            // The class name is needed because the local variable tones hides the property id of
            // the same name.
            look.SetVector(EffectsPass.tones, new Vector4(tones.shadowsStart.value, tones.shadowsEnd.value, tones.highlightsStart.value, tones.highlightsEnd.value));
        }
        Replace(context, look, 0);
        // Only after the draw, since the material samples the first glow level until then.
        ReleaseLevels();
    }

    private void Switch(string keyword, bool on)
    {
        if (on)
            look!.EnableKeyword(keyword);
        else
            look!.DisableKeyword(keyword);
    }

    private static void SetColors(Material look, ColorAdjustments adjustments)
    {
        // Exposure and filter become one factor: with a white filter, 1 stop gives 2 and -1 stop
        // gives 0.5.
        var filter = adjustments.colorFilter.value * MathF.Pow(2, adjustments.postExposure.value);
        // Contrast of -100 to 100 becomes a factor of 0 to 2, where 1 changes nothing; saturation
        // below works the same way.
        look.SetVector(exposure, new Vector4(filter.r, filter.g, filter.b, adjustments.contrast.Limited / 100 + 1));
        look.SetVector(colorTurn, new Vector4(adjustments.hueShift.Limited * Maths.DegToRad, adjustments.saturation.Limited / 100 + 1));
    }

    /// <summary>
    /// Adds w to each channel and stops at 0: (1, 1, 1, -0.25) gives 0.75 in all three, and w = -2
    /// gives 0 rather than -1.
    /// </summary>
    private static Vector4 Weighted(Vector4 tone) => new(MathF.Max(0, tone.x + tone.w), MathF.Max(0, tone.y + tone.w), MathF.Max(0, tone.z + tone.w));

    /// <summary>The bright places, ever smaller and softer, and put together again.</summary>
    private RenderTarget MakeGlow(RenderContext context, Bloom bloom)
    {
        glow ??= new Material("Hidden/Glow");
        glow.SetFloat(threshold, bloom.threshold.Limited);
        // Keeps the share between 0.05 and 0.95, so neither end is reached fully; the default 0.7
        // becomes 0.68.
        glow.SetFloat(scatter, 0.05f + bloom.scatter.Limited * 0.9f);
        look!.SetColor(glowTint, bloom.tint.value * bloom.intensity.Limited);
        var size = context.TargetDescription with { HasDepth = false, Filter = TextureFilter.Linear };
        var source = context.Target;
        var count = 0;
        // The && binds before the ||, so the first level is made however small the picture is.
        // That is why levels[0] can be returned without a check.
        while (count < MostGlowLevels && source.Height / 2 >= SmallestGlow && source.Width / 2 >= SmallestGlow || count == 0)
        {
            levels[count] = TargetPool.Take(size.Resized(source.Width / 2, source.Height / 2));
            // Pass 0 reads the picture itself, pass 1 each smaller level after it.
            context.Blit(source, levels[count], glow, count == 0 ? 0 : 1);
            source = levels[count++]!;
        }
        // Goes back up from the second smallest level, so levels[i + 1] already holds everything
        // below it. With a single level the loop doesn't run.
        for (var i = count - 2; i >= 0; i--)
        {
            glow.SetTexture(wider, levels[i + 1]);
            var joined = TargetPool.Take(levels[i]!.Description);
            context.Blit(levels[i], joined, glow, 2);
            // The joined target takes the old one's slot, so the array still owns exactly one
            // target per level and ReleaseLevels gives each back once.
            TargetPool.Return(levels[i]);
            levels[i] = joined;
        }
        return levels[0]!;
    }

    private void ReleaseLevels()
    {
        // By reference, so that the null lands in the array and the next run can't return the same
        // target twice.
        foreach (ref var level in levels.AsSpan())
        {
            TargetPool.Return(level);
            level = null;
        }
    }

    private void BlurFromCenter(RenderContext context, RadialBlur blur)
    {
        radial ??= new Material("Hidden/RadialBlur");
        // A material from the volume gets the same _Center vector and is drawn with its pass 0, so
        // its shader has to follow the built-in one there.
        var material = blur.material.value ? blur.material.value : radial;
        var center = blur.centerPosition.value;
        // The setting counts from the middle and the shader gets it from the corner: (0, 0)
        // becomes (0.5, 0.5). z is the radius, w the number of steps.
        material.SetVector(EffectsPass.center, new Vector4(center.x + 0.5f, center.y + 0.5f, blur.blurRadius.value, blur.iteration.Limited));
        Replace(context, material, 0);
    }

    /// <summary>A blurred copy of half the size, mixed in where the distance is out of focus.</summary>
    private void BlurByDepth(RenderContext context, DepthOfField settings)
    {
        focus ??= new Material("Hidden/DepthOfField");
        var height = context.TargetDescription.Height;
        float reach;
        if (settings.mode.Limited == DepthOfField.Gaussian)
        {
            // An end at or before the start is pushed just past it, so the division stays finite.
            // From 10 to 30 the second value is 1 / 20 = 0.05.
            float start = settings.gaussianStart.Limited, end = MathF.Max(start + 1e-3f, settings.gaussianEnd.Limited);
            focus.SetVector(focusRange, new Vector4(start, 1 / (end - start), 0, 0));
            // Grows with the height so that the blur covers the same part of the picture: a radius
            // of 1 is 6 pixels at 1080 and 12 at 2160.
            reach = settings.gaussianMaxRadius.Limited * 6 * height / 1080;
            // Curvature 1 makes a full circle, so the 9 blades have no influence here.
            FillKernel(kernel, 9, 1, 0);
        }
        else
        {
            // The circle that a point becomes on a film 24 mm high, as a part of the picture's height.
            var lens = settings.focalLength.Limited / 1000;
            // Keeps the focus beyond the focal length, as the next line divides by their
            // difference.
            var distance = MathF.Max(settings.focusDistance.Limited, lens * 1.01f);
            // The size for a point infinitely far away. With 50 mm, f/5.6 and 10 m it is 0.0025 /
            // (5.6 * 9.95) / 0.024, about 0.0019 of the height or 2 pixels at 1080.
            var circle = lens * lens / (settings.aperture.Limited * (distance - lens)) / 0.024f;
            reach = height * 0.02f;
            // The circle is given in units of reach, which is 21.6 pixels at 1080; the example
            // above comes to about 0.09.
            focus.SetVector(focusRange, new Vector4(distance, circle * height / reach, 1, 0));
            FillKernel(kernel, settings.bladeCount.Limited, settings.bladeCurvature.Limited, settings.bladeRotation.Limited);
        }
        // x and y keep the shape at unit size, z and w hold the same point scaled by reach.
        for (var i = 0; i < kernel.Length; i++)
            (kernel[i].z, kernel[i].w) = (kernel[i].x * reach, kernel[i].y * reach);
        focus.SetVectors(kernelPoints, kernel);
        context.ShareDepth();
        var half = TargetPool.Take(context.TargetDescription.Resized(context.Target.Width / 2, context.Target.Height / 2) with
        {
            HasDepth = false,
            Filter = TextureFilter.Linear,
        });
        context.Blit(context.Target, half, focus, 0);
        focus.SetTexture(blurred, half);
        Replace(context, focus, 1);
        // Not before Replace, whose pass 1 still samples the half-size copy.
        TargetPool.Return(half);
    }

    /// <summary>Three rings of points in the shape of the lens's opening.</summary>
    private static void FillKernel(Vector4[] points, int blades, float curvature, float rotation)
    {
        var at = 0;
        for (var ring = 1; ring <= 3; ring++)
        {
            for (var i = 0; i < ring * 6; i++)
            {
                var angle = i * MathF.Tau / (ring * 6);
                var side = MathF.Tau / blades;
                // A straight edge between two corners lies nearer to the middle than the circle through them.
                var edge = MathF.Cos(side / 2) / MathF.Cos(angle % side - side / 2);
                // Curvature 0 keeps the polygon and 1 gives the circle. With 5 blades edge is 1 at
                // a corner and cos 36°, about 0.81, midway between two.
                var radius = ring / 3f * (edge + (1 - edge) * curvature);
                // Turned only after the radius is known, so the corners turn along with the
                // points.
                var turned = angle + rotation * Maths.DegToRad;
                points[at++] = new Vector4(MathF.Cos(turned) * radius, MathF.Sin(turned) * radius);
            }
        }
    }

    /// <summary>Draws a copy of the picture over it.</summary>
    private static void Replace(RenderContext context, Material material, int pass)
    {
        // A target can't be sampled reliably while it is drawn to, so the shader reads this copy
        // instead.
        var copy = TargetPool.Take(context.TargetDescription with { HasDepth = false, Filter = TextureFilter.Linear });
        Framebuffers.Copy(context.Target, copy);
        context.Blit(copy, context.Target, material, pass);
        TargetPool.Return(copy);
    }
}
