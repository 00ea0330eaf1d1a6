/*
 * Fills the block of constants that RenderContext uploads before drawing. SetScene runs when a
 * frame begins and the other methods when camera, view or target change. They write only into the
 * struct they are given, so the caller must mark it as outdated or send it afterwards. The custom
 * reflection is the exception: it goes straight to the shader globals.
 */
namespace Brimhold.Engine;

/// <summary>Puts camera, sun and air into the numbers that all shaders read.</summary>
internal static class SceneConstants
{
    private static readonly int reflection = Shader.PropertyId("_Reflection");

    public static void SetView(ref FrameConstants constants, in Matrix4x4 view, in Matrix4x4 projection)
    {
        constants.View = view;
        constants.Projection = projection;
        // SendConstants builds the culling frustum from this product, so it must change together
        // with the two matrices.
        constants.ViewProjection = projection * view;
    }

    public static void SetCamera(ref FrameConstants constants, Camera camera)
    {
        Vector4 place = camera.Transform.Position, forward = camera.Transform.Forward;
        // The fourth components carry extra facts: 1 or 0 for orthographic or not, and the far
        // distance below. RenderContext.DrawOverlay fills the same fields by hand.
        place.w = camera.Orthographic ? 1 : 0;
        forward.w = camera.Far;
        constants.CameraPosition = place;
        constants.CameraForward = forward;
    }

    public static void SetTarget(ref FrameConstants constants, float width, float height) =>
        constants.TargetSize = new Vector4(width, height, 1 / width, 1 / height);

    public static void SetScene(ref FrameConstants constants)
    {
        constants.Times = new Vector4((float)Time.GameTime, (float)Time.UnscaledTime, Time.DeltaTime, 0);
        constants.Shadows = default;
        var sun = Light.CurrentSun;
        // Without a sun the direction is straight up, which keeps it a valid unit vector, and the
        // colour is all zeros.
        Vector4 towards = sun ? -sun.Transform.Forward : Vector3.Up;
        constants.SunDirection = towards;
        constants.SunColor = sun ? Scaled(sun.Color, sun.Intensity) : default;
        var (above, beside, below) = RenderSettings.CurrentAmbient;
        constants.AmbientSky = Scaled(above, 1);
        constants.AmbientSide = Scaled(beside, 1);
        constants.AmbientGround = Scaled(below, 1);
        if (RenderSettings.ReflectionMode == ReflectionMode.Custom)
            Shader.Globals.SetTexture(reflection, RenderSettings.CustomReflection);
        SetFog(ref constants);
    }

    private static void SetFog(ref FrameConstants constants)
    {
        constants.FogColor = Scaled(RenderSettings.FogColor, 1);
        // The mode travels in the fourth component, where 0 stands for no fog.
        constants.FogColor.w = RenderSettings.Fog ? (float)RenderSettings.FogMode : 0;
        var length = RenderSettings.FogEnd - RenderSettings.FogStart;
        // Linear fog from 10 to 60 gives (60, 0.02). When the end isn't beyond the start, the
        // large factor avoids dividing by zero or turning negative.
        constants.FogRange = RenderSettings.FogMode == FogMode.Linear
            ? new Vector4(RenderSettings.FogEnd, length > 0 ? 1 / length : 1e6f)
            : new Vector4(RenderSettings.FogDensity, 0);
    }

    /// <summary>
    /// Alpha stays unscaled: (1, 0.5, 0, 1) by 2 gives (2, 1, 0, 1).
    /// </summary>
    private static Vector4 Scaled(Color color, float by) => new(color.r * by, color.g * by, color.b * by, color.a);
}
