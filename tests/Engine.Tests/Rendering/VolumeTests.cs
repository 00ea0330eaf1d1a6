/*
 * Checks that volumes change what a camera draws, by rendering a quad of known colour and reading
 * single pixels. Each test attaches a VolumeProfile to a Volume, adds components to the profile
 * and calls Frame before it looks at the Picture, since settings take effect only in the next
 * frame. Covered are the blending between volumes, a component defined here that hooks into the
 * blending, and the built-in effects one at a time.
 */
using System;
using Xunit;
using static Brimhold.Engine.Tests.Rendering.Scenery;

namespace Brimhold.Engine.Tests.Rendering;

public class VolumeTests
{
    [Fact]
    public void VolumesBlendByPriorityAndDistance()
    {
        using var stage = new Stage(20, 20);
        var camera = FlatCamera(20);
        camera.PostProcessing = true;
        Show(Mesh.Quad, Plain(new Color(0.5f, 0.5f, 0.5f)), size: 20);
        Volume Add(Color filter, float priority)
        {
            var volume = new GameObject("Volume").AddComponent<Volume>();
            volume.Profile = new VolumeProfile();
            volume.Profile.Add<ColorAdjustments>().colorFilter.Override(filter);
            volume.Priority = priority;
            return volume;
        }
        Color32 Look()
        {
            stage.Frame();
            return stage.Picture()[10, 10];
        }
        // Created first but with the higher priority, so its red must win over the green: the
        // priority decides, not the order of creation.
        var late = Add(Color.Red, 1);
        Add(Color.Green, 0);
        Assert.Equal(new Color32(128, 0, 0), Look());
        late.Weight = 0.5f;
        // Half way from green to red is a filter of (0.5, 0.5, 0), which multiplies the grey of
        // 128 to 64.
        Assert.Equal(new Color32(64, 64, 0), Look());
        // Half way out of a place of its own.
        (late.Weight, late.IsGlobal, late.Radius, late.BlendDistance) = (1, false, 90, 20);
        // The result fits a camera 100 units away: 10 beyond the radius of 90 is half of the blend
        // distance of 20. Moved up by 50 the distance is about 111.8, past 90 + 20, and the volume
        // no longer counts.
        Assert.Equal(new Color32(64, 64, 0), Look());
        late.Transform.Position = new Vector3(0, 50, 0);
        Assert.Equal(new Color32(0, 128, 0), Look());
        camera.VolumeMask = 0;
        Assert.Equal(new Color32(128, 128, 128), Look());
    }

    [Serializable]
    public sealed class Glare : VolumeComponent
    {
        public FloatParameter strength = new(0, 0, 1);

        public override void Override(VolumeComponent state, float t)
        {
            // Has to come first: it blends this component into the state by t, and the next line
            // reads the blended strength. With strength 1 and weight 0.2 that is 0.2 * 255 = 51.
            base.Override(state, t);
            Shader.SetGlobalColor("_Color", new Color(((Glare)state).strength.value, 0, 0));
            if (strength.value < 0)
                throw new InvalidOperationException("This component always fails");
        }
    }

    [Fact]
    public void TheGamesOwnComponentsHearOfEveryCamera()
    {
        using var stage = new Stage(10, 10);
        FlatCamera(10);
        // The material gets no colour of its own, so the quad shows the global _Color that Glare
        // sets.
        Show(Mesh.Quad, new Material("Unlit/Color"), size: 10);
        var volume = new GameObject("Volume").AddComponent<Volume>();
        volume.Profile = new VolumeProfile();
        var glare = volume.Profile.Add<Glare>();
        glare.strength.Override(1);
        volume.Weight = 0.2f;
        stage.Frame();
        Assert.Equal(new Color32(51, 0, 0), stage.Picture()[5, 5]);
        // One that fails takes no picture along.
        glare.strength.value = -1;
        stage.Frame();
        Assert.Equal(Black, stage.Picture()[5, 5]);
    }

    [Fact]
    public void EffectsChangeThePicture()
    {
        using var stage = new Stage(64, 64);
        var camera = FlatCamera(64);
        camera.PostProcessing = true;
        Show(Mesh.Quad, Plain(Color.White), size: 16);
        var profile = new VolumeProfile();
        new GameObject("Volume").AddComponent<Volume>().Profile = profile;
        Picture With<T>(Action<T> set) where T : VolumeComponent
        {
            set(profile.Add<T>(overrides: true));
            // The component is removed once its frame is drawn, so that effects don't add up from
            // one call to the next.
            stage.Frame();
            profile.Remove(typeof(T));
            return stage.Picture(typeof(T).Name);
        }
        // The square's light spreads over its surroundings, and fades with the distance.
        var glow = With<Bloom>(b => (b.intensity.value, b.threshold.value) = (1, 0.5f));
        // The square covers pixels 24 to 39, so 20 lies 4 pixels outside its edge and 4 lies 20
        // pixels outside.
        Assert.True(glow[20, 32].r > glow[4, 32].r + 5, $"{glow[20, 32]} near, {glow[4, 32]} far");
        // Smeared towards the centre, the square reaches beyond its edge and stays inside.
        var rush = With<RadialBlur>(b => b.blurRadius.value = 0.5f);
        Assert.InRange(rush[20, 32].r, 10, 245);
        Assert.Equal((White, Black), (rush[32, 32], rush[2, 32]));
        var blurred = With<DepthOfField>(d => (d.mode.value, d.gaussianStart.value, d.gaussianEnd.value, d.gaussianMaxRadius.value) = (1, 10, 50, 1.5f));
        Assert.True(blurred[23, 32].r is > 0 and < 255 || blurred[24, 32].r is > 0 and < 255);
        // The focus range now starts at 110, behind the square, where the call before had it end
        // at 50, in front of it. Hence the edge between 23 and 24 is soft there and hard here.
        var sharp = With<DepthOfField>(d => (d.mode.value, d.gaussianStart.value, d.gaussianEnd.value) = (1, 110, 150));
        Assert.Equal((Black, White), (sharp[21, 32], sharp[24, 32]));
        var framed = With<Vignette>(v => (v.intensity.value, v.color.value) = (1, Color.Black));
        Assert.Equal(White, framed[32, 32]);
        // Pixel (25, 25) lies inside the white square near its corner, so anything below 255 is
        // the vignette's darkening.
        Assert.True(framed[25, 25].r < 255);
    }
}
